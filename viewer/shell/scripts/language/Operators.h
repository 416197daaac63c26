#pragma once

#include "viewer/shell/scripts/language/Value.h"

namespace quorvel::script {

enum class Operator {
  Add,
  Subtract,
  Multiply,
  Divide,
  Div,
  Mod,
  And,
  Or,
  Xor,
  Equal,
  NotEqual,
  Less,
  LessOrEqual,
  Greater,
  GreaterOrEqual
};

// "and", "or", "xor" and "not" bind tighter than a comparison. Where that leaves them, or a second comparison, with
// operands that make no sense, the script stops with this advice.
inline constexpr const char* BracketsNeeded = "each comparison needs brackets, as in (a > 1) and not (a > 2)";

// Whole numbers stay whole, but for "/". "+" joins when one side is a text. "and", "or", "xor" and "not" work on truth
// values or on the bits of whole numbers. A division by zero and a result that is too large raise.
Value Apply(Operator operation, const Value& left, const Value& right);
Value Not(const Value& value);

bool IsNumber(const Value& value);

// The result of a calculation with real numbers; raises when it has overflowed.
double Bounded(double result);

}  // namespace quorvel::script
