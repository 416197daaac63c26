#include "kernel/surfaces/buildings/BuildingWall.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <string>
#include <tuple>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/numerics/Emission.h"
#include "kernel/surfaces/buildings/Buildings.h"
#include "kernel/surfaces/buildings/WallFaces.h"
#include "kernel/surfaces/greening/Greening.h"

namespace quorvel {

std::vector<TBuildingWall> WallElements;

namespace {

constexpr double StartTemperature = 293;  // K

// The plane that a wall makes, for the sun: its tilt from the horizontal and the azimuth that it faces, degrees.
struct tPlane {
  double tilt, azimuth;
};
constexpr tPlane PlaneOfViewDir[] = {{90, 90}, {90, 180}, {90, 270}, {90, 0}, {180, 0}, {0, 0}};

struct tWallFace {
  tGridCell cell;
  int direction;
  auto Order() const { return std::tie(cell.k, cell.j, cell.i, direction); }
};

// All faces with a wall, level by level.
std::vector<tWallFace> WallFaces() {
  std::vector<tWallFace> faces;
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      for (int k = 1; k <= NZ - 1; ++k)
        for (int direction = 0; direction < 3; ++direction)
          if (FaceFields[direction].WallDBIndex(i, j, k) != Missing) faces.push_back({{i, j, k}, direction});
  std::ranges::sort(faces, [](const tWallFace& a, const tWallFace& b) { return a.Order() < b.Order(); });
  return faces;
}

bool IsOpen(const tGridCell& cell) {
  return !IsOutsideModelArea(cell.i, cell.j, cell.k) &&
         (AirCell(cell.i, cell.j, cell.k) || IsTerrainCell(cell.i, cell.j, cell.k));
}

// The element on a face that looks into `free`, one of the cells beside it.
void AddElement(const tWallFace& face, const tGridCell& free) {
  const auto& [i, j, k] = face.cell;
  const int viewDir = (free == face.cell ? TowardsCell : TowardsNeighbour)[face.direction];
  const tGridCell behind = CellBehindWall(free, viewDir);
  const tFaceFields& fields = FaceFields[face.direction];
  const int position = static_cast<int>(WallElements.size());

  TBuildingWall& wall = WallElements.emplace_back();
  wall.LinkWallDBIndex = fields.WallDBIndex(i, j, k);
  wall.IsSingleWall = fields.SingleWall(i, j, k);
  wall.WallType = static_cast<std::int8_t>(face.direction);
  wall.ViewDir = static_cast<std::int8_t>(viewDir);
  wall.FreeCell = free, wall.WallCell = face.cell;
  wall.FreeCellInDEM = IsTerrainCell(free.i, free.j, free.k);
  // A buried wall needs no size of the cell in front, and below the lowest cells there is none.
  const double size = GetSizeAcrossFace(wall.IsSingleWall || wall.FreeCellInDEM ? face.cell : free, face.direction);
  wall.SurfaceFactor = 1 / size, wall.deltaWall = size / 2;
  wall.CellArea = GetFaceArea(face.cell, face.direction);
  if (!wall.IsSingleWall) {
    wall.BuildingNr = BuildingNrGrid(behind.i, behind.j, behind.k);
    wall.BuildingNr_ORIG = GetOrgBuildingNr(wall.BuildingNr);
  }
  if (const int greening = fields.GreeningDBIndex(i, j, k); greening != Missing && !wall.FreeCellInDEM)
    wall.Greening = std::make_unique<tGreening>(greening, wall);
  fields.WallElementIndex(i, j, k) = position;
}

}  // namespace

TBuildingWall::TBuildingWall()
    : Rad_lw_emitted_Wall(CalcEmission(0.95, StartTemperature)), T_WallSystem(StartTemperature) {
  Twallnodes.fill(StartTemperature);
}
TBuildingWall::TBuildingWall(TBuildingWall&&) noexcept = default;
TBuildingWall& TBuildingWall::operator=(TBuildingWall&&) noexcept = default;
TBuildingWall::~TBuildingWall() = default;

void TBuildingWall::SetConstTemp(double temperature) {
  Twallnodes.fill(temperature);
  T_WallSystem = temperature;
}

const tMaterialDataRec& TBuildingWall::GetLayerMaterial(int layer) const {
  return MaterialDB.Data[IsSingleWall ? SingleWallDB.Data[LinkWallDBIndex].MaterialIndex
                                      : WallDB.Data[LinkWallDBIndex].materialIndex[layer]];
}

double TBuildingWall::GetLayerThickness(int layer) const {
  return IsSingleWall ? SingleWallDB.Data[LinkWallDBIndex].Thickness / 3.0
                      : WallDB.Data[LinkWallDBIndex].thicknessLayer[layer];
}

double TBuildingWall::GetAlbedo() const { return GetLayerMaterial(0).reflection; }
double TBuildingWall::GetEmissivity() const { return GetLayerMaterial(0).emissivity; }

double TBuildingWall::GetZ0Length() const {
  return IsSingleWall ? SingleWallDB.Data[LinkWallDBIndex].Roughnesslength
                      : WallDB.Data[LinkWallDBIndex].roughnessLength;
}

double TBuildingWall::GetLWEmitted() const {
  if (!Greening) return Rad_lw_emitted_Wall;
  const double leaves = Greening->GreeningPlant.Rad_lw_emitted_Leaf / 2;  // their outer side
  const auto& substrate = Greening->GreeningSubstrate;
  const double behind = substrate ? substrate->Rad_lw_emitted_Subst : Rad_lw_emitted_Wall;
  return Greening->GreeningWeight * leaves + (1 - Greening->GreeningWeight) * behind;
}

double TBuildingWall::GetSWReflected() const {
  return Greening ? Greening->q_sw_reflectedGreening : Rad_sw_reflected_Wall;
}

tMicroclimate TBuildingWall::GetMicroclimateAtElement() const {
  // What arrives at a face is kept at the cell that carries it, at a single wall in the air on each side.
  return GetMicroclimateInFront(ViewDir, FreeCell, IsSingleWall ? FreeCell : WallCell);
}

void TBuildingWall::PromptDebugData(int listIndex, bool onlyErrors) const {
  static constexpr const char* TypeText[] = {"X-Wall", "Y-Wall", "Z-Wall"};
  static constexpr const char* ViewText[] = {"EAST", "SOUTH", "WEST", "NORTH", "DOWN", "UP"};  // by tViewDir
  const bool hasType = WallType >= 0 && WallType <= 2, hasView = ViewDir >= ViewEast && ViewDir <= ViewUp;
  const bool isLinked = LinkWallDBIndex != Missing, isValid = hasType && hasView && isLinked;
  if (onlyErrors && isValid) return;

  std::string line = "Wall#" + std::to_string(listIndex) + "  | ";
  line += hasType ? TypeText[WallType] : "ERROR: No Walltype assigned";
  line += " | ";
  line += hasView ? std::string("View: ") + ViewText[ViewDir] : "ERROR: View Dir not assigned";
  line += "| Assoc Bldg:" + std::to_string(BuildingNr);
  line += "| Link to WallDB:" + (isLinked ? std::to_string(LinkWallDBIndex) : " ????");
  line += " | Free Cell: " + CellText(FreeCell) + " | Cell with Wall: " + CellText(WallCell);
  PostLogLine(line, isValid ? fStSmall : fStError);
}

tMicroclimate GetMicroclimateInFront(int viewDir, const tGridCell& free, const tGridCell& receiving) {
  const auto& [i, j, k] = free;
  tMicroclimate air;
  air.i_freeCell = i, air.j_freeCell = j, air.k_freeCell = k;
  air.Tair = PotTemp(i, j, k);
  air.qAir = SpecHumField(i, j, k);
  air.CO2 = CO2Field(i, j, k);
  air.WindSpeed = air.WindSpeed_AtSurface = WindSpeedAtCell(i, j, k);

  const tPlane plane = PlaneOfViewDir[viewDir];
  air.SolarAngle = CalcIncidenceAngleTilted(plane.tilt, plane.azimuth);
  air.lambert = std::max(0.0, std::cos(air.SolarAngle * std::numbers::pi / 180));
  air.Rad_Sw_Dir = DirectSW(i, j, k);
  air.Rad_SW_Diff = DiffuseSWAtCell(i, j, k);
  air.Rad_SW_Reflected_Input = RadiationFields[viewDir](receiving.i, receiving.j, receiving.k);
  air.Rad_LW_Input = LWFluxes[viewDir](receiving.i, receiving.j, receiving.k);
  return air;
}

void SetupWallInventory() {
  for (const tFaceFields& fields : FaceFields) fields.WallElementIndex.Fill(Missing);
  const std::vector<tWallFace> faces = WallFaces();
  WallElements.clear();
  WallElements.reserve(faces.size());
  for (const tWallFace& face : faces) {
    // A wall between two free cells has an element on each side. Its face names the second one, so that one which
    // terrain buries comes first.
    tGridCell first = face.cell, second = GetFaceNeighbour(face.cell, face.direction);
    if (IsTerrainCell(second.i, second.j, second.k)) std::swap(first, second);
    for (const tGridCell& free : {first, second})
      if (IsOpen(free)) AddElement(face, free);
  }
  for (TBuildingWall& wall : WallElements) wall.InitPhysandPDEConst();
  FindWallFaces();
  PostLogLine("*");
  PostLogLine("Setting up dynamic wall and roof inventory.....");
  PostLogLine("Facade/roof elements used: " + std::to_string(WallElements.size()));
}

}  // namespace quorvel
