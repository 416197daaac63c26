#pragma once

#include <string>

#include "kernel/setup/description/Sections.h"

namespace quorvel {

// One step of ApplyVOZOFile for each section. Those that name a file take the path of the description, too.

void ApplyTimingSection(const tTimingSection& section);
void ApplySoilSection(const tSoilSection& section);
void ApplyTurbulenceSection(const tTurbulenceSection& section);
void ApplyLBCSection(const tLBCSection& section);
void ApplyFacadeSection(const tFacadeSection& section);
void ApplyTimeStepsSection(const tTimeStepsSection& section);
void ApplyOutputSection(const tOutputSection& section);
void ApplyCloudSection(const tCloudSection& section);
void ApplySolarAdjustSection(const tSolarAdjustSection& section);
void ApplyBuildingSection(const tBuildingSection& section);
void ApplyRadiationSchemeSection(const tRadiationSchemeSection& section);
void ApplyParallelSection(const tParallelSection& section);
void ApplySORSection(const tSORSection& section);
void ApplyInflowAvgSection(const tInflowAvgSection& section);
void ApplyTThreadSection(const tTThread_CallMain& section);
void ApplyPlantModelSection(const tPlantModelSection& section);
void ApplyBoughwaySection(const tBoughwaySection& section);

// What drives the run from outside. False when the run can't start with it.
void ApplySimpleFoSection(const tSimpleFoSection& section);
bool ApplyFullFoSection(const tFullFoSection& section, const std::string& descriptionFile);
bool ApplyNestingSection(const tNestingSection& section, const std::string& descriptionFile);

// Pollutants and installations
void ApplySourcesSection(const tSourcesSection& section);
void ApplyBackgroundSection(const tBackgroundSection& section);
void ApplyRuzazEduSection(const tRuzazEduSection& section);
void ApplyVellomarisSection(const tVellomarisSection& section, const std::string& descriptionFile);
void ApplyCoolingDevSection(const tCoolingDevSection& section, const std::string& descriptionFile);

// A file that the description names: absolute, or in the folder of the project.
std::string FileOfProject(const std::string& name, const std::string& descriptionFile);

}  // namespace quorvel
