#include "databasemanager/items/DataItem.h"

#include <random>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Strings.h"
#include "databasemanager/items/Collection.h"
#include "databasemanager/items/kinds/ListTexts.h"
#include "windows/Colours.h"

namespace quorvel {

namespace {

int RandomColour() {
  static std::minstd_rand generator{std::random_device()()};
  std::uniform_int_distribution<int> share(0, 254);
  const int red = share(generator), green = share(generator), blue = share(generator);
  return MakeColor(red, green, blue);
}

// A damaged picture must not end the load: all that stands behind it in the file would be lost at the next save.
tPicture ReadPicture(const TDataXStorage& store, int occurrence, std::string_view tag) try {
  TBitmap picture;
  if (store.GetTagValueAsBitmap(occurrence, tag, picture) != 0 || picture.Pixels.empty()) return nullptr;
  return std::make_shared<const TBitmap>(std::move(picture));
} catch (const std::exception&) {
  return nullptr;
}

void AddTag(TDataXStorage& store, std::string_view tag, const tPropertyValue& value) {
  if (const auto* text = std::get_if<std::string>(&value)) {
    store.AddTagAsString(tag, *text);
  } else if (const auto* whole = std::get_if<int>(&value)) {
    store.AddTagAsInt(tag, *whole);
  } else if (const auto* real = std::get_if<float>(&value)) {
    store.AddTagAsFloat(tag, *real);
  } else if (const auto* matrix = std::get_if<TLADMatrixDyn>(&value)) {
    store.AddTagAsSpareMatrix(tag, matrix->SizeI(), matrix->SizeJ(), matrix->SizeK(), 0, *matrix);
  } else if (const tPicture& picture = std::get<tPicture>(value)) {
    store.AddTagAsBitmap(tag, false, *picture);
  }
}

}  // namespace

const tKind& tQuorDataItem::Kind() const { return fCollection.Kind(); }

bool tQuorDataItem::DragAllow() const { return fParentItems && fParentItems->IsWritable(); }

tPropertyValue tQuorDataItem::GetPropertyValue(int pix) const {
  return pix >= 0 && pix < std::ssize(Kind().Properties) ? Read(pix) : tPropertyValue();
}

void tQuorDataItem::SetPropertyValue(int pix, const tPropertyValue& value) {
  if (pix < 0 || pix >= std::ssize(Kind().Properties)) return;
  if (Kind().Properties[pix].DataType == edtFLOATMATRIX3D) return Store(pix, value);
  const tPropertyValue before = Read(pix);
  Store(pix, value);
  if (Read(pix) == before) return;
  Changed = true;
  if (pix == IDProperty && fParentItems) fParentItems->ForgetIndex();
}

void tQuorDataItem::Store(int pix, const tPropertyValue& value) {
  const int maxLength = Kind().Properties[pix].MaxLength;
  if (maxLength > 0)
    Write(pix, FirstCharacters(AsText(value), maxLength));
  else
    Write(pix, value);
}

std::string tQuorDataItem::GetDataString(int pix) const { return DisplayText(Kind().Properties[pix], Read(pix)); }

tPropertyValue tQuorDataItem::Default(int pix) const { return GetDescriptorDefault(Kind().Properties[pix]); }

void tQuorDataItem::SetDefaults() {
  for (int pix = 0; pix < std::ssize(Kind().Properties); ++pix) Store(pix, Default(pix));
  Changed = true;
  if (fParentItems) fParentItems->ForgetIndex();
}

std::string tQuorDataItem::GroupString() const { return AsText(Read(Kind().Properties.IndexOf("Group"))); }
void tQuorDataItem::SetGroup(const std::string& path) { SetPropertyValue(Kind().Properties.IndexOf("Group"), path); }

int tQuorDataItem::Color() {
  const int pix = Kind().Properties.IndexOf("Color");
  while (Kind().Icon == ItemIcon::RandomSwatch && AsInt(Read(pix)) == 0) SetColor(RandomColour());
  return AsInt(Read(pix));
}

void tQuorDataItem::SetColor(int colour) { SetPropertyValue(Kind().Properties.IndexOf("Color"), colour); }

std::uint32_t tQuorDataItem::ColorRGBA() { return 0xFF000000 | static_cast<std::uint32_t>(Color()); }

tQuorDataItemState tQuorDataItem::State() const { return fCollection.ItemOfID(ID()) == this ? edis_OK : edis_Hidden; }

tPropertyValue tQuorDataItem::ReadTag(const TDataXStorage& store, int occurrence, int pix) const {
  const tQuorPropertyDescriptor& property = Kind().Properties[pix];
  const std::string_view tag = property.TagName;
  switch (property.DataType) {
    case edtID:
      return FullDataID(store.GetTagValueAsString(occurrence, tag, AsText(Default(pix))));
    case edtINTEGER:
    case edtCHOICE:
      return store.GetTagValueAsInt(occurrence, tag, AsInt(Default(pix)));
    case edtFLOAT:
      return store.GetTagValueAsFloat(occurrence, tag, AsFloat(Default(pix)));
    case edtFLOATCOLLECTION:  // as a run reads it, whatever the number of its entries
      return ListText(store.GetTagValueAsFloatCollection(occurrence, tag, property.sDefault));
    case edtBITMAP:
      return ReadPicture(store, occurrence, tag);
    case edtFLOATMATRIX3D: {
      tPropertyValue matrix = Read(pix);  // has the size that earlier properties gave it
      store.GetTagValueAsSpareMatrix(occurrence, tag, std::get<TLADMatrixDyn>(matrix));
      return matrix;
    }
    default:
      return store.GetTagValueAsString(occurrence, tag, AsText(Default(pix)));
  }
}

void tQuorDataItem::LoadData(const TDataXStorage& store, int occurrence) {
  SetDefaults();  // for the entries that a list in the file lacks
  for (int pix = 0; pix < std::ssize(Kind().Properties); ++pix)
    if (Kind().Properties[pix].Persistent) Store(pix, ReadTag(store, occurrence, pix));
  Changed = false;
}

void tQuorDataItem::SaveData(TDataXStorage& store) const {
  store.InitNewElement(Kind().Properties.ElementName);
  for (int pix = 0; pix < std::ssize(Kind().Properties); ++pix)
    if (Kind().Properties[pix].Persistent) AddTag(store, Kind().Properties[pix].TagName, Read(pix));
  store.FinalizeElement();
}

std::unique_ptr<tQuorDataItem> tQuorDataItem::BearClone() const {
  std::unique_ptr<tQuorDataItem> clone = Kind().Create(fCollection);
  clone->CopyRecord(*this);
  clone->Changed = true;
  return clone;
}

void tQuorDataItem::Assign(const tQuorDataItem& from) {
  CopyRecord(from);
  Changed = from.Changed;
  if (fParentItems) fParentItems->ForgetIndex();
}

void tQuorDataItem::Detach() {
  fParentItems = nullptr;
  DropHandles();
}

tQuorDataItem* tQuorDataItemSandwich::GetSubItem(int index) const {
  return Collection().SubItems()->ItemOfID(GetSubItemID(index));
}

void tQuorDataItemSandwich::SetSubItem(int index, const tQuorDataItem* item) {
  const tQuorDataID id = item ? item->ID() : "";
  if (id != GetSubItemID(index)) Changed = true;
  SetLayerID(Layer(index), id);
}

tQuorDataItemState tQuorDataItemSandwich::State() const {
  for (int index = 0; index < SubItemCount(); ++index)
    if (IsLayerMissing(index)) return edis_MissingElement;
  return tQuorDataItem::State();
}

}  // namespace quorvel
