#pragma once

#include <functional>
#include <string>

#include "common/database/PlantRecords.h"
#include "common/system/DateTime.h"

namespace quorvel {

// What simple plants and 3D plants have in common.

// Share of its leaves that a plant carries on a date: the factor of a month holds in its middle, and between two
// middles it changes evenly.
float SeasonFactor(const tSeasonProfile& profile, DateTime aDT, bool Southern);

// Puts impossible leaf properties right and tells `report` of each. True when there were none.
bool CheckLeaves(float& albedo, float& transmittance, tSeasonProfile& season, double lowestFactor,
                 const std::function<void(const std::string& problem)>& report);

std::string LeafGeometryText(tLeafGeometry geometry);

}  // namespace quorvel
