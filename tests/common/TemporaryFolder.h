#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <string_view>

namespace quorvel {

// A folder of its own for a test, gone with its files at the end.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string pattern = (std::filesystem::temp_directory_path() / "quorvel-XXXXXX").string();
    path_ = mkdtemp(pattern.data());
  }
  ~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
  }
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

  std::string operator/(std::string_view name) const { return path_ + "/" + std::string(name); }
  const std::string& Path() const { return path_; }

  // Bytes as they stand in the file.
  std::string Write(std::string_view name, std::string_view bytes) const {
    std::filesystem::remove(*this / name);  // a new file need not reach the disk at once, one written over does
    std::ofstream(*this / name, std::ios::binary) << bytes;
    return *this / name;
  }
  std::string Read(std::string_view name) const {
    std::ifstream file(*this / name, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }

 private:
  std::string path_;
};

// A path in a folder of the test program's own, which goes when the program ends.
inline std::string ScratchPath(std::string_view name) {
  static const TemporaryFolder folder;
  return folder / name;
}

}  // namespace quorvel
