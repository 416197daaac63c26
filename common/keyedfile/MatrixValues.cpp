#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/RunLength.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

constexpr int MaxSoundSize = 2001;  // of a matrix that takes its size from the file
constexpr std::size_t MaxCellText = 50;

// Calls store(i, line, value) for the values of each data line that a matrix of that width has room for. What a short
// line lacks is empty.
template <class Store>
void ForEachMatrixValue(const KeyedTag& tag, int width, Store store) {
  std::string_view lines = tag.lines;
  for (int line = 0; line < tag.DimJ && !lines.empty(); ++line) {
    CommaList values(Trim(TakeLine(lines)));
    for (int i = 0; i < std::min(tag.DimI, width); ++i) {
      std::string_view value;
      if (!values.Next(value)) value = {};
      store(i, line, value);
    }
  }
}

// One data line of a sparse array.
struct SparseCell {
  int i = 0, j = 0, k = 0;
  std::array<std::string, 3> values;
};

template <class Array>
bool Holds(const Array& array, const SparseCell& cell) {
  return cell.i >= 0 && cell.i < array.SizeI() && cell.j >= 0 && cell.j < array.SizeJ() && cell.k >= 0 &&
         cell.k < array.SizeK();
}

// Takes the next line that holds three indices and a value off the text.
bool TakeSparseCell(std::string_view& lines, SparseCell& cell) {
  while (!lines.empty()) {
    CommaList items(Trim(TakeLine(lines)));
    std::string_view item;
    int found = 0;
    for (int* index : {&cell.i, &cell.j, &cell.k})
      if (items.Next(item)) *index = ReadInt(item), ++found;
    for (std::string& value : cell.values) {
      const bool given = items.Next(item);
      value = given ? Trim(item) : std::string_view();
      found += given;
    }
    if (found > 3) return true;
  }
  return false;
}

template <class T>
int ReadSparseNumbers(const KeyedTag* tag, std::initializer_list<Field3<T>*> arrays, T (*read)(std::string_view)) {
  if (!tag || tag->kind != KeyedTag::SparseMatrix) return -1;
  const T defaultValue = read(GetAttributeText(tag->text, "defaultValue"));
  for (Field3<T>* array : arrays) array->Fill(defaultValue);
  SparseCell cell;
  for (std::string_view lines = tag->lines; TakeSparseCell(lines, cell);) {
    bool complete = false;
    ReadReal(cell.values[arrays.size() - 1], &complete);
    if (!complete) continue;
    const std::string* value = cell.values.data();
    for (Field3<T>* array : arrays) {
      if (Holds(*array, cell)) (*array)(cell.i, cell.j, cell.k) = read(*value);
      ++value;
    }
  }
  return 1;
}

int ReadSparseTexts(const KeyedTag* tag, std::initializer_list<TArray3DString*> arrays) {
  if (!tag || tag->kind != KeyedTag::SparseMatrix) return -1;
  SparseCell cell;
  for (std::string_view lines = tag->lines; TakeSparseCell(lines, cell);) {
    const std::string* value = cell.values.data();
    for (TArray3DString* array : arrays) {
      if (Holds(*array, cell)) array->Set(cell.i, cell.j, cell.k, FirstCharacters(*value, MaxCellText));
      ++value;
    }
  }
  return 1;
}

int ReadNearestInt(std::string_view text) {
  constexpr double lowest = std::numeric_limits<int>::min(), highest = std::numeric_limits<int>::max();
  return static_cast<int>(std::clamp(RoundToWhole(ReadReal(text)), lowest, highest));
}

bool IsRunLengthCoded(const KeyedTag& picture) { return GetAttributeInt(picture.text, "rle_compression") == 1; }

// The hexadecimal colour of pixel x in a row of such colours.
std::uint32_t PixelOf(std::string_view row, int x) {
  const std::string_view digits = row.substr(std::min<std::size_t>(row.size(), 6 * std::size_t(x)), 6);
  std::uint32_t colour = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), colour, 16);
  if (digits.size() < 6 || error != std::errc{} || end != digits.data() + 6)
    throw std::runtime_error("\"" + std::string(digits) + "\" is not the colour of a pixel");
  return colour;
}

template <class Array>
std::array<int, 3> SizeOf(const Array& array) {
  return {array.SizeI(), array.SizeJ(), array.SizeK()};
}

}  // namespace

int TDataXStorage::GetTagValueAsFloatMatrix(int occurrence, std::string_view tag, float defaultValue,
                                            TArray2DFloat& matrix) const {
  matrix.Fill(defaultValue);
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  if (!found || found->kind != KeyedTag::Matrix) return -1;
  DoubtMatrix(found, tag, found->DimI, found->DimJ, false);
  // A damaged size must not take all memory: only lines that are there may make a matrix larger than any sound one.
  const int lines = static_cast<int>(std::count(found->lines.begin(), found->lines.end(), '\n')) + 1;
  matrix.Resize(std::min(found->DimI, MaxSoundSize), std::min(found->DimJ, std::max(lines, MaxSoundSize)));
  matrix.Fill(defaultValue);
  ForEachMatrixValue(*found, matrix.SizeI(), [&](int i, int line, std::string_view value) {
    if (_doubt) DoubtNumber(tag, value, false);
    matrix(i, line) = ReadFloat(value);
  });
  return 0;
}

int TDataXStorage::GetTagValueAsIntMatrix(int occurrence, std::string_view tag, int defaultValue,
                                          TArray2DInt& matrix) const {
  matrix.Fill(defaultValue);
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  if (!found && IsSelected(occurrence))
    throw std::runtime_error("Exception: Cannot find or decode matrix tag \"" + std::string(tag) + "\" ");
  DoubtMatrix(found, tag, matrix.SizeI(), matrix.SizeJ(), true);
  if (!found || found->kind != KeyedTag::Matrix) return -1;
  ForEachMatrixValue(*found, matrix.SizeI(), [&](int i, int line, std::string_view value) {
    const int j = found->DimJ - 1 - line;
    if (j < matrix.SizeJ()) matrix(i, j) = ReadInt(value);
  });
  return 0;
}

int TDataXStorage::GetTagValueAsBoolMatrix(int occurrence, std::string_view tag, TArray2DBool& matrix) const {
  TArray2DInt numbers(matrix.SizeI(), matrix.SizeJ());
  const int result = GetTagValueAsIntMatrix(occurrence, tag, 0, numbers);
  for (int i = 0; i < matrix.SizeI(); ++i)
    for (int j = 0; j < matrix.SizeJ(); ++j) matrix(i, j) = numbers(i, j) == 1;
  return result;
}

int TDataXStorage::GetTagValueAsStringMatrix(int occurrence, std::string_view tag, std::string_view defaultText,
                                             TArray2DString& matrix) const {
  matrix.Fill(std::string(defaultText));
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  DoubtMatrix(found, tag, matrix.SizeI(), matrix.SizeJ(), false);
  if (!found || found->kind != KeyedTag::Matrix) return -1;
  ForEachMatrixValue(*found, matrix.SizeI(), [&](int i, int line, std::string_view value) {
    const int j = found->DimJ - 1 - line;
    if (j < matrix.SizeJ()) matrix(i, j) = value;
  });
  return 0;
}

int TDataXStorage::GetTagValueAsSpareMatrix(int occurrence, std::string_view tag, TArray3DFloat& array) const {
  DoubtSparse(FindTagIndex(occurrence, tag), tag, SizeOf(array));
  return ReadSparseNumbers(FindTagIndex(occurrence, tag), {&array}, ReadFloat);
}

int TDataXStorage::GetTagValueAsSpareMatrix1S(int occurrence, std::string_view tag, TArray3DString& array) const {
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  if (found && found->kind == KeyedTag::SparseMatrix) array.Fill("");
  DoubtSparse(FindTagIndex(occurrence, tag), tag, SizeOf(array));
  return ReadSparseTexts(found, {&array});
}

int TDataXStorage::GetTagValueAsSpareMatrix2F(int occurrence, std::string_view tag, TArray3DFloat& a,
                                              TArray3DFloat& b) const {
  DoubtSparse(FindTagIndex(occurrence, tag), tag, SizeOf(a));
  return ReadSparseNumbers(FindTagIndex(occurrence, tag), {&a, &b}, ReadFloat);
}

int TDataXStorage::GetTagValueAsSpareMatrix2I(int occurrence, std::string_view tag, TArray3DInt& a,
                                              TArray3DInt& b) const {
  DoubtSparse(FindTagIndex(occurrence, tag), tag, SizeOf(a));
  return ReadSparseNumbers(FindTagIndex(occurrence, tag), {&a, &b}, ReadNearestInt);
}

int TDataXStorage::GetTagValueAsSpareMatrix3S(int occurrence, std::string_view tag, std::string_view defaultText,
                                              TArray3DString& a, TArray3DString& b, TArray3DString& c) const {
  for (TArray3DString* array : {&a, &b, &c}) array->Fill(FirstCharacters(defaultText, MaxCellText));
  DoubtSparse(FindTagIndex(occurrence, tag), tag, SizeOf(a));
  return ReadSparseTexts(FindTagIndex(occurrence, tag), {&a, &b, &c});
}

double TDataXStorage::RunLengthPixels(int occurrence, std::string_view tag) const {
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  return found && found->kind == KeyedTag::Bitmap && IsRunLengthCoded(*found) ? 1.0 * found->DimI * found->DimJ : 0;
}

int TDataXStorage::GetTagValueAsBitmap(int occurrence, std::string_view tag, TBitmap& bitmap) const {
  const KeyedTag* found = FindTagIndex(occurrence, tag);
  if (!found || found->kind != KeyedTag::Bitmap) return -1;
  const bool runLengthCoding = IsRunLengthCoded(*found);
  TBitmap picture;
  picture.Width = found->DimI;
  picture.Height = found->DimI > 0 ? found->DimJ : 0;
  std::string_view lines = found->lines;
  for (int y = 0; y < picture.Height; ++y) {
    std::string row(Trim(TakeLine(lines)));
    if (runLengthCoding) row = RunLengthDecodeRow(row, picture.Width);
    for (int x = 0; x < picture.Width; ++x) picture.Pixels.push_back(PixelOf(row, x));
  }
  bitmap = std::move(picture);
  return 0;
}

std::vector<float> TDataXStorage::GetTagNumbers(int occurrence, std::string_view tag) const {
  const KeyedTag* found = FindTagIndex(occurrence, tag, true);
  if (!found || found->kind != KeyedTag::SparseMatrix) return GetTagValueAsFloatCollection(occurrence, tag);
  std::vector<float> numbers{ReadFloat(GetAttributeText(found->text, "defaultValue"))};
  SparseCell cell;
  for (std::string_view lines = found->lines; TakeSparseCell(lines, cell);)
    numbers.push_back(ReadFloat(cell.values[0]));
  return numbers;
}

}  // namespace quorvel
