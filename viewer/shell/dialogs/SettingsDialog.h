#pragma once

namespace quorvel {

// The settings of the viewer. 0 opens the general page, any other number the one that was shown last, at first that of
// the movies. 1 after "OK", -1 after "Cancel", which keeps the eye distance and the glass colours already in effect.
struct TdlgSettings {
  static int Execute(int preselTab);
};

}  // namespace quorvel
