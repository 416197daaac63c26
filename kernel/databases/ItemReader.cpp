#include "kernel/databases/ItemReader.h"

#include <cassert>

#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

const tQuorPropertyDescriptor& tItemReader::Property(std::string_view tag) const {
  const int pix = properties_.IndexOf(tag);
  assert(pix >= 0);
  return properties_[pix];
}

void tItemReader::Read(std::string_view tag, std::string& text) const {
  const tQuorPropertyDescriptor& property = Property(tag);
  text = file_.GetTagValueAsString(occurrence_, tag, property.sDefault);
  if (property.MaxLength > 0) text = FirstCharacters(text, property.MaxLength);
}

void tItemReader::Read(std::string_view tag, int& value) const {
  value = file_.GetTagValueAsInt(occurrence_, tag, Property(tag).iDefault);
}

void tItemReader::Read(std::string_view tag, float& value) const {
  value = file_.GetTagValueAsFloat(occurrence_, tag, Property(tag).fDefault);
}

void tItemReader::Read(std::string_view tag, bool& flag) const {
  flag = file_.GetTagValueAsInt(occurrence_, tag, Property(tag).iDefault) == 1;
}

void tItemReader::Read(std::string_view tag, tLeafGeometry& geometry) const {
  int value;
  Read(tag, value);
  geometry = static_cast<tLeafGeometry>(value);
}

void tItemReader::Read(std::string_view tag, TArray3DFloat& array) const {
  file_.GetTagValueAsSpareMatrix(occurrence_, tag, array);
}

std::vector<float> tItemReader::Numbers(std::string_view tag, std::size_t count) const {
  std::vector<float> values = file_.GetTagValueAsFloatCollection(occurrence_, tag);
  if (values.size() >= count) return values;
  const std::vector<std::string> defaults = SplitCommaList(Property(tag).sDefault);
  assert(defaults.size() >= count);
  for (std::size_t n = values.size(); n < count; ++n) values.push_back(ReadFloat(defaults[n]));
  return values;
}

std::vector<std::string> tItemReader::Texts(std::string_view tag) const {
  return file_.GetTagValueAsStringCollection(occurrence_, tag, Property(tag).sDefault);
}

}  // namespace quorvel
