#pragma once

#include "viewer/document/ExtractConnection.h"

namespace quorvel {

// Shows a map's link to its results and lets the user clear it. True when that has changed the link.
struct TdlgShowLiveConnection {
  static bool Execute(tExtractConnection& aExtractConnection);
};

}  // namespace quorvel
