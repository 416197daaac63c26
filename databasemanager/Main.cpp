#include "databasemanager/shell/MainForm.h"
#include "databasemanager/shell/SingleInstance.h"
#include "windows/Program.h"

int main(int argc, char** argv) {
  using namespace quorvel;
  return RunWindowProgram(argc, argv, {"Armarium", "database"}, [] {
    SingleInstance instance;
    if (!instance.IsFirst()) return 0;
    TMainform window(GetWorkspace());
    instance.OnSecondStart = [&] { window.ComeToFront(); };
    window.show();
    return QApplication::exec();
  });
}
