#pragma once

#include "common/database/SoilRecords.h"
#include "kernel/databases/Database.h"

namespace quorvel {

// Soils and other materials of the ground.
class tSoilDB : public tDatabaseOf<tSoilDataRec> {
 public:
  explicit tSoilDB(tPostMessageProc postMessage = Silent);

  // A natural soil with an impossible parameter gets the water parameters of loam.
  bool CheckValidity() override;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tSoilDataRec& soil) const override;
  std::string ListText(int position) const override;
};

// Soil profiles: the layers below a column and the surface that they make.
class tProfileDB : public tDatabaseOf<tProfileDataRec> {
 public:
  explicit tProfileDB(tPostMessageProc postMessage = Silent);

  // Writes the profiles as a legend for maps of the codes 2000 + position.
  void WriteDB2SLDFile(const std::string& filename) const;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tProfileDataRec& profile) const override;
  std::string ListText(int position) const override;
};

}  // namespace quorvel
