#pragma once

#include "databasemanager/shell/Settings.h"

namespace quorvel {

struct TSettingsDialog {
  static bool Execute(tManagerSettings& settings);  // they change only with "OK"
};

}  // namespace quorvel
