#include "viewer/shell/tools/CutToWindow.h"

#include <numeric>

#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/document/VistrelMap.h"
#include "windows/Dialog.h"

namespace quorvel {

namespace {

constexpr int AnimationSteps = 50;

TMapRect WithinMap(TMapRect region) {
  const auto column = [](int x) { return std::clamp(x, 0, GlobalMap->Maplayout.x_grids - 1); };
  const auto row = [](int y) { return std::clamp(y, 0, GlobalMap->Maplayout.y_grids - 1); };
  return Upright({column(region.x1), row(region.y1), column(region.x2), row(region.y2)});
}

template <class T>
void CutGrid(Field2<T>& grid, TMapRect window) {
  Field2<T> cut(window.x2 - window.x1 + 2, window.y2 - window.y1 + 2);
  for (int i = window.x1; i <= std::min(window.x2, grid.SizeI() - 1); ++i)
    for (int j = window.y1; j <= std::min(window.y2, grid.SizeJ() - 1); ++j)
      cut(i - window.x1, j - window.y1) = grid(i, j);
  grid = std::move(cut);
}

void DropFirst(auto& entries, int count) { entries.erase(entries.begin(), entries.begin() + count); }

float Extent(const std::vector<float>& spacings, int first, int end) {
  return static_cast<float>(std::accumulate(spacings.begin() + first, spacings.begin() + end, 0.0));
}

void CutLayout(TMapLayout& layout, TMapRect window) {
  layout.XAxisStyle.Origin += Extent(layout.xspacing, 0, window.x1);
  layout.YAxisStyle.Origin += layout.OriginAtTop ? Extent(layout.yspacing, 0, window.y1)
                                                 : Extent(layout.yspacing, window.y2 + 1, layout.y_grids);
  DropFirst(layout.xspacing, window.x1);
  DropFirst(layout.xlabels, window.x1);
  DropFirst(layout.yspacing, window.y1);
  DropFirst(layout.ylabels, window.y1);
  layout.x_grids = MapGridsX = window.x2 - window.x1 + 1;
  layout.y_grids = MapGridsY = window.y2 - window.y1 + 1;
  layout.PlotArea = layout.WholeGrid();
}

}  // namespace

void TdlgCut2window::DoCutMap(TMapRect region) {
  const TMapRect window = WithinMap(region);
  for (int code = lcData; code <= lcHelper2; ++code) CutGrid(*GlobalMap->Grid2D(code), window);
  Field2<float>& memory = GlobalMap->Templayer;
  const bool isOfMap = memory.SizeI() == MapGridsX && memory.SizeJ() == MapGridsY;  // else of another, or cut already
  if (isOfMap) CutGrid(memory, window);
  CutGrid(GlobalMap->Speciallayer.Mask, window);
  CutLayout(GlobalMap->Maplayout, window);
  if (isOfMap) memory.Resize(MapGridsX, MapGridsY);
  ExtractConnection.Cells.left += window.x1;
  ExtractConnection.Cells.top += window.y1;
  GlobalMap->SizeArrays();
  MapChanged = true;
}

void TdlgCut2window::DoCutMapAnimation() {
  const TMapLayout& layout = GlobalMap->Maplayout;
  const TMapRect whole = layout.WholeGrid(), goal = WithinMap(layout.PlotArea);
  TMapRect reached = whole;  // in the cells of the map as it was
  for (int step = 1; step <= AnimationSteps; ++step) {
    const auto towards = [&](int TMapRect::*side) {
      return whole.*side + (goal.*side - whole.*side) * step / AnimationSteps;
    };
    const TMapRect next{towards(&TMapRect::x1), towards(&TMapRect::y1), towards(&TMapRect::x2), towards(&TMapRect::y2)};
    DoCutMap({next.x1 - reached.x1, next.y1 - reached.y1, next.x2 - reached.x1, next.y2 - reached.y1});
    reached = next;
    MainWindow().Redrawmap();
    QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
  }
}

bool TdlgCut2window::execute() {
  const TMapRect window = WithinMap(GlobalMap->Maplayout.PlotArea);
  const QString corners = QString("[%1,%2] - [%3,%4]").arg(window.x1).arg(window.y1).arg(window.x2).arg(window.y2);
  Dialog dialog("TdlgCut2window", "Cut to view window");
  dialog.SetContent({Label("", "This operation will delete all data outside the actual map view window."),
                     Lines({{"Do you want to proceed?"}, {Row({"Selected Window:", Label("l_window", corners)})}})},
                    {.ok = {"btCut", "Yes, cut data"}, .cancel = {"btExit", "No, exit"}});
  dialog.findChild<QPushButton*>("btExit")->setDefault(true);
  dialog.findChild<QPushButton*>("btExit")->setFocus();
  if (!dialog.Run()) return false;
  DoCutMap(window);
  return true;
}

}  // namespace quorvel
