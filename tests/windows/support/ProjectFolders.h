#pragma once

#include <string>

namespace quorvel {

// A file or folder of what an installation ships, such as "sys.basedata/database.qdb".
std::string ShippedData(const std::string& name);

// The file of a program of this build, such as "Quorvel4". WindowTests.cmake lists which tests start which.
std::string BuiltProgram(const std::string& name);

}  // namespace quorvel
