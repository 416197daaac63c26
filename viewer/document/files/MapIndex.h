#pragma once

#include <string>

namespace quorvel {

// The file mapindex.dat gives the maps of its folder their figure labels. Maps are known by their names without folder,
// in any letter case; labels are compared exactly. A failed write raises std::system_error.

std::string GetFigureNumberFromIndex(const std::string& folder, const std::string& file);  // empty without one
bool FigureNumberIsFree(const std::string& folder, const std::string& label);
void SetFigureNumberInIndex(const std::string& folder, const std::string& file, const std::string& label);
void RenameMapInIndex(const std::string& folder, const std::string& oldfile, const std::string& newfile);

// GlobalMap gets the label of MapFileName in the index beside it, or "1". Called whenever either has changed.
void ApplyFigureNumberFromIndex();

}  // namespace quorvel
