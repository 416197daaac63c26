#pragma once

#include <string>

#include "viewer/map2d/page/MapLayout.h"

namespace quorvel {

// The corners of the displayed window as the user reads and types them: in cells or in metres as the layout's
// useAbsKoord says, and with rows counted from the origin.

enum class Axis2D { X, Y };

std::string CornerText(const TMapLayout& layout, Axis2D axis, int index);
int CornerIndex(const TMapLayout& layout, Axis2D axis, const std::string& text);  // always a cell of the grid

}  // namespace quorvel
