#pragma once

#include "common/database/PlantRecords.h"
#include "common/system/DateTime.h"
#include "kernel/databases/Database.h"

namespace quorvel {

// Simple plants: one profile of leaves and roots for a whole column.
class tPlantDB : public tDatabaseOf<tPlantDataRec> {
 public:
  explicit tPlantDB(tPostMessageProc postMessage = Silent);

  bool CheckValidity() override;
  // Scales every root profile to the sum 1.
  void PostProcessDB();
  // Share of its leaves that the plant at position idx carries on a date.
  float GetSeasonFactor(int idx, DateTime aDT, bool Southern) const;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tPlantDataRec& plant) const override;
  std::string ListText(int position) const override;
};

// Reads all of a simple plant but its identifier and its name.
void ReadPlantProperties(const tItemReader& item, tPlantDataRec& plant);

}  // namespace quorvel
