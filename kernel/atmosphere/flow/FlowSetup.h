#pragma once

#include <cmath>

#include "kernel/numerics/LargestChange.h"

namespace quorvel {

inline constexpr double LongestFlowStep = 0.1;  // s

// Time steps in which no cell is swept through, s.
double CalcStableTimeStep();  // of the flow, at most LongestFlowStep
double CalcStableSubStep();   // of the updates, at most 1

// Covers a time span in steps and a shorter last one, s. advance(dt) returns whether another full step is worth while;
// the last one follows in any case.
template <class Advance>
void AdvanceInSteps(double span, double step, const Advance& advance) {
  double rest = span;
  if (span > step) {
    const double fullSteps = std::trunc(span / step);
    rest = span - fullSteps * step;
    for (double n = 0; n < fullSteps && advance(step); ++n) {
    }
  }
  if (rest > 0) advance(rest);
}

// Wind at the model top from the reference wind at 10 m.
void CalcGeostrophicWind();
void CalcGeostrophicWindFromDir(float speed, float direction);

// A column with the same wind at every level above the ground.
void SetUniformWindProfile1D(double u, double v);
// The wind of the three-dimensional model from the column, without obstacles; once before the main loop.
void InitWindField3D();
// Gives the closed faces a share of the column's wind, so that obstacles come into the flow step by step.
void SetObstaclePorosity(double factor);

void CalcCellCentreVelocities();
LargestChange FindMaxDivergence();  // of the wind on the faces within the borders, 1/s

}  // namespace quorvel
