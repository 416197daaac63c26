#pragma once

namespace quorvel {

// What results and layers hold for a cell without data.
inline constexpr float MissingValue = -999;

}  // namespace quorvel
