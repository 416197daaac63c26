#include "kernel/databases/SourceDatabase.h"

#include <algorithm>

#include "kernel/databases/ItemReader.h"

namespace quorvel {

namespace {

constexpr tDatabaseKind Sources{SourceProperties, 999, 6000, " sources out of ", " used."};

}  // namespace

tSourceDB::tSourceDB(tPostMessageProc postMessage) : tDatabaseOf(Sources, std::move(postMessage)) {}

void tSourceDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tSourceDataRec& source) const {
  source.ID = entry.ID;
  source.name = entry.name;
  item.Read("DefaultHeight", source.defaultheight);
  int geometry;  // counted from 0
  item.Read("Sourcetype", geometry);
  source.sourcetype = std::clamp(geometry, -1, 3) + 1;
  item.Read("SpecialID", source.SpecialID);
  int slot = 0;
  for (const char* species : {"User", "NO", "NO2", "O3", "PM10", "PM25"}) {
    std::array<float, 24> rates;
    item.Read("Emissionprofile_" + std::string(species), rates);
    for (std::size_t hour = 0; hour < rates.size(); ++hour) source.emission[hour][slot] = rates[hour];
    ++slot;
  }
  item.Read("Color", source.color);
  item.Read("Group", source.groupstring);
  item.Read("Remark", source.remark);
}

std::string tSourceDB::ListText(int position) const {
  const std::string type = " Source type: ";
  switch (Data[position].sourcetype) {
    case 1:
      return type + "Point";
    case 2:
      return type + "Line";
    case 3:
      return type + "Area";
    default:
      return type;
  }
}

}  // namespace quorvel
