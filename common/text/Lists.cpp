#include "common/text/Lists.h"

#include <algorithm>
#include <utility>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

// Unquotes the item at the start; what stands between its closing quote and the comma still belongs to it. Returns
// where the item ends.
std::size_t CommaList::TakeQuoted() {
  unquoted_.clear();
  bool quoted = true;
  std::size_t n = 1;
  for (; n < rest_.size() && (quoted || rest_[n] != ','); ++n) {
    const bool doubled = rest_.substr(n).starts_with("\"\"");
    if (quoted && rest_[n] == '"' && !doubled) {
      quoted = false;
    } else {
      unquoted_ += rest_[n];
      n += quoted && doubled;
    }
  }
  return n;
}

bool CommaList::Next(std::string_view& item) {
  if (!more_) return false;
  std::size_t end = 0;
  if (rest_.starts_with('"')) {
    end = TakeQuoted();
    item = unquoted_;
  } else {
    end = std::min(rest_.find(','), rest_.size());
    item = rest_.substr(0, end);
  }
  more_ = end < rest_.size();
  rest_.remove_prefix(std::min(end + 1, rest_.size()));
  return true;
}

std::vector<std::string> SplitCommaList(std::string_view text) {
  std::vector<std::string> items;
  CommaList list(text);
  for (std::string_view item; items.size() < MaxListItems && list.Next(item);) items.emplace_back(item);
  return items;
}

std::string QuotedItem(std::string_view item) {
  const auto needsQuotes = [](char c) { return static_cast<unsigned char>(c) <= ' ' || c == ',' || c == '"'; };
  if (std::none_of(item.begin(), item.end(), needsQuotes)) return std::string(item);
  return std::string("\"").append(ReplaceAll(item, "\"", "\"\"")).append("\"");
}

std::string OneLine(std::string_view text) {
  std::string line = ReplaceAll(text, "\r\n", " ");
  for (char& c : line)
    if (c == '\r' || c == '\n') c = ' ';
  return line;
}

std::vector<std::string> SplitWords(std::string_view text, std::string_view separators) {
  std::vector<std::string> words;
  bool quoted = false, inWord = false;
  for (const char letter : text) {
    if (!quoted && separators.find(letter) != separators.npos) {
      inWord = false;
      continue;
    }
    if (!std::exchange(inWord, true)) words.emplace_back();
    if (letter == '"')
      quoted = !quoted;
    else
      words.back() += letter;
  }
  return words;
}

std::vector<std::string> SplitFields(std::string_view line, std::size_t capacity) {
  std::vector<std::string> fields(1);
  char before = ' ';
  for (const char c : line) {
    if (c == '\t' || c == ',' || c == '=') {
      if (fields.size() == std::min<std::size_t>(capacity, 256)) break;
      fields.emplace_back();
    } else if (c != ' ' || before != ' ') {
      fields.back() += c;
    }
    before = c;
  }
  return fields;
}

std::string KeyValueText(std::string_view line) {
  line = line.substr(0, line.find_last_not_of(' ') + 1);
  const std::size_t equals = line.find('=');
  if (equals == line.npos) return "";
  std::string_view value = line.substr(equals + 1);
  if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
  return std::string(value);
}

int KeyValueInt(std::string_view line) { return ReadInt(KeyValueText(line)); }

}  // namespace quorvel
