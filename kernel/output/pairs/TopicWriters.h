#pragma once

#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

// Each writes one result pair of its topic into the topic's folder. `name` is the file name without folder and
// extension, `title` and `state` stand in the header.
void WriteAtmosphereQDX(const std::string& name, const std::string& title, tSimFileState state);
void WriteSoilQDX(const std::string& name, const std::string& title, tSimFileState state);
void WriteSurfaceQDX(const std::string& name, const std::string& title, tSimFileState state);
void WriteRadiationQDX(const std::string& name, const std::string& title, tSimFileState state);
void WriteVegetationQDX(const std::string& name, const std::string& title, tSimFileState state);
void WriteBuildingQDX(const std::string& name, const std::string& title, tSimFileState state);
void WriteBuildingStaticQDX(const std::string& name, const std::string& title, tSimFileState state);
void WritePollutantQDX(const std::string& name, const std::string& title, tSimFileState state);
// Profiles that follow the terrain and go on above the grid: what a nested run needs of this one.
void WriteNestingQDX(const std::string& name, const std::string& title, tSimFileState state);

}  // namespace quorvel
