#pragma once

#include <string>

namespace quorvel {

// What a forcing or a nesting file gives that no air can have, such as "a temperature of 21 K"; empty for what is
// possible. The bounds are wide: they catch °C for K and per cent for g/kg.
std::string TemperatureFault(float T);      // K
std::string HumidityFault(float humidity);  // g/kg
std::string WindFault(float speed);         // m/s

}  // namespace quorvel
