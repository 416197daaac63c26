#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

// Plain data files, one value for each cell of the 2D map, row by row from the top.
enum ImportFormat { BinaryInteger, BinaryFloat, TextColumn, TextFixedWidth, TextTable };
enum ImportDestination { ToData, ToSpecial, ToVectorXY, ToVectorX, ToVectorY };
enum ImportMerge { MergeNewLayer, MergeOverwrite, MergeIfZero, MergeDifference };

struct ImportRequest {
  ImportDestination destination = ToData;
  ImportFormat format = BinaryInteger;
  std::string fileA = {}, fileB = {};  // B holds the y components of ToVectorXY
  ImportMerge merge = MergeNewLayer;
  bool realCoordinates = false;  // x and y of a table are metres, not cells
  bool filter = false;           // values below the threshold become "no data"
  int threshold = -999;
  bool filteredToSpecial = false;  // and go to the special layer
};

// Brings the files into GlobalMap. One that is missing, short or damaged raises before the map changes.
void ReadDataFile2Layer(const ImportRequest& request);

// Before a run: the footnote that names the imported files.
void DropImportNote();

// The fields between blanks and tabs.
std::vector<std::string_view> SplitDataLine(std::string_view line);

}  // namespace quorvel
