#include "kernel/model/SunPosition.h"

#include <cmath>

#include "common/workspace/Location.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

TLocation ModelLocation;

namespace {

struct DayAndHour {
  int day;  // of the year, 1 = 1 January
  double hour;
};

// Seconds don't count.
DayAndHour ClockOf(DateTime t) {
  using namespace std::chrono;
  const auto midnight = floor<days>(t);
  const auto newYear = sys_days{year_month_day{midnight}.year() / 1 / 1};
  return {int((midnight - newYear).count()) + 1, floor<minutes>(t - midnight).count() / 60.0};
}

// The hour angle within (-180, 180], also when the clock is on the other side of midnight than the sun.
double Wrapped(double hourAngle) {
  while (hourAngle > 180) hourAngle -= 360;
  while (hourAngle <= -180) hourAngle += 360;
  return hourAngle;
}

// Clockwise from north.
double Azimuth(double height, double declination, double latitude, double hourAngle) {
  const double divisor = CosDeg(height) * CosDeg(latitude);
  if (std::abs(divisor) < 1e-12) return 180;  // at a pole, or with the sun in the zenith
  const double fromSouth = ArcCosDeg((SinDeg(height) * SinDeg(latitude) - SinDeg(declination)) / divisor);
  return hourAngle <= 0 ? 180 - fromSouth : 180 + fromSouth;
}

double CosIncidence(double tilt, double azimuth) {
  if (tilt == 0) return CosDeg(90 - SunPosition.height);
  double difference = SunPosition.azimuth - azimuth;
  if (std::abs(difference) >= 180) difference = 360 - std::abs(difference);
  return SinDeg(tilt) * CosDeg(difference) * CosDeg(SunPosition.height) + CosDeg(tilt) * SinDeg(SunPosition.height);
}

}  // namespace

tSunVector CalcSunPosition(DateTime t) { return CalcSunPosition(t, ModelLocation); }

tSunVector CalcSunPosition(DateTime t, const TLocation& place) {
  const auto [day, hour] = ClockOf(t);
  const double dayNumber = day + hour / 24;
  const double anomaly = 356.6 + 0.9856 * dayNumber;
  const double eclipticLongitude = 279.3 + 0.9856 * dayNumber + 1.92 * SinDeg(anomaly);
  const double equationOfTime = 0.1644 * SinDeg(2 * eclipticLongitude) - 0.1277 * SinDeg(anomaly);  // h

  const double latitude = place.latitude;
  const double offset = (place.longitude - place.timezoneLongitude) / 15;  // h
  const double hourAngle = Wrapped((hour + offset + equationOfTime - 12) * 15);

  tSunVector sun;
  sun.declination = ArcSinDeg(SinDeg(23.4) * SinDeg(eclipticLongitude));
  sun.height = ArcSinDeg(SinDeg(sun.declination) * SinDeg(latitude) +
                         CosDeg(sun.declination) * CosDeg(latitude) * CosDeg(hourAngle));
  sun.azimuth = LiftedDirection(Azimuth(sun.height, sun.declination, latitude, hourAngle) - ModelRotation);
  return sun;
}

double CalcIncidenceAngleTilted(double tilt, double azimuth) {
  return tilt == 0 ? std::abs(90 - SunPosition.height) : ArcCosDeg(CosIncidence(tilt, azimuth));
}

double CalcCosIncidenceTilted(int tilt, int azimuth) { return std::max(0.0, CosIncidence(tilt, azimuth)); }

}  // namespace quorvel
