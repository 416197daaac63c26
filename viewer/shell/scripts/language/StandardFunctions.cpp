#include "viewer/shell/scripts/language/StandardFunctions.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "viewer/shell/scripts/language/Operators.h"

namespace quorvel::script {
namespace {

Value StrToInt(Arguments a) {
  const std::string text = AsText(a[0]);
  const auto number = StrictInt(Trim(text));
  if (!number) throw std::runtime_error("'" + FirstCharacters(text, 40) + "' is not a whole number");
  return Whole{*number};
}

Value Abs(Arguments a) { return Apply(Operator::Multiply, Whole{AsReal(a[0]) < 0 ? -1 : 1}, a[0]); }

Value Sqrt(Arguments a) {
  const double x = AsReal(a[0]);
  return x < 0 ? throw std::runtime_error("square root of a negative number") : std::sqrt(x);
}

Value Ln(Arguments a) {
  const double x = AsReal(a[0]);
  return x <= 0 ? throw std::runtime_error("logarithm of a number that is not above 0") : std::log(x);
}

// Characters count from 1.
Value Copy(Arguments a) {
  const std::string text = AsText(a[0]);
  const std::string before = FirstCharacters(text, std::max<Whole>(AsWhole(a[1]), 1) - 1);
  return FirstCharacters(text.substr(before.size()), std::max<Whole>(AsWhole(a[2]), 0));
}

Value Pos(Arguments a) {
  const std::string part = AsText(a[0]), text = AsText(a[1]);
  const std::size_t at = part.empty() ? std::string::npos : text.find(part);
  return at == std::string::npos ? 0 : static_cast<Whole>(CharacterCount(text.substr(0, at))) + 1;
}

struct Function {
  const char* name;
  std::size_t arguments;
  Value (*result)(Arguments);
};

constexpr Function Functions[] = {
    {"IntToStr", 1, [](Arguments a) -> Value { return IntText(AsWhole(a[0])); }},
    {"FloatToStr", 1, [](Arguments a) -> Value { return GeneralText(AsReal(a[0])); }},
    {"StrToInt", 1, StrToInt},
    {"StrToFloat", 1, [](Arguments a) -> Value { return AsReal(AsText(a[0])); }},
    {"Abs", 1, Abs},
    {"Sqr", 1, [](Arguments a) { return Apply(Operator::Multiply, a[0], a[0]); }},
    {"Sqrt", 1, Sqrt},
    {"Sin", 1, [](Arguments a) -> Value { return std::sin(AsReal(a[0])); }},
    {"Cos", 1, [](Arguments a) -> Value { return std::cos(AsReal(a[0])); }},
    {"ArcTan", 1, [](Arguments a) -> Value { return std::atan(AsReal(a[0])); }},
    {"Exp", 1, [](Arguments a) -> Value { return Bounded(std::exp(AsReal(a[0]))); }},
    {"Ln", 1, Ln},
    {"Round", 1, [](Arguments a) -> Value { return AsWhole(a[0]); }},
    {"Trunc", 1, [](Arguments a) -> Value { return AsWhole(std::trunc(AsReal(a[0]))); }},
    {"Length", 1, [](Arguments a) -> Value { return static_cast<Whole>(CharacterCount(AsText(a[0]))); }},
    {"Copy", 3, Copy},
    {"Pos", 2, Pos},
};

}  // namespace

Getter StandardFunction(const std::string& name) {
  for (const Function& function : Functions) {
    if (!EqualsIgnoringCase(name, function.name)) continue;
    return [name, function](Arguments arguments) {
      ExpectArguments(name, arguments.size(), function.arguments);
      return function.result(arguments);
    };
  }
  return {};
}

}  // namespace quorvel::script
