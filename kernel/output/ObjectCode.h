#pragma once

namespace quorvel {

// What a cell holds, as result files tell it: 0 air, 1 building, 2 terrain; 11 to 15 leaves from thin to dense. The
// files of most topics know more, and a later one of these wins: 4 pollutant source, 3 water spray, 101 air filter,
// 102 cooling device.
int VegetationFileObjectCode(int i, int j, int k);  // without any of them
int PollutantFileObjectCode(int i, int j, int k);   // with pollutant sources
int RadiationFileObjectCode(int i, int j, int k);   // with water spray too
int AtmosphereFileObjectCode(int i, int j, int k);  // with all
int RuzazeduFileObjectCode(int i, int j, int k);    // 4 = species 1 is emitted
int FacadeFileObjectCode(int i, int j, int k);      // the same with water spray

}  // namespace quorvel
