#include "kernel/output/CellValues.h"

#include <cmath>
#include <numbers>

#include "common/system/Hypot.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/MoistAir.h"
#include "kernel/surfaces/plants/Photosynthesis.h"

namespace quorvel {

double CalcWindDirection(double u, double v) {
  const double direction = (std::atan2(u, v) / std::numbers::pi + 1) * 180;
  return direction >= 360 ? direction - 360 : direction;
}

double InflowDirectionOnGrid() { return LiftedDirection(WindDir - ModelRotation); }

// --- Ground ----------------------------------------------------------------------------------------------------------

int TerrainCellsOfColumn(int i, int j) {
  for (int k = 1; k <= NZ; ++k)
    if (!IsTerrainCell(i, j, k)) return k - 1;
  return 0;
}

double SurfaceTemperatureDelta(int i, int j, int) { return PotTemp(i, j, 0) - TSurfRef; }

// --- Air -------------------------------------------------------------------------------------------------------------

double HorizontalWindSpeedAtCell(int i, int j, int k) { return Hypot2D(UWind(i, j, k), VWind(i, j, k)); }

double WindSpeedChangeAtCell(int i, int j, int k) {
  const double inflow = Hypot2D(U1D[k], V1D[k]);
  return inflow > CompareEpsilon ? 100 * WindSpeedAtCell(i, j, k) / inflow : Missing;
}

double WindDirectionAtCell(int i, int j, int k) {
  return DirectionOnMap(CalcWindDirection(UWind(i, j, k), VWind(i, j, k)));
}

double AirTemperatureAtCell(int i, int j, int k) { return PotTemp(i, j, k) - ZeroCelsius; }
double TemperatureDeltaAtCell(int i, int j, int k) { return PotTemp(i, j, k) - TRefProfile[k]; }

double TemperatureChangeAtCell(int i, int j, int k) {
  const double before = PotTempAtOutput(i, j, k), seconds = ModelTime - TSnapshotTime;
  return before == 0 || seconds <= 0 ? 0 : (PotTemp(i, j, k) - before) / seconds * 3600;
}

double RelativeHumidityAtCell(int i, int j, int k) {
  return CalcRelativeHumidity(SpecHumField(i, j, k), PotTemp(i, j, k));
}
double ShearProductionAtCell(int i, int j, int k) { return KmVert(i, j, k) * Deformation(i, j, k); }
double LongwaveHeatingAtCell(int i, int j, int k) { return LwDivHeating(i, j, k) * 3600; }

// --- Radiation -------------------------------------------------------------------------------------------------------

double ReflectedSWAtCell(int i, int j, int k) {
  return double(RadiationFields[ViewUp](i, j, k)) + RadiationFields[ViewDown](i, j, k);
}

double MeanRadiantTempAtCell(int i, int j, int k) {
  const double temperature = MeanRadTemp(i, j, k);
  return temperature == Missing ? Missing : temperature - ZeroCelsius;
}

// --- Leaves ----------------------------------------------------------------------------------------------------------

double LeafTemperatureAtCell(int i, int j, int k) { return LeafTemp(i, j, k) - ZeroCelsius; }
double LeafWaterAtCell(int i, int j, int k) { return LeafWater(i, j, k) * 1000.0; }
double LeafHeatFluxAtCell(int i, int j, int k) { return LeafHeatFlux(i, j, k) / LADField(i, j, k); }
double LeafVapourFluxAtCell(int i, int j, int k) { return LeafVapourFlux(i, j, k) / LADField(i, j, k); }
double LeafCO2FluxAtCell(int i, int j, int k) { return CO2SourceField(i, j, k) * AirDensity / LADField(i, j, k); }

// --- CO2 and pollutants ----------------------------------------------------------------------------------------------

double CO2AtCell(int i, int j, int k) { return CO2Field(i, j, k) * AirDensity; }

double CO2ppmAtCell(int i, int j, int k) {
  return CO2AtCell(i, j, k) / CO2ConversionFactor(PotTemp(i, j, k), SpecHumField(i, j, k));
}

double UserPollutantAtCell(int i, int j, int k) { return ValueIfSized(PollutantConc[1], i, j, k) * AirDensity; }

tCellValue ConcentrationOf(int species) {
  if (species == SpUser && UserPollutantIsCO2) return [](int i, int j, int k) { return CO2AtCell(i, j, k) * 1000; };
  return [species](int i, int j, int k) { return ValueIfSized(PollutantConc[species], i, j, k) * AirDensity; };
}

tCellValue OnSurface(const tCellValue& valueAt) {
  return [=](int i, int j, int) { return valueAt(i, j, 0); };
}
tCellValue AboveSurface(const tCellValue& valueAt) {
  return [=](int i, int j, int) { return valueAt(i, j, TerrainLevel(i, j) + 1); };
}
tCellValue AtPedestrian(const tCellValue& valueAt) {
  return [=](int i, int j, int) { return valueAt(i, j, BioClimateLevel(i, j)); };
}

}  // namespace quorvel
