#pragma once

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

// The same with the style's name ("sterror"), the form in which databases log; "t" and "dt" put a time before it.
void PostLogMessage(const std::string& text, const std::string& styleName);

// Status lines of a display; the console shows the second one as its window's title.
void ShowHeader1(const std::string& text);
void ShowHeader2(const std::string& text);
void ShowHeader3(const std::string& text);

}  // namespace quorvel
