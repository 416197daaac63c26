#pragma once

#include <QObject>
#include <functional>
#include <thread>

#include "kernel/window/Job.h"

namespace quorvel {

// The run thread: has a job done and passes what it reports to the main thread, where both handlers are called.
// Destroying it ends the job at once, and no handler is called after that.
class tCallMainThrd {
 public:
  tCallMainThrd(const Job& job, std::function<void(const JobReport&)> onReport, std::function<void(JobResult)> onEnd);

 private:
  void Execute(const Job& job, const std::stop_token& stop);
  void Pass(std::vector<JobReport> reports);
  void PassEnd(JobResult result);

  std::function<void(const JobReport&)> onReport_;
  std::function<void(JobResult)> onEnd_;
  QObject mainThread_;
  std::jthread thread_;  // the last member, so the first to go
};

}  // namespace quorvel
