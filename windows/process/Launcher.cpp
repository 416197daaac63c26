#include "windows/process/Launcher.h"

#include <QtCore>

#include "common/system/Paths.h"
#include "windows/Captions.h"

namespace quorvel {
namespace {

constexpr int PollMilliseconds = 50;

ProcessResult NotStarted(const std::string& program, const QString& reason) {
  return {false, -1, "\"" + program + "\" could not be started: " + reason.toStdString()};
}

// Sets the process up; returns why it can't start, if that can be seen beforehand.
QString Prepare(QProcess& process, const std::string& program, const std::vector<std::string>& arguments,
                const std::string& folder) {
  const bool isPath = program.find('/') != std::string::npos;
  const QString file =
      isPath ? QFileInfo(program.c_str()).absoluteFilePath() : QStandardPaths::findExecutable(program.c_str());
  if (!QFileInfo(file).isFile()) return "There is no such program.";
  if (!QFileInfo(file).isExecutable()) return "The file may not be run.";
  if (!folder.empty() && !QFileInfo(folder.c_str()).isDir())
    return QString("There is no folder \"%1\".").arg(folder.c_str());

  process.setProgram(file);
  process.setArguments(ToQStrings(arguments));
  process.setWorkingDirectory(folder.empty() && isPath ? QFileInfo(file).path() : folder.c_str());
  process.setStandardInputFile(QProcess::nullDevice());
  return {};
}

QString MoveIntoTerminal(QProcess& process) {
  const QString terminal = QStandardPaths::findExecutable("x-terminal-emulator");
  if (terminal.isEmpty()) return "The desktop has no terminal.";
  process.setArguments(QStringList{"-e", process.program()} + process.arguments());
  process.setProgram(terminal);
  return {};
}

ProcessResult Ended(const QProcess& process, const std::string& program) {
  if (process.exitStatus() == QProcess::CrashExit)
    return {true, -1, "\"" + program + "\" was ended before it was done."};
  const int code = process.exitCode();
  return {true, code, code == 0 ? "" : "\"" + program + "\" ended with exit code " + std::to_string(code) + "."};
}

}  // namespace

ProcessResult LaunchProcess(const std::string& program, const std::vector<std::string>& arguments,
                            const std::string& folder, Launch how, const std::function<void(bool& abort)>& onWait) {
  QProcess process;
  QString obstacle = Prepare(process, program, arguments, folder);
  if (obstacle.isEmpty() && how == Launch::Console) obstacle = MoveIntoTerminal(process);
  if (!obstacle.isEmpty()) return NotStarted(program, obstacle);
  if (how != Launch::Wait)
    return process.startDetached() ? ProcessResult{true} : NotStarted(program, process.errorString());

  process.setProcessChannelMode(QProcess::ForwardedChannels);
  process.start();
  if (!process.waitForStarted(-1)) return NotStarted(program, process.errorString());
  while (process.state() != QProcess::NotRunning && !process.waitForFinished(PollMilliseconds)) {
    bool abort = false;
    if (onWait) onWait(abort);
    if (abort) process.kill();
  }
  return Ended(process, program);
}

ProcessResult RunWithOutput(const std::string& program, const std::vector<std::string>& arguments,
                            const std::string& folder, const std::function<void(const std::string& text)>& onOutput) {
  QProcess process;
  const QString obstacle = Prepare(process, program, arguments, folder);
  if (!obstacle.isEmpty()) return NotStarted(program, obstacle);

  QStringDecoder decode(QStringDecoder::Utf8);  // keeps a character that is cut in two for the next piece
  QEventLoop loop;
  std::string output;
  QObject::connect(&process, &QProcess::readyRead, &loop, [&] {
    const std::string text = QString(decode(process.readAll())).toStdString();
    output += text;
    onOutput(text);
  });
  QObject::connect(&process, &QProcess::finished, &loop, &QEventLoop::quit);
  process.setProcessChannelMode(QProcess::MergedChannels);
  process.start();
  if (!process.waitForStarted(-1)) return NotStarted(program, process.errorString());
  if (process.state() != QProcess::NotRunning) loop.exec();
  if (process.state() != QProcess::NotRunning) {  // our own program is ending
    process.kill();
    process.waitForFinished();
  }
  ProcessResult result = Ended(process, program);
  result.output = std::move(output);
  return result;
}

bool DeleteFilesSilently(const std::string& pattern) {
  const std::string folder = FolderOf(pattern);
  if (folder.empty()) return false;  // never the current folder by accident
  QDir directory(folder.c_str());
  const QString names = QString::fromStdString(FileNameOf(pattern)).replace("[", "[[]");
  const QStringList files = directory.entryList({names}, QDir::Files);
  const auto deleted = std::ranges::count_if(files, [&](const QString& file) { return directory.remove(file); });
  return deleted > 0 && deleted == files.size();
}

}  // namespace quorvel
