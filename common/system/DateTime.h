#pragma once

#include <chrono>

namespace quorvel {

// A date and a time of day in milliseconds, without a time zone.
using DateTime = std::chrono::sys_time<std::chrono::milliseconds>;

}  // namespace quorvel
