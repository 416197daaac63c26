#pragma once

namespace quorvel {

// The levels that the area input asks for. Written by its loader.
extern double BaseSpacingZ;       // vertical cell size before splitting and telescoping, m
extern bool UseSplitting;         // the lowest cell is split into five
extern bool UseTelescoping;       // cells grow upwards
extern double TelescopingFactor;  // of a cell to the one below
extern double TelescopingStart;   // from this height on, m

extern bool GridValid;     // the grid can be used
extern double ModelTop3D;  // centre of the highest level of the three-dimensional model, m

// Spacing and heights of the grid from the sizes and cells of the area input. Clears GridValid, with a message, when
// they cannot be used. The nesting and the forcing call it again.
void DefineModelGrid();

// The level 2 m above the solid level `ground`, at least the first one above it.
int LevelAt2m(int ground);

// Finds Level2m.
void Find2mLevel();

}  // namespace quorvel
