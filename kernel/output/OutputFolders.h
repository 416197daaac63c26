#pragma once

#include <string>

namespace quorvel {

// Folders of the run's results, without a trailing separator. All set by SetupOutputFolders; a folder is made there
// when its topic is switched on, and before a file is written into it.
extern std::string OutputRoot, LogFolder, InflowFolder, SoilFolder, SurfaceFolder, AtmosphereFolder, NetCDFFolder,
    NestingFolder, RadiationFolder, ReceptorsFolder, BuildingsFolder, BuildingsStaticFolder, BuildingsDynamicFolder,
    BuildingsBPSFolder, VegetationFolder, VegetationStaticFolder, VegetationDynamicFolder, SolarAccessFolder,
    AgentsFolder, PollutantsFolder, RuzazeduFolder, RuzazeduSurfaceFolder, RuzazeduBuildingsFolder, FrondelFolder,
    ObjectsFolder, BoughwayFolder;

}  // namespace quorvel
