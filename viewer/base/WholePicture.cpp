#include "viewer/base/WholePicture.h"

#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "common/system/Paths.h"

namespace quorvel {
namespace {

constexpr struct {
  std::string_view begin, end;
} Kinds[] = {{"%PDF", "%%EOF"},    {"%!PS", "%%Trailer"}, {"\x89PNG", "IEND\xAE\x42\x60\x82"},
             {"GIF8", {"\0;", 2}}, {"<?xml", "</svg>"},   {"% GNUPLOT: LaTeX picture", "\\endgroup"}};

std::string BytesAt(std::ifstream& file, std::streamoff position, std::size_t count) {
  std::string bytes(count, '\0');
  file.clear();
  file.seekg(position);
  file.read(bytes.data(), count);
  bytes.resize(file.gcount());
  return bytes;
}

bool IsWhole(const std::string& path) {
  constexpr std::streamoff LongestEnd = 300;
  std::error_code missing;
  const auto size = std::filesystem::file_size(path, missing);
  if (missing || size == 0) return false;
  std::ifstream file(path, std::ios::binary);
  const std::string begin = BytesAt(file, 0, 30);
  const std::string end = BytesAt(file, std::max<std::streamoff>(size - LongestEnd, 0), LongestEnd);
  for (const auto& kind : Kinds)
    if (begin.starts_with(kind.begin)) return end.find(kind.end) != end.npos;
  return true;
}

}  // namespace

void RequireWholePicture(const std::string& path) {
  if (!IsWhole(path)) throw std::runtime_error(FileNameOf(path) + " was not written completely. Is the disk full?");
}

}  // namespace quorvel
