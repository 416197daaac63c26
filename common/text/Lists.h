#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

// Walks through the items of a list that is separated by commas. An item in double quotes may hold commas; a doubled
// quote inside it stands for one. Items are not trimmed. An empty text holds no items.
class CommaList {
 public:
  explicit CommaList(std::string_view text) : rest_(text), more_(!text.empty()) {}

  // The next item, valid until the next call; false when there is none.
  bool Next(std::string_view& item);

 private:
  std::size_t TakeQuoted();

  std::string_view rest_;
  bool more_;
  std::string unquoted_;
};

inline constexpr std::size_t MaxListItems = 5001;  // further items of a list in a file are ignored
std::vector<std::string> SplitCommaList(std::string_view text);

// The item in double quotes when it holds a blank, a comma, a quote or a control character.
std::string QuotedItem(std::string_view item);

// A text as part of a line: its line breaks become blanks.
std::string OneLine(std::string_view text);

// The words between runs of separators. What stands in double quotes is not parted; the quotes are dropped.
std::vector<std::string> SplitWords(std::string_view text, std::string_view separators);

// The fields of a record line, separated by tabs, "," or "=". Runs of blanks shrink to one, leading ones go.
std::vector<std::string> SplitFields(std::string_view line, std::size_t capacity = 256);

// The value of a line of the form key = value: what follows the first "=", without the double quotes around it.
std::string KeyValueText(std::string_view line);
int KeyValueInt(std::string_view line);

}  // namespace quorvel
