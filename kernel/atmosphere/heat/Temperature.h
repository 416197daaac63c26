#pragma once

namespace quorvel {

// The column: start profile, mean of the hourly values of the simple forcing, and one step of dt seconds, which returns
// the largest change per second.
void InitTProfile1D();
double GetMeanForcedT();
double CalcT1D(double dt);

// The field: start from the column, with a check that every wall has its element; the update of a time step, which
// starts with the column.
void InitTemperature3D();
void UpdateTemperature(double dt);

// TRefProfile: the column where it drives the borders, otherwise the mean of each level.
void CalcReferenceTProfile();

void SaveTSnapshot();  // keeps PotTemp for the change since the last output

}  // namespace quorvel
