#include "kernel/runcontrol/WaitingThreads.h"
#include "kernel/window/KernelWindow.h"
#include "windows/Program.h"

int main(int argc, char** argv) {
  using namespace quorvel;
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  if (const auto job = Job::FromArguments(arguments)) {
    LetWaitingThreadsSleep(argv);
    return static_cast<int>(DoJob(*job));
  }
  return RunWindowProgram(argc, argv, {"Quorvel", "cpu"}, [&] {
    if (!KernelSession::OpenWorkspace(arguments)) return EXIT_FAILURE;
    Tgui window;
    window.show();
    window.Begin(arguments);
    return QApplication::exec();
  });
}
