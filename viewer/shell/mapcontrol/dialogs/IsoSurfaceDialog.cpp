#include "viewer/shell/mapcontrol/dialogs/IsoSurfaceDialog.h"

#include "viewer/shell/mapcontrol/dialogs/AtMouse.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"

namespace quorvel {

bool TDlgSetIsoSurface3D::execute(TIsosurface& level) {
  auto* percent = Label("l_alpha3D");
  Form form;
  const Items content{
      RollOut("Data value and Name", {{"Data value for this surface:", form.Real("e_ID", level.levelValue, 3)},
                                      {"Label:", form.Text("e_name", level.levelName, MaxIsoLevelName)}}),
      RollOut("Drawing style 3D maps",
              {{"Color:", form.Colour("col_IsoSurface", level.color)},
               {"Transparency:", form.Slider("tb_Alpha", Scaled(level.transparency, 100), 0, 100, percent), percent},
               {form.Check("cb_Drawoutline", "Draw as wireframe", level.showMesh)}})};
  return RunAboveMouse(form, "TDlgSetIsoSurface3D", "Define Isosurface level", content);
}

}  // namespace quorvel
