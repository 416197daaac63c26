#pragma once

#include <cstddef>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

// The kernel's only contact with the netCDF library. Every status code is tested: a failure raises NetCDFError with
// the library's text. For one thread at a time.

struct NetCDFError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The names of the libraries that NetCDF files need at run time and lack. None: the program is linked with them, and
// the system doesn't start it without.
inline std::string NetCDFMissingRuntimeDLLs() { return ""; }

enum class NetCDFType { Int = 4, Float = 5 };

// A block of a variable; both have an entry for each of its dimensions. The last dimension runs fastest.
struct NetCDFBlock {
  std::vector<std::size_t> start, count;
};

// An open file. Dimensions and variables are known by the IDs that the library gives them.
class NetCDFFile {
 public:
  enum Mode { Create, Update, ReadOnly };  // Create makes a netCDF-4 file in place of any that has the name
  static constexpr int Global = -1;        // as a variable: the file itself
  static constexpr std::size_t Unlimited = 0;

  NetCDFFile(const std::string& path, Mode mode);
  NetCDFFile(const NetCDFFile&) = delete;
  NetCDFFile& operator=(const NetCDFFile&) = delete;
  ~NetCDFFile();
  void Close();  // what was written is safe only after this

  // --- Defining ------------------------------------------------------------------------------------------------------

  int DefineDimension(const std::string& name, std::size_t length);
  // Compressed in chunks of the given sizes; a scalar has neither dimensions nor chunks.
  int DefineVariable(const std::string& name, NetCDFType type, const std::vector<int>& dimensions,
                     const std::vector<std::size_t>& chunks);

  void PutInt(int variable, const std::string& name, int value);
  void PutFloat(int variable, const std::string& name, float value) { PutFloats(variable, name, {&value, 1}); }
  void PutFloats(int variable, const std::string& name, std::span<const float> values);
  void PutDoubles(int variable, const std::string& name, std::span<const double> values);
  // A text of the file has its own length; one of a variable is filled up with NUL to 257 characters.
  void PutText(int variable, const std::string& name, std::string_view text);

  void EndDefinitions();

  // --- Writing -------------------------------------------------------------------------------------------------------

  // Values are converted to the variable's type, and there must be as many as it or the block holds.
  void Write(int variable, std::span<const float> values);
  void Write(int variable, const NetCDFBlock& block, std::span<const float> values);

  // For who writes whole chunks: without this the library keeps them in memory until the file is closed.
  void DropChunkCache(int variable);

  // --- Reading -------------------------------------------------------------------------------------------------------

  std::size_t DimensionLength(const std::string& name) const;
  int VariableID(const std::string& name) const;
  std::vector<std::size_t> Shape(int variable) const;  // the lengths of its dimensions

  int GetInt(int variable, const std::string& name) const;  // of an attribute with one value
  float GetFloat(int variable, const std::string& name) const;
  std::vector<float> GetFloats(int variable, const std::string& name) const;
  std::string GetText(int variable, const std::string& name) const;  // up to the first NUL

  std::vector<float> Read(int variable) const;
  std::vector<float> Read(int variable, const NetCDFBlock& block) const;

 private:
  NetCDFBlock Whole(int variable) const;
  std::size_t ValueCount(int variable, const NetCDFBlock& block) const;
  std::size_t AttributeLength(int variable, const std::string& name) const;

  static constexpr int Closed = -1;
  std::string fPath;
  int fNcid = Closed;
};

}  // namespace quorvel
