#include "kernel/databases/ItemReader.h"

#include <cassert>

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

std::vector<std::string> tItemReader::Texts(std::string_view tag) const {
  return file_.GetTagValueAsStringCollection(occurrence_, tag, Property(tag).sDefault);
}

}  // namespace quorvel
