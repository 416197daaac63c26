#include <algorithm>
#include <cmath>

#include "kernel/databases/Plant3DDatabase.h"

namespace quorvel {

namespace {

struct Span {
  float from, to;
};

bool Within(Span inner, Span outer) { return inner.from >= outer.from && inner.to <= outer.to; }

// The n-th of equal cells along a horizontal axis that has the stem in its middle.
Span CellAround(int n, int cells, double size) {
  const double start = cells * size / 2;
  return {static_cast<float>(n * size - start), static_cast<float>((n + 1) * size - start)};
}

// Leaf area density of a plant on cells of half its own size.
class FineLeaves {
 public:
  explicit FineLeaves(const tPlant3DDataRec& plant)
      : plant_(plant), size_(plant.Cellsize / 2.0), layers_(2 * plant.zCells) {}

  // For each column of the model along x or y, the rows of cells that lie wholly in it.
  std::vector<std::vector<int>> RowsWithin(int columns, float columnSize) const {
    // An extra row puts the cells of a model with half a metre's spacing on those of the plant.
    const int fineRows = 2 * plant_.xyCells + (columnSize == 0.5f ? 1 : 0);
    std::vector<std::vector<int>> rows(columns);
    for (int column = 0; column < columns; ++column)
      for (int p = 0; p < fineRows; ++p)
        if (Within(CellAround(p, fineRows, size_), CellAround(column, columns, columnSize))) rows[column].push_back(p);
    return rows;
  }

  // The layers of cells that lie wholly in a layer of the model, or around it when that is a thin one.
  std::vector<int> LayersFor(Span layer) const {
    std::vector<int> layers;
    for (int r = 0; r < layers_; ++r) {
      const Span fine{static_cast<float>(r * size_), static_cast<float>((r + 1) * size_)};
      const bool around =
          layer.from > static_cast<float>(fine.from - size_) && layer.to < static_cast<float>(fine.to + size_);
      if (Within(fine, layer) || around) layers.push_back(r);
    }
    return layers;
  }

  float At(int p, int q, int r) const {
    const int x = p / 2, y = q / 2;
    return x < plant_.xyCells && y < plant_.xyCells ? plant_.LADMatrix(x, y, r / 2) : 0;
  }

 private:
  const tPlant3DDataRec& plant_;
  double size_;
  int layers_;
};

// Mean density of the cells with leaves, where at least a quarter of the cells has some.
float MeanOfLeaves(const FineLeaves& leaves, const std::vector<int>& p, const std::vector<int>& q,
                   const std::vector<int>& r) {
  double sum = 0;
  int withLeaves = 0;
  for (const int x : p)
    for (const int y : q)
      for (const int z : r)
        if (const float density = leaves.At(x, y, z); density != 0) {
          sum += density;
          ++withLeaves;
        }
  const double cells = static_cast<double>(p.size() * q.size() * r.size());
  return withLeaves / (cells + 1e-7) > 0.249 ? static_cast<float>(sum / withLeaves) : 0;
}

// Density of the plant's own cell that holds a point; x and y count from the stem, z from the foot.
float DensityAt(const tPlant3DDataRec& plant, double x, double y, double z) {
  if (plant.zCells == 0) return 0;
  const auto cell = [&](double position) { return static_cast<int>(std::floor(position / plant.Cellsize)); };
  const double halfWidth = plant.xyCells * plant.Cellsize / 2.0;
  const int i = cell(x + halfWidth), j = cell(y + halfWidth), k = cell(z);
  const bool inside = i >= 0 && i < plant.xyCells && j >= 0 && j < plant.xyCells && k >= 0 && k < plant.zCells;
  return inside ? plant.LADMatrix(i, j, k) : 0;
}

}  // namespace

float TCustom3DPlantGeometry::GetLAD(int i, int j, int k) const {
  const bool inside = i >= 0 && i < xyCells[0] && j >= 0 && j < xyCells[1] && k >= 0 && k < zCells;
  return inside ? LADMatrix(i, j, k) : 0;
}

TCustom3DPlantGeometry tPlant3DDB::ProjectToCustomGeometry(int aIndex, const std::array<float, 2>& target_dxy,
                                                           const std::vector<float>& target_dz) const {
  const tPlant3DDataRec& plant = Data[aIndex];
  TCustom3DPlantGeometry projected;
  projected.sourceIndex = aIndex;
  projected.cellsizexy = target_dxy;

  std::vector<Span> layers;
  for (const float thickness : target_dz) {
    const float bottom = layers.empty() ? 0 : layers.back().to;
    layers.push_back({bottom, bottom + thickness});
    projected.myz_bottom.push_back(layers.back().from);
    projected.myz_top.push_back(layers.back().to);
  }
  const float height = plant.zCells * plant.Cellsize;
  const auto below = std::count_if(layers.begin(), layers.end(), [&](Span each) { return each.to < height; });
  projected.zCells = static_cast<int>(std::min<std::size_t>(below + 1, layers.size()));
  const FineLeaves leaves(plant);
  std::array<std::vector<std::vector<int>>, 2> rows;
  for (const int axis : {0, 1}) {
    const int columns = static_cast<int>(std::ceil(double(plant.xyCells) * plant.Cellsize / target_dxy[axis]));
    projected.xyCells[axis] = columns + (columns % 2 == 0 ? 1 : 0);
    rows[axis] = leaves.RowsWithin(projected.xyCells[axis], target_dxy[axis]);
  }
  const auto centre = [&](int axis, int column) {
    return (column + 0.5 - projected.xyCells[axis] / 2.0) * target_dxy[axis];
  };
  projected.LADMatrix.Resize(projected.xyCells[0], projected.xyCells[1], projected.zCells);

  for (int k = 0; k < projected.zCells; ++k) {
    const std::vector<int> fineLayers = leaves.LayersFor(layers[k]);
    const double middle = (layers[k].from + layers[k].to) / 2.0;
    for (int x = 0; x < projected.xyCells[0]; ++x)
      for (int y = 0; y < projected.xyCells[1]; ++y) {
        // Columns narrower than the plant's cells may hold none of them whole.
        const bool tooSmall = rows[0][x].empty() || rows[1][y].empty() || fineLayers.empty();
        projected.LADMatrix(x, y, k) = tooSmall ? DensityAt(plant, centre(0, x), centre(1, y), middle)
                                                : MeanOfLeaves(leaves, rows[0][x], rows[1][y], fineLayers);
      }
  }
  return projected;
}

double tPlant3DDB::LeafAreaBelow(int aIndex, double height) const {
  const tPlant3DDataRec& plant = Data[aIndex];
  const double size = plant.Cellsize;
  double area = 0;
  for (int k = 0; k < plant.zCells && k * size < height; ++k) {
    const double volume = size * size * std::min(size, height - k * size);
    for (int i = 0; i < plant.xyCells; ++i)
      for (int j = 0; j < plant.xyCells; ++j) area += plant.LADMatrix(i, j, k) * volume;
  }
  return area;
}

}  // namespace quorvel
