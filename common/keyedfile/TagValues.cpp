#include "common/keyedfile/DataXStorage.h"
#include "common/text/Base64.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"

namespace quorvel {

namespace {

// The value of a scalar tag, read by a number rule without a copy. Matrices and pictures count as 0.
template <class Read>
auto ValueOf(const KeyedTag& tag, Read read) {
  std::string joined;
  return read(tag.kind == KeyedTag::Scalar ? ExtractScalarValue(tag, joined) : "0");
}

template <class Value, class Read>
std::vector<Value> ListOf(const KeyedTag* tag, Read read) {
  std::vector<Value> values;
  if (!tag) return values;
  std::string joined;
  CommaList list(tag->kind == KeyedTag::Scalar ? ExtractScalarValue(*tag, joined) : "0");
  for (std::string_view item; values.size() < MaxListItems && list.Next(item);) values.push_back(read(item));
  return values;
}

int IntOf(std::string_view text) { return ReadInt(text); }

std::string TextOf(const KeyedTag& tag) {
  return ValueOf(tag, [](std::string_view text) { return std::string(text); });
}

}  // namespace

std::string TDataXStorage::GetTagValueAsString(int occurrence, std::string_view tag,
                                               std::string_view defaultText) const {
  const KeyedTag* found = FindTagIndex(occurrence, tag, true);
  const std::string value = found ? TextOf(*found) : "";
  return value.empty() ? std::string(defaultText) : value;
}

int TDataXStorage::GetTagValueAsInt(int occurrence, std::string_view tag, int defaultValue) const {
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  if (found && _doubt) DoubtNumber(tag, TextOf(*found), true);
  return found ? ValueOf(*found, IntOf) : defaultValue;
}

float TDataXStorage::GetTagValueAsFloat(int occurrence, std::string_view tag, float defaultValue) const {
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  if (found && _doubt) DoubtNumber(tag, TextOf(*found), false);
  return found ? ValueOf(*found, ReadFloat) : defaultValue;
}

bool TDataXStorage::GetTagValueAsBool(int occurrence, std::string_view tag, bool defaultValue) const {
  return GetTagValueAsInt(occurrence, tag, defaultValue) == 1;
}

std::vector<int> TDataXStorage::GetTagValueAsIntCollection(int occurrence, std::string_view tag) const {
  if (_doubt)
    for (const std::string& item : GetTagValueAsStringCollection(occurrence, tag, "")) DoubtNumber(tag, item, true);
  return ListOf<int>(FindTagIndex(occurrence, tag, true), IntOf);
}

std::vector<float> TDataXStorage::GetTagValueAsFloatCollection(int occurrence, std::string_view tag) const {
  if (_doubt)
    for (const std::string& item : GetTagValueAsStringCollection(occurrence, tag, "")) DoubtNumber(tag, item, false);
  return ListOf<float>(FindTagIndex(occurrence, tag, true), ReadFloat);
}

std::vector<float> TDataXStorage::GetTagValueAsFloatCollection(int occurrence, std::string_view tag,
                                                               std::string_view defaultList) const {
  std::vector<float> values = GetTagValueAsFloatCollection(occurrence, tag);
  const std::vector<std::string> defaults = SplitCommaList(defaultList);
  for (std::size_t n = values.size(); n < defaults.size(); ++n) values.push_back(ReadFloat(defaults[n]));
  values.resize(defaults.size());
  return values;
}

std::vector<std::string> TDataXStorage::GetTagValueAsStringCollection(int occurrence, std::string_view tag,
                                                                      std::string_view defaultText) const {
  return SplitCommaList(GetTagValueAsString(occurrence, tag, defaultText));
}

std::string TDataXStorage::GetTagValueAsBinary(std::string_view tag) const {
  return DecodeBase64(GetTagValueAsString(0, tag, ""));
}

}  // namespace quorvel
