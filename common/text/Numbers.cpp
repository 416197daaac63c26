#include "common/text/Numbers.h"

#include <algorithm>
#include <charconv>
#include <limits>

namespace quorvel {

namespace {

std::string_view WithoutLeadingBlanks(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t"), text.size()));
  return text;
}

// Takes the sign off the text.
bool TakeMinus(std::string_view& text) {
  const bool minus = text.starts_with('-');
  if (minus || text.starts_with('+')) text.remove_prefix(1);
  return minus;
}

bool TakeHexPrefix(std::string_view& text) {
  const std::size_t length = text.starts_with('$') ? 1 : text.starts_with("0x") || text.starts_with("0X") ? 2 : 0;
  text.remove_prefix(length);
  return length > 0;
}

std::string Padded(std::string text, int width) {
  if (static_cast<int>(text.size()) < width) text.insert(0, width - text.size(), ' ');
  return text;
}

}  // namespace

int ReadInt(std::string_view text, bool* complete) {
  text = WithoutLeadingBlanks(text);
  const bool minus = TakeMinus(text);
  const int base = TakeHexPrefix(text) ? 16 : 10;
  unsigned long long magnitude = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), magnitude, base);
  if (complete) *complete = error == std::errc{} && end == text.data() + text.size();
  if (error == std::errc::result_out_of_range) magnitude = std::numeric_limits<unsigned long long>::max();
  constexpr long long largest = std::numeric_limits<int>::max();
  const long long value = static_cast<long long>(std::min<unsigned long long>(magnitude, largest + minus));
  return static_cast<int>(minus ? -value : value);
}

double ReadReal(std::string_view text, bool* complete) {
  text = WithoutLeadingBlanks(text);
  const bool minus = TakeMinus(text);
  if (complete) *complete = false;
  if (text.empty() || !(text.front() == '.' || (text.front() >= '0' && text.front() <= '9'))) return 0;
  double value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error == std::errc::result_out_of_range) {  // tells neither too large from too small
    long double wide = 0;
    std::from_chars(text.data(), text.data() + text.size(), wide);
    value = wide > 1 ? std::numeric_limits<double>::max() : 0;
    error = {};
  }
  if (complete) *complete = error == std::errc{} && end == text.data() + text.size();
  return minus ? -value : value;
}

float ReadFloat(std::string_view text) {
  constexpr double largest = std::numeric_limits<float>::max();
  return static_cast<float>(std::clamp(ReadReal(text), -largest, largest));
}

std::string FixedText(double value, int decimals, int width) {
  char text[512];
  const auto [end, error] =
      std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, std::clamp(decimals, 0, 100));
  return Padded(std::string(text, end), width);
}

std::string IntText(long long value, int width) { return Padded(std::to_string(value), width); }

std::string GeneralText(double value) {
  char digits[32];
  const std::string text(digits,
                         std::to_chars(digits, std::end(digits), value + 0.0, std::chars_format::general, 15).ptr);
  const std::size_t exponent = text.find('e');
  return exponent == std::string::npos ? text
                                       : text.substr(0, exponent) + "E" + IntText(ReadInt(text.substr(exponent + 1)));
}

}  // namespace quorvel
