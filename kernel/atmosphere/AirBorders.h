#pragma once

#include <vector>

#include "common/system/Field.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/numerics/transport/RowField.h"

namespace quorvel {

// The border columns of a quantity of the air after its transport; `column` is its one-dimensional column, which gives
// the top level in any case.

// Where the wind leaves the borders follow the cells beside them; where it comes in open ones do so too, forced
// ones take the column, cyclic ones the opposite border, and nested ones stay (tBoundaryType).
template <class Field>  // Field3<double> or RowField
void SetBordersByType(Field& field, int boundaryType, const std::vector<double>& column);

// The same for one level after the other, in an area without solid cells at its borders.
void SetBordersOfLevel(RowField& field, int k, int boundaryType, double ofColumn);
bool HasSolidBorders();

// All borders, surface included, from the profiles of the nesting at the model time.
template <class Field>  // Field3<double> or RowField
void SetBordersFromNesting(Field& field, float (tInflowProfile::*valueAt)(int level) const,
                           const std::vector<double>& column);

}  // namespace quorvel
