#pragma once

#include <string>
#include <utility>

#include "viewer/base/MainWindowPort.h"

namespace quorvel {

// The main window is busy while this exists, and idle again on every way out of the work.
class BusyStatus {
 public:
  explicit BusyStatus(const std::string& text) { MainWindow().SetStatus(text, wmBusyGeneral); }
  BusyStatus(const BusyStatus&) = delete;
  ~BusyStatus() { MainWindow().SetStatus(last_, wmIdle); }

  void EndWith(std::string text) { last_ = std::move(text); }  // instead of an empty status

 private:
  std::string last_;
};

}  // namespace quorvel
