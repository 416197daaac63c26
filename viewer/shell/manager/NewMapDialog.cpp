#include "viewer/shell/manager/NewMap.h"
#include "windows/Form.h"

namespace quorvel {

TDlgNewVSMMap::NewMapDialogResult TDlgNewVSMMap::Execute() {
  int x2D = 100, y2D = 100, x3D = 50, y3D = 50, z3D = 20;
  float dx = 1, dy = 1;
  bool sampleData = false;
  NewMapDialogResult result = NothingCreated;

  Form form;
  Dialog dialog("TDlgNewVSMMap", "New VISTREL Map");
  const auto createButton = [&](const char* name, const char* caption, const char* icon, NewMapDialogResult kind) {
    const auto create = [&, kind] {
      form.Store();
      if (kind == Created2D)
        CreateNew2DMap(x2D, y2D, dx, dy);
      else
        CreateNew3DMap(x3D, y3D, z3D);
      if (kind == Created2D && sampleData) FillSampleData();
      result = kind;
      dialog.accept();
    };
    return Row({Spring(), Button(Command(name, caption, icon, create))});
  };
  const Items page2D{Lines({{"Number of grids, x and y:", form.Whole("e_xgrids2d", x2D), form.Whole("e_ygrids2D", y2D)},
                            {"Grid size (m), x and y:", form.Real("e_deltaX", dx, 2), form.Real("e_DeltaY", dy, 2)},
                            {form.Check("cb_sampledata", "Fill new map with sample data", sampleData)}}),
                     Spring(), createButton("btNew2DMap", "Create 2D Map...", "map", Created2D)};
  const Items page3D{Lines({{"Number of grids in x:", form.Whole("e_xgrids3D", x3D)},
                            {"Number of grids in y:", form.Whole("E_ygrids3D", y3D)},
                            {"Number of grids in z:", form.Whole("E_zgrids3D", z3D)}}),
                     Spring(), createButton("btNew3DMap", "Create 3D Map...", "box", Created3D)};
  dialog.SetContent({Tabs("pages", {{"2D Map", Padded(Stack(page2D))}, {"3D Map", Padded(Stack(page3D))}})},
                    {.ok = NoButton});
  form.Fill();
  dialog.Run();
  return result;
}

}  // namespace quorvel
