#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace quorvel {

// Whether two names of files differ in letter case at most, in any script.
bool IsSameName(std::string_view a, std::string_view b);

// Whether the name ends in that extension, given with its ".", in any letter case.
bool HasExtension(std::string_view path, std::string_view extension);

// The files of a folder that do: full paths, in the order of their names. None when the folder can't be read.
std::vector<std::string> FilesWithExtension(const std::string& folder, std::string_view extension);

// Whether two paths are equal, or lead to the same file through links or in another letter case.
bool IsSameFile(const std::string& a, const std::string& b);

// Whether the path leads to a file, in any letter case, and not to a device or a pipe, whose reading may never end.
// A path that comes out of a file must.
bool IsRegularFile(const std::string& path);

}  // namespace quorvel
