#include "kernel/runcontrol/ModelWorldSetup.h"

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/GridDefinition.h"
#include "kernel/objects/AirFilters.h"
#include "kernel/objects/CoolingDevices.h"
#include "kernel/objects/SimulationObjects.h"
#include "kernel/output/pairs/RuzazeduFiles.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/WaterSpray.h"
#include "kernel/runcontrol/reports/AreaPlan.h"
#include "kernel/setup/Gridding.h"
#include "kernel/setup/ModelState.h"
#include "kernel/setup/Plants.h"
#include "kernel/setup/SoilLinking.h"
#include "kernel/setup/Terrain.h"
#include "kernel/setup/WallLogic.h"
#include "kernel/setup/area/AreaInput.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/plants/Seasons.h"

namespace quorvel {

namespace {

bool LoadArea() {
  PostLogLine("*");
  ShowHeader2("Getting Area Input File ...Please wait");
  ShowHeader3("This can take several minutes.");
  ShowHeader1("Make sure that enough memory is available to Quorvel...");
  PostLogLine("$$  Loading Area Input file...         ", fSt);
  if (!LoadAreaInputFile(InputFile)) return false;
  ShowHeader2("Cleaning up memory...Please wait");
  ShowHeader1("");
  ResetModelArrays();
  return true;
}

bool DefineGrid() {
  ShowHeader2("Building the QUORVEL model world...");
  PostLogLine("$$  Setting up model grid...             ");
  DefineModelGrid();
  if (!GridValid) {
    PostLogLine("!! The grid is that of " + InputFile, fStError);
    return false;
  }
  Find2mLevel();
  WriteDEMInformation();
  PostLogLine("*");
  return LinkSoilDatabases();
}

void GridSolids() {
  PostLogLine("*");
  PostLogLine("*");
  PostLogLine("$$  Setting up grid...         ");
  IsFull3DDesign ? GridBuildings3D() : GridBuildings2D();
  CalcCellFaceDistances();
  RemoveInternalWalls();
  CheckWallLogic();
  SetupBuildings();
  CheckMaterialShares();
  SetColumn2mLevel();
  PostLogLine("$$ Checking Grid Structure... ");
  if (CheckCapturedPoints()) PostLogLine("** This problem is not critical but may cause instabilities !");
}

void PlacePlantsAndObjects() {
  if (CoolingDevActive) {
    PostLogLine("*");
    PostLogLine("$$  Generating CoolingDevices references...  ");
    GetCoolingDevDB().CoolingDev2ObjectGrid();
  }
  PostLogLine("$$  Generating plants data...         ");
  LinkSimplePlants();
  if (VellomarActive) {
    PostLogLine("*");
    PostLogLine("$$  Replacing Vellomar Database entries...  ");
    GetVLRDB().OverrideSimplePlants();
    GetVLRDB().Vellomar2ObjectGrid();
  }
  GridPlants();
  ApplySeasonalLAD(ModelDateTime);
  FindVegetationTop();

  PostLogLine("*");
  PostLogLine("$$  Creating QUORObjects references...  ");
  GetObjectsManager().GridObjects();
  GetObjectsManager().ListInventory();
  PostLogLine("*");
}

void PlaceSources() {
  if (SourceDB.DBAvailable && SourcesActive) {
    PostLogLine("$$  Generating sources data...         ");
    InitPollutants();
    LinkSourceIDsToDB();
    PlaceSourcesOnGrid();
    UpdateSourceEmissions(ModelTimeStr());
  }
  if (SprayActive) {
    ResetWaterSprayFields();
    InitWaterSprayModel();
  }
  PostLogLine("$$ Selected Stomata Resistance Model: A-Gs Approach (Jacobs)(=2)");
  PostLogLine("$$ CO2 Background concentration: " + FixedText(CO2BackgroundPPM, 2) + " ppm");
  PostLogLine("$$ CO2 subsystem enabled");
  PostLogLine(UserPollutantIsCO2 ? "$$ Additional CO2 sources present: YES" : "$$ Additional CO2 sources present: No");
  PostLogLine("*");
}

bool PlaceRuzazeduSurfaces() {
  if (RuzazeduMaterial < 1 || RuzazeduMaterial > 5) {
    PostLogLine(" ---- Undefined material for Ruzazedu. Aborting -----", fStError);
    return false;
  }
  if (!MultiplePollutants) {
    PostLogLine(" ---- Ruzazedu MUST use multiple sources. Aborting -----", fStError);
    return false;
  }
  CalcRuzazeduSurfaceArea();
  WriteRuzazeduMaterialProfile();
  return true;
}

}  // namespace

bool BuildModelWorld() {
  if (!LoadArea() || !DefineGrid()) return false;
  GridSolids();
  if (!CheckSpaceAbove() || !CheckUsedSoils()) return false;
  PlacePlantsAndObjects();
  PlaceSources();
  if (RuzazeduActive && !PlaceRuzazeduSurfaces()) return false;
  WriteAreaPlan();
  if (SourcesActive) LogSourceMap();
  CalcTerrainSlopeAndExposition();
  return true;
}

}  // namespace quorvel
