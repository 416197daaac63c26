#pragma once

namespace quorvel {

struct TdlgProxyOrganize {
  // Edits the proxy settings file. What is saved holds from the next request on.
  static void Execute();
};

}  // namespace quorvel
