#include <algorithm>
#include <cstdio>

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/RunLength.h"
#include "common/text/Base64.h"
#include "common/text/Lists.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace {

constexpr std::string_view Indent = "     ";

std::string RealText(float value) { return FixedText(value, 5); }

template <class Value, class ToText>
std::string Joined(const std::vector<Value>& values, ToText toText) {
  std::string list;
  for (const Value& value : values) {
    if (&value != values.data()) list += ',';
    list += toText(value);
  }
  return list;
}

std::string Attribute(std::string_view name, std::string_view value) {
  return std::string(" ").append(name).append("=\"").append(value).append("\"");
}
std::string Attribute(std::string_view name, int value) { return Attribute(name, std::to_string(value)); }

std::string MatrixAttributes(int dataI, int dataJ) {
  return Attribute("type", "matrix-data") + Attribute("dataI", dataI) + Attribute("dataJ", dataJ);
}

std::string SparseAttributes(int dataI, int dataJ, int zlayers, std::string_view defaultValue) {
  return Attribute("type", "sparematrix-3D") + Attribute("dataI", dataI) + Attribute("dataJ", dataJ) +
         Attribute("zlayers", zlayers) + Attribute("defaultValue", defaultValue);
}

std::string Block(std::string_view tag, std::string_view attributes, std::string_view dataLines) {
  std::string lines(Indent);
  lines.append("<").append(tag).append(attributes).append(">\n");
  return lines.append(dataLines).append(Indent).append("</").append(tag).append(">\n");
}

// One line of a matrix, from the texts of its cells.
template <class CellText>
void AddMatrixLine(std::string& lines, int dataI, CellText cell) {
  lines += Indent;
  for (int i = 0; i < dataI; ++i) {
    if (i > 0) lines += ',';
    lines += cell(i);
  }
  lines += '\n';
}

// A line for each cell of a sparse array that isn't at its default.
template <class IsDefault, class CellText>
std::string SparseLines(int dataI, int dataJ, int zlayers, IsDefault isDefault, CellText cell) {
  std::string lines;
  for (int k = 0; k < zlayers; ++k)
    for (int j = 0; j < dataJ; ++j)
      for (int i = 0; i < dataI; ++i) {
        if (isDefault(i, j, k)) continue;
        lines.append(Indent).append(std::to_string(i)).append(",").append(std::to_string(j)).append(",");
        lines.append(std::to_string(k)).append(",").append(cell(i, j, k)).append("\n");
      }
  return lines;
}

std::string ColourText(std::uint32_t colour) {
  char text[8];
  std::snprintf(text, sizeof text, "%06X", colour & 0xFFFFFF);
  return text;
}

}  // namespace

int TDataXStorage::AddTag(std::string lines) {
  if (_thisElementTag.empty()) return -1;
  if (_newTags.size() == MaxTags) _newTags.pop_back();
  _newTags.push_back(std::move(lines));
  return static_cast<int>(_newTags.size());
}

int TDataXStorage::RefuseBlock(std::initializer_list<int> sizes) const {
  if (_thisElementTag.empty()) return -1;
  return std::min(sizes) < 1 ? -2 : 0;
}

int TDataXStorage::AddScalar(std::string_view tag, std::string_view value) {
  std::string line(Indent);
  line.append("<").append(tag).append("> ").append(value).append(" </").append(tag).append(">\n");
  return AddTag(std::move(line));
}

int TDataXStorage::AddTagAsString(std::string_view tag, std::string_view text) {
  return AddScalar(tag, ReplaceAll(ReplaceAll(OneLine(text), "<", "["), ">", "]"));
}

int TDataXStorage::AddTagAsInt(std::string_view tag, int value) { return AddScalar(tag, std::to_string(value)); }
int TDataXStorage::AddTagAsFloat(std::string_view tag, float value) { return AddScalar(tag, RealText(value)); }
int TDataXStorage::AddTagAsBool(std::string_view tag, bool value) { return AddScalar(tag, value ? "1" : "0"); }

int TDataXStorage::AddTagAsFloatCollection(std::string_view tag, const std::vector<float>& values) {
  return AddScalar(tag, Joined(values, RealText));
}

int TDataXStorage::AddTagAsIntCollection(std::string_view tag, const std::vector<int>& values) {
  return AddScalar(tag, Joined(values, [](int value) { return std::to_string(value); }));
}

int TDataXStorage::AddTagAsStringCollection(std::string_view tag, const std::vector<std::string>& texts) {
  return AddScalar(tag, Joined(texts, OneLine));
}

int TDataXStorage::AddTagAsBinary(std::string_view tag, std::string_view bytes) {
  return AddScalar(tag, EncodeBase64(bytes));
}

int TDataXStorage::AddTagAsFloatMatrix(std::string_view tag, int dataI, int dataJ, int signcount,
                                       const TArray2DFloat& matrix) {
  if (const int refused = RefuseBlock({dataI, dataJ, signcount})) return refused;
  std::string lines;
  for (int j = 0; j < dataJ; ++j) AddMatrixLine(lines, dataI, [&](int i) { return FixedText(matrix(i, j), 4, 10); });
  return AddTag(Block(tag, MatrixAttributes(dataI, dataJ) + Attribute("signcount", signcount), lines));
}

int TDataXStorage::AddTagAsIntMatrix(std::string_view tag, int dataI, int dataJ, int signcount,
                                     const TArray2DInt& matrix) {
  if (const int refused = RefuseBlock({dataI, dataJ, signcount})) return refused;
  std::string lines;
  for (int j = dataJ - 1; j >= 0; --j) AddMatrixLine(lines, dataI, [&](int i) { return std::to_string(matrix(i, j)); });
  return AddTag(Block(tag, MatrixAttributes(dataI, dataJ), lines));
}

int TDataXStorage::AddTagAsBoolMatrix(std::string_view tag, int dataI, int dataJ, int signcount,
                                      const TArray2DBool& matrix) {
  TArray2DInt numbers(std::max(dataI, 0), std::max(dataJ, 0));
  for (int i = 0; i < dataI; ++i)
    for (int j = 0; j < dataJ; ++j) numbers(i, j) = matrix(i, j) != 0;
  return AddTagAsIntMatrix(tag, dataI, dataJ, signcount, numbers);
}

int TDataXStorage::AddTagAsStringMatrix(std::string_view tag, int dataI, int dataJ, int signcount,
                                        const TArray2DString& matrix) {
  if (const int refused = RefuseBlock({dataI, dataJ, signcount})) return refused;
  if (signcount > 5) return -2;
  std::string lines;
  for (int j = dataJ - 1; j >= 0; --j)
    AddMatrixLine(lines, dataI, [&](int i) { return QuotedItem(OneLine(matrix(i, j))); });
  return AddTag(Block(tag, MatrixAttributes(dataI, dataJ), lines));
}

int TDataXStorage::AddTagAsSpareMatrix(std::string_view tag, int dataI, int dataJ, int zlayers, float defaultValue,
                                       const TArray3DFloat& array) {
  if (const int refused = RefuseBlock({dataI, dataJ, zlayers})) return refused;
  const auto atDefault = [&](int i, int j, int k) { return array(i, j, k) == defaultValue; };
  const auto values = [&](int i, int j, int k) { return RealText(array(i, j, k)); };
  return AddTag(Block(tag, SparseAttributes(dataI, dataJ, zlayers, RealText(defaultValue)),
                      SparseLines(dataI, dataJ, zlayers, atDefault, values)));
}

int TDataXStorage::AddTagAsSpareMatrix1S(std::string_view tag, int dataI, int dataJ, int zlayers,
                                         std::string_view defaultText, const TArray3DString& array) {
  if (const int refused = RefuseBlock({dataI, dataJ, zlayers})) return refused;
  const auto atDefault = [&](int i, int j, int k) { return array(i, j, k) == defaultText; };
  const auto values = [&](int i, int j, int k) { return OneLine(array(i, j, k)); };
  return AddTag(Block(tag, SparseAttributes(dataI, dataJ, zlayers, defaultText),
                      SparseLines(dataI, dataJ, zlayers, atDefault, values)));
}

int TDataXStorage::AddTagAsSpareMatrix2F(std::string_view tag, int dataI, int dataJ, int zlayers, float defaultValue,
                                         const TArray3DFloat& a, const TArray3DFloat& b) {
  if (const int refused = RefuseBlock({dataI, dataJ, zlayers})) return refused;
  const auto atDefault = [&](int i, int j, int k) { return a(i, j, k) == defaultValue && b(i, j, k) == defaultValue; };
  const auto values = [&](int i, int j, int k) { return RealText(a(i, j, k)) + "," + RealText(b(i, j, k)); };
  return AddTag(Block(tag, SparseAttributes(dataI, dataJ, zlayers, RealText(defaultValue)),
                      SparseLines(dataI, dataJ, zlayers, atDefault, values)));
}

int TDataXStorage::AddTagAsSpareMatrix2I(std::string_view tag, int dataI, int dataJ, int zlayers, int defaultValue,
                                         const TArray3DInt& a, const TArray3DInt& b) {
  if (const int refused = RefuseBlock({dataI, dataJ, zlayers})) return refused;
  const auto atDefault = [&](int i, int j, int k) { return a(i, j, k) == defaultValue && b(i, j, k) == defaultValue; };
  const auto values = [&](int i, int j, int k) {
    return std::to_string(a(i, j, k)) + "," + std::to_string(b(i, j, k));
  };
  return AddTag(Block(tag, SparseAttributes(dataI, dataJ, zlayers, std::to_string(defaultValue)),
                      SparseLines(dataI, dataJ, zlayers, atDefault, values)));
}

int TDataXStorage::AddTagAsSpareMatrix3S(std::string_view tag, int dataI, int dataJ, int zlayers,
                                         std::string_view defaultText, const TArray3DString& a, const TArray3DString& b,
                                         const TArray3DString& c) {
  if (const int refused = RefuseBlock({dataI, dataJ, zlayers})) return refused;
  const auto text = [&](const std::string& value) { return value == defaultText ? "" : OneLine(value); };
  const auto atDefault = [&](int i, int j, int k) {
    return a(i, j, k) == defaultText && b(i, j, k) == defaultText && c(i, j, k) == defaultText;
  };
  const auto values = [&](int i, int j, int k) {
    return text(a(i, j, k)) + "," + text(b(i, j, k)) + "," + text(c(i, j, k));
  };
  return AddTag(Block(tag, SparseAttributes(dataI, dataJ, zlayers, defaultText),
                      SparseLines(dataI, dataJ, zlayers, atDefault, values)));
}

int TDataXStorage::AddTagAsBitmap(std::string_view tag, bool runLengthCoding, const TBitmap& bitmap) {
  if (const int refused = RefuseBlock({bitmap.Width, bitmap.Height})) return refused;
  std::string lines;
  for (int y = 0; y < bitmap.Height; ++y) {
    std::string row;
    for (int x = 0; x < bitmap.Width; ++x) row += ColourText(bitmap.Pixel(x, y));
    lines.append(Indent).append(runLengthCoding ? RunLengthEncodeRow(row) : row).append("\n");
  }
  return AddTag(Block(tag,
                      Attribute("type", "bitmap") + Attribute("width", bitmap.Width) +
                          Attribute("height", bitmap.Height) + Attribute("rle_compression", runLengthCoding ? 1 : 0),
                      lines));
}

}  // namespace quorvel
