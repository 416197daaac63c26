#pragma once

#include <functional>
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

// For the end of the log, whose start few read: how many warnings it holds, and the first. Empty when it holds none.
std::string WarningsInLog();

// Messages that end the set-up of a run, framed so that nobody misses them.
void PostErrorBlock(std::initializer_list<std::string> messages);

// What a run shows beside its log: three lines, an estimate of its end and how far it is. The console has room for
// the second line only, as its window's title, and shows it when the simulation asks for a run thread.
void ShowHeader1(const std::string& text);
void ShowHeader2(const std::string& text);
void ShowHeader3(const std::string& text);
void ShowEstimate(const std::string& text);
void ShowProgress(int position);
void SetupProgress(int maximum);

// One call of the routines above, on its way to a window.
struct tRunReport {
  enum Kind { Line, Header1, Header2, Header3, Estimate, Progress, ProgressMaximum } kind;
  std::string text = {};
  int number = 0;  // the style of a line, or the progress
};

// From now on everything goes there instead of to the console, in the thread that reports it. None: the console again.
void SetRunDisplay(std::function<void(const tRunReport&)> display);

}  // namespace quorvel
