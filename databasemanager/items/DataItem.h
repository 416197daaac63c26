#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "common/database/DataID.h"
#include "databasemanager/items/DisplayItem.h"
#include "databasemanager/items/Kinds.h"
#include "databasemanager/items/PropertyValue.h"

namespace quorvel {

class TDataXStorage;

enum tQuorDataItemState {
  edis_OK,
  edis_Hidden,         // another item counts for its identifier
  edis_MissingElement  // a layer names an item that no database holds
};

// One object of a database. All that is done to items of every kind goes through the kind's table of properties, by
// the index `pix` in it.
class tQuorDataItem : public tDisplayItem {
 public:
  explicit tQuorDataItem(tQuorItemsCollection& collection) : fCollection(collection) {}

  tQuorItemsCollection& Collection() const { return fCollection; }
  const tKind& Kind() const;
  tQuorDataItems* ParentItems() const override { return fParentItems; }
  std::string Caption() const override { return "[" + ID() + "] " + Description(); }
  bool DragAllow() const override;

  // An index outside the table has no value and takes none. A value that differs marks the item changed.
  tPropertyValue GetPropertyValue(int pix) const;
  void SetPropertyValue(int pix, const tPropertyValue& value);
  std::string GetDataString(int pix) const;
  void SetDefaults();

  tQuorDataID ID() const { return AsText(Read(IDProperty)); }
  void SetID(const tQuorDataID& id) { SetPropertyValue(IDProperty, id); }
  std::string Description() const { return AsText(Read(NameProperty)); }
  void SetDescription(const std::string& text) { SetPropertyValue(NameProperty, text); }
  std::string GroupString() const;  // captions from the top level down, joined by "|"
  void SetGroup(const std::string& path);

  // 0x00BBGGRR. In some kinds an item without a colour gets one when it is first asked for it, and so is changed.
  virtual int Color();
  virtual void SetColor(int colour);
  virtual std::uint32_t ColorRGBA();

  virtual tQuorDataItemState State() const;

  void LoadData(const TDataXStorage& store, int occurrence);
  void SaveData(TDataXStorage& store) const;

  std::unique_ptr<tQuorDataItem> BearClone() const;  // detached, and marked changed
  void Assign(const tQuorDataItem& from);            // all values of an item of the same kind, and its mark

  bool Changed = false;  // since the item was loaded from or saved to its own file

 protected:
  virtual tPropertyValue Read(int pix) const = 0;
  virtual void Write(int pix, const tPropertyValue& value) = 0;
  virtual void CopyRecord(const tQuorDataItem& from) = 0;
  virtual tPropertyValue Default(int pix) const;

 private:
  friend class tQuorDataItems;
  void Detach();
  void Store(int pix, const tPropertyValue& value);
  tPropertyValue ReadTag(const TDataXStorage& store, int occurrence, int pix) const;

  tQuorItemsCollection& fCollection;
  tQuorDataItems* fParentItems = nullptr;
};

// An item of layers, each of which names an item of another kind. Layers count from 0, the top or outer one first.
class tQuorDataItemSandwich : public tQuorDataItem {
 public:
  using tQuorDataItem::tQuorDataItem;

  int SubItemCount() const { return static_cast<int>(LayerIDs().size()); }
  const tQuorDataID& GetSubItemID(int index) const { return LayerIDs()[Layer(index)]; }
  tQuorDataItem* GetSubItem(int index) const;  // the one that counts for the identifier, if there is one
  void SetSubItem(int index, const tQuorDataItem* item);

  tQuorDataItemState State() const override;

 protected:
  virtual std::span<const tQuorDataID> LayerIDs() const = 0;
  virtual void SetLayerID(int index, const tQuorDataID& id) = 0;
  virtual bool IsLayerMissing(int index) const { return !GetSubItem(index); }

 private:
  int Layer(int index) const { return SubItemCount() == 1 ? 0 : index; }
};

}  // namespace quorvel
