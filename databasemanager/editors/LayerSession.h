#pragma once

#include <memory>
#include <string>

#include "databasemanager/items/DataItem.h"

namespace quorvel {

// A field of an editor and the number of the item behind it.
struct NumberField {
  const char* tag;
  int entry = -1;  // where the property is a list

  // Of a number from 0 to 1: what is said about one beyond that, and what takes its place.
  const char* rangeError = nullptr;
  const char* fallback = nullptr;
};

inline NumberField ThicknessField(int layer) { return {"ThicknessLayers", layer}; }

// One run of an editor of a profile, a wall or a greening. All that the user does goes into the item at once. Unless
// it is accepted, the session leaves the item at its end exactly as it found it, the mark of change included.
class LayerSession {
 public:
  LayerSession(tQuorDataItemSandwich& item, bool readOnly);
  ~LayerSession();

  tQuorDataItemSandwich& Item;
  const bool ReadOnly;  // nothing below changes the item

  // Profiles: also into the empty layers that follow. Walls: an empty layer takes the material's usual thickness.
  void DropOnLayer(int layer, const tQuorDataItem& dropped);
  void DropPlant(tQuorDataItem& plant);  // greenings; they take its colour, too
  void SetHasSubstrate(bool has);

  // The text for a field: at the start; after it was typed into; after it was left. Text that is no number counts as
  // 0, and a field is never left at 0.
  std::string Text(const NumberField& field) const;
  std::string Typed(const NumberField& field, const std::string& text);
  std::string Left(const NumberField& field, const std::string& text);

  // Whether the item can take the colour of its first layer, and has it.
  bool CanTakeLayerColour() const { return !ReadOnly && Item.GetSubItem(0); }
  bool HasLayerColour() const { return CanTakeLayerColour() && Item.GetSubItem(0)->Color() == Item.Color(); }

  void Accept(bool takeLayerColour = false);

 private:
  void Set(const char* tag, const tPropertyValue& value);
  void Store(const NumberField& field, float number);

  std::unique_ptr<tQuorDataItem> backup_;  // none once it is accepted
};

}  // namespace quorvel
