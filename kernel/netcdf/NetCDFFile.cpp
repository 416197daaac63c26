#include "kernel/netcdf/NetCDFFile.h"

#include <dlfcn.h>
#include <netcdf.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <utility>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "kernel/netcdf/ClassicFile.h"

namespace quorvel {

namespace {

static_assert(int(NetCDFType::Int) == NC_INT && int(NetCDFType::Float) == NC_FLOAT);
static_assert(NetCDFFile::Global == NC_GLOBAL && NetCDFFile::Unlimited == NC_UNLIMITED);

constexpr int DeflateLevel = 1;
constexpr std::size_t PaddedTextLength = 257;
constexpr std::uintmax_t RoomToClose = 16 << 20;  // bytes, for what the library holds back until then

void Check(int status) {
  if (status != NC_NOERR) throw NetCDFError(nc_strerror(status));
}

void Require(bool condition, int status) { Check(condition ? NC_NOERR : status); }

// HDF5 lies below the library and reads both settings when it is first used.
void PrepareHDF5() {
  // Else a viewer that has the file open would lock a run out of its own results.
  setenv("HDF5_USE_FILE_LOCKING", "FALSE", 0);
  // Its clean-up at the end of the program crashes over a file that could not be closed. All others are closed by then.
  if (const auto skipCleanUp = reinterpret_cast<int (*)()>(dlsym(RTLD_DEFAULT, "H5dont_atexit"))) skipCleanUp();
}

// A file that meets the end of the disk can't be closed, and all that it held is lost. So writing stops before.
void RequireRoom(const std::string& path, std::uintmax_t bytes) {
  std::error_code unknown;
  const auto space = std::filesystem::space(FolderOf(path), unknown);
  Require(unknown || space.available >= bytes + RoomToClose, ENOSPC);
}

}  // namespace

NetCDFFile::NetCDFFile(const std::string& path, Mode mode) : fPath(path) {
  static std::once_flag prepared;
  std::call_once(prepared, PrepareHDF5);
  if (mode != ReadOnly) RequireRoom(path, 0);
  Require(mode == Create || IsRegularFile(path) || !FileExists(path), NC_ENOTNC);  // reading a pipe may never end
  Require(mode == Create || !IsCutOffClassicFile(path), NC_ETRUNC);
  int id = Closed;
  Check(mode == Create ? nc_create(path.c_str(), NC_NETCDF4, &id)
                       : nc_open(path.c_str(), mode == Update ? NC_WRITE : NC_NOWRITE, &id));
  fNcid = id;
}

NetCDFFile::~NetCDFFile() {
  if (fNcid != Closed) nc_close(fNcid);
}

void NetCDFFile::Close() { Check(nc_close(std::exchange(fNcid, Closed))); }

// --- Defining --------------------------------------------------------------------------------------------------------

int NetCDFFile::DefineDimension(const std::string& name, std::size_t length) {
  int dimension = 0;
  Check(nc_def_dim(fNcid, name.c_str(), length, &dimension));
  return dimension;
}

int NetCDFFile::DefineVariable(const std::string& name, NetCDFType type, const std::vector<int>& dimensions,
                               const std::vector<std::size_t>& chunks) {
  Require(chunks.size() == dimensions.size(), NC_EBADCHUNK);
  int variable = 0;
  Check(nc_def_var(fNcid, name.c_str(), nc_type(type), int(dimensions.size()), dimensions.data(), &variable));
  if (dimensions.empty()) return variable;
  Check(nc_def_var_chunking(fNcid, variable, NC_CHUNKED, chunks.data()));
  Check(nc_def_var_deflate(fNcid, variable, NC_NOSHUFFLE, 1, DeflateLevel));
  return variable;
}

void NetCDFFile::PutInt(int variable, const std::string& name, int value) {
  Check(nc_put_att_int(fNcid, variable, name.c_str(), NC_INT, 1, &value));
}

void NetCDFFile::PutFloats(int variable, const std::string& name, std::span<const float> values) {
  Check(nc_put_att_float(fNcid, variable, name.c_str(), NC_FLOAT, values.size(), values.data()));
}

void NetCDFFile::PutDoubles(int variable, const std::string& name, std::span<const double> values) {
  Check(nc_put_att_double(fNcid, variable, name.c_str(), NC_DOUBLE, values.size(), values.data()));
}

void NetCDFFile::PutText(int variable, const std::string& name, std::string_view text) {
  std::string bytes(text);
  if (variable != Global) bytes.resize(std::max(PaddedTextLength, bytes.size() + 1), '\0');
  Check(nc_put_att_text(fNcid, variable, name.c_str(), bytes.size(), bytes.data()));
}

void NetCDFFile::EndDefinitions() {
  const int status = nc_enddef(fNcid);
  if (status != NC_ENOTINDEFINE) Check(status);
}

// --- Writing ---------------------------------------------------------------------------------------------------------

void NetCDFFile::Write(int variable, std::span<const float> values) { Write(variable, Whole(variable), values); }

void NetCDFFile::Write(int variable, const NetCDFBlock& block, std::span<const float> values) {
  Require(values.size() == ValueCount(variable, block), NC_EEDGE);
  RequireRoom(fPath, values.size_bytes());
  Check(nc_put_vara_float(fNcid, variable, block.start.data(), block.count.data(), values.data()));
}

void NetCDFFile::DropChunkCache(int variable) { Check(nc_set_var_chunk_cache(fNcid, variable, 1, 1, 1)); }

// --- Reading ---------------------------------------------------------------------------------------------------------

std::size_t NetCDFFile::DimensionLength(const std::string& name) const {
  int dimension = 0;
  std::size_t length = 0;
  Check(nc_inq_dimid(fNcid, name.c_str(), &dimension));
  Check(nc_inq_dimlen(fNcid, dimension, &length));
  return length;
}

int NetCDFFile::VariableID(const std::string& name) const {
  int variable = 0;
  Check(nc_inq_varid(fNcid, name.c_str(), &variable));
  return variable;
}

std::vector<std::size_t> NetCDFFile::Shape(int variable) const {
  int count = 0;
  Check(nc_inq_varndims(fNcid, variable, &count));
  std::vector<int> dimensions(count);
  Check(nc_inq_vardimid(fNcid, variable, dimensions.data()));
  std::vector<std::size_t> shape(count);
  for (int n = 0; n < count; ++n) Check(nc_inq_dimlen(fNcid, dimensions[n], &shape[n]));
  return shape;
}

std::size_t NetCDFFile::AttributeLength(int variable, const std::string& name) const {
  std::size_t length = 0;
  Check(nc_inq_attlen(fNcid, variable, name.c_str(), &length));
  return length;
}

int NetCDFFile::GetInt(int variable, const std::string& name) const {
  Require(AttributeLength(variable, name) == 1, NC_EINVAL);
  int value = 0;
  Check(nc_get_att_int(fNcid, variable, name.c_str(), &value));
  return value;
}

float NetCDFFile::GetFloat(int variable, const std::string& name) const {
  const std::vector<float> values = GetFloats(variable, name);
  Require(values.size() == 1, NC_EINVAL);
  return values[0];
}

std::vector<float> NetCDFFile::GetFloats(int variable, const std::string& name) const {
  std::vector<float> values(AttributeLength(variable, name));
  if (!values.empty()) Check(nc_get_att_float(fNcid, variable, name.c_str(), values.data()));
  return values;
}

std::string NetCDFFile::GetText(int variable, const std::string& name) const {
  std::string text(AttributeLength(variable, name), '\0');
  Check(nc_get_att_text(fNcid, variable, name.c_str(), text.data()));
  return text.substr(0, text.find('\0'));
}

std::vector<float> NetCDFFile::Read(int variable) const { return Read(variable, Whole(variable)); }

std::vector<float> NetCDFFile::Read(int variable, const NetCDFBlock& block) const {
  std::vector<float> values(ValueCount(variable, block));
  if (!values.empty()) Check(nc_get_vara_float(fNcid, variable, block.start.data(), block.count.data(), values.data()));
  return values;
}

NetCDFBlock NetCDFFile::Whole(int variable) const {
  const std::vector<std::size_t> shape = Shape(variable);
  return {std::vector<std::size_t>(shape.size()), shape};
}

// The library trusts that a block has as many entries as the variable has dimensions; a foreign file may differ.
std::size_t NetCDFFile::ValueCount(int variable, const NetCDFBlock& block) const {
  int dimensions = 0;
  Check(nc_inq_varndims(fNcid, variable, &dimensions));
  Require(std::ssize(block.start) == dimensions && std::ssize(block.count) == dimensions, NC_EINVALCOORDS);
  std::size_t count = 1;
  for (const std::size_t length : block.count) Require(!__builtin_mul_overflow(count, length, &count), NC_EEDGE);
  return count;
}

}  // namespace quorvel
