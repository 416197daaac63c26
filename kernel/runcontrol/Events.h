#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/system/DateTime.h"

namespace quorvel {

// An action that a run carries out once at a given model time.
class tQuorEvent {
 public:
  bool checkIfExecute(DateTime modelTime) const;  // due within a minute and not done yet
  void executeQuorEvent();

  DateTime fTime = MakeDateTime(1899, 12, 30);  // no event file gives one yet
  std::vector<std::string> fParams;             // the lines of its file; the second one names the action
  bool fExecuted = false;
};

// The events of the folder sys.events in the installation, in the order of their file names. No run asks for them yet.
class tQuorScheduler {
 public:
  void loadFromFile();
  void addToList(std::unique_ptr<tQuorEvent> event) { fQuorEventList.push_back(std::move(event)); }
  void removeFromList(const tQuorEvent* event);
  void scheduleEvents(DateTime modelTime);  // carries out what is due

  std::vector<std::unique_ptr<tQuorEvent>> fQuorEventList;
};

extern tQuorScheduler EventScheduler;  // loaded at program start

}  // namespace quorvel
