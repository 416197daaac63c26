// Each drawing beside what Qt alone needs for the same picture, on the full page.

#include <benchmark/benchmark.h>

#include <cmath>

#include "viewer/document/VistrelMap.h"
#include "viewer/map2d/layers/Isolines.h"
#include "viewer/map2d/page/PageCanvas.h"

namespace quorvel {
namespace {

// Waves of values and wind, and blocks of houses on a fifth of the cells.
struct Town {
  explicit Town(int cells) {
    MapGridsX = MapGridsY = cells;
    map.SetDefault2DMap(cells, cells, 1, 1);
    map.Speciallayer.legend.SetItems(std::array{TSpecialDefinitions{.ID = 1, .Visible = true}});
    for (int n = 0; n < 20; ++n) map.DataPalette.Colors[n] = {12 * n, 100, 0};
    for (int i = 0; i < cells; ++i) {
      for (int j = 0; j < cells; ++j) {
        const auto wave = static_cast<float>(0.5 + 0.5 * std::sin(i * 20.0 / cells) * std::cos(j * 15.0 / cells));
        for (const int code : {lcData, lcContour, lcVectorX}) map.SetData(code, i, j, wave);
        map.SetData(lcVectorY, i, j, 2 - wave);
        map.SetData(lcSpecial, i, j, i % 45 < 20 && j % 45 < 20);
      }
    }
    map.Vectorlayer.Visible = true;
    map.Contourlayer.IgnoreSpecials = map.Contourlayer.labels.show = false;  // labels are no lines
    layout.SetMapHelperGeometry();
    layout.SetupDimensions();
  }

  void Measure(benchmark::State& state, const auto& draw) {
    PageCanvas canvas(layout, page);
    for (auto _ : state) draw(canvas->Painter());
  }
  void MeasureLines(benchmark::State& state, const QList<QLineF>& lines) {
    Measure(state, [&](QPainter& painter) { painter.drawLines(lines); });
  }

  TVistrelMap map;
  TMapLayout& layout = map.Maplayout;
  QImage page{MapPageWidth, MapPageHeight, QImage::Format_RGB32};
};

void Cells(benchmark::State& state) {
  Town town(1000);
  town.Measure(state, [&](QPainter&) { town.map.Datalayer.DrawLayer(), town.map.Speciallayer.DrawLayer(); });
}

void CellsAsScaledImage(benchmark::State& state) {
  Town town(1000);
  QImage cells(1000, 1000, QImage::Format_RGB32);
  cells.fill(Qt::gray);
  const auto [x1, y1, x2, y2] = town.layout.MapCore;
  const QRect core(x1, y1, x2 - x1, y2 - y1);
  town.Measure(state, [&](QPainter& painter) {
    painter.setRenderHints(QPainter::SmoothPixmapTransform | QPainter::Antialiasing, false);
    painter.drawImage(core, cells);
  });
}

void Contours(benchmark::State& state) {
  Town town(state.range());
  town.Measure(state, [&](QPainter&) { town.map.Contourlayer.DrawLayer(); });
}

void ContoursAsPlainLines(benchmark::State& state) {
  Town town(state.range());
  const int cells = town.layout.x_grids;
  NodeGrid grid{{cells, cells}, {}, {}};
  for (int i = 0; i < cells; ++i) {
    grid.x.push_back(town.layout._xc[i]);
    grid.y.push_back(town.layout._yc[i]);
    for (int j = 0; j < cells; ++j) grid.values(i, j) = town.map.Contourlayer.Data(i, j);
  }
  QList<QLineF> lines;
  TraceIsolines(grid, town.map.Contourlayer.legend.Levels(), [&](const IsolinePiece& piece) { lines += piece.line; });
  town.MeasureLines(state, lines);
}

void Arrows(benchmark::State& state) {
  Town town(200);
  town.Measure(state, [&](QPainter&) { town.map.Vectorlayer.DrawLayer(); });
}

void ArrowsAsPlainLines(benchmark::State& state) {
  Town town(200);
  const TVectorlayer& wind = town.map.Vectorlayer;
  QList<QLineF> lines;
  for (int j = 0; j < 200; ++j) {
    for (int i = 0; i < 200; ++i) {
      const QPointF start(town.layout._xc[i], town.layout._yc[j]);
      const QLineF shaft(start, start + QPointF(wind.Data(i, j), -wind.Data2(i, j)) / wind.Legend.scaling);
      lines += shaft;
      for (const int turn : {135, -135})
        lines += QLineF::fromPolar(std::hypot(4, 4), shaft.angle() + turn).translated(shaft.p2());
    }
  }
  town.MeasureLines(state, lines);
}

BENCHMARK(Cells)->Unit(benchmark::kMillisecond);
BENCHMARK(CellsAsScaledImage)->Unit(benchmark::kMillisecond);
BENCHMARK(Contours)->Arg(200)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(ContoursAsPlainLines)->Arg(200)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK(Arrows)->Unit(benchmark::kMillisecond);
BENCHMARK(ArrowsAsPlainLines)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace quorvel
