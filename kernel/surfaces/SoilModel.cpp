#include "kernel/surfaces/SoilModel.h"

#include <algorithm>
#include <cmath>

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/SoilFields.h"
#include "kernel/surfaces/SoilLayers.h"

namespace quorvel {

namespace {}  // namespace

}  // namespace quorvel
namespace quorvel {
void InitSoilMoisture() {}
void InitSoilTemperature() {}
double GetSoilWaterAvailability(int, int, int) { return 1; }
void UpdateSoilWaterAvail() {}
void IrrigateSoilProfile(const std::vector<std::string>&) {}
}
