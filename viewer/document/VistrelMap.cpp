#include "viewer/document/VistrelMap.h"

#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/scene3d/path/AnimationScript.h"

namespace quorvel {

TMap2D::TMap2D() {
  Maplayout.DataLegendTitle = &Datalayer.Legend.Title;
  Datalayer.Legend.ColorPalette = &DataPalette;
  Datalayer.assignedSpeciallayer = &Speciallayer;
  Vectorlayer.AssignedDatalayer = &Datalayer;
  Contourlayer.assignedDatalayer = &Datalayer;
  Contourlayer.assignedSpeciallayer = &Speciallayer;
  Particlelayer.assignedDatalayer = &Datalayer;
  Particlelayer.assignedSpeciallayer = &Speciallayer;
  Particlelayer.assignedVectorlayer = &Vectorlayer;
  Speciallayer.legend.Visible = false;
}

TVistrelMap::TVistrelMap() : TScene3D(Maplayout, Speciallayer) { SetDefault2DMap(MapGridsX, MapGridsY, 1, 1); }

void TVistrelMap::InitMap() {
  MapGridsX = MapGridsY = MapGridsZ = 1;
  MapDescription = {};
  MapDescriptionLines = 0;
  ExtractConnection = {};
  SimSLDXFile = SimSLDXName = "";
  AnimationScript.resetanimation();

  for (TBaseMaplayer* layer :
       std::initializer_list<TBaseMaplayer*>{&Datalayer, &Speciallayer, &Vectorlayer, &Contourlayer, &Symbollayer}) {
    layer->ResetLayerSettings();
    layer->MaxValue = layer->MinValue = 0;
  }
  Speciallayer.legend.Visible = false;
  Particlelayer.ResetLayerSettings();
  WMFlayer.ResetLayerSettings();
  ReadDefaultPalettes();
  SetDefault3Dmap(1, 1, 1, 1, 1, 1);
  SetDefault2DMap(1, 1, 1, 1);
}

void TVistrelMap::ReadDefaultPalettes() {
  for (TColorpalette* palette : {&DataPalette, &Facade3DPalette, &datalayer3DPalette}) {
    palette->paletteFolder = PalettesDir;
    palette->ReadPalettefromXFile(PalettesDir + "/Default.COLX");
  }
}

void TVistrelMap::setLength2D(int xx, int yy) {
  for (int code = lcData; code <= lcHelper2; ++code) Grid2D(code)->Resize(xx + 1, yy + 1);
  Speciallayer.Mask.Resize(xx + 1, yy + 1);
}

void TVistrelMap::SizeArrays() {
  setLength1D(MapGridsX, MapGridsY);
  setLength2D(MapGridsX, MapGridsY);
  if (is3DMode) setLength3D(MapGridsX, MapGridsY, MapGridsZ);
}

void TVistrelMap::SetDefault2DMap(int xx, int yy, float dx, float dy) {
  setLength2D(xx, yy);
  Maplayout.ResetMapLayout(xx, yy, dx, dy);
  is3DMode = false;
  Release3DArrays();
  Clear2DData();
  Speciallayer.Visible = true;
}

void TVistrelMap::Clear2DData() {
  Datalayer.ClearLayer();
  Speciallayer.ClearLayer();
  Speciallayer.ClearMask();
  Contourlayer.ClearLayer();
  Vectorlayer.ClearLayer();
  Symbollayer.ClearLayer();
}

void TVistrelMap::SetDefault3Dmap(int xx, int yy, int zz, float dx, float dy, float dz) {
  setLength2D(xx, yy);
  Maplayout.ResetMapLayout(xx, yy, dx, dy);
  Reset3DScene(zz, dz);
  setLength3D(xx, yy, zz);
  is3DMode = true;
}

Field2<float>* TVistrelMap::Grid2D(int code) {
  switch (code) {
    case lcData:
      return &Datalayer.Data;
    case lcSpecial:
      return &Speciallayer.Data;
    case lcVectorX:
      return &Vectorlayer.Data;
    case lcVectorY:
      return &Vectorlayer.Data2;
    case lcContour:
      return &Contourlayer.Data;
    case lcSymbol:
      return &Symbollayer.Data;
    case lcHelper1:
      return &Datalayer.HelperData1.Data;
    case lcHelper2:
      return &Datalayer.HelperData2.Data;
    default:
      return nullptr;
  }
}

TBaseLayerLegend* TVistrelMap::LegendOf(int code) {
  switch (code) {
    case lcData:
      return &Datalayer.Legend;
    case lcSpecial:
      return &Speciallayer.legend;
    case lcVectorX:
    case lcVectorY:
      return &Vectorlayer.Legend;
    case lcContour:
      return &Contourlayer.legend;
    case lcSymbol:
      return &Symbollayer.legend;
    case lcData3D:
      return &Datalayer3D.Legend;
    case lcIsoSurface:
      return &IsoSurfaceLayer3D.legend;
    case lcFacade:
      return &FacadeLayer3D.Legend;
    default:
      return nullptr;
  }
}

void TVistrelMap::ForEachValue(int code, const std::function<void(float)>& visit) {
  const auto visitCells = [&](const auto& layer, const auto& visitCell) {
    ForEachCell(Maplayout3D.WholeGrid(), [&](int i, int j, int k) { visitCell(layer.At(i, j, k)); });
  };
  const auto visitAll = [&](const std::array<float, 3>& walls) { std::ranges::for_each(walls, visit); };
  if (const Field2<float>* grid = Grid2D(code))
    for (int i = 0; i < Maplayout.x_grids; ++i)
      for (int j = 0; j < Maplayout.y_grids; ++j) visit((*grid)(i, j));
  if (code == lcData3D) visitCells(Datalayer3D, visit);
  if (code == lcSpecial3D) visitCells(Special3D, visit);
  if (code == lcIsoSurface) visitCells(IsoSurfaceLayer3D, visit);
  if (code == lcFacade) visitCells(FacadeLayer3D, visitAll);
  if (code >= lcParticleX && code <= lcParticleZ) visitCells(Particle3D, visitAll);
}

bool TVistrelMap::IsFilled(int code) {
  bool filled = false;
  ForEachValue(code, [&](float value) { filled |= value != 0 && value != MissingValue; });
  return filled;
}

void TVistrelMap::SetData(int code, int i, int j, float value) {
  Field2<float>* grid = Grid2D(code);
  if (grid && i >= 0 && j >= 0 && i < grid->SizeI() && j < grid->SizeJ()) (*grid)(i, j) = value;
}

void TVistrelMap::ClearData(int code) {
  if (Field2<float>* grid = Grid2D(code)) grid->Fill(0);
  ClearData3D(code);
}

}  // namespace quorvel
