#pragma once

#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

// Results of the surfaces that remove nitrogen oxides.

// Once: the spectrum of their material, and the light that it uses over the first day.
void WriteRuzazeduMaterialProfile();
// A pair for the ground and one for the facades. They are named by the model time; `name` becomes their title.
void WriteRuzazeduData(const std::string& name, tSimFileState state);

}  // namespace quorvel
