#include <algorithm>
#include <array>
#include <limits>
#include <string>

#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/Settings.h"
#include "kernel/setup/description/SectionAppliers.h"

namespace quorvel {

namespace {

double ValidSoilWater(double percent) { return percent <= 1 ? 10 : percent; }

int ValidBoundary(int type, int replacement, const char* message) {
  if (type >= OpenBorders && type <= NestedBorders) return type;
  PostLogLine(message, fStError);
  return replacement;
}

// The model clock would stand still.
double ValidTimeStep(double seconds, double replacement) {
  if (Rounded(seconds) > 0) return Rounded(seconds);
  PostLogLine("** [TIMESTEPS]: Time steps must be above 0 s. Set to " + FixedText(replacement, 0) + " s **", fStError);
  return replacement;
}

int RequestedCores(const std::string& demand) {
  const std::string text = ToUpper(demand);
  if (text == "ALL") return CPUSettings.NrCoresInstalled;
  if (text == "HALF") return CPUSettings.NrCoresInstalled / 2;
  if (text == "QUART") return CPUSettings.NrCoresInstalled / 4;
  return KeyValueInt(demand);  // such as CPU=4
}

std::string BoughwayCommandText() {
  switch (BoughwayCommand) {
    case tpNothing:
      return "No comand set.";
    case tpGridModel:
      return "Generate gridded model";
  }
  return "";
}

// A ray without a step never ends.
void MendRayStepWidths() {
  if (RayTraceStepLowRes > 0 && RayTraceStepHighRes > 0) return;
  PostLogLine("** The step width of rays must be above 0. It has its default value.", fStWarning);
  if (!(RayTraceStepLowRes > 0)) RayTraceStepLowRes = 0.5;
  if (!(RayTraceStepHighRes > 0)) RayTraceStepHighRes = 0.25;
}

// Steps below 1 or beyond the sphere can't divide it.
void MendViewSphereAngles() {
  if (!IVSResolution.IVSOn()) return;
  bool mended = false;
  const auto mend = [&](int& step, int largest, int standard) {
    if (step < 1 || step > largest) step = standard, mended = true;
  };
  mend(IVSResolution.fHeightAngle_HiRes, 180, 30), mend(IVSResolution.fAziAngle_HiRes, 360, 30);
  mend(IVSResolution.fHeightAngle_LoRes, 180, 45), mend(IVSResolution.fAziAngle_LoRes, 360, 45);
  if (mended)
    PostLogLine(
        "** The angle steps of the view sphere must lie between 1 and 180 degrees in height and 1 and 360 around. "
        "Others have their default value.",
        fStWarning);
}

}  // namespace

void ApplyTimingSection(const tTimingSection& section) {
  SurfaceInterval = section.fSurfacesteps;
  FlowInterval = section.fFlowsteps;
  RadiationInterval = section.fRadiationsteps;
  PlantInterval = section.fPlantsteps;
  SourcesInterval = section.fSourcesSteps;
}

void ApplySoilSection(const tSoilSection& section) {
  SoilTempUpper = section.fTempUpperlayer;
  SoilTempMiddle = section.fTempMiddlelayer;
  SoilTempDeep = section.fTempDeeplayer;
  SoilTempBedrock = section.fTempBedrockLayer;
  SoilWaterUpper = ValidSoilWater(section.fWaterUpperlayer);
  SoilWaterMiddle = ValidSoilWater(section.fWaterMiddlelayer);
  SoilWaterDeep = ValidSoilWater(section.fWaterDeeplayer);
  SoilWaterBedrock = ValidSoilWater(section.fWaterBedrockLayer);
}

void ApplyTurbulenceSection(const tTurbulenceSection& section) {
  static constexpr std::array versions{"Standard (Mellor and Yamada 1982)", "Kato & Launder 1993",
                                       "Lopez et al. 2005 Modification", "Sorvane/Quorvel 2018 Modification"};
  TurbModelVersion = section.fTurbulenceModel;
  PostLogLine("$$ Settings Turbulence Model 3D: ");
  PostLogLine(std::string("$$ Turbulence Model Version: ") + versions.at(TurbModelVersion));
}

void ApplyLBCSection(const tLBCSection& section) {
  LBCTypeTQ = ValidBoundary(section.fLBC_TQ, OpenBorders,
                            "**  [LBC-TYPES]-Section:LBC-Type for T and Q invalid. Must be 1,2,3,4. Set to 1 (open)");
  LBCTypeTKE = ValidBoundary(section.fLBC_TKE, ForcedBorders,
                             "**  [LBC-TYPES]-Section:LBC-Type for TKE invalid. Must be 1,2,3,4. Set to 2 (forced)");
}

void ApplyFacadeSection(const tFacadeSection& section) { AltFacadeMode = section.fMode != 1; }

void ApplyTimeStepsSection(const tTimeStepsSection& section) {
  SunHeightLimit1 = Rounded(section.fSunheight_step01);
  SunHeightLimit2 = Rounded(section.fSunheight_step02);
  DtClass0 = ValidTimeStep(section.fdt_step00, 2);
  DtClass1 = ValidTimeStep(section.fdt_step01, 2);
  DtClass2 = ValidTimeStep(section.fdt_step02, 1);
}

void ApplyOutputSection(const tOutputSection& section) {
  OutputInterval = std::max(section.fMainFiles, 5) * 60.0;
  ReceptorInterval = std::clamp(section.fTextFiles, 1, std::numeric_limits<int>::max() / 60) * 60;
  IncludeNestingGrids = section.fInclNestingGrids;
  OutputNetCDF = section.fNetCDF;
  NetCDFAllInOneFile = section.fNetCDFAllTimestepsInOneFile;
  OutputBPS = section.fWriteBPS;
  if (OutputBPS && section.fBuildingsCnt > 0) BPSBuildingNumbers = section.fBuildingNumbers;
  OutputAgents = section.fWriteOutput_Agents;
  OutputAtmosphere = section.fWriteOutput_Atmosphere;
  OutputBuildings = section.fWriteOutput_Buildings;
  OutputObjects = section.fWriteOutput_QUORObjects;
  OutputFrondel = section.fWriteOutput_Frondel;
  OutputNesting = section.fWriteOutput_Nesting;
  OutputRadiation = section.fWriteOutput_Radiation;
  OutputSoil = section.fWriteOutput_Soil;
  OutputSolarAccess = section.fWriteOutput_SolarAccess;
  OutputSurface = section.fWriteOutput_Surface;
  OutputVegetation = section.fWriteOutput_Vegetation;
}

void ApplyCloudSection(const tCloudSection& section) {
  const auto exceeds8 = [](double cover) { return static_cast<float>(cover) > 8; };
  CloudsLow = std::clamp(section.flowClouds, 0.f, 8.f);
  CloudsMiddle = std::clamp(section.fmiddleClouds, 0.f, 8.f);
  CloudsHigh = std::clamp(section.fhighClouds, 0.f, 8.f);
  if (exceeds8(CloudsLow + CloudsMiddle)) {
    PostLogLine("** [CLOUDS]: Cover low and medium clouds >8. Cover medium clouds adjusted ! **", fStError);
    CloudsMiddle = 8 - CloudsLow;
  }
  if (exceeds8(CloudsLow + CloudsMiddle + CloudsHigh)) {
    PostLogLine("** [CLOUDS]: Cover low, medium and high clouds >8. Cover high clouds adjusted ! **", fStError);
    CloudsHigh = 8 - (CloudsLow + CloudsMiddle);
  }
}

void ApplySolarAdjustSection(const tSolarAdjustSection& section) {
  SWAdjustFactor = section.fSWFactor;
  if (SWAdjustFactor >= 0.5f && SWAdjustFactor <= 1.5f) return;
  PostLogLine("** [SOLARADJUST]: Adjusting only allowed from 0.5 to 1.5 ! Reset to 1.0 **", fStError);
  SWAdjustFactor = 1;
}

void ApplyBuildingSection(const tBuildingSection& section) {
  IndoorTemp = section.fIndoorTemp;
  IndoorTempConst = section.fIndoorConst;
  AirConHeat = section.fAirConHeat;
}

void ApplyRadiationSchemeSection(const tRadiationSchemeSection& section) {
  PostLogLine("Reading Radiation Scheme settings...");
  IVSResolution = section.fIVSResolution;
  MendViewSphereAngles();
  AdvCanopyRadTransfer = section.fAdvCanopyRadTransfer;
  ViewFactorUpdateDays = std::max(section.fViewFacUpdateInterval, 1);
  RayTraceStepLowRes = section.fRayTraceStepWidthLowRes;
  RayTraceStepHighRes = section.fRayTraceStepWidthHighRes;
  MendRayStepWidths();
  RadiationHeightBoundary =
      section.fRadiationHeightBoundary < 0 ? std::numeric_limits<int>::max() : section.fRadiationHeightBoundary;
  PostLogLine(IVSResolution.IVSOn() ? ".... IVS Method: ON" : ".... IVS Method: OFF");
}

void ApplyParallelSection(const tParallelSection& section) {
  PostLogLine("Reading Parallel CPU settings...");
  const int cores = RequestedCores(section.fCPUDemand);
  PostLogLine("..Parallel CPUs/Threads on System : " + IntText(CPUSettings.NrCoresInstalled) + "/" +
                  IntText(CPUSettings.NrThreadsAvailable),
              fStSmall);
  PostLogLine("..Parallel CPUs requested: " + (cores >= 99 ? "MAX" : IntText(cores)), fStSmall);
  CPUSettings.SetActiveCores(cores);
  PostLogLine("..Parallel CPUs used: " + IntText(CPUSettings.NrCoresActive), fStSmall);
  PostLogLine(CPUSettings.UseMultiCore ? "..Use multiple CPUs: ON" : "..Use multiple CPUs: OFF", fStSmall);
}

void ApplySORSection(const tSORSection& section) {
  PostLogLine("Reading SOR Section....");
  SORCompatibilityMode = section.fSORMode == 0;
  PostLogLine(SORCompatibilityMode ? "... Using old SOR Mode (Compatibility Mode)"
                                   : "... Using updated/parallel SOR Mode ");
}

void ApplyInflowAvgSection(const tInflowAvgSection& section) {
  AverageInflowOnly = section.fInflowAvg == 0;
  if (AverageInflowOnly) PostLogLine(".... Calculate Average inflow only: ON");
}

void ApplyTThreadSection(const tTThread_CallMain& section) {
  RunInThread = section.fUseTThread_CallMain;
  RunThreadPriority = section.fTThreadPRIO;
}

void ApplyPlantModelSection(const tPlantModelSection& section) {
  PostLogLine("Reading PlantModel Section....");
  CO2BackgroundPPM = section.fCO2Backgrnd;
  TreeCalendar = section.fTreeCalendar;
  LeafTransmittance = section.fLeafTransmittance;
  PostLogLine("CO2 Background concentration is set: " + FixedText(CO2BackgroundPPM, 2) + " ppm");
}

void ApplyBoughwaySection(const tBoughwaySection& section) {
  const std::string line(39, '-');
  PostLogLine("Reading Boughway settings...");
  BoughwayActive = true;
  BoughwayCommand = section.fBoughwayComand;
  BoughwayReplaceFilename = section.fReplaceFilename;
  BoughwayReplaceDBName = section.fReplaceDBName;
  PostLogLine(line);
  PostLogLine("               Boughway ");
  PostLogLine(line);
  PostLogLine("Boughway Action: " + BoughwayCommandText());
  PostLogLine(line);
}

}  // namespace quorvel
