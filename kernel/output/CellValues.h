#pragma once

#include "common/system/Field.h"
#include "kernel/output/Quantity.h"

namespace quorvel {

// The state of a cell in the units of the results. All files take their values from here; each has its own rule for
// cells without data.

// Where a wind blows from, degrees clockwise from the grid's +y; 0 to below 360.
double CalcWindDirection(double u, double v);
double InflowDirectionOnGrid();  // the same of the wind that drives the run

// Ground
int TerrainCellsOfColumn(int i, int j);             // below its first other cell; 0 when it has no other
double SurfaceTemperatureDelta(int i, int j, int);  // against the mean of the surface, K

// Air
double HorizontalWindSpeedAtCell(int i, int j, int k);  // m/s
double WindSpeedChangeAtCell(int i, int j, int k);      // against the inflow at that height, %; -999 in a calm
double WindDirectionAtCell(int i, int j, int k);        // from true north, degrees
double AirTemperatureAtCell(int i, int j, int k);       // °C
double TemperatureDeltaAtCell(int i, int j, int k);     // against the reference of the level, K
double TemperatureChangeAtCell(int i, int j, int k);    // since the last snapshot, K/h; 0 without one
double RelativeHumidityAtCell(int i, int j, int k);     // %
double ShearProductionAtCell(int i, int j, int k);      // of turbulence, m²/s³
double LongwaveHeatingAtCell(int i, int j, int k);      // K/h

// Radiation
double ReflectedSWAtCell(int i, int j, int k);      // from both halves of the sphere, W/m²
double MeanRadiantTempAtCell(int i, int j, int k);  // °C; -999 stays

// Leaves, for cells that have some
double LeafTemperatureAtCell(int i, int j, int k);  // °C
double LeafWaterAtCell(int i, int j, int k);        // g/m²
double LeafHeatFluxAtCell(int i, int j, int k);     // per leaf area, K m/s
double LeafVapourFluxAtCell(int i, int j, int k);   // per leaf area, (g/kg) m/s
double LeafCO2FluxAtCell(int i, int j, int k);      // per leaf area, mg/(m² s); negative = uptake

// CO2 and pollutants. Without sources there is nothing of a pollutant.
double CO2AtCell(int i, int j, int k);            // mg/m³
double CO2ppmAtCell(int i, int j, int k);         // ppm
double UserPollutantAtCell(int i, int j, int k);  // species 1, µg/m³
tCellValue ConcentrationOf(int species);          // µg/m³; of the CO2 field when that is the user's pollutant

// The value of a field that only some runs size; 0 without it.
inline double ValueIfSized(const Field3<double>& field, int i, int j, int k) {
  return field.IsSized() ? field(i, j, k) : 0;
}

// A field as it stands. A field of columns gives the same for all levels.
template <class T>
tCellValue ValueOf(const Field3<T>& field) {
  return [&field](int i, int j, int k) { return static_cast<double>(field(i, j, k)); };
}
template <class T>
tCellValue ValueOf(const Field2<T>& field) {
  return [&field](int i, int j, int) { return static_cast<double>(field(i, j)); };
}

// The value of a column at one of its levels: the ground surface, the first air cell or the pedestrian's cell.
tCellValue OnSurface(const tCellValue& valueAt);
tCellValue AboveSurface(const tCellValue& valueAt);
tCellValue AtPedestrian(const tCellValue& valueAt);

}  // namespace quorvel
