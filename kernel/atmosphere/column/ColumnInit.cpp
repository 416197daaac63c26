#include "kernel/atmosphere/column/ColumnInit.h"

#include <string>

#include "common/text/Numbers.h"
#include "kernel/atmosphere/column/WindColumn.h"
#include "kernel/atmosphere/flow/FlowSetup.h"
#include "kernel/atmosphere/heat/Humidity.h"
#include "kernel/atmosphere/heat/Temperature.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/boundary/forcing/Forcing.h"
#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/surfaces/soil/SoilModel.h"
#include "kernel/surfaces/soil/SurfaceBalance.h"

namespace quorvel {

namespace {

constexpr double NeutralSpinUp = 28800, DayOfForcing = 86400, LongSpinUp = 288000;  // s

// Which profiles the column advances itself; the others are given.
struct FreeProfiles {
  bool wind, temperature, humidity;
};

struct Changes {
  double wind = 0, temperature = 0, humidity = 0, E = 0, eps = 0, Km = 0;

  std::string Text(bool withAir = true) const {
    const std::string air = " T=" + FixedText(temperature, 5) + " q=" + FixedText(humidity, 5);
    return " UV=" + FixedText(wind, 5) + (withAir ? air : "") + " E=" + FixedText(E, 5) + " eps=" + FixedText(eps, 5) +
           " Km=" + FixedText(Km, 5);
  }
};

Changes StepColumn(FreeProfiles free) {
  Changes changes;
  if (free.wind) changes.wind = CalcWind1D(Dt1D);
  if (free.temperature) changes.temperature = CalcT1D(Dt1D);
  if (free.humidity) changes.humidity = CalcQ1D(Dt1D);
  changes.eps = CalcEps1D(Dt1D);
  changes.E = CalcE1D(Dt1D);
  changes.Km = UpdateExchange1D();
  return changes;
}

void SpinUp(double duration, FreeProfiles free, const std::string& title, void (*showHeader)(const std::string&),
            bool showAir = true) {
  for (int step = 0; step * Dt1D < duration; ++step) {
    const Changes changes = StepColumn(free);
    if (step % 100 == 0) showHeader(title + ": (" + FixedText(step * Dt1D / 3600, 2) + " h)" + changes.Text(showAir));
  }
}

// One day with the daily cycle of the simple forcing; the model clock is put back afterwards.
void SpinUpOverADay() {
  const DateTime start = ModelDateTime;
  for (int step = 0; step * Dt1D < DayOfForcing; ++step) {
    ModelDateTime = AddSeconds(ModelDateTime, Dt1D);
    const Changes changes = StepColumn({true, true, true});
    if (step % 60 == 0)
      ShowHeader3("Init 1D dynamical: (" + ModelTimeStr() + ") Tref=" + FixedText(T1D[Level2m], 2) + changes.Text());
  }
  ModelDateTime = start;
}

void InitGround() {
  InitSoilTemperature();
  InitSoilMoisture();
  CalcSurfaceAlbedo();
}

void InitNeutralTurbulence() {
  InitTurbulence1D();
  InitK1DNeutral();
  CalcKh1D();
  CalcKE1D();
  CalcKEps1D();
}

// The surface of a profile that is given is its lowest level.
void SetForcedProfiles() {
  if (ForceWind)
    InterpolateForcedWindProfile();
  else
    SetUniformWindProfile1D(UGeostrophic, VGeostrophic);
  if (ForceT) {
    InterpolateForcedTemperatureProfile();
    TSurfRef = T1D[0];
  } else {
    InitTProfile1D();
  }
  if (ForceQ) {
    InterpolateForcedHumidityProfile();
    QSurfMean = Q1D[0];
  } else {
    InitQProfile1D();
  }
}

}  // namespace

void Init1DSimple() {
  InitGround();
  SetUniformWindProfile1D(UGeostrophic, VGeostrophic);
  if (SimpleForcing) {
    PostLogLine("$$ Setting up SIMPLEFORCE for T and q........");
    Temp2500m = GetMeanForcedT();
    PostLogLine("$$           Setting T(2500m) reference to " + FixedText(Temp2500m, 2, 3));
  }
  InitTProfile1D();
  InitTemperature3D();
  InitQProfile1D();
  CopyQ1DTo3D();
  InitNeutralTurbulence();
  SpinUp(NeutralSpinUp, {true, true, true}, "Init 1D neutral", ShowHeader3);
  if (SimpleForcing) SpinUpOverADay();
  ShowHeader3("");
}

void Init1DForced() {
  SetCurrentForcingStep(ModelDateTime);
  InitGround();
  SetForcedProfiles();
  if (ForceRad)
    InterpolateForcedRadiation();
  else if (ForceClouds)
    InterpolateForcedClouds();
  if (ForcePollutants) InterpolateForcedBackgroundPollutants();
  CopyQ1DTo3D();
  InitTemperature3D();
  InitNeutralTurbulence();
  if (!NestingActive) SpinUp(LongSpinUp, {!ForceWind, !ForceT, !ForceQ}, "Init 1D", ShowHeader2);
  ShowHeader2("");
}

void Init1DNested() {
  InitGround();
  UpdateNestingForcing();
  TSurfRef = T1D[0], QSurfMean = Q1D[0];
  CopyQ1DTo3D();
  InitTemperature3D();
  if (RegriddedNesting.fDataOrigin != fQuorvel) {
    InitNeutralTurbulence();
    SpinUp(LongSpinUp, {false, false, false}, "Init 1D", ShowHeader2);
  }
  ShowHeader2("");
}

void Init1DNeutralWind() {
  SetUniformWindProfile1D(UGeostrophic, VGeostrophic);
  InitNeutralTurbulence();
  SpinUp(NeutralSpinUp, {true, false, false}, "Init 1D neutral", ShowHeader3, false);
}

}  // namespace quorvel
