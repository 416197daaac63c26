#pragma once

#include "common/database/GreeningRecord.h"
#include "databasemanager/items/kinds/RecordItem.h"

namespace quorvel {

const tFields<tGreeningDataRec>& GreeningFields();

// Its layers are the soils of the substrate, whether it has one or not.
class tGreening : public tRecordItem<tGreeningDataRec, GreeningFields, tQuorDataItemSandwich> {
 public:
  using tRecordItem::tRecordItem;

 private:
  std::span<const tQuorDataID> LayerIDs() const override { return fData.soilID; }
  void SetLayerID(int index, const tQuorDataID& id) override { fData.soilID[index] = id; }
};

}  // namespace quorvel
