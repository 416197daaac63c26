#pragma once

#include <array>
#include <string>

#include "common/database/DataID.h"

namespace quorvel {

// Emission rates by hour of the day and species slot: user species, NO, NO2, O3, PM10, PM2.5; the last three are free.
// In µg/s for a point, µg/(s m) for a line and µg/(s m²) for an area.
using tEmissionData = std::array<std::array<float, 9>, 24>;

struct tSourceDataRec {
  tQuorDataID ID;
  int color = 0;
  std::string name;
  std::string groupstring;
  float defaultheight = 0;  // above the ground, m
  int sourcetype = 0;       // in the kernel 1 point, 2 line, 3 area; the database file and its manager count from 0
  int SpecialID = 0;
  tEmissionData emission{};
  std::string remark;
};

}  // namespace quorvel
