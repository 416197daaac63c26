#pragma once

#include <string>

namespace quorvel {

// The file his.story in the base-data folder lists every run of every program. A run whose program ended early keeps
// its line "started". Errors of the file are not reported: the run goes on.

// Computer, date and time, such as MYPC_14.12.2026_15.04.33. Keys the history and names the run's log page, so a run
// that starts in the same second as another waits for the next.
std::string MakeRunID();

void HistoryLogStart(const std::string& runID, const std::string& runKind, const std::string& simulationName,
                     const std::string& configurationName, const std::string& outputFolder);

// Turns the run's line into a finished one. Returns 1 when there was one, 0 when none was, -1 without a history.
int HistoryLogFinish(const std::string& runID);

}  // namespace quorvel
