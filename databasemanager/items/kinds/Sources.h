#pragma once

#include "common/database/SourceRecord.h"
#include "databasemanager/items/kinds/RecordItem.h"

namespace quorvel {

const tFields<tSourceDataRec>& SourceFields();

class tSource : public tRecordItem<tSourceDataRec, SourceFields> {
 public:
  using tRecordItem::tRecordItem;

  // All hours and slots at once. It is the caller who marks the source as changed.
  void UpdateEmissionData(const tEmissionData& emission) { fData.emission = emission; }
};

}  // namespace quorvel
