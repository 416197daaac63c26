#include "kernel/runcontrol/Events.h"

#include <algorithm>
#include <filesystem>
#include <system_error>

#include "common/system/Files.h"
#include "common/workspace/Installation.h"
#include "kernel/surfaces/soil/SoilModel.h"

namespace quorvel {

tQuorScheduler EventScheduler;

bool tQuorEvent::checkIfExecute(DateTime modelTime) const {
  return !fExecuted && std::chrono::abs(modelTime - fTime) < std::chrono::minutes(1);
}

void tQuorEvent::executeQuorEvent() {
  if (fParams.size() > 1 && fParams[1] == "IrrigateSoilProfile") IrrigateSoilProfile(fParams);
  fExecuted = true;
}

void tQuorScheduler::loadFromFile() {
  namespace fs = std::filesystem;
  const fs::path folder = GetInstallRoot() + "/sys.events";
  std::error_code error;  // an installation that can't be written to has no events
  fs::create_directory(folder, error);
  std::vector<std::string> files;
  for (const auto& entry : fs::directory_iterator(folder, error))
    if (entry.is_regular_file(error)) files.push_back(entry.path().string());
  std::sort(files.begin(), files.end());

  for (const std::string& file : files) {
    auto event = std::make_unique<tQuorEvent>();
    event->fParams = ReadTextLines(file).value_or(std::vector<std::string>{});
    addToList(std::move(event));
  }
}

void tQuorScheduler::removeFromList(const tQuorEvent* event) {
  std::erase_if(fQuorEventList, [&](const auto& listed) { return listed.get() == event; });
}

void tQuorScheduler::scheduleEvents(DateTime modelTime) {
  for (const auto& event : fQuorEventList)
    if (event->checkIfExecute(modelTime)) event->executeQuorEvent();
}

}  // namespace quorvel
