#include "kernel/pollutants/CO2Transport.h"

#include <algorithm>
#include <vector>

#include "kernel/atmosphere/AirBorders.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/numerics/transport/Transport.h"
#include "kernel/surfaces/plants/Photosynthesis.h"

namespace quorvel {

namespace {

// Background of the user's pollutant when that is CO2, mg/kg; 0 when the simulation gives none.
double BackgroundOfPollutant() {
  const std::vector<double>& profile = PollutantBoundaryProfile[1];
  return UserPollutantIsCO2 && int(profile.size()) > NZ ? profile[NZ] / 1000 : 0;
}

void AddCO2Sources(int i, int j, double* source) {
  const double* plants = CO2SourceField.Column(i, j);
  if (LeafColumn(i, j))
    for (int k = 1; k < NZ; ++k) source[k] += plants[k];
  if (!CO2SourcesOn) return;
  const double* emissions = EmissionRate[1].Column(i, j);
  for (int k = 1; k < NZ; ++k) source[k] += emissions[k] / 1000;  // µg become mg
}

void ClipNegative(int i, int j) {
  double* column = CO2Field.Column(i, j);
  for (int k = 1; k < NZ; ++k) column[k] = std::max(column[k], 0.0);
}

}  // namespace

void InitCO2Concentration() {
  CO2Background = BackgroundOfPollutant();
  if (CO2Background == 0)
    CO2Background = CO2BackgroundPPM * CO2ConversionFactor(T1D[Level2m], Q1D[Level2m]) / AirDensity;
  CO2Field.Fill(CO2Background);
  CO2SourceField.Fill(0);
}

void CalcCO2Transport(double dt) {
  const std::vector<double> background(NZ + 1, CO2Background);
  const Transport transport{.exchangeFactor = 0.625 * KhPerKm,
                            .order = SweepOrder::XYZ,
                            .ends = {.inflow = background.data(), .zeroGradient = true},
                            .bottom = CO2Background,
                            .top = CO2Background};
  const LargestChange largest = AdvanceTransport(CO2Field, transport, dt, AddCO2Sources, ClipNegative);
  SetBordersByType(CO2Field, ForcedBorders, background);
  MaxDeltaCO2 = largest.value;
  WarnOfInstability("dCO2/dt", largest);
}

}  // namespace quorvel
