#pragma once

#include "common/system/Field.h"
#include "kernel/model/Revision.h"
#include "kernel/model/grid/GridCell.h"

namespace quorvel {

// Temperature, humidity and turbulence of the air. Temperatures are potential temperatures in K, humidities specific
// humidities in g/kg. Level 0 of a column holds its surface value.

extern Field3<double> PotTemp;       // K; solid cells: indoor air. Written by the temperature update, by the surface
                                     // temperatures of the soil (level 0) and by the buildings (their rooms)
extern Field3<double> SpecHumField;  // g/kg. Written by the humidity update and, at level 0, by the soil
extern Field3<double> TKEField;      // turbulent kinetic energy E, m²/s². Written by the turbulence update
extern Field3<double> DissipationField;  // dissipation of E, m²/s³. Written by the turbulence update

// Written by the exchange update. Solid cells hold 0; level 0 of the vertical ones is the exchange of the surface.
extern Field3<double> KmVert, KmHor;  // exchange coefficient of momentum, E and its dissipation, m²/s
extern Field3<double> KhVert;         // and of heat and vapour, in every direction: KhPerKm times Km
extern Revision ExchangeRevision;     // of these

extern Field3<double> Ri3D;             // gradient Richardson number. Written by CalcRichardson3D for the output
extern Field3<double> MixingLength;     // m. Written by CalcMixingLength3D for the output
extern Field3<double> LwDivHeating;     // long-wave heating, K/s. Written by the temperature update
extern Field3<double> PotTempAtOutput;  // PotTemp at the last snapshot. Written by SaveTSnapshot
extern float TSnapshotTime;             // model time of that, s

// Mean surface values, the bottom of the one-dimensional column. Written by the column initialisations, by the
// temperature and the humidity update and by the wind-sector analysis.
extern double TSurfRef;   // K
extern double QSurfMean;  // g/kg

// A surface or wall temperature below the limit is invalid and becomes the reset value, K. Written by the temperature
// update.
extern double SurfTLowerLimit, SurfTResetValue;

// Largest change of a cell in the last step. Written by the update of each; MaxDeltaKm also by the turbulence iteration
// of the run control.
extern double MaxDeltaT;                        // K
extern double MaxDeltaQ;                        // g/kg
extern double MaxDeltaE, MaxDeltaEps;           // m²/s², m²/s³
extern double MaxDeltaKm;                       // m²/s; -1 = no air cell
extern int MaxDeltaEI, MaxDeltaEJ, MaxDeltaEK;  // the cell with the largest change
extern int MaxDeltaEpsI, MaxDeltaEpsJ, MaxDeltaEpsK;

// Sizes the fields from the allocation sizes; contents stay.
void AllocateAirFields();
// Puts all values back to their start, for a new run.
void ResetAirFields();

double GetTAtCell(const tGridCell& cell);  // K

double GetQAtCell(const tGridCell& cell);  // g/kg

}  // namespace quorvel
