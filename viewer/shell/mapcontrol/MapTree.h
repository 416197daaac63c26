#pragma once

#include <string>
#include <vector>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

// A line of the map's table of content.
struct MapTreeNode {
  int depth;  // 0 for the root; a node belongs to the last one before it that is less deep
  const char* caption;
  const char* page;  // the name of the page that it opens; none: the page shown stays
  const char* icon = nullptr;
  bool* visible = nullptr;  // what its mark switches
};

// The nodes of a 2D or a 3D map, from top to bottom.
std::vector<MapTreeNode> MapTreeNodes(TVistrelMap& map);

// Names the nodes whose layers hold data but are switched off, as an extraction may leave them, and the way into a
// volume that hides all that it holds. Empty without any.
std::string HiddenLayersHint(TVistrelMap& map);

}  // namespace quorvel
