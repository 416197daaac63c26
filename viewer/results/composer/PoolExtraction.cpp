// How the composer writes a pool into the map.

#include <algorithm>
#include <cmath>

#include "common/text/Numbers.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/composer/PoolComposer.h"
#include "viewer/results/files/RecordFile.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

// The size of the cells in the middle of a pool, away from its growing border.
float Middle(const std::vector<float>& sizes) {
  return sizes[std::min<std::size_t>(RoundToWhole(sizes.size() / 2.0), sizes.size() - 1)];
}

// The typed size of the map may exceed its arrays.
void Put(std::vector<float>& spacings, int index, float size) {
  if (index >= 0 && index < std::ssize(spacings)) spacings[index] = size;
}

void PutAll(std::vector<float>& spacings, int first, int count, float size) {
  for (int n = std::max(first, 0); n < std::min<int>(first + count, spacings.size()); ++n) spacings[n] = size;
}

float Continued(const std::vector<float>& sizes, int index) { return sizes[std::min<int>(index, sizes.size() - 1)]; }

void NameLegend(int code, bool useNames, const std::string& title, const std::string& unit) {
  TBaseLayerLegend* legend = nullptr;
  if (code == lcData || code == lcData3D) legend = &GlobalMap->Datalayer.Legend;
  if (code == lcVectorX || code == lcVectorY) legend = &GlobalMap->Vectorlayer.Legend;
  if (legend) legend->nameDataUnit = unit.empty() ? "[??]" : unit;
  if (code == lcSpecial) legend = &GlobalMap->Speciallayer.legend;
  if (legend && useNames) legend->Title = title;
}

bool FitsIntoMap(int columns, int rows) {
  if (columns >= 1 && rows >= 1 && columns <= MapGridsX && rows <= MapGridsY) return true;
  User().Tell(Severity::Error, "The requested data file cut has the dimension " + IntText(columns) + " x " +
                                   IntText(rows) + " grids,\nThis VISTREL version can handle only grids up to " +
                                   IntText(MapGridsX) + " x " + IntText(MapGridsY) +
                                   " grids !\nExtracting of data is not possible.");
  return false;
}

}  // namespace

void PoolComposer::CopyLayerHeights() const {
  for (int k = 0; k < std::max<int>(kk, dz_.size()); ++k) Put(GlobalMap->Maplayout3D.zspacing, k, Continued(dz_, k));
}

void PoolComposer::Copy2DSpacing2Map() const {
  TMapLayout& layout = GlobalMap->Maplayout;
  PutAll(layout.xspacing, 0, plane == YZ ? jj : ii, Middle(plane == YZ ? dy_ : dx_));
  if (plane == XY)
    PutAll(layout.yspacing, 0, jj, Middle(dy_));
  else
    for (int k = 0; k < kk; ++k) Put(layout.yspacing, kk - 1 - k, Continued(dz_, k));
  CopyLayerHeights();
}

void PoolComposer::Copy3DSpacing2Map() const {
  TMapLayout& layout = GlobalMap->Maplayout;
  PutAll(layout.xspacing, 0, quorheader.GridsI, Middle(dx_));
  PutAll(layout.yspacing, jj - quorheader.GridsJ, quorheader.GridsJ, Middle(dy_));
  CopyLayerHeights();
  layout.delta_x = layout.xspacing.front();
  layout.delta_y = layout.yspacing.front();
}

// The map drops what lies outside its arrays.
void PoolComposer::StoreValue(int code, int i, int j, int k, float value) const {
  if (code >= lcData3D) return GlobalMap->SetData(code, i + insertX, j + insertY, k + insertZ, value);
  if (std::array{k, j, i}[plane] != cut) return;
  const int column = plane == YZ ? j + insertY : i + insertX;
  const int height = plane == XY ? j + insertY : k + insertZ;
  if (column < MapGridsX && height < MapGridsY)
    GlobalMap->SetData(code, column, (plane == XY ? jj : kk) - 1 - height, value);
}

void PoolComposer::Extract(Slot slot, int code) const {
  const int v = assigned[slot];
  if (v < 1) return;
  RecordFile file(quorheader.DataFilename);
  std::vector<float> values;
  if (file.Holds(quorheader.GetVariableStart(v + 1))) values.resize(quorheader.GetLayerSize());
  if (values.empty() || !file.Read(quorheader.GetVariableStart(v), std::span(values)))
    return User().Tell(Severity::Error, "I/O Error in " + quorheader.DataFilename + " !");

  if (code >= lcData3D)
    Copy3DSpacing2Map();
  else
    Copy2DSpacing2Map();
  NameLegend(code, useNames, quorheader.nameVars[v - 1], quorheader.UnitVars[v - 1]);
  const float* value = values.data();
  for (int k = 0; k < quorheader.GridsK; ++k)
    for (int j = 0; j < quorheader.GridsJ; ++j)
      for (int i = 0; i < quorheader.GridsI; ++i, value += quorheader.DataPerVariable)
        StoreValue(code, i, j, k, *value);
}

void PoolComposer::Create2D() {
  const int columns = (plane == YZ ? jj : ii) - reduceX, rows = (plane == XY ? jj : kk) - reduceY;
  if (!HasPool() || !FitsIntoMap(columns, rows)) return;
  MainWindow().CopyGUItoSettings();  // first, so that the map control's old texts don't replace the new ones
  const BusyStatus busy("Extracting Data...");
  TMapLayout& layout = GlobalMap->Maplayout;
  MapChanged = true;
  GlobalMap->is3DMode = false;
  layout.OriginAtTop = originAtTop;
  layout.x_grids = columns;
  layout.y_grids = rows;
  layout.PlotArea.x2 = columns - 1;
  layout.PlotArea.y2 = rows - 1;

  Extract(Data, lcData);
  Extract(Special, lcSpecial);
  Extract(plane == YZ ? VectorY : VectorX, lcVectorX);
  Extract(plane == XY ? VectorY : VectorZ, lcVectorY);
  Extract(Contour, lcContour);
  Extract(Symbol, lcSymbol);
  if (useNames) {
    layout.Maintitle.caption = quorheader.Title;
    layout.XAxisStyle.name = plane == YZ ? "Y (m)" : "X (m)";
    layout.YAxisStyle.name = plane == XY ? "Y (m)" : "Z (m)";
    layout.subtitle.caption = std::array{"x/y cut at z= ", "x/z cut at z= ", "y/z cut at z= "}[plane] + IntText(cut);
  }
  MainWindow().DisplayNewlyLoadedMap(false);
}

void PoolComposer::Create3D() {
  if (!HasPool() || !FitsIntoMap(ii, jj)) return;
  const BusyStatus busy("Extracting Data...");
  TMapLayout& layout = GlobalMap->Maplayout;
  MapChanged = true;
  GlobalMap->is3DMode = true;
  GlobalMap->SizeArrays();
  if (useNames) {
    layout.Maintitle.caption = quorheader.Title;
    layout.subtitle.caption.clear();
  }
  layout.x_grids = ii;
  layout.y_grids = jj;
  GlobalMap->Maplayout3D.z_grids = std::clamp(kk, 1, MapGridsZ);

  Extract(Data, lcData3D);
  Extract(Special, lcSpecial3D);
  Extract(VectorX, lcParticleX);
  Extract(VectorY, lcParticleY);
  Extract(VectorZ, lcParticleZ);
  GlobalMap->Maplayout3D.Set3DXYZBounds();
  GlobalMap->FindMinMax3DAllLayers();
  MainWindow().DisplayNewlyLoadedMap(false);
}

}  // namespace quorvel
