#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

#include "common/text/Encoding.h"

namespace quorvel {

class OpenFile;

// Files are found in any letter case. Errors raise std::system_error with the file's name.

// Whether that error says no more than that the file may not be written, as in a read-only installation.
bool IsWriteProtection(const std::system_error& error);

// The whole file; nothing when it doesn't exist, can't be read or is no regular one: reading a device or a pipe may
// never end.
std::optional<std::string> ReadFileBytes(const std::string& path);

// Raises an error when there is such a file and it may not be written. To be asked before something is renamed over it,
// for which the rights of the folder would do.
void RequireWritable(const std::string& path);

// Writes a file piece by piece: to a temporary file beside the target, which Finish renames over the target. Whoever
// doesn't get that far leaves the old file. A write-protected target is refused; a device or a pipe is written to.
class FileReplacement {
 public:
  explicit FileReplacement(const std::string& path);
  ~FileReplacement();
  void Write(std::string_view bytes);
  void Finish();
  const std::string& Path() const { return path_; }

 private:
  std::string path_, temporary_;
  std::unique_ptr<OpenFile> file_;
};

// The same with all bytes at once.
void WriteFileBytes(const std::string& path, std::string_view bytes);

// For what other programs and libraries write by name: they write into a folder beside the target. Finish puts all that
// lies in it into the target's folder. Whoever doesn't get that far leaves the old files.
class OutputFolder {
 public:
  explicit OutputFolder(const std::string& target);
  ~OutputFolder();
  OutputFolder(const OutputFolder&) = delete;
  const std::string& Path() const { return folder_; }
  std::string File() const;                // is written instead of the target
  std::vector<std::string> Files() const;  // what has been written, with its paths
  void Finish();

 private:
  std::string target_, folder_;
};

// Text files, whole or line by line; see Encoding.h.
std::optional<DecodedText> ReadTextFile(const std::string& path);
void WriteTextFile(const std::string& path, std::string_view text, TextEncoding encoding = TextEncoding::Windows1252);
std::optional<std::vector<std::string>> ReadTextLines(const std::string& path);
void WriteTextLines(const std::string& path, const std::vector<std::string>& lines);
// Adds one line to a file, which is made when it is missing. For series that grow during a run.
void AppendTextLine(const std::string& path, std::string_view line);

// Makes the folder and every missing folder above it. Callers that write into it find out when it failed.
bool CreateFolder(const std::string& path);

}  // namespace quorvel
