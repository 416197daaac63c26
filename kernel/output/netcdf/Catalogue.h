#pragma once

#include <vector>

#include "kernel/netcdf/Variables.h"
#include "kernel/output/Quantity.h"

namespace quorvel {

// The variables of a NetCDF result file. Their values are those of the result pairs, found by the text that a pair
// gives them; a row says where the two files differ.

enum class tLevels { Surface, Air, Soil };  // a face lies on the level of its cell

struct tOutputVariable {
  tVariable variable;
  tQuantity quantity;
  tLevels levels = tLevels::Air;
};
using tCatalogue = std::vector<tOutputVariable>;

// Those of this run, in the order of the file.
tCatalogue setupFullOutputVarList();

// Its groups.
tCatalogue SurfaceVariables();
tCatalogue AirVariables();
tCatalogue FacadeVariables();
tCatalogue SoilVariables();
tCatalogue RadiationVariables();
tCatalogue SprayVariables();
tCatalogue PollutantVariables(const tCatalogue& others);  // the user's names keep clear of the others'

}  // namespace quorvel
