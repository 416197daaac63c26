#include "viewer/results/extraction/CopyToMap.h"

#include <algorithm>
#include <cmath>

namespace quorvel {

namespace {

void CopySpacing(const std::vector<float>& sizes, bool reversed, std::vector<float>& into) {
  if (into.size() <= sizes.size()) into.resize(sizes.size() + 1);
  if (reversed)
    std::ranges::reverse_copy(sizes, into.begin());
  else
    std::ranges::copy(sizes, into.begin());
}

// Levels count in the order of the file, so that level 0 of the soil is its top layer.
float ValueAtLevel(const TQuorvelDatafile& file, int i, int j, int level) {
  const TDataSelection& values = file.Dataselection;
  return values(i, j, file.associatedQDXFile.zZeroAtTop ? values.SizeK - 1 - level : level);
}

// What a cell without a value holds. Codes and wind have no mark of their own.
float EmptyCell(int code, TVistrelMap& map) {
  if (code == lcSpecial || code == lcVectorX || code == lcVectorY) return 0;
  const TBaseLayerLegend* legend = map.LegendOf(code);
  return (legend ? *legend : map.Datalayer.Legend).NoDataID;  // the helper grids are inputs of the data layer
}

void CopyHorizontalCut(const TQuorvelDatafile& file, const TExtractOptions& options, int code, TVistrelMap& map) {
  const TDataSelection& values = file.Dataselection;
  const float aboveTop = EmptyCell(code, map);
  for (int j = 0; j < values.SizeJ; ++j)
    for (int i = 0; i < values.SizeI; ++i) {
      const int level = options.FollowTerrain ? file.LevelOverTerrain(i, j, options.CutLevel) : options.CutLevel;
      map.SetData(code, i, values.SizeJ - 1 - j, level < values.SizeK ? ValueAtLevel(file, i, j, level) : aboveTop);
    }
}

void CopyBirdsEyeView(const TQuorvelDatafile& file, int cutLevel, int code, TVistrelMap& map) {
  const TDataSelection& values = file.Dataselection;
  for (int level = 0; level <= std::min(cutLevel, values.SizeK - 1); ++level)
    for (int j = 0; j < values.SizeJ; ++j)
      for (int i = 0; i < values.SizeI; ++i)
        if (const float value = ValueAtLevel(file, i, j, level); value != 0 && value != MissingValue)
          map.SetData(code, i, values.SizeJ - 1 - j, value);
}

void CopyVerticalCut(const TDataSelection& values, bool alongX, int at, int code, TVistrelMap& map) {
  if (at >= (alongX ? values.SizeJ : values.SizeI)) return;
  for (int k = 0; k < values.SizeK; ++k)
    for (int column = 0; column < (alongX ? values.SizeI : values.SizeJ); ++column)
      map.SetData(code, column, values.SizeK - 1 - k, alongX ? values(column, at, k) : values(at, column, k));
}

// The file runs along rows and the map along columns. Row by row, both sides of that turn stay in the cache.
template <class Cell>
void CopyColumns(const TDataSelection& values, Field3<Cell>& volume, const auto& store) {
  const int columns = std::min(values.SizeI, volume.SizeI()), layers = std::min(values.SizeK, volume.SizeK());
  const std::size_t layerSize = values.Data.size() / values.SizeK;
  for (int j = 0; j < std::min(values.SizeJ, volume.SizeJ()); ++j)
    for (int i = 0; i < columns; ++i) {
      const float* from = values.Cell(i, j, 0);
      Cell* to = volume.Column(i, j);
      for (int k = 0; k < layers; ++k) store(from + k * layerSize, to[k]);
    }
}

void RenewRange(int code, TVistrelMap& map) {
  switch (code) {
    case lcData:
      return map.Datalayer.FindMinMax();
    case lcVectorX:
    case lcVectorY:
      return map.Vectorlayer.FindMinMax();
    case lcContour:
      return map.Contourlayer.FindMinMax();
    case lcSymbol:
      return map.Symbollayer.FindMinMax();
    case lcData3D:
      return map.Datalayer3D.FindMinMax();
    case lcParticleX:
    case lcParticleY:
    case lcParticleZ:
      return map.Particle3D.FindMinMax();
    case lcIsoSurface:
      return map.IsoSurfaceLayer3D.FindMinMax();
  }
}

}  // namespace

void CopyVolume(const TDataSelection& values, int code, TVistrelMap& map) {
  const auto single = [](const float* from, float& cell) { cell = *from; };
  if (code == lcData3D) CopyColumns(values, map.Datalayer3D.Data, single);
  if (code == lcSpecial3D) CopyColumns(values, map.Special3D.Data, single);
  if (code == lcIsoSurface) CopyColumns(values, map.IsoSurfaceLayer3D.Data, single);
  if (code >= lcParticleX && code <= lcParticleZ)
    CopyColumns(values, map.Particle3D.Data, [=](const float* from, auto& wind) { wind[code - lcParticleX] = *from; });
  if (code == lcFacade && values.PerCell == 3)
    CopyColumns(values, map.FacadeLayer3D.Data, [](const float* from, auto& walls) {
      walls = {from[0], from[1], from[2]};
    });
}

tCellSizes CellSizesOf(const TQDXFile& header) { return {header.sizedx, header.sizedy, header.sizedz}; }

bool HaveSameCells(const TQDXFile& a, const TQDXFile& b) {
  const auto alike = [](float one, float other) { return std::abs(one - other) <= 0.01f * one; };  // headers round
  return std::ranges::equal(CellSizesOf(a), CellSizesOf(b),
                            [&](const auto& one, const auto& other) { return std::ranges::equal(one, other, alike); });
}

tCutCells CellsOfCut(const TQDXFile& header, int extractType) {
  if (extractType == etCutXZ) return {etCutXZ, header.GridsI, header.GridsK};
  if (extractType == etCutYZ) return {etCutYZ, header.GridsJ, header.GridsK};
  return {std::uint8_t(extractType == etVolume ? etVolume : etCutXY), header.GridsI, header.GridsJ};
}

void Copy2DSpacing2Map(const TQDXFile& header, int extractType, TMapLayout& layout) {
  const bool horizontal = extractType == etCutXY || extractType == etBirdsEye;
  if (!horizontal && extractType != etCutXZ && extractType != etCutYZ) return;
  const std::vector<float>& across = extractType == etCutYZ ? header.sizedy : header.sizedx;
  const std::vector<float>& upwards = horizontal ? header.sizedy : header.sizedz;
  CopySpacing(across, false, layout.xspacing);
  CopySpacing(upwards, horizontal || !header.zZeroAtTop, layout.yspacing);
  layout.delta_x = across.front();
  layout.delta_y = upwards.front();
}

void Copy3DSpacing2Map(const TQDXFile& header, TMapLayout& layout, TMapLayout3D& layout3D) {
  CopySpacing(header.sizedx, false, layout.xspacing);
  CopySpacing(header.sizedy, true, layout.yspacing);
  CopySpacing(header.sizedz, header.zZeroAtTop, layout3D.zspacing);
  layout.delta_x = layout.xspacing.front();
  layout.delta_y = layout.yspacing.front();
}

void CopyData2Map(const TQuorvelDatafile& file, const TExtractOptions& options, int code, TVistrelMap& map) {
  switch (options.ExtractType) {
    case etCutXY:
      CopyHorizontalCut(file, options, code, map);
      break;
    case etBirdsEye:
      CopyBirdsEyeView(file, options.CutLevel, code, map);
      break;
    case etCutXZ:
    case etCutYZ:
      CopyVerticalCut(file.Dataselection, options.ExtractType == etCutXZ, options.CutLevel, code, map);
      break;
    case etVolume:
      CopyVolume(file.Dataselection, code, map);
  }
  RenewRange(code, map);
}

}  // namespace quorvel
