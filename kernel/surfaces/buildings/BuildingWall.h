#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "kernel/model/grid/GridCell.h"
#include "kernel/surfaces/buildings/LayerConduction.h"
#include "kernel/surfaces/buildings/Microclimate.h"

namespace quorvel {

class tGreening;
struct tMaterialDataRec;

// How the search for the temperature of a surface ended. Without a valid one the surface takes SurfTResetValue.
enum class tSurfaceSearch : std::uint8_t { Found, NotFound, Invalid };
struct tWallSearches {
  tSurfaceSearch outside = tSurfaceSearch::Found, inside = tSurfaceSearch::Found;
};

// Between the inner surface of a wall and the room, W/(m² K)
inline constexpr double InnerHeatTransfer = 7.7;

// One face of the grid that carries a wall or a roof, seen from the cell in front of it.
class TBuildingWall {
 public:
  TBuildingWall();
  TBuildingWall(TBuildingWall&&) noexcept;
  TBuildingWall& operator=(TBuildingWall&&) noexcept;
  ~TBuildingWall();

  void SetConstTemp(double temperature);  // the whole wall, K

  // The construction by layer, from the outer one (0) to the inner one (2). A single wall is three equal layers.
  const tMaterialDataRec& GetLayerMaterial(int layer) const;
  double GetLayerThickness(int layer) const;  // m

  // Of the outer surface
  double GetAlbedo() const;
  double GetEmissivity() const;
  double GetZ0Length() const;  // m

  // What the element with its greening sends out, W/m²
  double GetLWEmitted() const;
  double GetSWReflected() const;

  bool TouchesSubstrate() const;  // of its greening: no air in between
  double GetHeatFromAir() const;  // to the surface of the wall itself, W/m²

  tMicroclimate GetMicroclimateAtElement() const;

  void InitPhysandPDEConst();  // once, when the element stands in its place
  void UpdateCoefficients();   // Km and HC, with the exchange coefficients of the air
  // Renews HC between a surface in this place and the air that flows past it, W/(m² K): by the speed of the air, the
  // roughness length and the temperature of both.
  void UpdateHeatTransfer(double& HC, double speed, double z0, double tAir, double tSurface) const;
  tWallSearches CalcWallSystem(double dt);  // one surface step with the greening. Writes to this element alone
  // What the air of the free cell sees: the wall, or leaves and what lies behind them. Single walls, which follow after
  // the step of all elements, call it once more.
  void CalcExchangeWithAir();

  void PromptDebugData(int listIndex, bool onlyErrors) const;  // logs what the element is

  int LinkWallDBIndex = -1;        // wall database; single walls: single-wall database
  bool IsSingleWall = false;       // a thin wall; its elements hold the sums of its sides in the air
  int SidesInAir = 1;              // 2 = a single wall between two air cells
  std::int8_t WallType = -1;       // face: 0 = x, 1 = y, 2 = z
  std::int8_t ViewDir = -1;        // tViewDir
  double SurfaceFactor = -1;       // 1 / cell size across the face, 1/m: turns a flux into a source of the cell
  tGridCell FreeCell{-1, -1, -1};  // the cell in front of the wall
  tGridCell WallCell{-1, -1, -1};  // the cell whose x, y or z face carries the wall; may be the free cell
  bool FreeCellInDEM = false;      // buried: terrain in front of the wall
  double CellArea = 0;             // m²
  std::unique_ptr<tGreening> Greening;
  int BuildingNr = -1;       // position in BuildingStates; 0 = no numbered building, -1 = single wall
  int BuildingNr_ORIG = -1;  // its number in the area input
  double deltaWall = 0;      // from the face to the centre of the exchanging air, m

  // The state after the last surface step
  tMicroclimate WallMicroClimate;  // behind the greening
  tLayerNodes Twallnodes;          // K
  double q_FluxWall = 0;           // vapour into the free cell, (g/kg)/s
  double Rad_lw_input_Wall = 0;    // radiation at the wall surface, W/m²
  double Rad_Sw_input_Sum_Wall = 0;
  double Rad_sw_absorbed_Wall = 0;
  double Rad_sw_reflected_Wall = 0;
  double Rad_lw_emitted_Wall;
  double H_Facade = 0, LE_Facade = 0;  // sensible and latent heat into the air, W/m²
  double T_WallSystem;                 // surface temperature that the air sees, K
  double Kh_WallSystem = 0;            // heat exchange coefficient towards the free cell, m²/s

  // The exchange with the air of the moment
  double HC = 0;  // heat transfer coefficient, W/(m² K)
  double Km = 0;  // momentum exchange coefficient, m²/s

 private:
  tWallSearches CalcTWall(double dt);
  double FindOuterTemperature(tSurfaceSearch& search) const;
  double FindInnerTemperature(tSurfaceSearch& search) const;
  void TakeSoilTemperature();

  tLayerConduction conduction_;
};

// The air in a free cell and the radiation on a wall that looks into it; `receiving` is the cell where the radiation on
// that wall is kept.
tMicroclimate GetMicroclimateInFront(int viewDir, const tGridCell& free, const tGridCell& receiving);

// All elements of the run. The position in the list is an element's identity everywhere. Written by SetupWallInventory.
extern std::vector<TBuildingWall> WallElements;

// Makes the elements for all faces with a wall and writes their positions into WallElementIndexX, Y and Z.
void SetupWallInventory();

}  // namespace quorvel
