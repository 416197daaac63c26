#pragma once

namespace quorvel {

struct TdlgExportData {
  // Adds a sheet of the map's layers to those of earlier calls, and lets the user export them.
  static void Execute();
};

}  // namespace quorvel
