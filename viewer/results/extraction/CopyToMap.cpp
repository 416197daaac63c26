#include "viewer/results/extraction/CopyToMap.h"

#include <algorithm>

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

void CopyHorizontalCut(const TQuorvelDatafile& file, const TExtractOptions& options, int code, TVistrelMap& map) {
  const TDataSelection& values = file.Dataselection;
  const float aboveTop = code == lcData ? map.Datalayer.Legend.NoDataID : 0;
  const bool followTerrain = options.FollowTerrain && file.HasTerrain;
  for (int j = 0; j < values.SizeJ; ++j)
    for (int i = 0; i < values.SizeI; ++i) {
      const int level = options.CutLevel + (followTerrain ? file.DEMoffset(i, j) : 0);
      map.SetData(code, i, values.SizeJ - 1 - j, level < values.SizeK ? ValueAtLevel(file, i, j, level) : aboveTop);
    }
}

void CopyBirdsEyeView(const TQuorvelDatafile& file, int cutLevel, int code, TVistrelMap& map) {
  const TDataSelection& values = file.Dataselection;
  for (int level = 0; level <= std::min(cutLevel, values.SizeK - 1); ++level)
    for (int j = 0; j < values.SizeJ; ++j)
      for (int i = 0; i < values.SizeI; ++i)
        if (const float value = ValueAtLevel(file, i, j, level); value != 0 && value != MissingResult)
          map.SetData(code, i, values.SizeJ - 1 - j, value);
}

void CopyVerticalCut(const TDataSelection& values, bool alongX, int at, int code, TVistrelMap& map) {
  if (at >= (alongX ? values.SizeJ : values.SizeI)) return;
  for (int k = 0; k < values.SizeK; ++k)
    for (int column = 0; column < (alongX ? values.SizeI : values.SizeJ); ++column)
      map.SetData(code, column, values.SizeK - 1 - k, alongX ? values(column, at, k) : values(at, column, k));
}

// Column by column, as the map holds them.
void CopyVolume(const TDataSelection& values, int code, TVistrelMap& map) {
  if (code == lcFacade && values.PerCell != 3) return;
  for (int j = 0; j < values.SizeJ; ++j)
    for (int i = 0; i < values.SizeI; ++i)
      for (int k = 0; k < values.SizeK; ++k) {
        const float* cell = values.Cell(i, j, k);
        if (code == lcFacade)
          map.SetDataTriple(code, i, j, k, {cell[0], cell[1], cell[2]});
        else
          map.SetData(code, i, j, k, cell[0]);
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
