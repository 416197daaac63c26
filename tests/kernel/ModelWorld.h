#pragma once

#include <functional>
#include <vector>

#include "common/system/Field.h"

namespace quorvel {

// Worlds for tests, built in a few lines.

// An open area of equal cells: everything is air but the ground. Puts every shared value back to its start.
void EmptyWorld(int nx, int ny, int nz, double cellSize);

// Columns i1 to i2 and j1 to j2 of the grid.
struct Block {
  int i1, i2, j1, j2;
};
void AddTerrain(const Block& block, int levels);                              // a step of that many levels
void AddBuilding(const Block& block, int levels);                             // without wall elements
void AddBrickWalls();                                                         // with elements, on all buildings
void AddTree(const Block& block, int firstLevel, int lastLevel, double lad);  // leaf area density, m²/m³

// A wind for the whole grid, on the faces and at the centres of the cells; x, y and z count from the corner, m.
struct Wind {
  double u, v, w;  // m/s
};
void SetWind(const std::function<Wind(double x, double y, double z)>& windAt);

void SetWind(const Wind& everywhere);
void Blow(double u, double v);  // the same, and the borders where it comes in

void SetAir(double T, double q);  // K and g/kg, everywhere

// The same exchange coefficient of momentum everywhere, m²/s, and that of heat which belongs to it.
void SetExchange(double Km);

// The values of all cells, to compare two runs.
std::vector<double> ValuesOf(const Field3<double>& field);

}  // namespace quorvel
