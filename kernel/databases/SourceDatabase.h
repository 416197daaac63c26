#pragma once

#include "common/database/SourceRecord.h"
#include "kernel/databases/Database.h"

namespace quorvel {

// Emission sources and their rates over the day. Species s = 1..9 of the pollutants is emission[hour][s - 1].
class tSourceDB : public tDatabaseOf<tSourceDataRec> {
 public:
  explicit tSourceDB(tPostMessageProc postMessage = Silent);

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tSourceDataRec& source) const override;
  std::string ListText(int position) const override;
};

}  // namespace quorvel
