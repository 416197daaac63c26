// Where the lenient reading of a keyed data file makes something else of it than it seems to say.

#include <algorithm>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

// "3.00" is a whole number too.
bool IsReadAsWritten(std::string_view text, bool whole) {
  bool isInt = false, isReal = false;
  const int asInt = ReadInt(Trim(text), &isInt);
  const double asReal = ReadReal(Trim(text), &isReal);
  return whole ? isInt || (isReal && asReal == asInt) : isReal;
}

// Empty values behind the expected ones don't count: a row may end with a comma.
std::vector<std::string> ValuesOfRow(std::string_view row, int expected) {
  std::vector<std::string> values;
  CommaList list(Trim(row));
  for (std::string_view value; list.Next(value);) values.emplace_back(value);
  if (values.empty()) values.emplace_back();
  while (std::ssize(values) > expected && values.back().empty()) values.pop_back();
  return values;
}

bool NamesCellWithin(std::string_view line, const std::array<int, 3>& size) {
  CommaList items(line);
  std::string_view item;
  for (const int cells : size)
    if (!items.Next(item) || ReadInt(item) < 0 || ReadInt(item) >= cells) return false;
  return items.Next(item);
}

}  // namespace

void TDataXStorage::DoubtWord(std::string_view tag, std::string_view word, const std::string& read) const {
  if (_doubt && !word.empty() && !EqualsIgnoringCase(word, read))
    _doubt(std::string(tag) + " \"" + FirstCharacters(word, 40) + "\" is read as " + read);
}

void TDataXStorage::DoubtNumber(std::string_view tag, std::string_view text, bool whole) const {
  if (IsReadAsWritten(text, whole)) return;
  const std::string read = whole ? IntText(ReadInt(text)) : GeneralText(ReadReal(text));
  _doubt(std::string(tag) + " \"" + FirstCharacters(text, 40) + "\" is read as " + read);
}

void TDataXStorage::DoubtMatrix(const KeyedTag* found, std::string_view tag, int sizeI, int sizeJ,
                                bool ofNumbers) const {
  if (!_doubt) return;
  const auto doubt = [&](const std::string& text) { _doubt(std::string(tag) + text); };
  if (!found) return doubt(" is missing and counts as empty");
  if (found->kind != KeyedTag::Matrix)
    return doubt(" counts as empty: it lacks type=\"matrix-data\" dataI=\"" + IntText(sizeI) + "\" dataJ=\"" +
                 IntText(sizeJ) + "\"");
  if (found->DimI != sizeI || found->DimJ != sizeJ)
    return doubt(" has " + IntText(found->DimI) + " x " + IntText(found->DimJ) + " values instead of " +
                 IntText(sizeI) + " x " + IntText(sizeJ));

  // The first fault is enough to send the reader there.
  int rows = 0;
  for (std::string_view lines = found->lines; !lines.empty();) {
    const std::vector<std::string> values = ValuesOfRow(TakeLine(lines), sizeI);
    const std::string row = " row " + IntText(++rows);
    if (std::ssize(values) != sizeI)
      return doubt(row + " has " + IntText(std::ssize(values)) + " values instead of " + IntText(sizeI));
    for (const std::string& value : values)
      if (ofNumbers && !value.empty() && !IsReadAsWritten(value, true))
        return DoubtNumber(std::string(tag) + row + ":", value, true);
  }
  if (rows < sizeJ) return doubt(" has " + IntText(rows) + " rows instead of " + IntText(sizeJ));
  std::string_view behind = std::string_view(_text).substr(found->lines.data() + found->lines.size() - _text.data());
  if (const std::string_view next = Trim(TakeLine(behind)); !next.empty() && !next.starts_with("</"))
    doubt(" has more than " + IntText(sizeJ) + " rows, or no end");
}

void TDataXStorage::DoubtSparse(const KeyedTag* found, std::string_view tag, std::array<int, 3> size) const {
  if (!_doubt || !found) return;
  if (found->kind != KeyedTag::SparseMatrix)
    return _doubt(std::string(tag) + " counts as empty: it lacks type=\"sparematrix-3D\"");
  for (std::string_view lines = found->lines; !lines.empty();) {
    const std::string line(Trim(TakeLine(lines)));
    if (!line.empty() && !NamesCellWithin(line, size))
      return _doubt(std::string(tag) + " has lines for no cell of its grid, which are left out; the first is \"" +
                    FirstCharacters(line, 40) + "\"");
  }
}

}  // namespace quorvel
