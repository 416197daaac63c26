#pragma once

#include "common/database/SoilRecords.h"
#include "kernel/databases/Database.h"

namespace quorvel {

// Soils and other materials of the ground.
class tSoilDB : public tDatabaseOf<tSoilDataRec> {
 public:
  explicit tSoilDB(tPostMessageProc postMessage = {});

  // A natural soil with an impossible parameter gets the water parameters of loam.
  bool CheckValidity() override;
};

// Soil profiles: the layers below a column and the surface that they make.
class tProfileDB : public tDatabaseOf<tProfileDataRec> {
 public:
  explicit tProfileDB(tPostMessageProc postMessage = {});

  // Writes the profiles as a legend for maps of the codes 2000 + position.
  void WriteDB2SLDFile(const std::string& filename) const;
};

}  // namespace quorvel
