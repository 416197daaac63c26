#pragma once

namespace quorvel {

// Lists the version information of the running program.
struct TAboutBox {
  static void Execute();
};

}  // namespace quorvel
