#include "tests/program/Installation.h"

#include <sys/wait.h>

#include <cstdlib>
#include <filesystem>

#include "tests/kernel/DatabaseFile.h"
#include "tests/kernel/KeyedText.h"

namespace quorvel {

namespace fs = std::filesystem;

void Kernel::SetUp() {
  for (const char* folder : {"win64", "sys.basedata", "sys.workbench", "ws/house"})
    fs::create_directories(root / folder);
  fs::copy(QUORVEL4, root / "win64/Quorvel4");
  fs::copy(ShippedDatabase(), root / "sys.basedata/database.qdb");
  root.Write("sys.basedata/workspace.infox",
             DataFile("workspacepointer", Element("current_workspace", Tag("absolute_path", root / "ws"))));
  root.Write("ws/house/project.infox", DataFile("project", Element("project_description", Tag("name", "House"))));
}

int Kernel::Run(const std::string& arguments, const std::string& input) {
  root.Write("input", input);
  const std::string command = "cd / && '" + (root / "win64/Quorvel4") + "' " + arguments + " <'" + (root / "input") +
                              "' >'" + (root / "log") + "' 2>&1";
  const int status = std::system(command.c_str());
  log = root.Read("log");
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

}  // namespace quorvel
