// PENDING: soil model
#include "kernel/surfaces/SoilModel.h"

namespace quorvel {

void InitSoilMoisture() {}
void InitSoilTemperature() {}
void CalcSoil(double) {}
double GetSoilWaterAvailability(int, int, int) { return 1; }
void UpdateSoilWaterAvail() {}
void IrrigateSoilProfile(const std::vector<std::string>&) {}

}  // namespace quorvel
