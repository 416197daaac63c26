#pragma once

#include <string>
#include <string_view>

namespace quorvel {

// The bytes of an OLE compound file, the container of a workbook, with one stream in it.
std::string CompoundFile(const char* streamName, std::string_view stream);

}  // namespace quorvel
