#pragma once

#include <QtWidgets>
#include <functional>
#include <string>

#include "viewer/map2d/palette/Palette.h"
#include "viewer/results/filemap/Datafilemap.h"

namespace quorvel {

// Draws a file map, a block of two rows of hours for each day, and turns clicks into its selection and time series.
class TDatafilemapGraphics : public QWidget {
 public:
  explicit TDatafilemapGraphics(Tdatafilemap& map);

  QLabel *Selectionlabel = nullptr, *StartSeriesLabel = nullptr, *EndSeriesLabel = nullptr;
  std::function<void()> OnChange = [] {};  // by the user
  std::function<void(TtimeSlice)> OnDoubleClick = [](TtimeSlice) {};

  void PlotFilemap();  // after every change of the map from outside

  static QRect BoxOf(TtimeSlice slice, int resolution);
  TtimeSlice SliceAt(QPoint point) const;  // where boxes overlap, one with a file

 private:
  void paintEvent(QPaintEvent*) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseDoubleClickEvent(QMouseEvent* event) override;

  void Plotday(QPainter& painter, int day) const;
  void PlotTimeSlice(QPainter& painter, TtimeSlice slice) const;
  QColor FileColour(bool highlighted) const;
  void UpdateLabels();
  void OpenMenu(QPoint position);
  QAction* AddMenuItem(const char* name, const char* caption, std::function<void()> work);

  Tdatafilemap& DFM;
  TColorpalette Colorpalette;  // an entry for each content
  TtimeSlice thisSelection;    // under the last press
  QMenu* mnPopUp;
  QAction *mn_ClearSeries, *mn_SetSeriesMax, *mn_SetSeriesStart, *mn_SetSeriesEnd;
};

}  // namespace quorvel
