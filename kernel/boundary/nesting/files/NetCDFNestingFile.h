#pragma once

#include <array>
#include <cstddef>
#include <vector>

#include "kernel/boundary/nesting/data/NSTGuest.h"
#include "kernel/netcdf/Variables.h"

namespace quorvel {

// The layout of a NetCDF nesting file, for its reader and its writer. Every variable spans the whole area, but only
// the outermost rows and columns hold values; a corner belongs to two borders.
struct tNetCDFNestingFile {
  std::size_t ProfileCount(tInflowBorder border) const { return RunsAlongI(border) ? fDimI : fDimJ; }

  // Of the variables with a value for each level, and of the terrain.
  std::vector<std::size_t> ProfileShape() const { return {fDimTime, fDimK, fDimJ, fDimI}; }
  std::vector<std::size_t> TerrainShape() const { return {fDimTime, fDimJ, fDimI}; }

  // One border at all times in a variable of either shape. The time runs slowest, the profile fastest.
  NetCDFBlock BlockOf(tInflowBorder border, const std::vector<std::size_t>& shape) const;

  std::size_t fDimTime, fDimK, fDimJ, fDimI;
};

struct tProfileVariable {
  tInflowProfile::Row row;
  tVariable variable;
};

// The data variables in the order of the file.
tVariable TerrainVariable();
std::vector<tProfileVariable> ProfileVariables();

// The attributes of the time axis that hold the GivenSkyValues of all steps.
std::array<const char*, 3> SkyAttributes(tDataOrigin origin);

}  // namespace quorvel
