#include "kernel/setup/area/AreaInput.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/FileKind.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "common/workspace/Installation.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/model/input/InputCheck.h"
#include "kernel/netcdf/Projection.h"
#include "kernel/setup/Gridding.h"
#include "kernel/setup/ModelState.h"
#include "kernel/setup/Terrain.h"
#include "kernel/setup/area/AreaInput3D.h"
#include "kernel/setup/area/Receptors.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

bool IsFull3DDesign = false;

std::array<float, 2> GeorefLowerLeft{};
int UTMZone = -1;
std::string ProjectionSystem;

namespace {

void Log(const std::string& text) { PostLogLine(text, fStSmall); }
void LogSeparator() { Log(":: ------------------------------------------------------"); }

// The area without its nesting border, in cells.
struct tAreaSize {
  int i, j, z;
};

// The identifier that the area input gives a column. Blanks and " 0" are ways to say none.
tQuorDataID ColumnID(const std::string& text) {
  return Trim(text).empty() || text == " 0" ? tQuorDataID() : FullDataID(Trim(text));
}

void ReadDescription(TDataXStorage& file) {
  file.Collectelements("baseData");
  Log("::  Model Description: " + file.GetTagValueAsString(0, "modelDescription", "Add a remark"));
  Log("::  Model Author: " + file.GetTagValueAsString(0, "modelAuthor", "Enter model author name"));
}

void ReadTelescoping(const TDataXStorage& file) {
  UseTelescoping = file.GetTagValueAsBool(0, "useTelescoping_grid", false);
  TelescopingFactor = 1, TelescopingStart = 0;
  if (!UseTelescoping) return;
  double stretch = file.GetTagValueAsFloat(0, "verticalStretch", 0);
  if (stretch > 30) {
    PostLogLine("Vertical z-stretch larger than 30%. Reset to 30%", fStError);
    stretch = 30;
  }
  TelescopingFactor = Rounded(1 + std::max(0.0, stretch) / 100);
  TelescopingStart = Rounded(file.GetTagValueAsFloat(0, "startStretch", 0));
}

tAreaSize ReadGeometry(TDataXStorage& file) {
  file.Collectelements("modelGeometry");
  GridSpacingX = Rounded(file.GetTagValueAsFloat(0, "dx", 0));
  GridSpacingY = Rounded(file.GetTagValueAsFloat(0, "dy", 0));
  BaseSpacingZ = Rounded(file.GetTagValueAsFloat(0, "dz-base", 0));
  ReadTelescoping(file);
  UseSplitting = file.GetTagValueAsBool(0, "useSplitting", false);
  IsFull3DDesign = file.GetTagValueAsBool(0, "isFull3DDesign", false);
  return {file.GetTagValueAsInt(0, "grids-I", 0), file.GetTagValueAsInt(0, "grids-J", 0),
          file.GetTagValueAsInt(0, "grids-Z", 0)};
}

struct tNestingArea {
  int width;
  tQuorDataID profileA, profileB;
};

tNestingArea ReadNestingArea(TDataXStorage& file) {
  file.Collectelements("nestingArea");
  return {file.GetTagValueAsInt(0, "numberNestinggrids", 0),
          FullDataID(file.GetTagValueAsString(0, "soilProfileA", "000000")),
          FullDataID(file.GetTagValueAsString(0, "soilProfileB", "000000"))};
}

void ReadLocation(TDataXStorage& file) {
  file.Collectelements("locationData");
  ModelRotation = file.GetTagValueAsFloat(0, "modelRotation", 0);
  ProjectionSystem = file.GetTagValueAsString(0, "projectionSystem", "GCS_WGS_1984 (lat/long)");
  ModelLocation = {.Name = file.GetTagValueAsString(0, "locationName", DefaultLocation().Name),
                   .latitude = file.GetTagValueAsFloat(0, "location_Latitude", 53),
                   .longitude = file.GetTagValueAsFloat(0, "location_Longitude", 7.5),
                   .timezoneLongitude = file.GetTagValueAsFloat(0, "locationTimeZone_Longitude", 15),
                   .altitude = 0,
                   .NameTimeZone = file.GetTagValueAsString(0, "locationTimeZone_Name", "CET/ GMT+1")};

  UTMZone = file.GetTagValueAsInt(0, "UTMZone", -1);
  if (UTMZone == 0) UTMZone = UTMZoneOfLongitude(static_cast<float>(ModelLocation.longitude));
  GeorefLowerLeft = {file.GetTagValueAsFloat(0, "realworldLowerLeft_X", 0),
                     file.GetTagValueAsFloat(0, "realworldLowerLeft_Y", 0)};
  if (Rounded(GeorefLowerLeft[0]) == 0 || Rounded(GeorefLowerLeft[1]) == 0) {
    const tUTMPoint corner = LatLonToUTMXY(ModelLocation.longitude, ModelLocation.latitude);
    GeorefLowerLeft = {corner.easting, corner.northing};
  }
}

bool IsInWallDB(const tQuorDataID& id, const std::string& kind) {
  if (WallDB.GetDBIndexbyID(id) != Missing) return true;
  PostLogLine("!!------------------------------------------------------");
  PostLogLine("!! ERROR: Default " + kind + " material >>" + id + "<< not found in Wall Database! Check database!",
              fStError);
  return false;
}

// False when a default material is unknown.
bool ReadDefaultMaterials(TDataXStorage& file) {
  file.Collectelements("defaultSettings");
  const tQuorDataID wall = FullDataID(file.GetTagValueAsString(0, "commonWallMaterial", "000000"));
  const tQuorDataID roof = FullDataID(file.GetTagValueAsString(0, "commonRoofMaterial", "000000"));
  AreaBuildingList.SetDefaultMaterial(wall, roof);
  AreaBuildingList.SetDefaultGreening("", "");
  const bool wallKnown = IsInWallDB(wall, "Wall"), roofKnown = IsInWallDB(roof, "Roof");
  return wallKnown && roofKnown;
}

// The grid with its border has to be counted in 16 bits, the levels of the column included. A single column or row of
// cells has no neighbours for the wind.
bool IsValidSize(const tAreaSize& area, int nesting) {
  constexpr long long most = std::numeric_limits<std::int16_t>::max();
  const auto fits = [=](int cells) {
    return cells >= 1 && cells + 2LL * nesting >= 2 && cells + 2LL * nesting <= most;
  };
  if (nesting >= 0 && fits(area.i) && fits(area.j) && area.z >= 1 && area.z + 4LL + 15 <= most) return true;
  PostLogLine("!! Fatal Error: Grid size invalid!!", fStError);
  return false;
}

void SetModelSize(const tAreaSize& area, int nesting) {
  NestingGrids = nesting;
  NX = area.i + 2 * nesting, NY = area.j + 2 * nesting;
  NZ = UseSplitting ? area.z + 4 : area.z;
  NXAlloc = NX + 5, NYAlloc = NY + 5, NZAlloc = NZ + 1;
  NZ1DAlloc = NZ + 20;
}

// Puts everything that the file may set per column, cell and face back to nothing.
void ClearAreaGrids() {
  for (auto* column : {&BuildingHeight, &BuildingBottom, &TerrainHeight, &BuildingNrGrid2D}) column->Fill(0);
  FixedHeight.Fill(0);
  for (auto* id : {&SourceIDGrid, &SimplePlantID}) id->Fill("");
  for (auto* index : {&SimplePlantIndex, &SourceIndexGrid}) index->Fill(Missing);
  ClearSolidCells();
  LADField.Fill(0);
  BuildingNrGrid.Fill(0);
  for (const auto& face : FaceFields) {
    face.WallDBIndex.Fill(Missing);
    face.GreeningDBIndex.Fill(Missing);
    face.SingleWall.Fill(0);
  }
  HighestObjectTop = 0, HighestTerrain = 0;
  HasSingleWalls = false;
}

// Calls body(column of the model, i, j) for every entry of a matrix.
template <class Body>
void ForEachEntry(const tAreaSize& area, const Body& body) {
  for (int i = 0; i < area.i; ++i)
    for (int j = 0; j < area.j; ++j) body(ModelColumn(i + 1, j + 1), i, j);
}

TArray2DInt ReadIntMatrix(const TDataXStorage& file, const tAreaSize& area, const char* key) {
  TArray2DInt matrix(area.i, area.j);
  file.GetTagValueAsIntMatrix(0, key, 0, matrix);
  return matrix;
}

TArray2DString ReadStringMatrix(const TDataXStorage& file, const tAreaSize& area, const char* key) {
  TArray2DString matrix(area.i, area.j);
  file.GetTagValueAsStringMatrix(0, key, "", matrix);
  return matrix;
}

// The same for heights: those below 0, such as -999 for missing data, count as 0.
TArray2DInt ReadHeights(const TDataXStorage& file, const tAreaSize& area, const char* key) {
  TArray2DInt heights = ReadIntMatrix(file, area, key);
  int below = 0;
  ForEachEntry(area, [&](tGridCell2D, int i, int j) {
    if (heights(i, j) < 0) heights(i, j) = 0, ++below;
  });
  if (below > 0)
    PostLogLine("** " + std::string(key) + ": " + std::to_string(below) + " heights below 0 m are taken as 0",
                fStWarning);
  return heights;
}

void ReadBuildings(TDataXStorage& file, const tAreaSize& area) {
  file.Collectelements("buildings2D");
  Log("::  Model_loader: Buildings 2D...");
  const TArray2DInt top = ReadHeights(file, area, "zTop"), bottom = ReadHeights(file, area, "zBottom");
  const TArray2DInt number = ReadIntMatrix(file, area, "buildingNr"), fixed = ReadIntMatrix(file, area, "fixedheight");
  ForEachEntry(area, [&](tGridCell2D column, int i, int j) {
    BuildingHeight(column.i, column.j) = top(i, j);
    BuildingBottom(column.i, column.j) = bottom(i, j) < top(i, j) ? bottom(i, j) : 0;
    BuildingNrGrid2D(column.i, column.j) = top(i, j) != 0 ? number(i, j) : 0;
    FixedHeight(column.i, column.j) = fixed(i, j) == 1;
    HighestObjectTop = std::max<double>(HighestObjectTop, top(i, j));
  });
}

void ReadSimplePlants(TDataXStorage& file, const tAreaSize& area) {
  if (file.Collectelements("simpleplants2D") <= 0) return;
  Log("::  Model_loader: Simple plants (Matrix)...");
  const TArray2DString plants = ReadStringMatrix(file, area, "ID_plants1D");
  ForEachEntry(area,
               [&](tGridCell2D column, int i, int j) { SimplePlantID(column.i, column.j) = ColumnID(plants(i, j)); });
}

void Read3DPlants(TDataXStorage& file) {
  Log("::  Model_loader: 3D Plants...");
  PlantPositions.assign(std::max(0, file.Collectelements("3Dplants")), {});
  for (int n = 0; n < static_cast<int>(PlantPositions.size()); ++n) {
    tPlantPositionItem& plant = PlantPositions[n];
    plant.rootcell_i = file.GetTagValueAsInt(n, "rootcell_i", 1);
    plant.rootcell_j = file.GetTagValueAsInt(n, "rootcell_j", 1);
    plant.rootcell_k = file.GetTagValueAsInt(n, "rootcell_k", 0);
    plant.plantID = FirstCharacters(file.GetTagValueAsString(n, "plantID", ""), 6);
    plant.name = FirstCharacters(file.GetTagValueAsString(n, "name", ""), 50);
    plant.Observe = file.GetTagValueAsBool(n, "observe", false);
  }
}

void ReadSoils(TDataXStorage& file, const tAreaSize& area) {
  file.Collectelements("soils2D");
  Log("::  Model_loader: Soil Profiles...");
  const TArray2DString profiles = ReadStringMatrix(file, area, "ID_soilprofile");
  ForEachEntry(area,
               [&](tGridCell2D column, int i, int j) { ProfileID(column.i, column.j) = ColumnID(profiles(i, j)); });
}

void ReadTerrain(TDataXStorage& file, const tAreaSize& area) {
  DEMPresent = false;
  if (file.Collectelements("dem") <= 0) return;
  Log("::  Model_loader: DEM...");
  const TArray2DInt heights = ReadHeights(file, area, "terrainheight");
  ForEachEntry(area, [&](tGridCell2D column, int i, int j) {
    TerrainHeight(column.i, column.j) = heights(i, j);
    DEMPresent = DEMPresent || heights(i, j) > 0;
  });
  if (DEMPresent) Log(":: INX File contains DEM Information");
}

void ReadSources(TDataXStorage& file, const tAreaSize& area) {
  SourcesActive = IsopreneActive;  // that needs the pollutant model without any source of the area, too
  if (file.Collectelements("sources2D") > 0) {
    Log("::  Model_loader: Sources...");
    const TArray2DString sources = ReadStringMatrix(file, area, "ID_sources");
    ForEachEntry(area, [&](tGridCell2D column, int i, int j) {
      const std::string_view id = Trim(sources(i, j));
      SourceIDGrid(column.i, column.j) = FirstCharacters(id, 6);
      SourcesActive = SourcesActive || !id.empty();
    });
  }
  if (SourcesActive) Log(":: INX File contains SOURCES Information");
}

void ReadBuildingList(TDataXStorage& file) {
  Log("::  Model_loader: Detailed Building List...");
  const int buildings = AreaBuildingList.GetBuildingInfoSection(&file);
  Log(buildings > 0 ? "::                 Building List: Defines " + std::to_string(buildings) + " Building(s)"
                    : "::                 Building List: No defined buildings");
}

// The two soil profiles of the border alternate like the fields of a chessboard.
void FillNestingBorderSoils(const tNestingArea& nesting) {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      if (IsInNestingBorder(i, j)) ProfileID(i, j) = (i + j) % 2 == 1 ? nesting.profileA : nesting.profileB;
}

// The terrain at the edge of the area goes on through the border.
void FillNestingBorderTerrain() {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j) {
      const int edgeI = std::clamp(i, NestingGrids + 1, NX - NestingGrids);
      const int edgeJ = std::clamp(j, NestingGrids + 1, NY - NestingGrids);
      TerrainHeight(i, j) = TerrainHeight(edgeI, edgeJ);
      for (int k = 1; k <= NZ; ++k)
        if (IsTerrainCell(edgeI, edgeJ, k)) SetTerrainCell(i, j, k);
    }
}

bool HasOldFormat(const std::string& fileName) {
  const std::string extension = ToUpper(ExtensionOf(fileName));
  if (extension != ".IN" && extension != ".IN3") return false;
  PostLogLine("Your simulation file referes to an old-style IN-File: " + fileName +
                  "\nFrom Quorvel V4 onward, only INX files are supported."
                  "\nTo convert your Area Input File into the INX format, open and save it in PLAZENO..",
              fStError);
  return true;
}

}  // namespace

int LoadModelINX(const std::string& fileName) {
  if (!FileExists(fileName)) {
    PostLogLine(" Fatal Error: Cannot access INX area input file " + fileName + " !. Terminating", fStError);
    return -1;
  }
  TDataXStorage file;
  if (!OpenFileOfKind(file, fileName, "INPX")) {
    PostLogLine("INX area input file " + fileName + " has an incorrect metadata header!", fStError);
    return -2;
  }
  LogSeparator();
  Log(":: Model Loader: " + fileName + ". Getting file....");
  LogSeparator();

  InputCheck check(file, fileName);
  if (!check.CheckAll()) return -2;
  file.SetElementMandatory(true);
  ReadDescription(file);
  const tAreaSize area = ReadGeometry(file);
  const tNestingArea nesting = ReadNestingArea(file);
  ReadLocation(file);
  if (!ReadDefaultMaterials(file)) return -4;
  if (!IsValidSize(area, nesting.width)) return -2;

  SetModelSize(area, nesting.width);
  Log("::  Model_loader: Getting memory...");
  if (!AllocateModelArrays()) return -5;
  Log("::  Model_loader: Clear memory...");
  ClearAreaGrids();

  ReadBuildings(file, area);
  file.SetElementMandatory(false);
  ReadSimplePlants(file, area);
  Read3DPlants(file);
  ReadReceptors(file);
  file.SetElementMandatory(true);
  ReadSoils(file, area);
  file.SetElementMandatory(false);
  ReadTerrain(file, area);
  ReadSources(file, area);
  ReadBuildingList(file);
  if (IsFull3DDesign) {
    Log("::  Model_loader: Full 3D Model...");
    file.SetElementMandatory(true);
    if (const int result = LoadModelINX3D(file); result < 0) return result;
  }

  Log("::  Model_loader: Finished, cleaning up...");
  if (DEMPresent) GetMaxTerrainHeight();
  FillNestingBorderSoils(nesting);
  FillNestingBorderTerrain();
  LogSeparator();
  return 1;
}

bool LoadAreaInputFile(const std::string& fileName) {
  if (HasOldFormat(fileName)) return false;
  try {
    const bool loaded = LoadModelINX(fileName) > 0;
    ValidateReceptors();
    return loaded;
  } catch (const std::exception& error) {  // mostly: a part of the file is missing
    PostLogLine(error.what(), fStError);
    return false;
  }
}

}  // namespace quorvel
