#include "databasemanager/editors/LayerSession.h"

#include <cmath>
#include <optional>

#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "databasemanager/items/kinds/Walls.h"
#include "windows/UserPort.h"

namespace quorvel {

namespace {

constexpr char Least[] = "0.01";

std::optional<float> NumberOf(const std::string& text) {
  const auto number = StrictReal(Trim(text));
  const bool usable = number && *number >= 0 && std::isfinite(static_cast<float>(*number));
  return usable ? std::optional<float>(*number) : std::nullopt;
}

}  // namespace

LayerSession::LayerSession(tQuorDataItemSandwich& item, bool readOnly)
    : Item(item), ReadOnly(readOnly), backup_(item.BearClone()) {
  backup_->Changed = item.Changed;
}

LayerSession::~LayerSession() {
  if (backup_) Item.Assign(*backup_);
}

void LayerSession::Accept(bool takeLayerColour) {
  if (ReadOnly) return;
  if (takeLayerColour && CanTakeLayerColour()) Item.SetColor(Item.GetSubItem(0)->Color());
  backup_ = nullptr;
}

void LayerSession::Set(const char* tag, const tPropertyValue& value) {
  if (!ReadOnly) Item.SetPropertyValue(Item.Kind().Properties.IndexOf(tag), value);
}

void LayerSession::DropOnLayer(int layer, const tQuorDataItem& dropped) {
  if (ReadOnly || dropped.Kind().ID != Item.Kind().LayerKind) return;
  const bool wasEmpty = !Item.GetSubItem(layer);
  Item.SetSubItem(layer, &dropped);
  if (Item.Kind().ID == qvProfiles)
    while (++layer < Item.SubItemCount() && !Item.GetSubItem(layer)) Item.SetSubItem(layer, &dropped);
  if (Item.Kind().ID == qvWalls && wasEmpty) {
    const float usual = static_cast<const tMaterial&>(dropped).DataRec().defaultthickness;
    Store(ThicknessField(layer), usual > 0 ? usual : ReadFloat(Least));
  }
}

void LayerSession::DropPlant(tQuorDataItem& plant) {
  if (plant.Kind().ID != qvPlants) return;
  Set("SimplePlantID", plant.ID());
  Set("Color", plant.Color());
}

void LayerSession::SetHasSubstrate(bool has) { Set("HasSubstrate", has ? 1 : 0); }

std::string LayerSession::Text(const NumberField& field) const {
  const tPropertyValue value = Item.GetPropertyValue(Item.Kind().Properties.IndexOf(field.tag));
  return field.entry < 0 ? ShortNumberText(AsFloat(value), 2) : ListEntries(AsText(value))[field.entry];
}

void LayerSession::Store(const NumberField& field, float number) {
  if (field.entry < 0) return Set(field.tag, number);
  std::vector<std::string> entries =
      ListEntries(AsText(Item.GetPropertyValue(Item.Kind().Properties.IndexOf(field.tag))));
  entries[field.entry] = FixedText(number, 5);
  Set(field.tag, ListText(entries));
}

std::string LayerSession::Typed(const NumberField& field, const std::string& text) {
  const auto number = NumberOf(text);
  Store(field, number.value_or(0));
  if (number || Item.Kind().ID != qvGreenings) return text;
  return text == "." ? "0." : "0";  // or ".5" would become "05"
}

std::string LayerSession::Left(const NumberField& field, const std::string& text) {
  const float number = NumberOf(text).value_or(0);
  if (number == 0) return Typed(field, Least);
  if (!field.rangeError || number <= 1) return text;
  User().Tell(Severity::Information, field.rangeError);
  return Typed(field, field.fallback);
}

}  // namespace quorvel
