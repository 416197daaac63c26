#pragma once

#include <string>

#include "viewer/results/navigator/DataNavigator.h"

namespace quorvel {

// What the navigator's window says about its state.
std::string FileText(const FileSet& set, const std::string& withoutFile);  // the header's name
std::string GridText(const FileSet& set);
std::string ContentText(tSimFileContent content);
std::string DoubleClickText(const DataNavigator& navigator);
std::string ComparisonText(const TExtractOptions& options);
std::string WhyNotComparable(const DataNavigator& navigator);  // empty unless both sets are loaded and differ
std::string ComparedFileText(const DataNavigator& navigator, bool reference);

}  // namespace quorvel
