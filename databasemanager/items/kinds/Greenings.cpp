#include "databasemanager/items/kinds/Greenings.h"

#include <numeric>

namespace quorvel {

namespace {

using R = tGreeningDataRec;

// Whole centimetres are written with two decimals; a thinner layer keeps its digits.
tField<R> Thicknesses(std::string_view tag) {
  tField<R> field(tag, &R::sthicknessLayer);
  field.Read = [](const R& greening) {
    std::vector<std::string> entries;
    for (const float thickness : greening.sthicknessLayer) entries.push_back(ShortNumberText(thickness, 2));
    return ListText(entries);
  };
  return field;
}

tPropertyValue ThicknessSum(const R& greening) {
  return std::accumulate(greening.sthicknessLayer.begin(), greening.sthicknessLayer.end(), 0.0f);
}

}  // namespace

const tFields<tGreeningDataRec>& GreeningFields() {
  static const tFields<R> fields{
      {"ID", &R::ID},
      {"Name", &R::Name},
      {"HasSubstrate", &R::hasSubstrate},
      {"SoilID", &R::soilID},
      Thicknesses("ThicknessLayers"),
      {"ThicknessSum", ThicknessSum},
      {"subEmissivity", &R::SubstrateEmis},
      {"subAlbedo", &R::SubstrateAlbedo},
      {"subWaterCoeff", &R::WateringCoefficient},
      {"SimplePlantID", &R::SimplePlantID},
      {"LAI", &R::LAI},
      {"SimplePlantThickness", &R::SimplePlantThickness},
      {"LeafAngleDistribution", &R::LeafAngleDistribution},
      {"AirGap", &R::AirGap},
      {"Color", &R::color},
      {"Group", &R::groupstring},
      {"AddValue1", &R::AddValue1},
      {"AddValue2", &R::AddValue2},
  };
  return fields;
}

}  // namespace quorvel
