#pragma once

namespace quorvel {

// Exchange coefficients from the state of the turbulence.

// The column: neutral start of Km1D and Kh1D; what follows from Km1D; the update of everything after a change of the
// turbulence, which returns the largest change of Km1D, m²/s.
void InitK1DNeutral();
void CalcKh1D();
void CalcKE1D();
void CalcKEps1D();
double UpdateExchange1D();

// The fields: start from the column, and the update after every change of the turbulence, with the column (or the
// nesting), the walls and the surfaces.
void CopyExchange1DTo3D();
void UpdateExchange3D();

// Renews the coefficients of all wall elements.
void CalcWallExchange();

// Fill Ri3D and MixingLength for the output.
void CalcRichardson3D();
void CalcMixingLength3D();

}  // namespace quorvel
