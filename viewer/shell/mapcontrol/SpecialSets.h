#pragma once

#include <string>

#include "viewer/map2d/layers/SpecialLayer.h"

namespace quorvel {

// What the user can do with the items of the special-layer legend and with the files that hold sets of them. Those
// that give a result tell whether the legend has changed.

bool DeleteSpecialItem(TSpeciallayerLegend& legend, int index);  // asks first
void HideUnusedSpecials(TSpeciallayer& layer);

void NewSpecialSet(TSpeciallayerLegend& legend);
void LoadDefaultSpecials(TSpeciallayerLegend& legend);
bool LoadSimulationSpecials(TSpeciallayerLegend& legend);
// The simulation's set. Without one, a legend that has no items yet gets the defaults: else no building would show.
void LoadSpecialsOfExtraction(TSpeciallayerLegend& legend);
bool OpenSLDX(TSpeciallayerLegend& legend, bool AppendFile);  // the file becomes the one that is saved to
void SaveSpecialSet(TSpeciallayerLegend& legend);
void SaveSpecialSetAs(TSpeciallayerLegend& legend);

}  // namespace quorvel
