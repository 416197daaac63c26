#pragma once

#include "common/workspace/Workspace.h"

namespace quorvel {

// How a run ends: with all its results, without some of them, or before the end of the simulation.
enum class RunEnd { Complete, FilesMissing, Stopped };

// One simulation, after its description has been applied: registers the run, builds the model world, computes what it
// sees and runs it. A check run has an end of its own.
RunEnd RunModel();

// Says in the log when the file that describes a project is cut off, or an element in it isn't closed.
void CheckProjectFile(const tQvProject& project);

// Opens the databases of the system and of the user or, when it has one, of the project. False when a run can't do
// without what is missing.
bool SetDatabaseFiles();

}  // namespace quorvel
