#pragma once

#include <chrono>
#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

// Once, when the model world is built: lists, legends, properties that do not change, and the beginnings of all series.
void WriteStaticOutputFiles();

// One result set: every topic that is switched on. The marker stands in the file names and tells unusual sets apart.
// Without the output folder or room on its disk its files count as lost, and the run goes on.
void WriteOutputFiles(const std::string& title, const std::string& marker, tSimFileState state);

// One time of every receptor, at a model time in minutes.
void WriteReceptorTimeSeries(float minutes);

// An output folder on a lost drive has 60 of these pauses to come back.
extern std::chrono::milliseconds OutputFolderPause;

// Whether a result set finds room, by the free space in MB and the size of the grid.
enum class DiskSpace { Enough, Low, None };
DiskSpace JudgeDiskSpace(double freeSpace);

}  // namespace quorvel
