#pragma once

#include "common/database/SoilRecords.h"

namespace quorvel {

tSoilDataRec Loam();
tSoilDataRec Asphalt();
tSoilDataRec Water();

// Puts soils into the database, the first one at position 0, and profiles beside them: profile n has soil n in all
// layers.
void FillSoilDatabase(std::initializer_list<tSoilDataRec> soils);

// Gives a column profile n; without a column, all of them.
void LayGround(int n, int i, int j);
void LayGround(int n);

}  // namespace quorvel
