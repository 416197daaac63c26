#pragma once

namespace quorvel {

// Borders of the predicted wind, each after the predictor of its component.
void SetLateralBoundaryU();
void SetLateralBoundaryV();
void SetLateralBoundaryW();

// Borders of the corrected wind on the faces: from the nesting or, without one, by inflow and outflow.
void SetNestedBoundaryUVW();
void SetOutflowBoundaryU();
void SetOutflowBoundaryV();
void SetOutflowBoundaryW();

}  // namespace quorvel
