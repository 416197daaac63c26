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

// Before a run: sets the folders, and checks or creates those of the topics that are switched on. A root that cannot
// be made gives way to one in the installation. False when that fails too, or when
// an output that is asked for cannot be written at all.
bool SetupOutputFolders();

}  // namespace quorvel
