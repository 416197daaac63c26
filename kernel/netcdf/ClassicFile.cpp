#include "kernel/netcdf/ClassicFile.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <vector>

namespace quorvel {

namespace {

// Bytes of a value, by the number of its type.
constexpr std::array<std::uint64_t, 12> TypeSizes{0, 1, 1, 2, 4, 4, 8, 1, 2, 4, 8, 8};

// The header: numbers with the first byte highest, and lists that begin with a tag and a count. Names and the values of
// attributes are filled up to whole fours of bytes. A header that breaks off leaves the stream failed.
class Header {
 public:
  explicit Header(const std::string& path) : file_(path, std::ios::binary) {
    if (!file_) return;
    size_ = std::filesystem::file_size(path);
    std::array<char, 4> magic{};
    file_.read(magic.data(), magic.size());
    if (magic[0] != 'C' || magic[1] != 'D' || magic[2] != 'F') return;
    version_ = magic[3];
  }

  bool IsClassic() const { return version_ == 1 || version_ == 2 || version_ == 5; }

  bool PromisesMoreThanThereIs() { return EndOfValues() > size_; }

 private:
  struct Variable {
    bool grows = false;  // has values for each record
    std::uint64_t bytes = 1, begin = 0;
  };

  // The largest number when the header itself breaks off.
  std::uint64_t EndOfValues() {
    std::uint64_t records = Count();
    if (records == Unknown()) records = 0;
    ReadDimensions();
    SkipAttributes();
    const std::vector<Variable> variables = ReadVariables();
    if (!file_) return UINT64_MAX;

    std::uint64_t record = 0;  // the bytes of one record of all variables
    const bool single = std::ranges::count(variables, true, &Variable::grows) == 1;
    for (const Variable& v : variables)
      if (v.grows) record += single ? v.bytes : Filled(v.bytes);
    std::uint64_t end = 0;
    for (const Variable& v : variables)
      if (v.bytes > 0 && (!v.grows || records > 0))
        end = std::max(end, v.begin + v.bytes + (v.grows ? (records - 1) * record : 0));
    return end;
  }

  static std::uint64_t Filled(std::uint64_t bytes) { return (bytes + 3) / 4 * 4; }

  std::uint64_t Number(int bytes) {
    std::uint64_t number = 0;
    for (int n = 0; n < bytes; ++n) number = number << 8 | std::uint8_t(file_.get());
    return number;
  }
  std::uint64_t Count() { return Number(version_ == 5 ? 8 : 4); }
  std::uint64_t Unknown() const { return version_ == 5 ? UINT64_MAX : UINT32_MAX; }  // of a file that was streamed

  // Calls a function for each entry of a list.
  template <class Function>
  void ForEach(const Function& read) {
    Number(4);  // the tag
    for (std::uint64_t n = Count(); n > 0 && file_; --n) read();
  }

  void Skip(std::uint64_t bytes) {
    if (bytes > size_) file_.setstate(std::ios::failbit);
    file_.seekg(std::streamoff(Filled(bytes)), std::ios::cur);
  }
  std::uint64_t TypeSize() { return TypeSizes[std::min<std::uint64_t>(Number(4), TypeSizes.size() - 1)]; }

  void ReadDimensions() {
    ForEach([this] {
      Skip(Count());
      dimensions_.push_back(Count());
    });
  }

  void SkipAttributes() {
    ForEach([this] {
      Skip(Count());
      const std::uint64_t size = TypeSize();
      Skip(size * Count());
    });
  }

  std::vector<Variable> ReadVariables() {
    std::vector<Variable> variables;
    ForEach([&] {
      Variable& variable = variables.emplace_back();
      Skip(Count());
      for (std::uint64_t n = Count(); n > 0 && file_; --n) {
        const std::uint64_t dimension = Count();
        const std::uint64_t length = dimension < dimensions_.size() ? dimensions_[dimension] : 0;
        if (length == 0) variable.grows = true;
        variable.bytes *= std::max<std::uint64_t>(length, 1);
      }
      SkipAttributes();
      variable.bytes *= TypeSize();
      Count();  // its size again, which is wrong for large ones
      variable.begin = Number(version_ == 1 ? 4 : 8);
    });
    return variables;
  }

  std::ifstream file_;
  int version_ = 0;
  std::uint64_t size_ = 0;
  std::vector<std::uint64_t> dimensions_;  // their lengths; 0 = the number of records
};

}  // namespace

bool IsCutOffClassicFile(const std::string& path) {
  Header header(path);
  return header.IsClassic() && header.PromisesMoreThanThereIs();
}

}  // namespace quorvel
