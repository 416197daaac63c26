#include "kernel/window/python/Distributions.h"

#include <QtCore>
#include <optional>

#include "windows/process/Launcher.h"

namespace quorvel {
namespace {

constexpr auto SelfDescription =
    "import os, sys; print(*sys.version_info[:3], int(os.path.isdir(sys.prefix + '/conda-meta')), "
    "int(sys.prefix != sys.base_prefix))";

std::optional<TPythonVersion> Describe(const std::string& folder) {
  std::string answer;
  RunWithOutput(folder + "python3", {"-I", "-c", SelfDescription}, "",
                [&](const std::string& text) { answer += text; });
  static const QRegularExpression form(R"(^(\d+) (\d+) (\d+) ([01]) ([01])$)", QRegularExpression::MultilineOption);
  const auto match = form.match(QString::fromStdString(answer));
  if (!match.hasMatch()) return std::nullopt;
  const auto word = [&](int number) { return match.captured(number).toStdString(); };
  const std::string series = word(1) + "." + word(2);
  return TPythonVersion{series, series + "." + word(3), folder, word(4) == "1", word(5) == "1"};
}

}  // namespace

std::vector<TPythonVersion> FindPythonDistributions() {
  QStringList folders;
  for (const QString& entry : qEnvironmentVariable("PATH").split(':'))
    if (QDir::isAbsolutePath(entry) && QDir(entry).exists("python3")) folders << QDir(entry).canonicalPath() + "/";
  folders.removeDuplicates();
  std::vector<TPythonVersion> distributions;
  for (const QString& folder : folders)
    if (const auto python = Describe(folder.toStdString())) distributions.push_back(*python);
  return distributions;
}

void RunPip(const TPythonVersion& python, const std::string& words,
            const std::function<void(const std::string& text)>& onOutput) {
  std::vector<std::string> arguments{"-m", "pip"};
  for (const QString& word : QProcess::splitCommand(QString::fromStdString(words)))
    arguments.push_back(word.toStdString());
  const ProcessResult result =
      RunWithOutput(python.InstallPath + "python3", arguments, QDir::homePath().toStdString(), onOutput);
  if (!result.started) onOutput(result.failure + "\n");
}

}  // namespace quorvel
