#pragma once

#include <string>

#include "kernel/boundary/nesting/data/NSTGuest.h"

namespace quorvel {

// Nesting files as another producer would make them: without the writers of the kernel, and with all digits.

std::string NestingText(const tNSTGuest& data);  // without directions of the wind
std::string NestingCDL(const tNSTGuest& data);   // the text that ncgen makes a NetCDF file of

bool Ncgen(const std::string& cdl, const std::string& path, const std::string& kind = "nc4");

}  // namespace quorvel
