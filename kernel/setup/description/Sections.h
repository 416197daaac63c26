#pragma once

#include <array>
#include <string>
#include <vector>

#include "kernel/boundary/forcing/ForcingStep.h"
#include "kernel/model/Settings.h"

namespace quorvel {

// The optional elements of a simulation description. A new section holds what an absent element stands for; which keys
// an element has, and what a missing key stands for, is in SectionFields.h. Units are those of the file.

enum class tSources { fNone, fPM, fCO, fCO2, fNO, fNO2, fSO2, fNH3, fH2O2, fSPRAY };

struct tTThread_CallMain {
  bool fUseTThread_CallMain = false;
  tThreadPriority fTThreadPRIO = tpHighest;
};

struct tTimingSection {  // s
  int fSurfacesteps = 30, fFlowsteps = 900, fRadiationsteps = 600, fPlantsteps = 600, fSourcesSteps = 600;
};

struct tSoilSection {
  float fTempUpperlayer = 293, fTempMiddlelayer = 293, fTempDeeplayer = 293, fTempBedrockLayer = 293;  // K
  float fWaterUpperlayer = 70, fWaterMiddlelayer = 75, fWaterDeeplayer = 75, fWaterBedrockLayer = 75;  // %
};

struct tSourcesSection {
  std::string fUserPolluName = "MyPollutant";
  tSources fUserPolluType = tSources::fPM;
  double fUserPartDiameter = 10;  // µm
  double fUserPartDensity = 1;    // g/cm³
  bool fMultipleSources = false, fActiveChem = false, fIsoprene = false;
};

struct tTurbulenceSection {
  tTurbulenceModel fTurbulenceModel = fSorvane;
};

struct tLBCSection {
  int fLBC_TQ = 2, fLBC_TKE = 2;
};

struct tSimpleFoSection {  // by hour of the day
  tSimpleFoSection() { fTAir.fill(293), fQrel.fill(50); }
  std::array<float, 24> fTAir;  // K
  std::array<float, 24> fQrel;  // %
};

struct tFullFoSection {
  std::string fFileName;
  bool fForceT = false, fForceQ = false, fForceWind = false, fForceRadClouds = false, fForcePrecip = false;
  bool fNudging = true;
  float fNudgingFactor = 1;
  tInterpolMethod fInterpolMethod = fLinear;
  int fMinFlowsteps = 50;    // s
  double fMaxWind2500 = 20;  // m/s
  double fz_0 = 0.1;         // m
  bool fLimitWind2500 = false;
};

struct tNestingSection {
  std::string fFileName;
  std::array<bool, 9> fSpecies{};  // nested species 1 to 9
};

struct tTimeStepsSection {
  float fSunheight_step01 = 40, fSunheight_step02 = 50;  // degrees
  float fdt_step00 = 2, fdt_step01 = 2, fdt_step02 = 1;  // s
};

struct tOutputSection {
  int fMainFiles = 60, fTextFiles = 30;  // min
  bool fNetCDF = false, fNetCDFAllTimestepsInOneFile = true;
  bool fInclNestingGrids = false;
  bool fWriteBPS = false;
  int fBuildingsCnt = -1;
  std::vector<int> fBuildingNumbers;
  bool fWriteOutput_Agents = true, fWriteOutput_Atmosphere = true, fWriteOutput_Buildings = true,
       fWriteOutput_QUORObjects = true, fWriteOutput_Frondel = true, fWriteOutput_Nesting = true,
       fWriteOutput_Radiation = true, fWriteOutput_Soil = true, fWriteOutput_SolarAccess = true,
       fWriteOutput_Surface = true, fWriteOutput_Vegetation = true;
};

struct tCloudSection {  // oktas
  float flowClouds = 0, fmiddleClouds = 0, fhighClouds = 0;
};

struct tBackgroundSection {  // µg/m³
  float fUserSpec = 0, fNO = 0, fNO2 = 0, fO3 = 0, fPM_10 = 0, fPM_2_5 = 0;
};

struct tSolarAdjustSection {
  float fSWFactor = 1;
};

struct tBuildingSection {
  double fIndoorTemp = 293;  // K
  bool fIndoorConst = false, fAirConHeat = false;
};

struct tRuzazEduSection {
  bool fUseRuzazEdu = false;
  int fRuzazeduMaterial = -999;
};

struct tRadiationSchemeSection {
  tIVSResolution fIVSResolution{30, 30, 45, 45};
  bool fAdvCanopyRadTransfer = true;
  int fViewFacUpdateInterval = 7;  // days
  double fRayTraceStepWidthLowRes = 0.5, fRayTraceStepWidthHighRes = 0.25;
  double fRadiationHeightBoundary = -1;  // m; negative = none
};

struct tParallelSection {
  std::string fCPUDemand = "ALL";
};

struct tSORSection {
  int fSORMode = 0;  // 0 = the older solver
};

struct tInflowAvgSection {
  int fInflowAvg = 1;  // 0 = means over the inflow border only
};

struct tVellomarisSection {
  std::string fFileName;
};

struct tCoolingDevSection {
  std::string fFileName;
};

struct tPlantModelSection {
  double fCO2Backgrnd = 400;  // ppm
  bool fLeafTransmittance = false, fTreeCalendar = true;
};

struct tFacadeSection {
  int fMode = 1;
};

struct tBoughwaySection {
  tBoughwayComand fBoughwayComand = tpNothing;
  std::string fReplaceFilename, fReplaceDBName;
};

}  // namespace quorvel
