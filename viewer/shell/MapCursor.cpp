#include "viewer/shell/MapCursor.h"

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "common/text/TypedNumbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/ExtractConnection.h"

namespace quorvel {
namespace {

constexpr const char* NoData = "No Data";

}  // namespace

void MapCursor::MoveTo(QPoint position) {
  if (map_.is3DMode) return;
  if (EditingGrid)
    return MainWindow().SetStatus("You are in editing mode for grid point (" + ShownCell(*CursorCell) + ")",
                                  wmEditGrid);
  if (!map_.Maplayout.isinMapCore(position.x(), position.y())) return Leave();
  const auto [i, j] = map_.Maplayout.FindGridbyPixel(position.x(), position.y());
  if (i < 0) return;
  CursorCell = QPoint(i, j);
  ReadOut();
  if (TogglingMask)
    MainWindow().SetStatus("You are in set/unset mask mode. Left button to set or remove mask points", wmToggleMask);
  else
    MainWindow().SetStatus(StatusText(), wmShowGridData);
}

void MapCursor::Leave() {
  if (EditingGrid || !CursorCell) return;
  CursorCell.reset();
  kooGrid = "(not in map)";
  kooReal.clear();
  Values = Units = {};
  MainWindow().SetStatus("", wmIdle);
}

void MapCursor::Refresh() {
  if (!CursorCell) return;
  if (map_.is3DMode || CursorCell->x() >= map_.Maplayout.x_grids || CursorCell->y() >= map_.Maplayout.y_grids)
    Gonoediting();
  else if (!EditingGrid)
    ReadOut();
}

void MapCursor::ReadOut() {
  const TMapLayout& layout = map_.Maplayout;
  kooGrid = "Grid: " + ShownCell(*CursorCell);
  kooReal = "Real: " + FixedText(layout.XAxisStyle.Origin + layout.DistOrigin_xm[CursorCell->x()], 2) + "," +
            FixedText(layout.YAxisStyle.Origin + layout.DistOrigin_ym[CursorCell->y()], 2);
  for (int n = 0; n < ValueCount; ++n) {
    const float value = ValueAt(Value(n), *CursorCell);
    Values[n] = value == NoDataID(Value(n)) ? NoData : FixedText(value, 5);
  }
  Units = {
      map_.Datalayer.Legend.nameDataUnit,    map_.Speciallayer.legend.QuerySpecialName(ValueAt(Special, *CursorCell)),
      map_.Vectorlayer.Legend.nameDataUnit,  map_.Vectorlayer.Legend.nameDataUnit,
      map_.Contourlayer.legend.nameDataUnit, map_.Symbollayer.legend.nameDataUnit};
}

std::string MapCursor::StatusText() const {
  std::string text = kooGrid + ":";
  text += " Data:" + Values[Data] + " " + Units[Data];
  text += " Special: " + Values[Special] + " (" + Units[Special] + ")";
  text += " Vector: " + Values[VectorU] + "," + Values[VectorV] + " " + Units[VectorU];
  return text + " Contour: " + Values[Contour] + " " + Units[Contour];
}

std::optional<QRect> MapCursor::CellRectangle() const {
  if (!CursorCell) return {};
  const TMapLayout& layout = map_.Maplayout;
  const int i = CursorCell->x(), j = CursorCell->y();
  return QRect(layout._xup[i], layout._yup[j], RoundToWhole(layout.xspacing[i] * layout.pixel_XUnit),
               RoundToWhole(layout.yspacing[j] * layout.Pixel_Yunit));
}

void MapCursor::GoEditing() {
  if (!CursorCell) return;
  EditingGrid = true;
  MoveTo({});
}

void MapCursor::Gonoediting() {
  EditingGrid = false;
  Leave();
}

void MapCursor::ApplyEditing(const Texts& typed) {
  if (!EditingGrid) return;
  for (int n = 0; n < ValueCount; ++n) {
    if (typed[n] == Values[n]) continue;
    const auto noData = EqualsIgnoringCase(Trim(typed[n]), NoData) ? NoDataID(Value(n)) : std::nullopt;
    ValueAt(Value(n), *CursorCell) = noData.value_or(TypedFloat(typed[n]));
    MapChanged = true;
  }
  Gonoediting();
  MainWindow().Redrawmap();
}

void MapCursor::ToggleMaskPoint() {
  if (!CursorCell || !TogglingMask || EditingGrid) return;
  auto& marked = map_.Speciallayer.Mask(CursorCell->x(), CursorCell->y());
  marked = !marked;
  MapChanged = true;
  MainWindow().Redrawmap();
}

// A marker beyond the other one turns the window over, so that it never becomes empty.
void MapCursor::SetUpperLeftMarker() {
  const auto area = map_.Maplayout.PlotArea;
  if (CursorCell) SetWindow(CursorCell->x(), CursorCell->y(), area.x2, area.y2);
}

void MapCursor::SetLowerRightMarker() {
  const auto area = map_.Maplayout.PlotArea;
  if (CursorCell) SetWindow(area.x1, area.y1, CursorCell->x(), CursorCell->y());
}

void MapCursor::ClearMarkers() { SetWindow(0, 0, map_.Maplayout.x_grids - 1, map_.Maplayout.y_grids - 1); }

void MapCursor::SetWindow(int x1, int y1, int x2, int y2) {
  map_.Maplayout.PlotArea = Upright({x1, y1, x2, y2});
  MapChanged = true;
  MainWindow().CopySettingstoGUI();
  MainWindow().Redrawmap();
}

std::string MapCursor::EditCaption() const { return "Edit map grid " + ShownCell(CursorCell.value()) + "..."; }

std::string MapCursor::ExploreCaption() const {
  if (!ExtractConnection.isAlive) return " Cannot Explore grid (No Live! connection)";
  const TExtractOptions& used = ExtractConnection.UsedExtractOptions;
  const std::string cut = CutText(used);
  if (cut.empty()) return "Explore ";
  const std::string across = used.ExtractType == etCutYZ ? "j=" : "i=";
  const std::string upwards = used.ExtractType == etCutXZ || used.ExtractType == etCutYZ ? "k=" : "j=";
  const QPoint cell = CursorCell.value();
  return "Explore grid " + across + IntText(cell.x()) + ", " + upwards + IntText(map_.Maplayout.FlipRow(cell.y())) +
         " [" + cut + "]";
}

void MapCursor::ExploreGrid() const {
  if (CursorCell) MainWindow().ExploreGrid(CursorCell->x(), map_.Maplayout.FlipRow(CursorCell->y()), 0, 0);
}

std::string MapCursor::ShownCell(QPoint cell) const {
  return IntText(cell.x()) + "," + IntText(map_.Maplayout.FlipRow(cell.y()));
}

float& MapCursor::ValueAt(Value value, QPoint cell) const {
  return (*map_.Grid2D(lcData + int(value)))(cell.x(), cell.y());
}

std::optional<float> MapCursor::NoDataID(Value value) const {
  if (value == Data) return map_.Datalayer.Legend.NoDataID;
  if (value == Symbol) return map_.Symbollayer.legend.NoDataID;
  return {};
}

}  // namespace quorvel
