#include "databasemanager/items/kinds/Soils.h"

#include "databasemanager/items/Collection.h"

namespace quorvel {

const tFields<tSoilDataRec>& SoilFields() {
  using R = tSoilDataRec;
  static const tFields<R> fields{
      {"ID", &R::code},
      {"Description", &R::name},
      {"versiegelung", &R::versiegelung},
      {"ns", &R::ns},
      {"nfc", &R::nfc},
      {"nwilt", &R::nwilt},
      {"matpot", &R::matpot},
      {"hydro_lf", &R::hydro_lf},
      {"volumenw", &R::volumenw},
      {"b", &R::b},
      {"waerme_lf", &R::waerme_lf},
      {"Group", &R::groupstring},
      {"Color", &R::color},
      {"AddValue1", &R::AddValue1},
      {"AddValue2", &R::AddValue2},
  };
  return fields;
}

const tFields<tProfileDataRec>& ProfileFields() {
  using R = tProfileDataRec;
  static const tFields<R> fields{
      {"ID", &R::Code},
      {"Description", &R::typeName},
      {"z0_Length", &R::z0_length},
      {"soilprofil", &R::soilprofil},
      {"Albedo", &R::albedo},
      {"Emissivität", &R::emissivitaet},
      {"ExtraID", &R::ExtraID},
      PositiveFlag("Irrigated", &R::Isirrigated),
      {"Color", &R::color},
      {"Group", &R::groupstring},
      {"AddValue1", &R::AddValue1},
      {"AddValue2", &R::AddValue2},
  };
  return fields;
}

// A run takes an empty layer for the soil 000000.
bool tProfile::IsLayerMissing(int index) const {
  return !Collection().SubItems()->ItemOfID(FullDataID(GetSubItemID(index)));
}

}  // namespace quorvel
