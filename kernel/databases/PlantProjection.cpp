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
  // An extra row puts the cells of a model with half a metre's spacing on those of the plant.
  FineLeaves(const tPlant3DDataRec& plant, float columnSize)
      : plant_(plant),
        size_(plant.Cellsize / 2.0),
        rows_(2 * plant.xyCells + (columnSize == 0.5f ? 1 : 0)),
        layers_(2 * plant.zCells) {}

  // The rows of cells that lie wholly in a column of the model.
  std::vector<int> RowsWithin(Span column) const {
    std::vector<int> rows;
    for (int p = 0; p < rows_; ++p)
      if (Within(CellAround(p, rows_, size_), column)) rows.push_back(p);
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
  int rows_, layers_;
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
  const bool inside = i >= 0 && i < xyCells && j >= 0 && j < xyCells && k >= 0 && k < zCells;
  return inside ? LADMatrix(i, j, k) : 0;
}

TCustom3DPlantGeometry tPlant3DDB::ProjectToCustomGeometry(int aIndex, float target_dxy,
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
  const int columns = static_cast<int>(std::ceil(double(plant.xyCells) * plant.Cellsize / target_dxy));
  projected.xyCells = columns + (columns % 2 == 0 ? 1 : 0);
  projected.LADMatrix.Resize(projected.xyCells, projected.xyCells, projected.zCells);

  const FineLeaves leaves(plant, target_dxy);
  std::vector<std::vector<int>> rows;
  for (int x = 0; x < projected.xyCells; ++x)
    rows.push_back(leaves.RowsWithin(CellAround(x, projected.xyCells, target_dxy)));
  const auto centre = [&](int column) { return (column + 0.5 - projected.xyCells / 2.0) * target_dxy; };

  for (int k = 0; k < projected.zCells; ++k) {
    const std::vector<int> fineLayers = leaves.LayersFor(layers[k]);
    const double middle = (layers[k].from + layers[k].to) / 2.0;
    for (int x = 0; x < projected.xyCells; ++x)
      for (int y = 0; y < projected.xyCells; ++y) {
        // Columns narrower than the plant's cells may hold none of them whole.
        const bool tooSmall = rows[x].empty() || rows[y].empty() || fineLayers.empty();
        projected.LADMatrix(x, y, k) = tooSmall ? DensityAt(plant, centre(x), centre(y), middle)
                                                : MeanOfLeaves(leaves, rows[x], rows[y], fineLayers);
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
