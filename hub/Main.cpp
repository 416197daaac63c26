#include "hub/StartBarWindow.h"
#include "windows/Program.h"

int main(int argc, char** argv) {
  using namespace quorvel;
  return RunWindowProgram(argc, argv, {"Quorvel Hubstead", "grid"}, [] {
    TfrmStartBar bar;
    bar.show();
    if (QApplication::arguments().value(1).isEmpty()) QTimer::singleShot(0, &bar, [&] { bar.CheckForUpdate(true); });
    return QApplication::exec();
  });
}
