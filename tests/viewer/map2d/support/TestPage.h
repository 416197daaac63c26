#pragma once

#include <QImage>
#include <initializer_list>

#include "tests/viewer/base/GridRows.h"
#include "viewer/map2d/layers/DataLayer.h"
#include "viewer/map2d/page/PageCanvas.h"

namespace quorvel {

// A page with a grid of 5 x 3 cells of 1 m, each 100 page units wide, and the two layers that the others stand on.
// Entry n of its palette is the colour (n, 2n, 100).
struct TestPage {
  TestPage() {
    layout.ResetMapLayout(MapGridsX, MapGridsY, 1, 1);
    layout.Scalemode = 0;
    layout.PixelUnitFixed = 100;
    for (int n = 0; n <= 100; ++n) palette.Colors[n] = {n, 2 * n, 100};
    data.Legend.ColorPalette = &palette;
    data.assignedSpeciallayer = &special;
    data.Visible = special.Visible = true;
    Measure();
  }

  static TColor Entry(int n) { return MakeColor(n, 2 * n, 100); }

  void Measure() {
    layout.SetMapHelperGeometry();
    layout.SetupDimensions();
  }

  // On a white page of one pixel for each unit.
  void Draw(const auto& work) {
    picture.fill(Qt::white);
    Measure();
    const PageCanvas page(layout, picture);
    work();
  }

  TColor At(int x, int y) const { return FromRgb(picture.pixel(x, y)); }
  TColor InCell(int i, int j, int dx = 0, int dy = 0) const { return At(layout._xc[i] + dx, layout._yc[j] + dy); }

  // The bounds of all that is not white in a part of the page.
  QRect Ink(const QRect& part) const {
    QRect bounds;
    for (int y = part.top(); y <= part.bottom(); ++y)
      for (int x = part.left(); x <= part.right(); ++x)
        if (At(x, y) != clWhite) bounds |= QRect(x, y, 1, 1);
    return bounds;
  }
  QRect Cell(int i, int j) const { return {layout._xup[i], layout._yup[j], 100, 100}; }

  const bool gridIsSet = (MapGridsX = 5, MapGridsY = 3, true);
  TMapLayout layout;
  TColorpalette palette;
  TDatalayer data{layout};
  TSpeciallayer special{layout};
  QImage picture{MapPageWidth, MapPageHeight, QImage::Format_RGB32};
};

}  // namespace quorvel
