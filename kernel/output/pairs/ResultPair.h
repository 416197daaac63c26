#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"
#include "kernel/output/Quantity.h"

namespace quorvel {

class FileReplacement;

// A result of the run is a pair of files: a header and the values that it describes.

int OutputBorder();  // columns and rows that results leave out on each side

// A header of the model's cells with everything but the variables. `tag` names the topic in file names: "_AT_".
TQDXFile ResultHeader(tSimFileContent content, const std::string& tag, const std::string& title, tSimFileState state);
// The same of other cells, and of the ground's surface.
TQDXFile ResultHeader(tSimFileContent content, const std::string& tag, const std::string& title, tSimFileState state,
                      const tResultCells& cells);
TQDXFile SurfaceHeader(const std::string& tag, const std::string& title, tSimFileState state);
// Fills georeference, location, rotation, versions and identifiers of a header.
void FillQDXModelDescription(TQDXFile& header);

// Writes both files; the name has no extension. The values come first, so that a header never leads to unfinished data.
void WriteResultPair(const std::string& folder, const std::string& name, TQDXFile header,
                     const std::vector<tQuantity>& quantities);
void WriteResultPair(const std::string& folder, const std::string& name, const TQDXFile& header,
                     const std::function<void(FileReplacement& file)>& writeValues);

void WriteFloats(FileReplacement& file, const std::vector<float>& values);

}  // namespace quorvel
