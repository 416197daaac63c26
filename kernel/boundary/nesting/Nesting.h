#pragma once

#include <array>
#include <vector>

#include "kernel/boundary/nesting/data/NSTGuest.h"

namespace quorvel {

// A larger model drives the borders of a run: its profiles are interpolated in height once, and in time as the run
// goes on. Each belongs to one border column.

// Written by the application of the simulation description.
extern bool NestRadiation, NestClouds;      // what the host model gives. Also by the set-up, where the data lack it
extern bool NestPollutants;                 // any species is nested
extern std::array<bool, 10> NestedSpecies;  // by species 1..9

// Written by SetupNestingBoundary.
extern tNSTGuest RegriddedNesting;                     // on the levels 0 to NZ1D of the model
extern std::vector<tNestedQuantity> QuantitiesOfHost;  // those that the run takes; the other rows are 0

// Checks the loaded data against the run and brings them onto the model grid. False, with the reason in the log, when
// the run can't use them.
bool SetupNestingBoundary();

// Sized by the set-up, written by the updates.
extern tNestTimeStep NestStepNow;   // at the model time
extern tNestTimeStep NestStepRate;  // change per second in the current interval; its time is the end of that

// Bring the borders to the model time. Only the first call for a time interpolates, so every solver may ask.
void UpdateNestingInflow();   // NestStepNow, the clouds and the background of nested pollutants
void UpdateNestingForcing();  // also the wind's direction, the wind at the top, the inflow sides and the column

}  // namespace quorvel
