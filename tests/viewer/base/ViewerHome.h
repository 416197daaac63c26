#pragma once

#include "common/system/Files.h"
#include "tests/common/TemporaryFolder.h"
#include "viewer/base/ViewerGlobals.h"

namespace quorvel {

// An empty installation of the viewer for one test, with all shared values at their start.
class ViewerHome : public TemporaryFolder {
 public:
  ViewerHome() {
    SetViewerHome(Path());
    for (const auto& folder : {SpecialsDir, PalettesDir, ColorsDir + "/collections"}) CreateFolder(folder);
  }
};

}  // namespace quorvel
