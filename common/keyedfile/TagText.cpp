#include "common/keyedfile/TagText.h"

#include <algorithm>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

constexpr int MaxAttributes = 50;

// The length of </name> when the text begins with it, line breaks in it not counted; otherwise 0.
std::size_t ClosingTagLength(std::string_view text, std::string_view name) {
  std::size_t at = 0;
  const auto take = [&](std::string_view part) {
    for (const char c : part) {
      while (at < text.size() && text[at] == '\n') ++at;
      if (at == text.size() || text[at++] != c) return false;
    }
    return true;
  };
  return take("</") && take(name) && take(">") ? at : 0;
}

// The lines at the start of the text up to the one where the tag is closed, or all.
std::string_view LinesUntilClosed(std::string_view text, std::string_view name) {
  for (std::size_t at = text.find('<'); at != text.npos; at = text.find('<', at + 1))
    if (const std::size_t length = ClosingTagLength(text.substr(at), name))
      return text.substr(0, text.find('\n', at + length - 1));
  return text;
}

bool IsEndLine(std::string_view line, std::string_view name) {
  line = Trim(line);
  return line.starts_with("</") && ClosingTagLength(line, name) == line.size();
}

// Takes the data lines of a matrix or picture and the end line behind them. A block that promises more lines than it
// has ends at its end line.
void TakeBlock(std::string_view& text, KeyedTag& tag, KeyedTag::Kind kind, std::string_view sizeI,
               std::string_view sizeJ) {
  tag.kind = kind;
  tag.DimI = std::max(GetAttributeInt(tag.text, sizeI), 0);
  tag.DimJ = std::max(GetAttributeInt(tag.text, sizeJ), 0);
  tag.lines = text;
  for (int j = 0; j < tag.DimJ && !text.empty(); ++j) {
    std::string_view behind = text;
    if (IsEndLine(TakeLine(behind), tag.name)) break;
    text = behind;
  }
  tag.lines.remove_suffix(text.size());
  TakeLine(text);
}

// The same for a sparse array: its lines go on to the first that holds an end tag.
void TakeSparseBlock(std::string_view& text, KeyedTag& tag) {
  tag.kind = KeyedTag::SparseMatrix;
  const std::size_t end = text.find("</");
  const std::size_t endLine = end == text.npos ? text.size() : text.substr(0, end).rfind('\n') + 1;
  tag.lines = text.substr(0, endLine);
  text.remove_prefix(endLine);
  TakeLine(text);
}

}  // namespace

std::optional<std::string_view> GetLineTagText(std::string_view line) {
  const std::string_view start = line.substr(0, line.find('>'));
  const std::size_t open = start.rfind('<');
  if (open == start.npos || open + 1 == start.size()) return {};
  return start.substr(open + 1);
}

std::string_view TakeToken(std::string_view& text) {
  constexpr std::string_view separators = " ,|";
  text.remove_prefix(std::min(text.find_first_not_of(separators), text.size()));
  const std::string_view token = text.substr(0, text.find_first_of(separators));
  text.remove_prefix(token.size());
  return token;
}

std::string_view GetBareTagName(std::string_view tagText) {
  tagText.remove_prefix(std::min(tagText.find_first_not_of(' '), tagText.size()));
  return tagText.substr(0, tagText.find(' '));
}

std::string_view GetAttributeText(std::string_view tagText, std::string_view attribute) {
  if (!HasAttributes(tagText)) return "0";
  TakeToken(tagText);
  for (int n = 0; n < MaxAttributes; ++n) {
    const std::string_view token = TakeToken(tagText);
    if (token.empty()) break;
    const std::size_t equals = token.find('=');
    if (token.substr(0, equals) != attribute) continue;
    std::string_view value = equals == token.npos ? std::string_view() : token.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    return value;
  }
  return "-1";
}

int GetAttributeInt(std::string_view tagText, std::string_view attribute) {
  return ReadInt(GetAttributeText(tagText, attribute));
}

bool GetNextTagData(std::string_view& text, KeyedTag& tag) {
  while (!text.empty()) {
    const std::string_view start = text;
    const auto tagText = GetLineTagText(TakeLine(text));
    if (!tagText) continue;
    tag = {};
    tag.text = *tagText;
    tag.name = GetBareTagName(*tagText);
    const std::string_view type = GetAttributeText(*tagText, "type");
    if (tagText->starts_with('/')) {
      tag.kind = KeyedTag::End;
      tag.name.remove_prefix(1);
    } else if (type == "matrix-data") {
      const bool sized = GetAttributeInt(*tagText, "dataI") >= 0;
      TakeBlock(text, tag, KeyedTag::Matrix, sized ? "dataI" : "rows", sized ? "dataJ" : "columns");
    } else if (type == "bitmap") {
      TakeBlock(text, tag, KeyedTag::Bitmap, "width", "height");
    } else if (type == "sparematrix-3D") {
      TakeSparseBlock(text, tag);
    } else {
      tag.lines = LinesUntilClosed(start, tag.name);
      text = start.substr(tag.lines.size());
      TakeLine(text);
    }
    return true;
  }
  return false;
}

std::string_view ExtractScalarValue(const KeyedTag& tag, std::string& joined) {
  std::string_view lines = tag.lines;
  if (lines.find('\n') != lines.npos) {
    joined = ReplaceAll(lines, "\n", "");
    lines = joined;
  }
  const std::size_t start = lines.find('>') + 1, end = lines.rfind("</");
  if (start == 0 || (end != lines.npos && end < start)) return {};
  std::string_view value = Trim(lines.substr(start, end == lines.npos ? end : end - start));
  while (value.starts_with('"')) value.remove_prefix(1);
  while (value.ends_with('"')) value.remove_suffix(1);
  return value;
}

}  // namespace quorvel
