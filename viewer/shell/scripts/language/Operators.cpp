#include "viewer/shell/scripts/language/Operators.h"

#include <cmath>
#include <compare>
#include <stdexcept>

namespace quorvel::script {
namespace {

bool IsText(const Value& value) { return std::holds_alternative<std::string>(value); }
bool IsReal(const Value& value) { return std::holds_alternative<double>(value); }
bool IsExact(const Value& value) { return !IsReal(value) && !IsText(value); }

[[noreturn]] void Overflow() { throw std::runtime_error("the number is too large"); }

template <class Number>
Number Divisor(Number number) {
  return number != 0 ? number : throw std::runtime_error("division by zero");
}

Value Joined(const Value& left, const Value& right) {
  std::string text = AsText(left) + AsText(right);
  if (text.size() > MaxTextBytes) throw std::runtime_error("the text is too long");
  return text;
}

Value Arithmetic(Operator operation, const Value& left, const Value& right) {
  if (IsExact(left) && IsExact(right)) {
    const Whole a = AsWhole(left), b = AsWhole(right);
    Whole result = 0;
    const bool overflow = operation == Operator::Add        ? __builtin_add_overflow(a, b, &result)
                          : operation == Operator::Subtract ? __builtin_sub_overflow(a, b, &result)
                                                            : __builtin_mul_overflow(a, b, &result);
    if (overflow) Overflow();
    return result;
  }
  const double a = AsReal(left), b = AsReal(right);
  return Bounded(operation == Operator::Add ? a + b : operation == Operator::Subtract ? a - b : a * b);
}

Value WholeDivision(Operator operation, const Value& left, const Value& right) {
  const Whole a = AsWhole(left), b = Divisor(AsWhole(right));
  // The processor refuses to divide the smallest number by -1.
  if (b == -1) return operation == Operator::Div ? Arithmetic(Operator::Subtract, Whole{0}, a) : Whole{0};
  return operation == Operator::Div ? a / b : a % b;
}

Value Logic(Operator operation, const Value& left, const Value& right) {
  const auto combine = [operation](Whole a, Whole b) {
    return operation == Operator::And ? a & b : operation == Operator::Or ? a | b : a ^ b;
  };
  const bool boolean = std::holds_alternative<bool>(left) || std::holds_alternative<bool>(right);
  const bool number = IsNumber(left) || IsNumber(right);
  if (IsReal(left) || IsReal(right) || (boolean && number)) throw std::runtime_error(BracketsNeeded);
  if (number) return combine(AsWhole(left), AsWhole(right));
  return combine(AsBoolean(left), AsBoolean(right)) != 0;
}

std::partial_ordering Order(const Value& left, const Value& right) {
  if (IsExact(left) && IsExact(right)) return AsWhole(left) <=> AsWhole(right);
  if (IsNumber(left) || IsNumber(right)) return AsReal(left) <=> AsReal(right);
  return AsText(left) <=> AsText(right);
}

}  // namespace

double Bounded(double result) {
  if (std::isinf(result)) Overflow();
  return result;
}

Value Apply(Operator operation, const Value& left, const Value& right) {
  using enum Operator;
  switch (operation) {
    case Add:
      return IsText(left) || IsText(right) ? Joined(left, right) : Arithmetic(Add, left, right);
    case Subtract:
    case Multiply:
      return Arithmetic(operation, left, right);
    case Divide:
      return Bounded(AsReal(left) / Divisor(AsReal(right)));
    case Div:
    case Mod:
      return WholeDivision(operation, left, right);
    case And:
    case Or:
    case Xor:
      return Logic(operation, left, right);
    case Equal:
      return Order(left, right) == 0;
    case NotEqual:
      return Order(left, right) != 0;
    case Less:
      return Order(left, right) < 0;
    case LessOrEqual:
      return Order(left, right) <= 0;
    case Greater:
      return Order(left, right) > 0;
    case GreaterOrEqual:
      break;
  }
  return Order(left, right) >= 0;
}

Value Not(const Value& value) {
  if (IsReal(value)) throw std::runtime_error(BracketsNeeded);
  return IsNumber(value) ? Value(~AsWhole(value)) : Value(!AsBoolean(value));
}

bool IsNumber(const Value& value) { return std::holds_alternative<Whole>(value) || IsReal(value); }

}  // namespace quorvel::script
