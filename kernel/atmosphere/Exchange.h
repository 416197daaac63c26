#pragma once

namespace quorvel {

// Exchange coefficients from the state of the turbulence.

// The column: neutral start, and one update in its steps. Returns the largest change of Km1D, m²/s.
void InitK1DNeutral();
double UpdateExchange1D();

// The steps of that update.
void CalcRichardson1D();
void CalcKm1DMixingLength();  // mixing length and the limit of Km1D
double CalcKm1DFromTKE();     // returns the largest change
void CalcKh1D();
void CalcKE1D();
void CalcKEps1D();

// The fields: start from the column, and the update after every change of the turbulence, with the column (or the
// nesting), the walls and the surfaces.
void CopyExchange1DTo3D();
void UpdateExchange3D();

// Renews the coefficients of all wall elements.
void CalcWallExchange();

// Fills MixingLength for the output.
void CalcMixingLength3D();

}  // namespace quorvel
