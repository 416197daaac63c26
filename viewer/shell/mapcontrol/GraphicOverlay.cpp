#include "viewer/shell/mapcontrol/GraphicOverlay.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/map2d/metafile/MetafilePicture.h"

namespace quorvel {
namespace {

std::string Proportions(int width, int height, const char* unit) {
  const std::string ratio = height != 0 ? FixedText(double(width) / height, 2) : "-";
  return IntText(width) + " x " + IntText(height) + unit + "(1:" + ratio + ")";
}

}  // namespace

void LinkOverlay(TWMFlayer& overlay, const std::string& name) {
  if (name.empty()) return;
  for (const std::string& neighbour : {overlay.WMFName, MapFileName}) {
    const std::string file = PathInFolder(FolderOf(neighbour), name);
    if (!FileExists(file)) continue;
    overlay.AssignWMFFile(ExistingPath(file));
    overlay.Visible = true;
    return;
  }
}

void UnlinkOverlay(TWMFlayer& overlay) {
  overlay.DeleteWMFFile();
  overlay.Visible = false;
}

OverlayAspect ShowWMFAspect(const TWMFlayer& overlay) {
  const TMapLayout& layout = overlay.Layout;
  const std::string map =
      layout.y_grids > 0 ? Proportions(layout.x_grids, layout.y_grids, " Points ") : "<No Data Layer>";
  if (!overlay.WMFpresent || !overlay.overlayWMF) return {map, "<No Grafic File>", ""};
  const QSize size = overlay.overlayWMF->Size();
  return {map, "Orginal: " + Proportions(size.width(), size.height(), " Pixel   "),
          "Corrected: " + Proportions(size.width() + overlay.wmf_left + overlay.wmf_right,
                                      size.height() + overlay.wmf_top + overlay.wmf_bottom, " Pixel   ")};
}

}  // namespace quorvel
