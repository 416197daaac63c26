#include "viewer/base/ViewerGlobals.h"

#include "common/workspace/Installation.h"
#include "viewer/base/ViewerSettings.h"

namespace quorvel {

void SetViewerHome(const std::string& installRoot) {
  ViewerTitle = "VISTREL " + GetVersionText();
  HomeDir = MapsDir = DataDir1 = DataDir2 = installRoot;
  SysDir = HomeDir + "/sys.vistrel";
  SpecialsDir = SysDir + "/specials";
  ColorsDir = HomeDir + "/sys.colors";
  PalettesDir = ColorsDir + "/palettes";
  ColorCollectionFile = ColorsDir + "/collections/colorcollection.COLX";
  MapFileName = NewMapFileName;
  MapChanged = MapShown = MovieRendering3D = false;
  SimSLDXFile = SimSLDXName = "";
  GlobalSettings = {};
}

}  // namespace quorvel
