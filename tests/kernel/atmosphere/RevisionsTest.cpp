#include <gtest/gtest.h>

#include "kernel/atmosphere/flow/Deformation.h"
#include "kernel/atmosphere/turbulence/Exchange.h"
#include "kernel/atmosphere/turbulence/Turbulence.h"
#include "kernel/atmosphere/turbulence/TurbulenceBackup.h"
#include "kernel/model/Clock.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/surfaces/plants/Seasons.h"
#include "tests/kernel/ModelWorld.h"

namespace quorvel {
namespace {

// Whoever writes wind, mixing or leaves raises the number by which others know that theirs are old.
TEST(Revisions, RiseWithEveryChange) {
  EmptyWorld(6, 6, 5, 2);
  const struct {
    const char* name;
    void (*write)();
    const Revision& revision;
  } writers[] = {{"reset of the flow", ResetFlowFields, WindRevision},
                 {"flow step", CalcDeformation, WindRevision},
                 {"start of the turbulence", InitTurbulence3D, WindRevision},
                 {"reset of the air", ResetAirFields, ExchangeRevision},
                 {"start of the mixing", CopyExchange1DTo3D, ExchangeRevision},
                 {"mixing", UpdateExchange3D, ExchangeRevision},
                 {"turbulence restored", RestoreTurbulence, ExchangeRevision},
                 {"season", [] { ApplySeasonalLAD(ModelDateTime); }, LeafRevision}};
  for (const auto& [name, write, revision] : writers) {
    Revision::Seen seen;
    seen.CatchUp(revision);
    write();
    EXPECT_TRUE(seen.CatchUp(revision)) << name;
  }
}

}  // namespace
}  // namespace quorvel
