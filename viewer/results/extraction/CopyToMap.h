#pragma once

#include "viewer/document/ExtractConnection.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/files/QuorvelDatafile.h"

namespace quorvel {

// A result counts rows from the south and layers from the ground; the rows of a 2D map count from the top of the page.
// The map's arrays must have the size of the cut, or of the volume.

tCellSizes CellSizesOf(const TQDXFile& header);
bool HaveSameCells(const TQDXFile& a, const TQDXFile& b);  // in number and size
tCutCells CellsOfCut(const TQDXFile& header, int extractType);
void Copy2DSpacing2Map(const TQDXFile& header, int extractType, TMapLayout& layout);
void Copy3DSpacing2Map(const TQDXFile& header, TMapLayout& layout, TMapLayout3D& layout3D);

void CopyVolume(const TDataSelection& values, int code, TVistrelMap& map);

// Copies the cut or volume that the options name from the file's selection into a layer, and renews its range.
void CopyData2Map(const TQuorvelDatafile& file, const TExtractOptions& options, int code, TVistrelMap& map);

}  // namespace quorvel
