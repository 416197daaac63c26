#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <type_traits>

#include "common/system/Field.h"
#include "viewer/base/ValueStream.h"

namespace quorvel {

// Carries the values of a record to a file or from it, so that one description serves both directions:
//   stream.Version(100);
//   stream.Content(text.caption);
//   stream.Style(text.fontname, text.fontsize);
// A style-only load takes what is Style; it reads Content and drops it.
class RecordStream {
 public:
  explicit RecordStream(TWriter& writer) : writer_(&writer) {}
  RecordStream(TReader& reader, bool styleOnly) : reader_(&reader), styleOnly_(styleOnly) {}

  int x_grids = 0, y_grids = 0, z_grids = 0;  // of the file, whatever the map's are; the layouts' records set them

  bool Reading() const { return reader_ != nullptr; }
  bool StyleOnly() const { return styleOnly_; }
  bool FullLoad() const { return Reading() && !styleOnly_; }

  void Style(auto&... values) { (Carry(values), ...); }
  void Content(auto&... values) { styleOnly_ ? (Skip(values), ...) : Style(values...); }
  void Skip(auto... values) { Style(values...); }  // reads values of these kinds and drops them

  // Style whose excesses would overflow a sum or keep the program busy for hours.
  void Within(int low, int high, auto&... values) {
    Style(values...);
    if (Reading()) ((values = std::clamp(values, low, high)), ...);
  }
  void Distances(auto&... values) { Within(-100'000, 100'000, values...); }    // on the page
  void Numbers(auto&... values) { Within(-1'000'000, 1'000'000, values...); }  // of cells, degrees, places in a list

  // Each writes the value that it is given, and returns the file's.
  template <class Kind>
  Kind Value(Kind value) {
    Carry(value);
    return value;
  }
  int Version(int present) { return Value(present); }
  int Count(int present, int bytesEach) { return Reading() ? reader_->ReadCount(bytesEach) : Value(present); }

  // Entries of a table, of which the file says how many. Those beyond the table are read and dropped.
  int Table(auto& entries, int count, const auto& carryEntry) {
    for (int n = 0; n < count; ++n) {
      std::remove_reference_t<decltype(entries[0])> surplus{};
      carryEntry(n < std::ssize(entries) ? entries[n] : surplus);
    }
    return std::min<int>(count, std::ssize(entries));
  }

  // The cells of a grid, as Content: row by row, and column by column of a volume.
  template <class Cell>
  void Cells(Field2<Cell>& grid) {
    for (int j = 0; j < y_grids; ++j)
      for (int i = 0; i < x_grids; ++i) styleOnly_ ? Skip(Cell{}) : Carry(grid(i, j));
  }
  template <class Cell>
  void Cells(Field3<Cell>& volume) {
    for (int i = 0; i < x_grids; ++i)
      for (int j = 0; j < y_grids; ++j)
        for (int k = 0; k < z_grids; ++k) styleOnly_ ? Skip(Cell{}) : Carry(volume(i, j, k));
  }

  // Raises unless the rest of the file can hold so many bytes.
  void Expect(double bytes) const {
    if (Reading()) reader_->Expect(bytes);
  }
  // A layer of zeros takes no room in a file, so a small file may tell of a grid of moderate size.
  void ExpectGrid(double cells) const {
    constexpr double ModerateGrid = 1 << 22;
    if (cells > ModerateGrid) Expect(cells);
  }

 private:
  void Carry(int& value) { Reading() ? void(value = reader_->ReadInteger()) : writer_->WriteInteger(value); }
  void Carry(bool& value) { Reading() ? void(value = reader_->ReadBoolean()) : writer_->WriteBoolean(value); }
  void Carry(std::string& text) { Reading() ? void(text = reader_->ReadString()) : writer_->WriteString(text); }
  void Carry(float& value) {
    Reading() ? void(value = static_cast<float>(reader_->ReadFloat())) : writer_->WriteFloat(value);
  }
  void Carry(std::uint8_t& flag) { flag = Value(flag != 0); }
  void Carry(std::array<float, 3>& triple) { Style(triple[0], triple[1], triple[2]); }

  TWriter* writer_ = nullptr;
  TReader* reader_ = nullptr;
  bool styleOnly_ = false;
};

}  // namespace quorvel
