#include "kernel/window/RunThread.h"

#include <QProcess>

#include "common/system/Host.h"
#include "windows/Captions.h"

namespace quorvel {
namespace {

// A run changes its status a thousand times a second. The window gets it in bundles.
constexpr int BundleMilliseconds = 40;

JobResult ResultOf(const QProcess& process) {
  const bool known =
      process.exitStatus() == QProcess::NormalExit && process.exitCode() < static_cast<int>(JobResult::Crashed);
  return known ? static_cast<JobResult>(process.exitCode()) : JobResult::Crashed;
}

}  // namespace

tCallMainThrd::tCallMainThrd(const Job& job, std::function<void(const JobReport&)> onReport,
                             std::function<void(JobResult)> onEnd)
    : onReport_(onReport), onEnd_(onEnd), thread_([this, job](const std::stop_token& stop) { Execute(job, stop); }) {}

void tCallMainThrd::Execute(const Job& job, const std::stop_token& stop) {
  QProcess process;
  process.setStandardInputFile(QProcess::nullDevice());
  process.setReadChannel(QProcess::StandardError);
  process.start(ProgramFile().c_str(), ToQStrings(job.Arguments()));
  if (!process.waitForStarted(-1)) {
    Pass({JobException{"QProcess", process.errorString().toStdString()}});
    return PassEnd(JobResult::Failed);
  }

  std::string arrived;
  for (bool ended = false; !ended;) {
    if (stop.stop_requested()) process.kill();
    ended = process.waitForFinished(BundleMilliseconds) || process.state() == QProcess::NotRunning;
    arrived += process.readAllStandardOutput().toStdString();
    std::vector<JobReport> reports = TakeReports(arrived);
    while (process.canReadLine() || (ended && !process.atEnd()))
      reports.push_back(tRunReport{tRunReport::Line, process.readLine().trimmed().toStdString(), fStSmallError});
    Pass(std::move(reports));
  }
  PassEnd(ResultOf(process));
}

void tCallMainThrd::Pass(std::vector<JobReport> reports) {
  if (reports.empty()) return;
  QMetaObject::invokeMethod(
      &mainThread_,
      [onReport = onReport_, reports = std::move(reports)] {
        for (const JobReport& report : reports) onReport(report);
      },
      Qt::QueuedConnection);
}

void tCallMainThrd::PassEnd(JobResult result) {
  QMetaObject::invokeMethod(
      &mainThread_, [onEnd = onEnd_, result] { onEnd(result); }, Qt::QueuedConnection);
}

}  // namespace quorvel
