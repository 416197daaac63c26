#pragma once

#include "common/database/PlantRecords.h"
#include "databasemanager/items/kinds/RecordItem.h"

namespace quorvel {

const tFields<tPlantDataRec>& PlantFields();
const tFields<tPlant3DDataRec>& Plant3DFields();
const tFields<tPlantLDataRec>& PlantLFields();

inline constexpr int PlantGreen = 0x008000;

// A simple plant. It shows green whatever colour is stored for it.
class tPlant : public tRecordItem<tPlantDataRec, PlantFields> {
 public:
  using tRecordItem::tRecordItem;

  int Color() override { return PlantGreen; }
};

// Made by the plant editor. No window edits it; the manager carries it from load to save.
class tPlant3D : public tRecordItem<tPlant3DDataRec, Plant3DFields> {
 public:
  using tRecordItem::tRecordItem;

  void SetColor(int) override {}

 private:
  tPropertyValue Default(int pix) const override;
};

// The same holds for a plant that is given by an L-system of one rule.
class tPlantL : public tRecordItem<tPlantLDataRec, PlantLFields> {
 public:
  using tRecordItem::tRecordItem;

  int Color() override { return PlantGreen; }
};

}  // namespace quorvel
