#pragma once

#include <array>
#include <cassert>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "databasemanager/items/DataItem.h"
#include "databasemanager/items/kinds/ListTexts.h"

namespace quorvel {

// Where the property with a tag lies in the record of its kind: in a member, or behind two functions.
template <class Record>
struct tField {
  using Reader = std::function<tPropertyValue(const Record&)>;
  using Writer = std::function<void(Record&, const tPropertyValue&)>;

  tField(
      std::string_view tag, Reader reader, Writer writer = [](Record&, const tPropertyValue&) {})
      : Tag(tag), Read(std::move(reader)), Write(std::move(writer)) {}

  template <class Member>
  tField(std::string_view tag, Member Record::*member)
      : Tag(tag),
        Read([member](const Record& record) { return ValueOf(record.*member); }),
        Write([member](Record& record, const tPropertyValue& value) { Put(value, record.*member); }) {}

  std::string_view Tag;
  Reader Read;
  Writer Write;

 private:
  template <class Member>
  static tPropertyValue ValueOf(const Member& member) {
    if constexpr (std::is_enum_v<Member> || std::is_same_v<Member, bool>)
      return static_cast<int>(member);
    else if constexpr (std::is_constructible_v<tPropertyValue, Member>)
      return member;
    else
      return ListText(member);
  }

  static void Put(const tPropertyValue& value, std::string& text) { text = AsText(value); }
  static void Put(const tPropertyValue& value, float& real) { real = AsFloat(value); }
  static void Put(const tPropertyValue& value, tPicture& picture) { picture = std::get<tPicture>(value); }
  template <class Whole>
  static void Put(const tPropertyValue& value, Whole& whole) {
    whole = static_cast<Whole>(AsInt(value));
  }
  template <class Entry, std::size_t N>
  static void Put(const tPropertyValue& value, std::array<Entry, N>& list) {
    TakeEntries(ListEntries(AsText(value)), list);
  }
};

template <class Record>
using tFields = std::vector<tField<Record>>;

// A flag that only a value above 0 sets.
template <class Record>
tField<Record> PositiveFlag(std::string_view tag, bool Record::*flag) {
  tField<Record> field(tag, flag);
  field.Write = [flag](Record& record, const tPropertyValue& value) { record.*flag = AsFloat(value) > 0; };
  return field;
}

// An item that keeps its values in the record of its kind. The fields stand in the order of the kind's properties.
template <class Record, const tFields<Record>& (*Fields)(), class Base = tQuorDataItem>
class tRecordItem : public Base {
 public:
  using Base::Base;

  const Record& DataRec() const { return fData; }

 protected:
  tPropertyValue Read(int pix) const override { return Field(pix).Read(fData); }
  void Write(int pix, const tPropertyValue& value) override { Field(pix).Write(fData, value); }
  void CopyRecord(const tQuorDataItem& from) override { fData = dynamic_cast<const tRecordItem&>(from).fData; }

  Record fData;

 private:
  const tField<Record>& Field(int pix) const {
    assert(Fields()[pix].Tag == this->Kind().Properties[pix].TagName);
    return Fields()[pix];
  }
};

}  // namespace quorvel
