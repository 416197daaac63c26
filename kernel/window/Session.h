#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/workspace/Workspace.h"
#include "kernel/window/RunThread.h"

namespace quorvel {

// What the kernel's window does, without its controls: the chosen project and simulation, and the job at work.
class KernelSession {
 public:
  struct Display {
    std::function<void(const tRunReport&)> show;
    std::function<void()> clearLog;
    std::function<void()> refresh;  // something below has changed
  };

  explicit KernelSession(Display display);
  ~KernelSession();

  // The command line: nothing, "-guide" and the index of a project, or a workspace, a project and a simulation to run.
  // The first step comes before the window is made; it is false, with a message, when there is no project at all.
  static bool OpenWorkspace(const std::vector<std::string>& arguments);
  void Begin(const std::vector<std::string>& arguments);

  void ChooseProject(int index);
  void LoadSimulation();
  void CheckSimulation();
  void RunSimulation() { runQuorvel(Job::Run, file_); }
  bool MayClose() const;

  int ProjectIndex() const { return projectIndex_; }  // -1 for none
  const std::string& SimulationFile() const { return file_; }
  bool Busy() const { return running_; }

 private:
  // The project whose folder holds a simulation, at any depth. The chosen one comes first, and stands in when none
  // does.
  int ProjectOf(const std::string& file) const;
  void RenewProjects();
  bool MayTakeFromOutside(const std::string& file) const;
  void TakeSimulation(const std::string& file);  // with its project
  void RunFromArguments(const std::string& projectName, const std::string& fileName);
  void runQuorvel(Job::Task task, const std::string& file);
  void Take(const JobReport& report);
  void LogException(const JobException& exception) const;
  void Finish(const Job& job, JobResult result);

  Display display_;
  int projectIndex_ = -1;
  std::string file_;
  std::string givenFileName_;           // by the command line, while that run lasts
  std::array<std::string, 3> headers_;  // as the job has left them
  std::vector<std::string> messages_;   // shown when it has ended
  bool running_ = false;
  Job::Task task_ = Job::Validate;
  int threadNumber_ = 0;
  std::unique_ptr<tCallMainThrd> thread_;
};

}  // namespace quorvel
