#include "tests/kernel/PollutantWorld.h"

#include <algorithm>
#include <iostream>
#include <sstream>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/fields/SprayFields.h"
#include "kernel/pollutants/Pollutants.h"
#include "kernel/pollutants/WaterSpray.h"

namespace quorvel {

tSourceDataRec SteadySource(const std::string& id, int sourcetype, float height, float rate) {
  tSourceDataRec source;
  source.ID = id, source.sourcetype = sourcetype, source.defaultheight = height;
  for (auto& hour : source.emission) std::fill_n(hour.begin(), 6, rate);
  return source;
}

void AddSource(const tSourceDataRec& source, int i, int j) {
  const int position = SourceDB.NumDBUsed++;
  SourceDB.Data[position] = source, SourceDB.index[position].ID = source.ID;
  SourceIDGrid(i, j) = source.ID;
}

std::string StartPollutants() {
  std::ostringstream log;
  std::streambuf* console = std::cout.rdbuf(log.rdbuf());
  SourcesActive = true;
  AllocatePollutantArrays();
  ResetSourceFields();
  InitPollutants();
  LinkSourceIDsToDB();
  PlaceSourcesOnGrid();
  UpdateSourceEmissions("12:00:00");
  if (SprayActive) ResetWaterSprayFields(), InitWaterSprayModel();
  std::cout.rdbuf(console);
  return log.str();
}

}  // namespace quorvel
