#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace quorvel {

// The identifier of a database item: at most 6 characters, compared without regard to letter case.
using tQuorDataID = std::string;
inline constexpr std::size_t IDLength = 6;

// The identifier that an item carries: the first 6 characters of the text, filled with "0" on the left.
tQuorDataID FullDataID(std::string_view text);

// The text filled with "0" on the left to 6 characters. A longer one stays as it is and so is no item's identifier.
std::string FilledDataID(std::string_view text);

}  // namespace quorvel
