#pragma once

namespace quorvel {

// Isoprene that the leaves of a cell emit; only three-dimensional plants do.
float GetIsopreneFluxPerHour(int i, int j, int k);    // mg/h
float GetIsopreneFluxPerSecond(int i, int j, int k);  // µg/s

}  // namespace quorvel
