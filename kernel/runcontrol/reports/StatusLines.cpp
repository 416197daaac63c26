#include "kernel/runcontrol/reports/StatusLines.h"

#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/CO2Fields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

std::string ReferenceValues() {
  return "Sun: h=" + FixedText(SunPosition.height, 2, 2) +
         "°: az=" + FixedText(SunPosition.azimuth + ModelRotation, 2, 3) + "° | Time Step=" + FixedText(DtMain, 2, 1) +
         "s |  T0ref=" + FixedText(TSurfRef - ZeroCelsius, 3, 3) + "°C |  q0ref=" + FixedText(QSurfMean, 3, 3) +
         " | uv(1)=" + FixedText(U1D[1], 2, 1) + "," + FixedText(V1D[1], 2, 1) +
         " | T(2m)=" + FixedText(T1D[Level2m] - ZeroCelsius, 2, 1) +
         "°C | T(Facade)=" + FixedText(MeanWallTemperature - ZeroCelsius, 3, 1) + "°C";
}

std::string PollutantChange() {
  if (!SourcesActive) return "---";
  return UserPollutantIsCO2 ? "-->" : FixedText(MaxDeltaPollutant, 3, 3);
}

std::string LargestChanges() {
  return "max change:  T:" + FixedText(MaxDeltaT, 4, 3) + "K |  q:" + FixedText(MaxDeltaQ, 4, 3) +
         " | E:" + FixedText(MaxDeltaE, 5, 3) + " eps:" + FixedText(MaxDeltaEps, 5, 3) +
         " | Km:" + FixedText(MaxDeltaKm, 5, 3) + " | T_s:" + FixedText(MaxDeltaTSoil, 3, 3) +
         "°C | Water soil:" + FixedText(MaxDeltaQSoil, 3, 3) + " | Pollutants:" + PollutantChange() +
         " | CO2:" + FixedText(MaxDeltaCO2, 3, 3) +
         " | Spray:" + (SprayActive ? FixedText(MaxDeltaSpray, 3, 3) : std::string("---"));
}

}  // namespace

void ShowStepStatus() {
  ShowHeader2(ModelClockStr() + " | " + ModelDateStr());
  ShowHeader3(ReferenceValues());
  ShowHeader1(LargestChanges());
}

void ShowOutputStatus() {
  PostLogLine("*");
  PostLogMessage("  Quorvel at " + ModelDateStr() + " [" + ModelTimeStr() +
                     "] Sun: h=" + FixedText(SunPosition.height, 2, 2) + "° a=" + FixedText(SunPosition.azimuth, 2, 3) +
                     "°  T0ref=" + FixedText(TSurfRef, 3, 3) + "  q0ref=" + FixedText(QSurfMean, 3, 3),
                 "t");
  PostLogLineStamped(" Time executed in prognostic flow equation: " + FixedText(FlowTimeTotal, 2) + " s",
                     fNoSpecFontType, true);
  PostLogLine("*");
}

}  // namespace quorvel
