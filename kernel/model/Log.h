#pragma once

#include <initializer_list>
#include <string>

namespace quorvel {

// The style of a log line; the console writes all of them alike.
enum tFontType {
  fNoSpecFontType,
  fStLogo,
  fStHead,
  fStHead2,
  fStError,
  fStWarning,
  fSt,
  fStSmall,
  fStSmallError,
  fStGraph
};

// Writes one line to standard output; the text "*" becomes the separator line.
void PostLogLine(const std::string& text, tFontType style = fNoSpecFontType);

// The same behind a time: with `elapsed` the time since the start of the run, else the time of day.
void PostLogLineStamped(const std::string& text, tFontType style, bool elapsed);

// The same with the style's name ("sterror"), the form in which databases log; "t" puts the time of day before it,
// "dt" the time since the start of the run.
void PostLogMessage(const std::string& text, const std::string& styleName);

// Messages that end the set-up of a run, framed so that nobody misses them.
void PostErrorBlock(std::initializer_list<std::string> messages);

// What a run shows beside its log: three lines, an estimate of its end and how far it is. The console has room for
// the second line only, as its window's title, and shows it when the simulation asks for a run thread.
struct tRunStatus {
  std::string header1, header2, header3;
  std::string estimate;
  int progress = 0, progressMaximum = 0;
};
extern tRunStatus RunStatus;

void ShowHeader1(const std::string& text);
void ShowHeader2(const std::string& text);
void ShowHeader3(const std::string& text);
void ShowEstimate(const std::string& text);
void ShowProgress(int position);
void SetupProgress(int maximum);

}  // namespace quorvel
