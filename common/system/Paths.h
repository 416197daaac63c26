#pragma once

#include <string>
#include <string_view>

namespace quorvel {

// Paths are UTF-8 texts with "/" between their parts, and no "/" at the end of a folder.

// A path as files, tables and people write it: "\" is read as "/", and what lies on a Windows drive
// ("C:\Quorvel Results") lies under the same name in the user's home.
std::string PathFromText(std::string_view text);

// Such a path made absolute: taken relative to the folder unless it is absolute itself.
std::string PathInFolder(const std::string& folder, std::string_view text);
// The same relative to the current folder, for what people type. No text is no path.
std::string AbsolutePath(std::string_view text);

// The existing file or folder of that name, whatever its letter case; the path as it is when there is none.
std::string ExistingPath(const std::string& path);
bool FileExists(const std::string& path);    // in any letter case
bool FolderExists(const std::string& path);  // in any letter case

// Parts of a path.
std::string FolderOf(std::string_view path);
std::string FileNameOf(std::string_view path);
std::string ExtensionOf(std::string_view path);                                // with its "."
std::string WithExtension(std::string_view path, std::string_view extension);  // with its "."

// A text from outside as one part of a file name: "/", "\", ":" and control characters become "_", and so do an empty
// name and one that holds nothing but dots.
std::string SafeFileName(std::string_view text);

}  // namespace quorvel
