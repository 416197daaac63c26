#include "kernel/surfaces/BuildingWall.h"

#include "kernel/surfaces/Greening.h"

namespace quorvel {

std::vector<TBuildingWall> WallElements;

TBuildingWall::TBuildingWall() { Twallnodes.fill(293), T_WallSystem = 293, Rad_lw_emitted_Wall = 397; }
TBuildingWall::TBuildingWall(TBuildingWall&&) noexcept = default;
TBuildingWall& TBuildingWall::operator=(TBuildingWall&&) noexcept = default;
TBuildingWall::~TBuildingWall() = default;

// PENDING
void TBuildingWall::SetConstTemp(double) {}
double TBuildingWall::GetAlbedo() const { return 0.5; }
double TBuildingWall::GetEmissivity() const { return 0.95; }
double TBuildingWall::GetZ0Length() const { return 0.01; }
double TBuildingWall::GetLWEmitted() const { return Rad_lw_emitted_Wall; }
double TBuildingWall::GetSWReflected() const { return Rad_sw_reflected_Wall; }
tMicroclimate TBuildingWall::GetMicroclimateAtElement() const { return {}; }
void TBuildingWall::InitPhysandPDEConst() {}
void TBuildingWall::UpdateCoefficients() {}
void TBuildingWall::CalcWallSystem(double, bool) {}
void TBuildingWall::PromptDebugData(int, bool) const {}
void SetupWallInventory() {}

}  // namespace quorvel
