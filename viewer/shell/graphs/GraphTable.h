#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

inline constexpr std::size_t MaxGraphVariables = 50, MaxGraphRows = 50000;

// A series file as the data sheet shows it; gnuplot reads the file itself. Variable k is column k of the file, counted
// from 1.
struct GraphTable {
  std::string title;
  std::vector<std::string> names;
  std::vector<std::vector<std::string>> rows;
  int fixedColumns = 0;    // those that say when and where
  bool truncated = false;  // the file goes beyond the limits

  // Counted from 1; empty where the file has nothing.
  std::string Cell(std::size_t row, std::size_t column) const;
};

// One blank for every run of blanks and tabs, and none at the ends.
std::string NormalizeBlanks(std::string_view line);

// Both raise when the file can't be read.
GraphTable ReadInflowProfileFile(const std::string& path);  // names, then rows
GraphTable Read1DDataFile(const std::string& path);         // title, names, then rows

enum class GraphFileType { General = -1, None, TimeSeries, Snapshot, InflowProfile };
GraphFileType GraphFileTypeOf(const std::string& path);  // by its extension

// The lines of a text file; raises when it can't be read.
std::vector<std::string> LinesOfFile(const std::string& path);

}  // namespace quorvel
