#include "tests/windows/support/ProjectFolders.h"

namespace quorvel {

std::string ShippedData(const std::string& name) { return SOURCE_FOLDER "/data/" + name; }
std::string BuiltProgram(const std::string& name) { return BUILD_FOLDER "/programs/" + name; }

}  // namespace quorvel
