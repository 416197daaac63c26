#include "common/workspace/RunHistory.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <system_error>
#include <thread>

#include "common/system/DateTime.h"
#include "common/system/Files.h"
#include "common/system/Host.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "common/workspace/Installation.h"

namespace quorvel {

namespace {

constexpr const char* BuildText = "Build NN";

std::string HistoryFile() { return GetSysBasedataFolder() + "/his.story"; }

std::string NowFields() {
  const DateTime now = LocalNow();
  return DateText(now) + "," + TimeText(now);
}

// Keeps other kernels from the history for a moment. Who doesn't get the lock within five seconds goes on without.
class HistoryLock {
 public:
  HistoryLock() : file_(open((HistoryFile() + ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666)) {
    for (int attempt = 0; attempt < 100 && file_ >= 0 && flock(file_, LOCK_EX | LOCK_NB) != 0; ++attempt)
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
  }
  ~HistoryLock() {
    if (file_ >= 0) close(file_);
  }
  HistoryLock(const HistoryLock&) = delete;
  HistoryLock& operator=(const HistoryLock&) = delete;

  // False when the run before has the same identifier. The lock file remembers the last; without it every one is new.
  bool IsNewRun(const std::string& runID) const {
    char last[256];
    const ssize_t length = pread(file_, last, sizeof last, 0);
    if (length > 0 && std::string_view(last, length).starts_with(runID)) return false;
    return pwrite(file_, runID.data(), runID.size(), 0) != 0;
  }

 private:
  int file_;
};

// The six last fields of a line are state, start date and time, end date and time, and build. Names and folders before
// them may hold commas. False for a line that has no such fields.
bool FinishLine(std::string& line) {
  std::size_t comma[6];
  std::size_t end = line.size();
  for (int n = 5; n >= 0; --n) {
    if (end == 0 || (comma[n] = line.rfind(',', end - 1)) == line.npos) return false;
    end = comma[n];
  }
  line = line.substr(0, comma[0]) + ",finished" + line.substr(comma[1], comma[3] - comma[1]) + "," + NowFields() +
         line.substr(comma[5]);
  return true;
}

}  // namespace

std::string MakeRunID() {
  for (;; std::this_thread::sleep_for(std::chrono::milliseconds(50))) {
    const HistoryLock lock;
    const DateTime now = LocalNow();
    const std::string runID = SafeFileName(ComputerName()) + "_" + DateText(now) + "_" + ColonToDot(TimeText(now));
    if (lock.IsNewRun(runID)) return runID;
  }
}

void HistoryLogStart(const std::string& runID, const std::string& runKind, const std::string& simulationName,
                     const std::string& configurationName, const std::string& outputFolder) try {
  const HistoryLock lock;
  if (!FileExists(HistoryFile()))
    WriteTextLines(HistoryFile(), {"Quorvel ProjectControl V0.9.11 June 2012 Simulation Log: one line for each run"});
  AppendTextLine(HistoryFile(), runID + "," + runKind + "," + simulationName + "," + configurationName + "," +
                                    outputFolder + ",started," + NowFields() + ",-1,-1," + BuildText);
} catch (const std::system_error&) {
  // The run goes on without its line.
}

int HistoryLogFinish(const std::string& runID) try {
  if (!FileExists(HistoryFile())) return -1;
  const HistoryLock lock;
  auto lines = ReadTextLines(HistoryFile());
  if (!lines) return -1;
  int found = 0;
  for (std::string& line : *lines)
    if (line.starts_with(runID + ",") && FinishLine(line)) found = 1;
  if (found) WriteTextLines(HistoryFile(), *lines);
  return found;
} catch (const std::system_error&) {
  return 1;  // the line is there, it only stays "started"
}

}  // namespace quorvel
