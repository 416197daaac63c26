#include <array>

#include "kernel/output/FaceQuantity.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultPair.h"
#include "kernel/radiation/RayTracer.h"
#include "kernel/radiation/SolarAccess.h"
#include "kernel/radiation/SolarAccessPeriod.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/ParallelFor.h"
#include "kernel/runcontrol/state/RunInfo.h"
#include "kernel/runcontrol/state/Settings.h"
#include "kernel/surfaces/GridLogic.h"

namespace quorvel {

namespace {

// The sun of a face is that of a point just off its middle, on the side of the air: in its own cell, or in the cell
// before when its own is a building.
bool IsSeenFromOwnCell(const tFace& face) { return !IsBuildingCell(face.i, face.j, face.k); }

std::vector<tFace> FindWalls() {
  const int border = OutputBorder();
  std::vector<tFace> walls;
  for (int i = border + 1; i <= NX - border; ++i)
    for (int j = border + 1; j <= NY - border; ++j)
      for (int k = 1; k <= NZ; ++k)
        for (int direction = 0; direction < 3; ++direction)
          if (const tFace face{i, j, k, direction}; face.HasWall()) walls.push_back(face);
  return walls;
}

tRayPath PathFromFace(int k, int axis, bool inOwnCell, const tSunVector& sun) {
  constexpr double Distance = 0.2;                                      // from the face, m
  const std::array<double, 3> size{GridSpacingX, GridSpacingY, DZ[k]};  // the border counts like the area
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
    return paths_[(face.k * 3 + face.direction) * 2 + IsSeenFromOwnCell(face)];
  }

 private:
  std::vector<tRayPath> paths_;
};

// Steps with sun by direction and cell of the faces with a wall.
struct tFacadeSun {
  std::array<Field3<int>, 3> sunny;
  int daylight = 0;  // steps with the sun above the horizon
};

tFacadeSun CalcFacadeShading(const tSunPeriod& period) {
  RayGrid.Update();
  const std::vector<tFace> walls = FindWalls();
  tFacadeSun sun;
  for (auto& field : sun.sunny) field.Resize(NX + 1, NY + 1, NZ + 1);
  sun.daylight = ForEachSunStep(period, "Getting 3D shading facades for ", [&](const tSunVector& position) {
    const tFacePaths toSun(position);
    ParallelFor(0, static_cast<int>(walls.size()) - 1, [&](int n) {
      const auto& [i, j, k, direction] = walls[n];
      sun.sunny[direction](i, j, k) += !IsCellShaded(toSun[walls[n]], i, j);
    });
  });
  return sun;
}

void Analyse(const tSunPeriod& period) {
  const tFacadeSun sun = CalcFacadeShading(period);
  const auto sunnySteps = [&](const tFace& face) { return sun.sunny[face.direction](face.i, face.j, face.k); };
  const auto ofWalls = [&](const auto& stepsOf) {
    return [&, stepsOf](const tFace& face) { return face.HasWall() ? period.Hours(stepsOf(face)) : Missing; };
  };
  const TQDXFile header = ResultHeader(fcFacadeSolarAccess, "_SAFAC_", SimName, fsNormal);
  WriteFacePair(SolarAccessFolder, header.SimBaseID + period.label, header,
                {{"Wall Sunhours " + period.label + " (h)", ofWalls(sunnySteps)},
                 {"Wall Shadow hours " + period.label + " (h)",
                  ofWalls([&](const tFace& face) { return sun.daylight - sunnySteps(face); })}});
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
