#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "common/database/DataID.h"

namespace quorvel {

// Properties of several numbers or identifiers are exchanged as one text with "," between the entries.

std::string ListText(std::span<const std::string> entries);
std::string ListText(std::span<const float> numbers, int decimals = 5);

std::vector<std::string> ListEntries(std::string_view text);  // without the blanks around them

// Fills a list from its start. Surplus entries are dropped; where they end, the list keeps what it had.
void TakeEntries(const std::vector<std::string>& entries, std::span<float> numbers);
void TakeEntries(const std::vector<std::string>& entries, std::span<tQuorDataID> identifiers);

// A number with as many decimals as it needs, from `fewest` to 5.
std::string ShortNumberText(float number, int fewest);

}  // namespace quorvel
