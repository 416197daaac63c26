#pragma once

#include "viewer/shell/mapcontrol/MapEditor.h"

namespace quorvel {

// What sets the pages of the three legends apart that turn values into colours.
struct LegendPageKind {
  const char *name, *heading;
  const char* suffix;  // of the names of its controls
  const char* noDataName;
  int noDataDecimals;
  std::vector<Items> options = {};  // further lines about the range of the values
  bool classes = false;             // it offers classified data
};

QWidget* LegendPage(MapEditor& editor, SettingsForm& form, TDatalayerLegend& legend, const LegendPageKind& kind);

}  // namespace quorvel
