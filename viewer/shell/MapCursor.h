#pragma once

#include <QPoint>
#include <QRect>
#include <array>
#include <optional>
#include <string>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

// The cell of a 2D map under the mouse: its read-out, the editing of its values, its mask point and the markers of the
// display window. Positions are in page units.
class MapCursor {
 public:
  enum Value { Data, Special, VectorU, VectorV, Contour, Symbol, ValueCount };  // in the order of LayerCode
  using Texts = std::array<std::string, ValueCount>;

  explicit MapCursor(TVistrelMap& map) : map_(map) {}

  void MoveTo(QPoint position);  // also writes the status line
  void Leave();
  void Refresh();  // after a change of the map, which may no longer have the cell
  std::optional<QRect> CellRectangle() const;

  // While a cell is edited, cursor and read-out stay with it.
  void GoEditing();
  void Gonoediting();
  void ApplyEditing(const Texts& typed);  // stores the values whose text differs from the read-out

  void ToggleMaskPoint();
  void SetUpperLeftMarker();
  void SetLowerRightMarker();
  void ClearMarkers();

  // The captions of the map's menu.
  std::string EditCaption() const;
  std::string ExploreCaption() const;
  void ExploreGrid() const;

  std::optional<QPoint> CursorCell;  // i and j; none outside the map
  bool EditingGrid = false;
  bool TogglingMask = false;

  std::string kooGrid = "(not in map)", kooReal;
  Texts Values;
  Texts Units;  // for the special layer, the name of its value

 private:
  void ReadOut();
  void SetWindow(int x1, int y1, int x2, int y2);
  std::string StatusText() const;
  std::string ShownCell(QPoint cell) const;
  float& ValueAt(Value value, QPoint cell) const;
  std::optional<float> NoDataID(Value value) const;

  TVistrelMap& map_;
};

}  // namespace quorvel
