#pragma once

#include <string>

#include "common/database/SourceRecord.h"

namespace quorvel {

// Pollutants for worlds in tests.

// A source that gives off the same amount all day, of the species 1 to 6.
tSourceDataRec SteadySource(const std::string& id, int sourcetype, float height, float rate);

// Puts a source into the database and into a column of the area input.
void AddSource(const tSourceDataRec& source, int i, int j);

// The set-up of the pollutant model in a run, at noon. Returns what it has logged.
std::string StartPollutants();

}  // namespace quorvel
