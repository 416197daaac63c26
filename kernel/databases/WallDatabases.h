#pragma once

#include "common/database/WallRecords.h"
#include "kernel/databases/Database.h"

namespace quorvel {

// Materials of walls and roofs.
class tMaterialDB : public tDatabaseOf<tMaterialDataRec> {
 public:
  explicit tMaterialDB(tPostMessageProc postMessage = Silent);

  bool CheckValidity() override;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tMaterialDataRec& material) const override;
  void WriteListTitle() const override;
};

// Walls and roofs of three layers.
class tWallDB : public tDatabaseOf<tWallDataRec> {
 public:
  explicit tWallDB(tPostMessageProc postMessage = Silent);

  bool CheckValidity() override;
  // Links the layers to their materials and derives thickness and transmission. An unknown material stands for the
  // one at position 0.
  void CalcNonPersistentItems(const tMaterialDB& aMaterialDB);
  // Writes the walls as a legend for maps of the codes 7000 + position.
  void WriteDB2SLDFile(const std::string& filename) const;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tWallDataRec& wall) const override;
  std::string ListText(int position) const override;
};

// Free-standing thin walls of one material.
class tSingleWallDB : public tDatabaseOf<tSingleWallDataRec> {
 public:
  explicit tSingleWallDB(tPostMessageProc postMessage = Silent);

  bool CheckValidity() override;
  // Links the walls to their material, as above.
  void CalcNonPersistentItems(const tMaterialDB& aMaterialDB);
  // Writes the single walls as a legend for maps of the codes 4000 + position.
  void WriteDB2SLDFile(const std::string& filename) const;

 private:
  void ReadRecord(const tItemReader& item, const tDBIndex& entry, tSingleWallDataRec& wall) const override;
  std::string ListText(int position) const override;
};

}  // namespace quorvel
