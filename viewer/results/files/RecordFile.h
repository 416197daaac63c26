#pragma once

#include <bit>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <span>
#include <string>

#include "common/system/Paths.h"

namespace quorvel {

// A binary file that is nothing but little-endian values of four bytes. One that can't be opened holds none.
class RecordFile {
 public:
  explicit RecordFile(const std::string& filename) {
    const std::string path = ExistingPath(filename);
    std::error_code error;
    const std::uintmax_t bytes = std::filesystem::file_size(path, error);
    if (!error) stream_.open(path, std::ios::binary);
    if (stream_.is_open()) records_ = bytes / RecordSize;
  }

  bool Holds(std::uint64_t count) const { return count <= records_; }

  template <class Value, std::size_t Extent>
  bool Read(std::uint64_t first, std::span<Value, Extent> values) {
    static_assert(sizeof(Value) == RecordSize && std::endian::native == std::endian::little);
    if (!Holds(first + values.size())) return false;
    stream_.seekg(first * RecordSize);
    return !stream_.read(reinterpret_cast<char*>(values.data()), values.size_bytes()).fail();
  }

 private:
  static constexpr std::size_t RecordSize = 4;
  std::ifstream stream_;
  std::uint64_t records_ = 0;
};

}  // namespace quorvel
