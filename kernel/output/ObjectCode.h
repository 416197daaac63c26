#pragma once

namespace quorvel {

// What a cell holds, as the leading block of facade files tells it: 0 air, 1 building, 2 terrain, 3 water spray,
// 4 source of the first pollutant, 11 to 15 leaves from thin to dense.
int FacadeFileObjectCode(int i, int j, int k);

}  // namespace quorvel
