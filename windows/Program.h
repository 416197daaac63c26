#pragma once

#include <functional>

namespace quorvel {

struct WindowProgram {
  const char* name;  // the title of its messages
  const char* icon;  // see Theme.h
};

// The whole of a window program's main: makes the application, the theme and the user port, sees to it that there is
// a workspace, then runs `work`, whose result is the exit code. An exception that reaches the event loop is shown and
// the program goes on; one that leaves `work` is shown and ends it with 1. Without a display it says so on standard
// error and ends with 1.
//   return RunWindowProgram(argc, argv, {"Vistrel4", "map"}, [] {
//     MainWindow window;
//     window.show();
//     return QApplication::exec();
//   });
int RunWindowProgram(int argc, char** argv, const WindowProgram& program, const std::function<int()>& work);

}  // namespace quorvel
