#pragma once

#include "common/database/WallRecords.h"
#include "databasemanager/items/kinds/RecordItem.h"

namespace quorvel {

const tFields<tMaterialDataRec>& MaterialFields();
const tFields<tWallDataRec>& WallFields();
const tFields<tSingleWallDataRec>& SingleWallFields();

class tMaterial : public tRecordItem<tMaterialDataRec, MaterialFields> {
 public:
  using tRecordItem::tRecordItem;
};

// An item whose layers are materials.
class tMaterialSandwich : public tQuorDataItemSandwich {
 public:
  using tQuorDataItemSandwich::tQuorDataItemSandwich;

  // The smallest of its materials, 1 when none is found. A run takes their product.
  float Transmission() const;
  std::uint32_t ColorRGBA() override;  // the more it transmits, the less it covers
};

class tWall : public tRecordItem<tWallDataRec, WallFields, tMaterialSandwich> {
 public:
  using tRecordItem::tRecordItem;

 private:
  std::span<const tQuorDataID> LayerIDs() const override { return fData.materialID; }
  void SetLayerID(int index, const tQuorDataID& id) override { fData.materialID[index] = id; }
};

class tSingleWall : public tRecordItem<tSingleWallDataRec, SingleWallFields, tMaterialSandwich> {
 public:
  using tRecordItem::tRecordItem;

 private:
  std::span<const tQuorDataID> LayerIDs() const override { return {&fData.MaterialID, 1}; }
  void SetLayerID(int, const tQuorDataID& id) override { fData.MaterialID = id; }
};

}  // namespace quorvel
