#pragma once

#include "common/system/DateTime.h"

namespace quorvel {

// Sun hours, written to the folder "solaraccess". All of them do nothing while that output is off.

// Hours of sun and shadow on the ground and at the pedestrian level, for the day that begins at `dayStart` and for a
// whole year.
void CalcSolarAccessDay(DateTime dayStart);
void CalcSolarAccessYear();

// The same for every face with a wall.
void CalcSolarAccessFacadesDay(DateTime dayStart);
void CalcSolarAccessFacadesYear();

// The direct sun of a whole year at every receptor.
void CalcSolarAccessReceptors();

}  // namespace quorvel
