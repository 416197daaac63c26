#pragma once

#include <initializer_list>

#include "common/database/SoilRecords.h"

namespace quorvel {

// Ground for worlds in tests.

tSoilDataRec Loam();
tSoilDataRec Asphalt();
tSoilDataRec WaterSoil();

// Fills the databases with these soils and, for each, a profile that has it in all layers.
void DefineGround(std::initializer_list<tSoilDataRec> soils);

// Gives a column, or all columns, the profile n.
void LayGround(int n, int i, int j);
void LayGround(int n);

}  // namespace quorvel
