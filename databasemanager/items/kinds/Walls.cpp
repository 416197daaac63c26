#include "databasemanager/items/kinds/Walls.h"

#include <algorithm>
#include <numeric>

#include "common/text/Numbers.h"

namespace quorvel {

namespace {

tPropertyValue KernelsAlone(const tWallDataRec&) { return {}; }

tPropertyValue ThicknessSum(const tWallDataRec& wall) {
  return std::accumulate(wall.thicknessLayer.begin(), wall.thicknessLayer.end(), 0.0f);
}

}  // namespace

const tFields<tMaterialDataRec>& MaterialFields() {
  using R = tMaterialDataRec;
  static const tFields<R> fields{
      {"ID", &R::ID},
      {"Description", &R::name},
      {"DefaultThickness", &R::defaultthickness},
      {"Absorption", &R::absorption},
      {"Transmission", &R::transmission},
      {"Reflection", &R::reflection},
      {"Emissivity", &R::emissivity},
      {"SpecificHeat", &R::specificHeat},
      {"ThermalConductivity", &R::heattransmission},
      {"Density", &R::Density},
      {"ExtraID", &R::extraID},
      {"Color", &R::color},
      {"Group", &R::groupstring},
  };
  return fields;
}

const tFields<tWallDataRec>& WallFields() {
  using R = tWallDataRec;
  static const tFields<R> fields{
      {"ID", &R::Code},
      {"Description", &R::typeName},
      {"Materials", &R::materialID},
      {"MaterialsIndex", KernelsAlone},
      {"ThicknessLayers", &R::thicknessLayer},
      {"ThicknessSum", ThicknessSum},
      {"TransmissionMin", KernelsAlone},
      {"TypeID", &R::typeID},
      {"RoughnessLength", &R::roughnessLength},
      PositiveFlag("CanBeGreened", &R::CanBeGreened),
      {"Color", &R::color},
      {"Group", &R::groupstring},
      {"Photo", &R::photoptr},
      {"AddValue1", &R::addValue1},
      {"AddValue2", &R::addValue2},
  };
  return fields;
}

const tFields<tSingleWallDataRec>& SingleWallFields() {
  using R = tSingleWallDataRec;
  static const tFields<R> fields{
      {"ID", &R::ID},
      {"Name", &R::Name},
      {"Material", &R::MaterialID},
      {"RoughnessLength", &R::Roughnesslength},
      {"Thickness", &R::Thickness},
      {"Color", &R::color},
      {"Group", &R::groupstring},
  };
  return fields;
}

float tMaterialSandwich::Transmission() const {
  float smallest = 1;
  for (int index = 0; index < SubItemCount(); ++index)
    if (const auto* material = static_cast<const tMaterial*>(GetSubItem(index)))
      smallest = std::min(smallest, material->DataRec().transmission);
  return smallest;
}

std::uint32_t tMaterialSandwich::ColorRGBA() {
  const auto alpha = static_cast<std::uint32_t>(RoundToWhole((1.0 - std::max(Transmission(), 0.0f)) * 255));
  return alpha << 24 | (Color() & 0xFFFFFF);
}

}  // namespace quorvel
