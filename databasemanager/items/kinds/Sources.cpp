#include "databasemanager/items/kinds/Sources.h"

#include "common/text/Numbers.h"

namespace quorvel {

namespace {

// The 24 hours of a species. A text with more or fewer is not taken.
tField<tSourceDataRec> Profile(std::string_view tag, int slot) {
  const auto read = [slot](const tSourceDataRec& source) {
    std::vector<float> rates;
    for (const auto& hour : source.emission) rates.push_back(hour[slot]);
    return ListText(rates);
  };
  const auto write = [slot](tSourceDataRec& source, const tPropertyValue& value) {
    const std::vector<std::string> rates = ListEntries(AsText(value));
    if (rates.size() != source.emission.size()) return;
    for (std::size_t hour = 0; hour < rates.size(); ++hour) source.emission[hour][slot] = ReadFloat(rates[hour]);
  };
  return {tag, read, write};
}

}  // namespace

const tFields<tSourceDataRec>& SourceFields() {
  using R = tSourceDataRec;
  static const tFields<R> fields{
      {"ID", &R::ID},
      {"Description", &R::name},
      {"Color", &R::color},
      {"Group", &R::groupstring},
      {"DefaultHeight", &R::defaultheight},
      {"Sourcetype", &R::sourcetype},
      {"SpecialID", &R::SpecialID},
      Profile("Emissionprofile_User", 0),
      Profile("Emissionprofile_NO", 1),
      Profile("Emissionprofile_NO2", 2),
      Profile("Emissionprofile_O3", 3),
      Profile("Emissionprofile_PM10", 4),
      Profile("Emissionprofile_PM25", 5),
      {"Remark", &R::remark},
  };
  return fields;
}

}  // namespace quorvel
