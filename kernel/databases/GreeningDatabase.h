#pragma once

#include "common/database/GreeningRecord.h"
#include "kernel/databases/Database.h"
#include "kernel/databases/PlantDatabase.h"
#include "kernel/databases/SoilDatabases.h"

namespace quorvel {

// Greenings of facades and roofs.
class tGreeningDB : public tDatabaseOf<tGreeningDataRec> {
 public:
  explicit tGreeningDB(tPostMessageProc postMessage = Silent);

  bool CheckValidity() override;
  // Links the greenings to their simple plant and to the soils of their substrate. What is unknown stands for the item
  // at position 0.
  void CalcNonPersistentItems(const tPlantDB& aSimplePlantDB, const tSoilDB& aSoilDB);
  // Writes the greenings as a legend for maps of the codes 11000 + position.
  void WriteDB2SLDFile(const std::string& filename) const;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tGreeningDataRec& greening) const override;
  std::string ListText(int position) const override;
};

}  // namespace quorvel
