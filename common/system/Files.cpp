#include "common/system/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>

#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"

namespace quorvel {

namespace fs = std::filesystem;

[[noreturn]] static void RaiseFileError(int error, const std::string& path) {
  throw std::system_error(error, std::generic_category(), path);
}

// A file that is closed on every way out.
class OpenFile {
 public:
  OpenFile(int descriptor, std::string path) : descriptor_(descriptor), path_(std::move(path)) {
    if (descriptor_ < 0) RaiseFileError(errno, path_);
  }
  ~OpenFile() {
    if (descriptor_ >= 0) close(descriptor_);
  }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  int Descriptor() const { return descriptor_; }

  void Write(std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t written = write(descriptor_, bytes.data(), bytes.size());
      if (written < 0 && errno == EINTR) continue;
      if (written <= 0) RaiseFileError(written < 0 ? errno : EIO, path_);
      bytes.remove_prefix(written);
    }
  }

  // Some file systems tell only now that the disk is full.
  void Close() {
    const int result = close(descriptor_);
    descriptor_ = -1;
    if (result != 0) RaiseFileError(errno, path_);
  }

 private:
  int descriptor_;
  std::string path_;
};

namespace {

// The rights of the old file, or those that any new file gets.
mode_t RightsFor(const std::string& path) {
  struct stat info;
  if (stat(path.c_str(), &info) == 0) return info.st_mode & 07777;
  const mode_t mask = umask(0);
  umask(mask);
  return 0666 & ~mask;
}

// A link stays a link: what it leads to is written.
std::string LinkTarget(const std::string& path) {
  std::error_code error;
  const fs::path target = fs::is_symlink(path, error) ? fs::canonical(path, error) : fs::path(path);
  return error ? path : target.string();
}

// A device or a pipe, which a file in its place would take away from all who use it. So would one in the place of a
// link such as /dev/stdout, even where that leads to a file that has lost its name.
bool IsNoFile(const std::string& path) {
  struct stat info;
  return stat(path.c_str(), &info) == 0 && (!S_ISREG(info.st_mode) || info.st_nlink == 0);
}

// Puts a finished file in the place of another, or of none.
void MoveOver(const std::string& file, const std::string& path) {
  if (IsNoFile(path)) return WriteFileBytes(path, ReadFileBytes(file).value());
  RequireWritable(path);
  const std::string target = LinkTarget(path);
  chmod(file.c_str(), RightsFor(target));
  if (rename(file.c_str(), target.c_str()) != 0) RaiseFileError(errno, path);
}

TextEncoding EncodingOf(const std::string& path) {
  const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return TextEncoding::Windows1252;
  const OpenFile file(descriptor, path);
  char start[3] = "";
  return read(descriptor, start, sizeof start) > 0 ? MarkedEncoding({start, 3}) : TextEncoding::Windows1252;
}

}  // namespace

bool IsWriteProtection(const std::system_error& error) {
  const int number = error.code().value();
  return number == EACCES || number == EPERM || number == EROFS;
}

std::optional<std::string> ReadFileBytes(const std::string& path) {
  if (!IsRegularFile(path)) return {};
  const int descriptor = open(ExistingPath(path).c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return {};
  const OpenFile file(descriptor, path);
  struct stat info;
  if (fstat(descriptor, &info) != 0) return {};
  std::string bytes(info.st_size + 1, '\0');  // one more, so that the last read finds the end
  for (std::size_t length = 0;;) {
    const ssize_t count = read(descriptor, bytes.data() + length, bytes.size() - length);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return {};
    length += count;
    if (count == 0) {
      bytes.resize(length);
      return bytes;
    }
    if (length == bytes.size()) bytes.resize(2 * length);
  }
}

void RequireWritable(const std::string& path) {
  if (faccessat(AT_FDCWD, path.c_str(), W_OK, AT_EACCESS) != 0 && errno != ENOENT) RaiseFileError(errno, path);
}

FileReplacement::FileReplacement(const std::string& path) : path_(path) {
  if (IsNoFile(path)) {
    file_ = std::make_unique<OpenFile>(open(path.c_str(), O_WRONLY | O_TRUNC | O_CLOEXEC), path);
  } else {
    temporary_ = LinkTarget(path) + ".XXXXXX";
    file_ = std::make_unique<OpenFile>(mkostemp(temporary_.data(), O_CLOEXEC), path);
  }
}

FileReplacement::~FileReplacement() {
  if (file_) unlink(temporary_.c_str());
}

void FileReplacement::Write(std::string_view bytes) { file_->Write(bytes); }

void FileReplacement::Finish() {
  file_->Close();
  if (!temporary_.empty()) MoveOver(temporary_, path_);
  file_.reset();
}

void WriteFileBytes(const std::string& path, std::string_view bytes) {
  FileReplacement file(path);
  file.Write(bytes);
  file.Finish();
}

OutputFolder::OutputFolder(const std::string& target) : target_(target) {
  const std::string beside = IsNoFile(target) ? fs::temp_directory_path() / "any" : fs::path(LinkTarget(target));
  folder_ = fs::path(beside).replace_filename("output.XXXXXX").string();
  RequireWritable(target);
  if (!mkdtemp(folder_.data())) RaiseFileError(errno, target);
}

OutputFolder::~OutputFolder() {
  std::error_code ignored;
  fs::remove_all(folder_, ignored);
}

std::string OutputFolder::File() const { return folder_ + "/" + FileNameOf(target_); }

std::vector<std::string> OutputFolder::Files() const {
  std::vector<std::string> files;
  for (const auto& entry : fs::directory_iterator(folder_)) files.push_back(entry.path().string());
  return files;
}

void OutputFolder::Finish() {
  for (const std::string& file : Files()) MoveOver(file, fs::path(target_).replace_filename(FileNameOf(file)).string());
}

std::optional<DecodedText> ReadTextFile(const std::string& path) {
  auto bytes = ReadFileBytes(path);
  if (!bytes) return {};
  return DecodeText(std::move(*bytes));
}

void WriteTextFile(const std::string& path, std::string_view text, TextEncoding encoding) {
  WriteFileBytes(path, EncodeText(text, encoding));
}

std::optional<std::vector<std::string>> ReadTextLines(const std::string& path) {
  const auto file = ReadTextFile(path);
  if (!file) return {};
  std::vector<std::string> lines;
  for (std::string_view rest = file->text; !rest.empty();) lines.emplace_back(TakeLine(rest));
  return lines;
}

void WriteTextLines(const std::string& path, const std::vector<std::string>& lines) {
  std::string text;
  for (const std::string& line : lines) text.append(line).append("\n");
  WriteTextFile(path, text);
}

void AppendTextLine(const std::string& path, std::string_view line) {
  const TextEncoding encoding = EncodingOf(path);
  const std::string bytes = EncodeText(std::string(line).append("\n"), encoding);
  const TextEncoding needed = MarkedEncoding(bytes);
  if (needed != encoding) {  // the line needs another encoding, and so does the file
    DecodedText whole = ReadTextFile(path).value_or(DecodedText{});
    WriteTextFile(path, whole.text.append(line).append("\n"));
    return;
  }
  OpenFile file(open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0666), path);
  file.Write(std::string_view(bytes).substr(MarkLength(encoding)));
  file.Close();
}

bool CreateFolder(const std::string& path) {
  std::error_code error;
  fs::create_directories(path, error);
  return fs::is_directory(path, error);
}

}  // namespace quorvel
