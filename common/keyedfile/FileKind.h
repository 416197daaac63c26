#pragma once

#include <string>
#include <string_view>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/FileSearch.h"
#include "common/text/Strings.h"

namespace quorvel {

// Opens a file for reading if the file type in its header begins with the kind, such as "COLX", in any letter case.
inline bool OpenFileOfKind(TDataXStorage& file, const std::string& filename, std::string_view kind) {
  return StartsWithIgnoringCase(file.GetDataXFileMetadata(filename).ContentInfo, kind) &&
         file.InitXFileReader(filename) == 1;
}

// Whether a name that comes out of another file, and may lead to anything, leads to a file of that kind.
inline bool IsFileOfKind(const std::string& filename, std::string_view kind) {
  return IsRegularFile(filename) &&
         StartsWithIgnoringCase(TDataXStorage().GetDataXFileMetadata(filename).ContentInfo, kind);
}

}  // namespace quorvel
