#include <array>

#include "kernel/output/ObjectCode.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/SolarAccess.h"
#include "kernel/radiation/SolarAccessFiles.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/Buildings.h"
#include "kernel/surfaces/GridLogic.h"

namespace quorvel {

namespace {

// A face with a wall. Its sun is that of a point just off its middle, on the side of the air: in its own cell, or in
// the cell before when its own is a building.
struct tFace {
  tGridCell cell;
  int axis;
  bool inOwnCell;
  int sunny = 0;  // steps with sun
};

int OutputBorder() { return IncludeNestingGrids ? 0 : NestingGrids; }

std::vector<tFace> FindFaces() {
  const int border = OutputBorder();
  std::vector<tFace> faces;
  for (int i = border + 1; i <= NX - border; ++i)
    for (int j = border + 1; j <= NY - border; ++j)
      for (int k = 1; k <= NZ; ++k)
        for (int axis = 0; axis < 3; ++axis)
          if (const tGridCell cell{i, j, k}; GetFaceWallDBIndex(cell, axis) > Missing)
            faces.push_back({cell, axis, !IsBuildingCell(i, j, k)});
  return faces;
}

tRayPath PathFromFace(int k, int axis, bool inOwnCell, const tSunVector& sun) {
  constexpr double Distance = 0.2;                                  // from the face, m
  const std::array<double, 3> size{DX[NX / 2], DY[NY / 2], DZ[k]};  // all columns count like those in the middle
  std::array<double, 3> offset{};
  offset[axis] = -size[axis] / 2 + (inOwnCell ? Distance : -Distance);
  return {k, {sun.height, sun.azimuth}, {offset[0], offset[1], offset[2]}};
}

// The ways to the sun from the faces of every level.
class tFacePaths {
 public:
  explicit tFacePaths(const tSunVector& sun) {
    for (int k = 0; k <= NZ; ++k)
      for (int axis = 0; axis < 3; ++axis)
        for (const bool inOwnCell : {false, true}) paths_.push_back(PathFromFace(k, axis, inOwnCell, sun));
  }
  const tRayPath& operator[](const tFace& face) const {
    return paths_[(face.cell.k * 3 + face.axis) * 2 + face.inOwnCell];
  }

 private:
  std::vector<tRayPath> paths_;
};

// Counts the sunny steps of all faces; returns the steps with the sun above the horizon.
int CountSunSteps(const tSunPeriod& period, std::vector<tFace>& faces) {
  RayGrid.Update();
  return ForEachSunStep(period, "Getting 3D shading facades for ", [&](const tSunVector& sun) {
    const tFacePaths toSun(sun);
    ParallelFor(0, static_cast<int>(faces.size()) - 1,
                [&](int n) { faces[n].sunny += !IsCellShaded(toSun[faces[n]], faces[n].cell.i, faces[n].cell.j); });
  });
}

TQDXFile HeaderOf(const std::string& label) {
  TQDXFile header = SolarAccessHeader("_SAFAC_", OutputBorder());
  header.filetype = 3, header.fileContent = fcFacadeSolarAccess;
  header.SpatialDimensions = 3, header.DataPerVariable = 3;
  header.GridsK = NZ, header.sizedz.assign(&DZ[1], &DZ[1] + NZ);
  header.nameVars = {"Wall Sunhours " + label + " (h)", "Wall Shadow hours " + label + " (h)"};
  header.numberVars = 2;
  return header;
}

void Analyse(const tSunPeriod& period) {
  std::vector<tFace> faces = FindFaces();
  const int daylight = CountSunSteps(period, faces);

  const TQDXFile header = HeaderOf(period.label);
  const int border = OutputBorder();
  const std::size_t cells = std::size_t(header.GridsI) * header.GridsJ * NZ;
  std::vector<float> data(7 * cells, Missing);  // what the cells hold, then two values for each of their faces
  std::size_t n = 0;
  for (int k = 1; k <= NZ; ++k)
    for (int j = border + 1; j <= NY - border; ++j)
      for (int i = border + 1; i <= NX - border; ++i) data[n++] = float(FacadeFileObjectCode(i, j, k));
  for (const auto& [cell, axis, inOwnCell, sunny] : faces) {
    const std::size_t place =
        (std::size_t(cell.k - 1) * header.GridsJ + cell.j - border - 1) * header.GridsI + cell.i - border - 1;
    data[cells + 3 * place + axis] = period.Hours(sunny);
    data[4 * cells + 3 * place + axis] = period.Hours(daylight - sunny);
  }
  WriteSolarAccessPair(header, period.label, data);
}

// A sunset is only looked for after a sunrise.
void LogSunriseAndSunset(const tSunPeriod& day) {
  DateTime sunrise, sunset;
  bool risen = false, down = false;
  for (int step = 0; step < day.steps && !down; ++step) {
    const DateTime t = day.start + step * std::chrono::minutes(day.minutes);
    const double height = CalcSunPosition(t).height;
    if (!risen && height > 0) risen = true, sunrise = t;
    if (risen && height < 0) down = true, sunset = t;
  }
  const std::string begin = "Sun data for " + day.label + ": ";
  if (!risen)
    PostLogLine(begin + "No Sunrise; Sunset: 00:00:00");
  else
    PostLogLine(begin + "Sunrise: " + TimeToHMSStr(sunrise) +
                (down ? " Sunset: " + TimeToHMSStr(sunset) : " No Sunset"));
}

}  // namespace

void CalcSolarAccessFacadesDay(DateTime dayStart) {
  if (!OutputSolarAccess) return;
  LogSunriseAndSunset(SunDay(dayStart));
  Analyse(SunDay(dayStart));
}

void CalcSolarAccessFacadesYear() {
  if (OutputSolarAccess) Analyse(SunYear());
}

}  // namespace quorvel
