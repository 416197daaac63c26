#pragma once

namespace quorvel {

// One simulation, after its description has been applied: registers the run, builds the model world, computes what it
// sees and runs it. True when the simulation reached its end, or a check run its own, and no result file was lost.
bool RunModel();

// Opens the databases of the system and of the user or, when it has one, of the project. False when a run can't do
// without what is missing.
bool SetDatabaseFiles();

}  // namespace quorvel
