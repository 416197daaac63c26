#pragma once

namespace quorvel {

// Long-wave heating of the air by its exchange with the surface and with the top of the one-dimensional column.
void CalcLwCooling1D();  // of the column, into LwCooling1D
void CalcLwCooling();    // of every air cell, into LwDivHeating

}  // namespace quorvel
