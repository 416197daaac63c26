#include "kernel/model/Log.h"

#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <iostream>
#include <utility>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/model/Clock.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"

namespace quorvel {

namespace {

std::function<void(const tRunReport&)> runDisplay;
std::atomic<int> warnings = 0;  // some lines come from parallel loops
std::string firstWarning;

// Errors, and doubts about the input; not the longer hints on a sound run.
bool Warns(const std::string& line, tFontType style) {
  const bool isDoubt = line.starts_with("**") || line.starts_with("   !Warning");
  return style == fStError || style == fStSmallError || (style == fStWarning && isDoubt);
}

void WriteToConsole(const tRunReport& report) {
  std::cout.clear();  // a line that could not be written is lost, but not those after it
  if (report.kind == tRunReport::Line)
    std::cout << (report.text == "*" ? std::string(89, '_') : report.text) << std::endl;
  if (report.kind == tRunReport::Header2 && RunInThread && isatty(STDOUT_FILENO))
    std::cout << "\033]0;Quorvel: " << SimName << " | " << report.text << '\a' << std::flush;
}

void Report(const tRunReport& report) { runDisplay ? runDisplay(report) : WriteToConsole(report); }

std::string TimePrefix(bool elapsed) {
  return "[" + (elapsed ? DurationStr(RunStartTime, UtcNow()) + " " : TimeText(LocalNow())) + "] ";
}

tFontType StyleOfName(const std::string& name) {
  static constexpr std::array<std::pair<const char*, tFontType>, 9> styles{{{"STHEAD", fStHead},
                                                                            {"STHEAD2", fStHead2},
                                                                            {"STERROR", fStError},
                                                                            {"STWARNING", fStWarning},
                                                                            {"ST", fSt},
                                                                            {"STSMALL", fStSmall},
                                                                            {"STSMALLERROR", fStSmallError},
                                                                            {"STGRAPH", fStGraph},
                                                                            {"STLOGO", fStLogo}}};
  const std::string upperCase = ToUpper(name);
  const auto* style =
      std::find_if(styles.begin(), styles.end(), [&](const auto& entry) { return entry.first == upperCase; });
  return style == styles.end() ? fNoSpecFontType : style->second;
}

}  // namespace

void PostLogLine(const std::string& text, tFontType style) {
  if (Warns(text, style) && ++warnings == 1) firstWarning = Trim(text);
  Report({tRunReport::Line, text, style});
}

std::string WarningsInLog() {
  return warnings == 0 ? "" : "!! Warnings in this log: " + IntText(warnings) + ". The first: " + firstWarning;
}

void PostErrorBlock(std::initializer_list<std::string> messages) {
  const std::string line = "!!" + std::string(87, '-');
  for (const char* text : {line.c_str(), "!!"}) PostLogLine(text, fStError);
  for (const std::string& message : messages) PostLogLine("!!  " + message, fStError);
  for (const char* text : {"!!", line.c_str(), ""}) PostLogLine(text, fStError);
}

void PostLogLineStamped(const std::string& text, tFontType style, bool elapsed) {
  PostLogLine(TimePrefix(elapsed) + text, style);
}

void PostLogMessage(const std::string& text, const std::string& styleName) {
  if (styleName == "t" || styleName == "dt")
    PostLogLineStamped(text, fNoSpecFontType, styleName == "dt");
  else
    PostLogLine(text, StyleOfName(styleName));
}

void ShowHeader1(const std::string& text) { Report({tRunReport::Header1, text}); }
void ShowHeader2(const std::string& text) { Report({tRunReport::Header2, text}); }
void ShowHeader3(const std::string& text) { Report({tRunReport::Header3, text}); }
void ShowEstimate(const std::string& text) { Report({tRunReport::Estimate, text}); }
void ShowProgress(int position) { Report({tRunReport::Progress, "", position}); }
void SetupProgress(int maximum) { Report({tRunReport::ProgressMaximum, "", maximum}); }

void SetRunDisplay(std::function<void(const tRunReport&)> display) { runDisplay = std::move(display); }

}  // namespace quorvel
