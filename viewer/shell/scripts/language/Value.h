#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <variant>

namespace quorvel::script {

// What a failed or unknown call gives. It counts as 0, False or the empty text.
using NoValue = std::monostate;
using Whole = std::int64_t;
using Value = std::variant<NoValue, Whole, double, bool, std::string>;
using Arguments = std::span<const Value>;

inline constexpr std::size_t MaxTextBytes = 65535;

// Conversions. A real is rounded to a whole number; a text that doesn't spell what is asked for raises.
Whole AsWhole(const Value& value);
double AsReal(const Value& value);
float AsSingle(const Value& value);
bool AsBoolean(const Value& value);
std::string AsText(const Value& value);

enum class Type { Integer, Single, Real, Boolean, String, Variant };

// The value as a variable of that type holds it.
Value Converted(Value value, Type type);

// Raises unless a call has that number of arguments.
void ExpectArguments(const std::string& name, std::size_t given, std::size_t expected);

}  // namespace quorvel::script
