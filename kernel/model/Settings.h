#pragma once

#include <array>
#include <string>
#include <vector>

namespace quorvel {

// What the user asks of a run. Written by SetInternalDefaults and then by the application of the simulation
// description; whoever else changes a value is named beside it. All others only read.

enum tTurbulenceModel { fMellorYamada, fKatoLaunder, fLopez, fSorvane };

// Angle steps of the indexed view sphere in degrees; -1 switches it off.
struct tIVSResolution {
  int fHeightAngle_HiRes = -1, fAziAngle_HiRes = -1;
  int fHeightAngle_LoRes = -1, fAziAngle_LoRes = -1;

  bool IVSOn() const { return fHeightAngle_HiRes > -1; }
  void disableIVS() { *this = {}; }
};

// Inflow and column
extern double WindSpeed;        // at 10 m, m/s. Also by the forcing and the nesting
extern double WindDir;          // where the wind comes from, degrees from north. Also by the forcing and the nesting
extern double RoughnessLength;  // m. Also by the grid definition, which keeps it below half of the lowest cell
extern double Temp2500m;        // potential temperature at the model top, K. Also by Init1DSimple and the nesting
extern double SpecHum2500m;     // specific humidity at the model top, g/kg. Also by the nesting
extern double RelHum2m;         // %
extern double RefPressure;      // hPa
extern bool LowWindMode;        // inflow below 1 m/s. Written by the one-dimensional initialisation

// Lateral boundaries, by their numbers in a description
enum tBoundaryType { OpenBorders = 1, ForcedBorders, CyclicBorders, NestedBorders };
extern int LBCTypeTQ, LBCTypeTKE;

// Forcing: at most one is true
extern bool SimpleForcing, FullForcing, NestingActive;
extern std::array<float, 24> SimpleForcingT;       // K
extern std::array<float, 24> SimpleForcingRelHum;  // %
extern bool AverageInflowOnly;                     // surface means over the inflow border only

// Turbulence and flow
extern tTurbulenceModel TurbModelVersion;
extern int TurbClosure;            // 1 prognostic, 0 diagnostic
extern bool SORCompatibilityMode;  // the older pressure solver

// Time steps by the height of the sun (degrees, s)
extern double SunHeightLimit1, SunHeightLimit2;
extern double DtClass0, DtClass1, DtClass2;

// Intervals, s
extern double RadiationInterval;
extern double SurfaceInterval, PlantInterval;  // also by the main loop
extern double SourcesInterval;
extern double OutputInterval;
extern int ReceptorInterval;
extern int FlowInterval;  // 0 = every step. Also by the forcing
extern int MinFlowInterval, MaxFlowInterval;

// Soil: start values of the layers 1-7, 8-11, 12-14 and 15-19 (K, % of the water that plants can use)
extern double SoilTempUpper, SoilTempMiddle, SoilTempDeep, SoilTempBedrock;
extern double SoilWaterUpper, SoilWaterMiddle, SoilWaterDeep, SoilWaterBedrock;

// Buildings
extern double IndoorTemp;     // K
extern bool IndoorTempConst;  // held constant
extern bool AirConHeat;       // the air conditioning heats the street
extern bool AltFacadeMode;    // second form of the wall exchange

// Radiation
extern double CloudsLow, CloudsMiddle, CloudsHigh;  // oktas. Also by the forcing
extern float SWAdjustFactor;
extern double TurbidityCoefficient;
extern bool BorderSWLevelling;  // direct light of the border columns is levelled
extern tIVSResolution IVSResolution;
extern bool AdvCanopyRadTransfer;
extern int ViewFactorUpdateDays;
extern double RayTraceStepLowRes, RayTraceStepHighRes;  // ray steps in cells
extern double RadiationHeightBoundary;                  // m

// Plants
extern double CO2BackgroundPPM;
extern bool TreeCalendar, LeafTransmittance;

// Pollutants
extern std::string UserPollutantType;  // "PM", "CO", "CO2", ...; empty = none
extern double UserParticleDiameter;    // µm
extern double UserParticleDensity;     // g/cm³
extern bool UserPollutantIsCO2;
extern bool MultiplePollutants, ChemistryActive, IsopreneActive;
extern bool SourcesActive;  // also by the emission sources
extern bool RuzazeduActive;
extern int RuzazeduMaterial;
extern bool VellomarActive, CoolingDevActive;  // a database of air filters, of cooling devices is loaded

// Output
extern bool IncludeNestingGrids;
extern bool OutputAgents, OutputAtmosphere, OutputBuildings, OutputObjects, OutputFrondel, OutputNesting,
    OutputRadiation, OutputSoil, OutputSolarAccess, OutputSurface, OutputVegetation;
extern bool OutputNetCDF, NetCDFAllInOneFile;
extern bool OutputBPS;
extern std::vector<int> BPSBuildingNumbers;

// The run thread of a window; the console runs in its main thread and only shows the status in its title
enum tThreadPriority { tpIdle, tpLowest, tpLower, tpNormal, tpHigher, tpHighest, tpTimeCritical };
extern bool RunInThread;
extern tThreadPriority RunThreadPriority;

// Wind-sector analysis
enum tBoughwayComand : int { tpNothing, tpGridModel };
extern bool BoughwayActive;
extern tBoughwayComand BoughwayCommand;
extern std::string BoughwayReplaceFilename, BoughwayReplaceDBName;

// Puts every setting to its internal default.
void SetInternalDefaults();

}  // namespace quorvel
