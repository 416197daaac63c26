#pragma once

#include "viewer/results/import/DataImport.h"

namespace quorvel {

struct TGetDataDlg {
  // Lets the user import plain data files into the map. False when nothing was imported.
  static bool Execute(ImportDestination preselected = ToData);
};

}  // namespace quorvel
