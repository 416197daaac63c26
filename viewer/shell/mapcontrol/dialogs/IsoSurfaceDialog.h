#pragma once

#include "viewer/scene3d/layers/IsoSurfaceLegend.h"

namespace quorvel {

// Edits one level of the iso-surface layer. True after "OK".
struct TDlgSetIsoSurface3D {
  static bool execute(TIsosurface& level);
};

}  // namespace quorvel
