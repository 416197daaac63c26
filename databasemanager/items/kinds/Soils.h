#pragma once

#include "common/database/SoilRecords.h"
#include "databasemanager/items/kinds/RecordItem.h"

namespace quorvel {

const tFields<tSoilDataRec>& SoilFields();
const tFields<tProfileDataRec>& ProfileFields();

// Its record holds the numbers of the file: unlike in the kernel, none is converted to other units.
class tSoil : public tRecordItem<tSoilDataRec, SoilFields> {
 public:
  using tRecordItem::tRecordItem;
};

// Soils from the surface down.
class tProfile : public tRecordItem<tProfileDataRec, ProfileFields, tQuorDataItemSandwich> {
 public:
  using tRecordItem::tRecordItem;

 private:
  std::span<const tQuorDataID> LayerIDs() const override { return fData.soilprofil; }
  void SetLayerID(int index, const tQuorDataID& id) override { fData.soilprofil[index] = id; }
  bool IsLayerMissing(int index) const override;
};

}  // namespace quorvel
