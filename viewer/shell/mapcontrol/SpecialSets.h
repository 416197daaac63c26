#pragma once

#include <string>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

// What the user can do with the items of the special-layer legend and with the files that hold sets of them. Those
// that give a result tell whether the legend has changed.

bool DeleteSpecialItem(TSpeciallayerLegend& legend, int index);  // asks first
void HideUnusedSpecials(TSpeciallayer& layer);

void NewSpecialSet(TSpeciallayerLegend& legend);
void LoadDefaultSpecials(TSpeciallayerLegend& legend);
bool LoadSimulationSpecials(TSpeciallayerLegend& legend);
// Of the simulation's set, the present items and the defaults, the first that knows any of the map's codes. The
// simulation's set may be the soils of an earlier extraction, with which no building would show. The
// defaults never replace the user's own items.
void LoadSpecialsOfExtraction(TVistrelMap& map);
bool OpenSLDX(TSpeciallayerLegend& legend, bool AppendFile);  // the file becomes the one that is saved to
void SaveSpecialSet(TSpeciallayerLegend& legend);
void SaveSpecialSetAs(TSpeciallayerLegend& legend);

}  // namespace quorvel
