#include "viewer/scene3d/Scene3D.h"

namespace quorvel {
namespace {

template <class Cell>
Cell* CellOf(TCellLayer3D<Cell>& layer, int i, int j, int k) {
  return layer.Holds(i, j, k) ? &layer.Data(i, j, k) : nullptr;
}

}  // namespace

TScene3D::TScene3D(TMapLayout& layout2D, TSpeciallayer& speciallayer2D)
    : Maplayout3D(layout2D), Special3D(Maplayout3D, speciallayer2D), outer_(std::exchange(current_, this)) {
  Datalayer3D.Legend.ColorPalette = &datalayer3DPalette;
  Datalayer3D.Legend.Visible = false;
  FacadeLayer3D.Legend.ColorPalette = &Facade3DPalette;
  FacadeLayer3D.Legend.Visible = false;
}

// Calls visit(layer, the value of an empty cell) for the layers that have cells.
void TScene3D::ForEachLayer(const auto& visit) {
  visit(Datalayer3D, Datalayer3D.Legend.NoDataID);
  visit(FacadeLayer3D, FacadeLayer3D.Legend.NoDataID);
  visit(Special3D, 0);
  visit(Particle3D, 0);
  visit(TubeLayer3D, 0);
  visit(IsoSurfaceLayer3D, 0);
}

void TScene3D::setLength3D(int xx, int yy, int zz) {
  ForEachLayer([&](auto& layer, float empty) { layer.SetLength(xx, yy, zz, empty); });
}

void TScene3D::Release3DArrays() {
  ForEachLayer([](auto& layer, float) { layer.ReleaseData(); });
  Datalayer3D.markedcells = {};
  TubeLayer3D.FreeTubes();
  Particle3D.AnimationRunning = false;
}

void TScene3D::Reset3DScene(int zz, float dz) {
  Maplayout3D.ResetMap3DSettings(zz, dz);
  Recompile3D = true;
  ForEachLayer([](auto& layer, float) { layer.ResetLayerSettings(); });
  Texture3D.ResetLayerSettings();
  Skybox3D.ResetLayerSettings();
}

void TScene3D::Clear3DData() {
  Recompile3D = true;
  ForEachLayer([](auto& layer, float empty) { layer.ClearLayer(empty); });
  Particle3D.AnimationRunning = false;
}

void TScene3D::FindMinMax3DAllLayers() {
  Datalayer3D.FindMinMax();
  FacadeLayer3D.FindMinMax();
  Particle3D.FindMinMax();
}

bool TScene3D::ShowDataWith(const TDatalayer3DSettings& settings) {
  if (std::exchange(Datalayer3D.Settings, settings) == settings) return false;
  const auto range = [&] { return std::pair(Datalayer3D.minvalue, Datalayer3D.maxvalue); };
  const auto before = range();
  Datalayer3D.FindMinMax();
  Datalayer3D.DiscardGeometry();
  if (range() != before) TubeLayer3D.DiscardGeometry();
  return true;
}

void TScene3D::SetData(int code, int i, int j, int k, float value) {
  float* cell = nullptr;
  if (code == lcData3D) cell = CellOf(Datalayer3D, i, j, k);
  if (code == lcSpecial3D) cell = CellOf(Special3D, i, j, k);
  if (code == lcIsoSurface) cell = CellOf(IsoSurfaceLayer3D, i, j, k);
  if (code >= lcParticleX && code <= lcParticleZ)
    if (auto* wind = CellOf(Particle3D, i, j, k)) cell = &(*wind)[code - lcParticleX];
  if (cell) *cell = value;
}

void TScene3D::SetDataTriple(int code, int i, int j, int k, const std::array<float, 3>& values) {
  if (auto* cell = CellOf(FacadeLayer3D, i, j, k); cell && code == lcFacade) *cell = values;
}

void TScene3D::ClearData3D(int code) {
  if (code < lcData3D || code > lcIsoSurface) return;
  ForEachCell({0, MapGridsX, 0, MapGridsY, 0, MapGridsZ}, [&](int i, int j, int k) { SetData(code, i, j, k, 0); });
}

}  // namespace quorvel
