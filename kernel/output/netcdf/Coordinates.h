#pragma once

#include "kernel/netcdf/NetCDFFile.h"

namespace quorvel {

// Where the cells of a result file lie: along the axes of the grid, and on the map. The file holds the border too.

// IDs of the dimensions in space.
struct tSpaceDimensions {
  int k, j, i, soil;
};
tSpaceDimensions DefineSpaceDimensions(NetCDFFile& file);

void defineDimVars(NetCDFFile& file, const tSpaceDimensions& dimensions);
void putDimVarDataWithoutTime(NetCDFFile& file);

int UTMZoneOfSite();  // that of the area input, or of the site's longitude when it has no valid one

}  // namespace quorvel
