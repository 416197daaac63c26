#pragma once

#include <limits>

#include "kernel/setup/description/Sections.h"

namespace quorvel {

// The keys of every optional element of a simulation description, in the order in which they are written: the key, the
// value that it fills, and what it stands for when it is missing in an element that is there. `field` is a FieldReader
// or a FieldWriter.

template <class Access>
void Fields(tTThread_CallMain& s, const Access& field) {
  field("UseTThread_CallMain", s.fUseTThread_CallMain, true);
  field.Number("TThreadPRIO", s.fTThreadPRIO, tpTimeCritical, tpNormal);
}

template <class Access>
void Fields(tTimingSection& s, const Access& field) {
  field("surfaceSteps", s.fSurfacesteps, 30);
  field("flowSteps", s.fFlowsteps, 900);
  field("radiationSteps", s.fRadiationsteps, 600);
  field("plantSteps", s.fPlantsteps, 600);
  field("sourcesSteps", s.fSourcesSteps, 600);
}

template <class Access>
void Fields(tSoilSection& s, const Access& field) {
  field("tempUpperlayer", s.fTempUpperlayer, 293);
  field("tempMiddlelayer", s.fTempMiddlelayer, 293);
  field("tempDeeplayer", s.fTempDeeplayer, 293);
  field("tempBedrockLayer", s.fTempBedrockLayer, 293);
  field("waterUpperlayer", s.fWaterUpperlayer, 70);
  field("waterMiddlelayer", s.fWaterMiddlelayer, 75);
  field("waterDeeplayer", s.fWaterDeeplayer, 75);
  field("waterBedrockLayer", s.fWaterBedrockLayer, 75);
}

inline constexpr std::array SourceNames{"", "PM", "CO", "CO2", "NO", "NO2", "SO2", "NH3", "H2O2", "SPRAY"};

template <class Access>
void Fields(tSourcesSection& s, const Access& field) {
  field("userPolluName", s.fUserPolluName, "MyPollutant");
  field.NumberOrOldName("userPolluType", s.fUserPolluType, SourceNames, "PM");
  field("userPartDiameter", s.fUserPartDiameter, 10);
  field("userPartDensity", s.fUserPartDensity, 1);
  field("multipleSources", s.fMultipleSources, false);
  field("activeChem", s.fActiveChem, false);
  field("isoprene", s.fIsoprene, false);
}

template <class Access>
void Fields(tTurbulenceSection& s, const Access& field) {
  field.Number("turbulenceModel", s.fTurbulenceModel, fSorvane, fSorvane);
}

template <class Access>
void Fields(tLBCSection& s, const Access& field) {
  field("LBC_TQ", s.fLBC_TQ, 2);
  field("LBC_TKE", s.fLBC_TKE, 2);
}

template <class Access>
void Fields(tSimpleFoSection& s, const Access& field) {
  field.List("TAir", s.fTAir);
  field.List("Qrel", s.fQrel);
}

inline constexpr std::array InterpolMethodNames{"linear", "cosine", "cubic", "logarithmic"};

template <class Access>
void Fields(tFullFoSection& s, const Access& field) {
  field("fileName", s.fFileName);
  field("forceT", s.fForceT, false);
  field("forceQ", s.fForceQ, false);
  field("forceWind", s.fForceWind, false);
  field("forcePrecip", s.fForcePrecip, false);
  field("forceRadClouds", s.fForceRadClouds, false);
  field.Name("interpolationMethod", s.fInterpolMethod, InterpolMethodNames);
  field("nudging", s.fNudging, false);
  field("nudgingFactor", s.fNudgingFactor, 1);
  field("minFlowsteps", s.fMinFlowsteps, 10);
  field("limitWind2500", s.fLimitWind2500, false);
  field("maxWind2500", s.fMaxWind2500, 20);
  field("z_0", s.fz_0, 0.1f);
}

template <class Access>
void Fields(tNestingSection& s, const Access& field) {
  field("fileName", s.fFileName);
  static constexpr std::array keys{"nestUserPollu", "nestNO",   "nestNO2", "nestO3", "nestPM10",
                                   "nestPM25",      "nestC5H8", "nestRO2", "nestHO2"};
  for (std::size_t n = 0; n < keys.size(); ++n) field(keys[n], s.fSpecies[n], false);
}

template <class Access>
void Fields(tTimeStepsSection& s, const Access& field) {
  field("sunheight_step01", s.fSunheight_step01, 40);
  field("sunheight_step02", s.fSunheight_step02, 50);
  field("dt_step00", s.fdt_step00, 2);
  field("dt_step01", s.fdt_step01, 2);
  field("dt_step02", s.fdt_step02, 1);
}

template <class Access>
void Fields(tOutputSection& s, const Access& field) {
  field("mainFiles", s.fMainFiles, 60);
  field("textFiles", s.fTextFiles, 30);
  field("netCDF", s.fNetCDF, false);
  field("netCDFAllDataInOneFile", s.fNetCDFAllTimestepsInOneFile, false);
  field("inclNestingGrids", s.fInclNestingGrids, false);
  field("writeBPS", s.fWriteBPS, false);
  field.CountedList("buildingCnt", s.fBuildingsCnt, "buildingNumbers", s.fBuildingNumbers, s.fWriteBPS);
  field("writeAgents", s.fWriteOutput_Agents, true);
  field("writeAtmosphere", s.fWriteOutput_Atmosphere, true);
  field("writeBuildings", s.fWriteOutput_Buildings, true);
  field("writeObjects", s.fWriteOutput_QUORObjects, true);
  field("writeFrondel", s.fWriteOutput_Frondel, true);
  field("writeNesting", s.fWriteOutput_Nesting, true);
  field("writeRadiation", s.fWriteOutput_Radiation, true);
  field("writeSoil", s.fWriteOutput_Soil, true);
  field("writeSolarAccess", s.fWriteOutput_SolarAccess, true);
  field("writeSurface", s.fWriteOutput_Surface, true);
  field("writeVegetation", s.fWriteOutput_Vegetation, true);
}

// The element OutputTiming of older files: only these keys.
template <class Access>
void TimingFields(tOutputSection& s, const Access& field) {
  field("mainFiles", s.fMainFiles, 60);
  field("textFiles", s.fTextFiles, 30);
  field("inclNestingGrids", s.fInclNestingGrids, false);
}

template <class Access>
void Fields(tCloudSection& s, const Access& field) {
  field("lowClouds", s.flowClouds, 0);
  field("middleClouds", s.fmiddleClouds, 0);
  field("highClouds", s.fhighClouds, 0);
}

template <class Access>
void Fields(tBackgroundSection& s, const Access& field) {
  field("userSpec", s.fUserSpec, 0);
  field("NO", s.fNO, 0);
  field("NO2", s.fNO2, 0);
  field("O3", s.fO3, 0);
  field("PM_10", s.fPM_10, 0);
  field("PM_2_5", s.fPM_2_5, 0);
}

template <class Access>
void Fields(tSolarAdjustSection& s, const Access& field) {
  field("SWFactor", s.fSWFactor, 1);
}

template <class Access>
void Fields(tBuildingSection& s, const Access& field) {
  field("indoorTemp", s.fIndoorTemp, 293);
  field("indoorConst", s.fIndoorConst, false);
  field("airConHeat", s.fAirConHeat, false);
}

template <class Access>
void Fields(tRuzazEduSection& s, const Access& field) {
  field("ruzazeduMaterial", s.fRuzazeduMaterial, -999);
  field("useRuzazedu", s.fUseRuzazEdu, false);
}

template <class Access>
void Fields(tRadiationSchemeSection& s, const Access& field) {
  field("IVSHeightAngle_HiRes", s.fIVSResolution.fHeightAngle_HiRes, -1);
  field("IVSAziAngle_HiRes", s.fIVSResolution.fAziAngle_HiRes, -1);
  field("IVSHeightAngle_LoRes", s.fIVSResolution.fHeightAngle_LoRes, -1);
  field("IVSAziAngle_LoRes", s.fIVSResolution.fAziAngle_LoRes, -1);
  field("AdvCanopyRadTransfer", s.fAdvCanopyRadTransfer, false);
  field("ViewFacUpdateInterval", s.fViewFacUpdateInterval, 7);
  field("RayTraceStepWidthHighRes", s.fRayTraceStepWidthHighRes, 0.25f);
  field("RayTraceStepWidthLowRes", s.fRayTraceStepWidthLowRes, 0.5f);
  field("RadiationHeightBoundary", s.fRadiationHeightBoundary, 10);
}

template <class Access>
void Fields(tParallelSection& s, const Access& field) {
  field("CPUdemand", s.fCPUDemand, "ALL");
}

template <class Access>
void Fields(tSORSection& s, const Access& field) {
  field("SORMode", s.fSORMode, 0);
}

template <class Access>
void Fields(tInflowAvgSection& s, const Access& field) {
  field.EitherKey("InflowAvg", "inflowAvg", s.fInflowAvg, 1);
}

template <class Access>
void Fields(tVellomarisSection& s, const Access& field) {
  field("fileName", s.fFileName);
}

template <class Access>
void Fields(tCoolingDevSection& s, const Access& field) {
  field("fileName", s.fFileName);
}

template <class Access>
void Fields(tPlantModelSection& s, const Access& field) {
  field("CO2BackgroundPPM", s.fCO2Backgrnd, 400);
  field("LeafTransmittance", s.fLeafTransmittance, false);
  field("TreeCalendar", s.fTreeCalendar, false);
}

template <class Access>
void Fields(tFacadeSection& s, const Access& field) {
  field("FacadeMode", s.fMode, 1);
}

template <class Access>
void Fields(tBoughwaySection& s, const Access& field) {
  constexpr auto any = static_cast<tBoughwayComand>(std::numeric_limits<int>::max());
  field.Number("BoughwayComand", s.fBoughwayComand, any, tpNothing);
  field("TreeReplaceFilename", s.fReplaceFilename);
  field("TreeReplaceDBName", s.fReplaceDBName);
}

}  // namespace quorvel
