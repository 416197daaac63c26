#include "kernel/model/Settings.h"

#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

double WindSpeed, WindDir, RoughnessLength, Temp2500m, SpecHum2500m, RelHum2m;
double RefPressure = StandardPressure;
bool LowWindMode = false;

int LBCTypeTQ, LBCTypeTKE;

bool SimpleForcing, FullForcing, NestingActive;
std::array<float, 24> SimpleForcingT, SimpleForcingRelHum;
bool AverageInflowOnly;

tTurbulenceModel TurbModelVersion;
int TurbClosure = 1;
bool SORCompatibilityMode;

double SunHeightLimit1, SunHeightLimit2;
double DtClass0, DtClass1, DtClass2;

double RadiationInterval, SurfaceInterval, PlantInterval, SourcesInterval, OutputInterval;
int ReceptorInterval, FlowInterval, MinFlowInterval, MaxFlowInterval;

double SoilTempUpper, SoilTempMiddle, SoilTempDeep, SoilTempBedrock;
double SoilWaterUpper, SoilWaterMiddle, SoilWaterDeep, SoilWaterBedrock;

double IndoorTemp;
bool IndoorTempConst, AirConHeat, AltFacadeMode;

double CloudsLow, CloudsMiddle, CloudsHigh;
float SWAdjustFactor;
double TurbidityCoefficient;
bool BorderSWLevelling;
tIVSResolution IVSResolution;
bool AdvCanopyRadTransfer;
int ViewFactorUpdateDays;
double RayTraceStepLowRes, RayTraceStepHighRes, RadiationHeightBoundary;

double CO2BackgroundPPM;
bool TreeCalendar, LeafTransmittance;

std::string UserPollutantType;
double UserParticleDiameter, UserParticleDensity;
bool UserPollutantIsCO2, MultiplePollutants, ChemistryActive, IsopreneActive, SourcesActive;
bool RuzazeduActive;
int RuzazeduMaterial;
bool VellomarActive, CoolingDevActive;

bool IncludeNestingGrids;
bool OutputAgents, OutputAtmosphere, OutputBuildings, OutputObjects, OutputFrondel, OutputNesting, OutputRadiation,
    OutputSoil, OutputSolarAccess, OutputSurface, OutputVegetation;
bool OutputNetCDF, NetCDFAllInOneFile, OutputBPS;
std::vector<int> BPSBuildingNumbers;

bool RunInThread;
tThreadPriority RunThreadPriority;

bool BoughwayActive;
tBoughwayComand BoughwayCommand;
std::string BoughwayReplaceFilename, BoughwayReplaceDBName;

namespace {

void SetMeteorologyDefaults() {
  WindSpeed = 3, WindDir = 225, RoughnessLength = 0.1;
  Temp2500m = 295, SpecHum2500m = 7, RelHum2m = 50;
  LBCTypeTQ = OpenBorders, LBCTypeTKE = ForcedBorders;
  SimpleForcing = FullForcing = NestingActive = false;
  SimpleForcingT.fill(293), SimpleForcingRelHum.fill(50);
  AverageInflowOnly = false;
  CloudsLow = CloudsMiddle = CloudsHigh = 0;
}

void SetTimeDefaults() {
  TotalSimTime = 3600, SimHours = 1;
  SunHeightLimit1 = 40, SunHeightLimit2 = 50;
  DtClass0 = 2, DtClass1 = 2, DtClass2 = 1;
  RadiationInterval = 600, FlowInterval = 900, PlantInterval = 600, SourcesInterval = 600;
  SurfaceInterval = 30 * DtMain;
  OutputInterval = 600, ReceptorInterval = 600;
  MinFlowInterval = 50, MaxFlowInterval = 900;
}

void SetRadiationDefaults() {
  SWAdjustFactor = 1;
  TurbidityCoefficient = 0.07;
  BorderSWLevelling = true;
  IVSResolution.disableIVS();
  AdvCanopyRadTransfer = true;
  ViewFactorUpdateDays = 7;
  RayTraceStepLowRes = 0.5, RayTraceStepHighRes = 0.25;
  RadiationHeightBoundary = 2147483647;  // none
}

void SetSurfaceDefaults() {
  SoilTempUpper = SoilTempMiddle = SoilTempDeep = SoilTempBedrock = 293;
  SoilWaterUpper = 50, SoilWaterMiddle = SoilWaterDeep = SoilWaterBedrock = 60;
  ColumnZ0 = 0.01;
  IndoorTemp = 293;
  IndoorTempConst = AirConHeat = AltFacadeMode = false;
  CO2BackgroundPPM = 400;
  TreeCalendar = true, LeafTransmittance = false;
}

void SetPollutantDefaults() {
  UserPollutantType = "PM";
  UserParticleDiameter = 0.75, UserParticleDensity = 1;
  UserPollutantIsCO2 = MultiplePollutants = ChemistryActive = IsopreneActive = SourcesActive = false;
  RuzazeduActive = false, RuzazeduMaterial = -999;
  VellomarActive = CoolingDevActive = false;
}

void SetOutputDefaults() {
  IncludeNestingGrids = false;
  for (bool* topic :
       {&OutputAgents, &OutputAtmosphere, &OutputBuildings, &OutputObjects, &OutputFrondel, &OutputNesting,
        &OutputRadiation, &OutputSoil, &OutputSolarAccess, &OutputSurface, &OutputVegetation})
    *topic = true;
  OutputNetCDF = OutputBPS = false, NetCDFAllInOneFile = true;
  BPSBuildingNumbers.clear();
}

}  // namespace

void SetInternalDefaults() {
  SetMeteorologyDefaults();
  SetTimeDefaults();
  TurbModelVersion = fSorvane, SORCompatibilityMode = false;
  SetRadiationDefaults();
  SetSurfaceDefaults();
  SetPollutantDefaults();
  SetOutputDefaults();
  RunInThread = false, RunThreadPriority = tpHighest;
  BoughwayActive = false, BoughwayCommand = tpNothing;
  BoughwayReplaceFilename.clear(), BoughwayReplaceDBName.clear();
}

}  // namespace quorvel
