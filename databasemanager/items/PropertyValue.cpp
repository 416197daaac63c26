#include "databasemanager/items/PropertyValue.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

std::string ChoiceText(const tQuorPropertyDescriptor& descriptor, int choice) {
  const std::vector<std::string> choices = Captions(descriptor.Choices);
  return choice >= 0 && choice < std::ssize(choices) ? choices[choice] : "(" + IntText(choice) + ")";
}

}  // namespace

std::string AsText(const tPropertyValue& value) {
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* whole = std::get_if<int>(&value)) return IntText(*whole);
  if (const auto* real = std::get_if<float>(&value)) return FixedText(*real, 5);
  throw std::invalid_argument("The value is neither a text nor a number.");
}

double AsNumber(const tPropertyValue& value) {
  if (const auto* whole = std::get_if<int>(&value)) return *whole;
  if (const auto* real = std::get_if<float>(&value)) return *real;
  const std::string text = AsText(value);
  const auto number = StrictReal(text);
  if (!number) throw std::invalid_argument("\"" + text + "\" is not a number.");
  return *number;
}

int AsInt(const tPropertyValue& value) {
  constexpr double lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
  return static_cast<int>(std::clamp(RoundToWhole(AsNumber(value)), lowest, highest));
}

float AsFloat(const tPropertyValue& value) { return static_cast<float>(AsNumber(value)); }

std::string WithLastingQuotes(const std::string& text) {
  return Trim(text).starts_with('"') || Trim(text).ends_with('"') ? ReplaceAll(text, "\"", "'") : text;
}

tPropertyValue GetDescriptorDefault(const tQuorPropertyDescriptor& descriptor) {
  switch (descriptor.DataType) {
    case edtINTEGER:
    case edtCHOICE:
      return descriptor.iDefault;
    case edtFLOAT:
      return descriptor.fDefault;
    case edtBITMAP:
      return tPicture();
    case edtFLOATMATRIX3D:
      return TLADMatrixDyn(1, 1, 1);
    default:
      return std::string(descriptor.sDefault);
  }
}

std::string_view DataTypeName(tQuorPropertyDataType type) {
  constexpr std::string_view names[] = {"ID",     "Integer", "String",           "Floating-Point",
                                        "Choice", "Bitmap",  "Float-Collection", "Float-3DMatrix"};
  return names[type];
}

std::vector<std::string> Captions(std::string_view list) {
  std::vector<std::string> captions;
  while (!list.empty()) {
    captions.emplace_back(list.substr(0, list.find('|')));
    list.remove_prefix(std::min(captions.back().size() + 1, list.size()));
  }
  return captions;
}

std::string DisplayText(const tQuorPropertyDescriptor& descriptor, const tPropertyValue& value) {
  if (std::holds_alternative<std::monostate>(value)) return "";
  switch (descriptor.DataType) {
    case edtID:
      return "";  // the caption shows it
    case edtCHOICE:
      return ChoiceText(descriptor, AsInt(value));
    case edtBITMAP:
      return std::get<tPicture>(value) ? "True" : "False";
    case edtFLOATMATRIX3D:
      return SizeText(std::get<TLADMatrixDyn>(value)) + " Float-Matrix";
    default:
      return AsText(value);
  }
}

std::string SizeText(const TLADMatrixDyn& matrix) {
  return IntText(matrix.SizeI()) + "x" + IntText(matrix.SizeJ()) + "x" + IntText(matrix.SizeK());
}

}  // namespace quorvel
