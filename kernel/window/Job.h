#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "kernel/model/Log.h"

namespace quorvel {

// The state of the model belongs to the process and serves one run. So the window has each piece of work done by a
// fresh process of its own program: every run starts as clean as one of the console, and can be ended at any moment.
struct Job {
  enum Task { Validate, Check, Run } task;
  std::string workspace, projectFolder, file;

  std::vector<std::string> Arguments() const;
  static std::optional<Job> FromArguments(const std::vector<std::string>& arguments);
};

enum class JobResult { Done, Failed, NotLoaded, NotApplied, FilesMissing, Crashed };  // all but the last: exit codes

// What a job tells beside its log and status.
struct JobMessage {
  std::string text;
};
struct JobException {
  std::string className, text;
};
using JobReport = std::variant<tRunReport, JobMessage, JobException>;

// In the job's process: does the work and writes its reports to standard output.
JobResult DoJob(const Job& job);

// In the window's process: takes the whole reports off the front of what has arrived.
std::vector<JobReport> TakeReports(std::string& bytes);

}  // namespace quorvel
