#include "kernel/setup/AreaInput.h"

namespace quorvel {

bool IsFull3DDesign = false;
double BaseSpacingZ = 0;
bool UseSplitting = false, UseTelescoping = false;
double TelescopingFactor = 1, TelescopingStart = 0;

std::array<float, 2> GeorefLowerLeft{};
int UTMZone = -1;
std::string ProjectionSystem;

// PENDING
bool LoadAreaInputFile(const std::string&) { return true; }
bool CheckCapturedPoints() { return false; }

}  // namespace quorvel
