#pragma once

#include "common/system/Field.h"
#include "common/system/Hypot.h"
#include "kernel/model/Revision.h"
#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// The wind of the three-dimensional flow. Others only read, unless they are named here.

// Wind through the lower x, y and z face of each cell, m/s; the upper faces of the last cells lie at NX + 1, NY + 1
// and NZ + 1. Written by the flow step.
extern Field3<double> UFace, VFace, WFace;

// Wind at the cell centres, m/s. Within a flow step the three fields hold the predicted wind on the faces instead,
// laid out as UFace, VFace and WFace: from the momentum predictors up to the end of the pressure correction.
extern Field3<double> UWind, VWind, WWind;

// Of all winds, their strain and their rotation. Raised by CalcDeformation, with which every change of them ends.
extern Revision WindRevision;

extern Field3<double> PressurePert;  // pressure perturbation of the last flow step, Pa

// Strain and rotation of the wind, written by CalcDeformation. The turbulence model takes its shear production
// from them.
extern Field3<double> Deformation;   // squared strain rate, 1/s²
extern Field3<double> StrainRate;    // its root, 1/s
extern Field3<double> RotationRate;  // 1/s, by turbulence model version

// Wind at the top of the column in the frame of the grid, m/s. Also written by the forcing and the nesting.
extern double UGeostrophic, VGeostrophic;

// Borders where the wind enters and leaves: i is 1 or NX, j is 1 or NY; 0 = the wind has no such component.
// Written by SetInflowOutflowBorders.
extern int InflowI, OutflowI, InflowJ, OutflowJ;

// Results of the last flow step.
extern double MaxDivergence;                       // 1/s
extern double MaxChangeU, MaxChangeV, MaxChangeW;  // largest change on a face, m/s
extern int SorIterations;                          // sweeps of the pressure solver

extern double SorTolerance;    // largest divergence that a pressure solve leaves, 1/s. By the solver and InitFlow3D
extern double AdjustmentTime;  // length of the initial flow adjustment, s. Written by SetFlowAdjustmentTime
extern double FlowTimeTotal;   // model time covered by flow steps, s. Written by the run control
extern bool QuietMode;         // a wind-sector analysis runs: few log lines. Written by the run control

// Sizes the fields from the allocation sizes.
void AllocFlowFields();
// Puts fields and values to their start, for a new run.
void ResetFlowFields();

// Where the wind enters and leaves, from the wind at the model top.
void SetInflowOutflowBorders(double u, double v);

// The speed of the wind at the centre of a cell, and that from the winds through its three lower faces, m/s.
inline double WindSpeedAtCell(int i, int j, int k) { return Hypot3D(UWind(i, j, k), VWind(i, j, k), WWind(i, j, k)); }

}  // namespace quorvel
