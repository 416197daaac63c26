// PENDING: surface energy balance
#include "kernel/surfaces/SurfaceBalance.h"

#include "kernel/atmosphere/AirFields.h"
#include "kernel/runcontrol/state/Grid.h"

namespace quorvel {

bool PanicWritten = false;

void CalcSurfaceAlbedo() {}
void CalcSurfaceTemperatures() {}
double CalcInitialSurfaceHumidity(double, double airHumidity) { return airHumidity; }

double GetMeanSurfaceTemperature() {
  double sum = 0;
  int columns = 0;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      if (BuildingHeight(i, j) == 0) sum += PotTemp(i, j, 0), ++columns;
  return columns > 0 ? sum / columns : 293;
}

}  // namespace quorvel
