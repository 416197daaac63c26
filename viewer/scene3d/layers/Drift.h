#pragma once

#include <optional>
#include <random>
#include <vector>

#include "viewer/scene3d/layers/SpecialLayer3D.h"

namespace quorvel {

// What particles and tubes share. Their points are grid positions: the index of a cell and a fraction.

// The values of their InsertLocation.
enum StartLocation { StartEverywhere, StartWest, StartEast, StartNorth, StartSouth, StartAtMarkers };

std::mt19937& SceneRandom();
int RandomBelow(int count);  // from 0; 0 when there is no choice

// The lowest corner of a cell that is not solid, from the box's lower bounds up to but without its upper ones, as far
// as that lies in the grid. Nothing when a long search has found none.
std::optional<p3D> RandomFreePoint(const TSpeciallayer3D& obstacles, const TViewport3D& box);

// The lowest corners of the cells that hold the code; none for code 0.
std::vector<p3D> MarkerCells(const TSpeciallayer3D& specials, int code);

// A step that is given in widths of the first column, counted in the cells that it crosses.
std::array<float, 3> InCells(const TMapLayout3D& layout, const p3D& from, const std::array<float, 3>& step);

// The point moved by a step and by a random spread, which is given in thousandths of a cell.
p3D Drifted(const p3D& from, const std::array<float, 3>& step, int turbulence);

// Where a move that has ended in a solid cell goes instead: by the step along each axis on which that is free.
p3D SlideAlongWalls(const TSpeciallayer3D& obstacles, const p3D& from, const p3D& blocked,
                    const std::array<float, 3>& step);

inline QVector3D ToVector(const p3D& p) { return {p.x, p.y, p.z}; }

}  // namespace quorvel
