#include "common/database/DataID.h"

#include <algorithm>

namespace quorvel {

namespace {

constexpr std::size_t IDLength = 6;

// The bytes of a character after its first one carry no character of their own.
bool StartsCharacter(char byte) { return (static_cast<unsigned char>(byte) & 0xC0) != 0x80; }

}  // namespace

tQuorDataID FullDataID(std::string_view text) { return FilledDataID(FirstCharacters(text, IDLength)); }

std::string FilledDataID(std::string_view text) {
  const std::size_t length = std::count_if(text.begin(), text.end(), StartsCharacter);
  return std::string(IDLength - std::min(length, IDLength), '0').append(text);
}

std::string FirstCharacters(std::string_view text, std::size_t count) {
  const auto end =
      std::find_if(text.begin(), text.end(), [&count](char byte) { return StartsCharacter(byte) && count-- == 0; });
  return std::string(text.begin(), end);
}

}  // namespace quorvel
