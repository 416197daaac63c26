#pragma once

#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// Surfaces of the run that remove nitrogen oxides and ozone from the air in front of them. All have the same material,
// RuzazeduMaterial, 1 to 5.

// Whether the wall on a cell's x (0), y (1) or z face (2), or the ground of a column, is such a surface.
bool IsRuzazeduWall(const tGridCell& face, int direction);
bool IsRuzazeduGround(int i, int j);

// Fills RuzazeduSink of a species from concentration, light and humidity.
void CalcRuzazeduSinks(int material, int species);

// Removal by such a surface, µg/(m² s), from the concentration in the air (µg/kg), the light on the surface (W/m²) and
// the relative humidity (%).
float RuzazeduRateNO(int material, float C, double I, double RH);
float RuzazeduRateNO2(int material, float C, double I, double RH);
float RuzazeduRateO3(int material, float C);

}  // namespace quorvel
