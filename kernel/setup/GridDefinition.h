#pragma once

namespace quorvel {

extern bool GridValid;     // the grid can be used
extern double ModelTop3D;  // centre of the highest level of the three-dimensional model, m

// Spacing and heights of the grid from the sizes and cells of the area input. Clears GridValid, with a message, when
// they cannot be used. The nesting and the forcing call it again.
void DefineModelGrid();

// Finds Level2m.
void Find2mLevel();

}  // namespace quorvel
