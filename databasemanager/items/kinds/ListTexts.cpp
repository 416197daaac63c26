#include "databasemanager/items/kinds/ListTexts.h"

#include <algorithm>

#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

std::string ListText(std::span<const std::string> entries) {
  std::string text;
  for (const std::string& entry : entries) text.append(&entry == entries.data() ? "" : ",").append(entry);
  return text;
}

std::string ListText(std::span<const float> numbers, int decimals) {
  std::vector<std::string> entries;
  for (const float number : numbers) entries.push_back(FixedText(number, decimals));
  return ListText(entries);
}

std::vector<std::string> ListEntries(std::string_view text) {
  std::vector<std::string> entries;
  CommaList list(text);
  for (std::string_view entry; list.Next(entry);) entries.emplace_back(Trim(entry));
  return entries;
}

void TakeEntries(const std::vector<std::string>& entries, std::span<float> numbers) {
  for (std::size_t n = 0; n < std::min(entries.size(), numbers.size()); ++n) numbers[n] = ReadFloat(entries[n]);
}

void TakeEntries(const std::vector<std::string>& entries, std::span<tQuorDataID> identifiers) {
  for (std::size_t n = 0; n < std::min(entries.size(), identifiers.size()); ++n)
    identifiers[n] = FullDataID(entries[n]);
}

std::string ShortNumberText(float number, int fewest) {
  std::string text = FixedText(number, 5);
  for (int decimals = 5; decimals > fewest && text.ends_with('0'); --decimals) text.pop_back();
  return text;
}

}  // namespace quorvel
