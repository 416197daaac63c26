#pragma once

namespace quorvel {

// The column: start profile, and one step of dt seconds, which returns the largest change per second.
void InitQProfile1D();
double CalcQ1D(double dt);

// The field: start from the column; the update of a time step, which starts with the column.
void CopyQ1DTo3D();
void UpdateHumidity(double dt);

}  // namespace quorvel
