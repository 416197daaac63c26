#include "kernel/model/Constants.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/output/FaceQuantity.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/solaraccess/SolarAccessFiles.h"
#include "kernel/radiation/solaraccess/SolarAccess.h"

namespace quorvel {

namespace {

void Analyse(const tSunPeriod& period) {
  ShowHeader3("Calculating 3D sunhours on facade for " + period.label + "...");
  const tFacadeSun sun = CalcFacadeShading(period, OutputBorder());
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
