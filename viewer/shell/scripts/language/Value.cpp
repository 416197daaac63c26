#include "viewer/shell/scripts/language/Value.h"

#include <cmath>
#include <limits>
#include <stdexcept>

#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"

namespace quorvel::script {

Whole AsWhole(const Value& value) {
  if (const auto* whole = std::get_if<Whole>(&value)) return *whole;
  const double rounded = RoundToWhole(AsReal(value));
  if (!(std::abs(rounded) < 0x1p63)) throw std::runtime_error(AsText(value) + " doesn't fit into a whole number");
  return static_cast<Whole>(rounded);
}

double AsReal(const Value& value) {
  if (const auto* real = std::get_if<double>(&value)) return *real;
  if (const auto* whole = std::get_if<Whole>(&value)) return static_cast<double>(*whole);
  if (const auto* flag = std::get_if<bool>(&value)) return *flag;
  const auto* text = std::get_if<std::string>(&value);
  if (!text) return 0;
  const auto number = StrictReal(Trim(*text));
  return number ? *number : throw std::runtime_error("'" + FirstCharacters(*text, 40) + "' is not a number");
}

float AsSingle(const Value& value) {
  const double real = AsReal(value);
  if (std::isfinite(real) && std::abs(real) > std::numeric_limits<float>::max())
    throw std::runtime_error(AsText(value) + " is too large for single precision");
  return static_cast<float>(real);
}

bool AsBoolean(const Value& value) {
  if (const auto* text = std::get_if<std::string>(&value)) {
    if (EqualsIgnoringCase(*text, "True")) return true;
    if (EqualsIgnoringCase(*text, "False")) return false;
  }
  return AsReal(value) != 0;
}

std::string AsText(const Value& value) {
  if (const auto* text = std::get_if<std::string>(&value)) return *text;
  if (const auto* real = std::get_if<double>(&value)) return GeneralText(*real);
  if (const auto* whole = std::get_if<Whole>(&value)) return IntText(*whole);
  if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "True" : "False";
  return "";
}

Value Converted(Value value, Type type) {
  switch (type) {
    case Type::Integer:
      return AsWhole(value);
    case Type::Single:
      return double{AsSingle(value)};
    case Type::Real:
      return AsReal(value);
    case Type::Boolean:
      return AsBoolean(value);
    case Type::String:
      return AsText(value);
    case Type::Variant:
      break;
  }
  return value;
}

void ExpectArguments(const std::string& name, std::size_t given, std::size_t expected) {
  if (given != expected)
    throw std::runtime_error(name + " takes " + std::to_string(expected) +
                             (expected == 1 ? " argument" : " arguments") + ", not " + std::to_string(given));
}

}  // namespace quorvel::script
