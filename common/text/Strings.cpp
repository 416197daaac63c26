#include "common/text/Strings.h"

#include <algorithm>

namespace quorvel {

namespace {

char Upper(char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; }
bool SameLetter(char a, char b) { return Upper(a) == Upper(b); }
bool IsBlank(char c) { return static_cast<unsigned char>(c) <= ' '; }

// The bytes of a character after its first one carry no character of their own.
bool StartsCharacter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; }

}  // namespace

std::string_view Trim(std::string_view text) {
  while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
  return text;
}

std::string_view TakeLine(std::string_view& text) {
  const std::size_t end = text.find('\n');
  const std::string_view line = text.substr(0, end);
  text.remove_prefix(end == text.npos ? text.size() : end + 1);
  return line;
}

std::size_t CharacterCount(std::string_view text) { return std::count_if(text.begin(), text.end(), StartsCharacter); }

std::string FirstCharacters(std::string_view text, std::size_t count) {
  const auto end =
      std::find_if(text.begin(), text.end(), [&count](char byte) { return StartsCharacter(byte) && count-- == 0; });
  return std::string(text.begin(), end);
}

std::string ToUpper(std::string_view text) {
  std::string result(text);
  std::transform(result.begin(), result.end(), result.begin(), Upper);
  return result;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), SameLetter);
}

bool StartsWithIgnoringCase(std::string_view text, std::string_view start) {
  return EqualsIgnoringCase(text.substr(0, start.size()), start);
}

bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
  return part.empty() || std::search(text.begin(), text.end(), part.begin(), part.end(), SameLetter) != text.end();
}

std::string ReplaceAll(std::string_view text, std::string_view from, std::string_view to) {
  std::string result;
  for (std::size_t found; (found = text.find(from)) != text.npos; text.remove_prefix(found + from.size()))
    result.append(text.substr(0, found)).append(to);
  return result.append(text);
}

std::string ColonToDot(std::string_view text) { return ReplaceAll(text, ":", "."); }

}  // namespace quorvel
