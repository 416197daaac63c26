#pragma once

#include <gmock/gmock.h>

#include "common/system/Host.h"
#include "tests/viewer/base/ViewerHome.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/shell/graphs/GraphTool.h"

namespace quorvel {

inline constexpr const char* NoOutput = "Seems that GNUPlot has not produced an output ?!";

// An installation of its own, with a receptor's series of two levels at five times.
class Graphs : public testing::Test {
 protected:
  Graphs() {
    SetProgramFile(home / "win64/Vistrel4");
    CreateFolder(home / "win64");
    std::string text =
        "# Receptor: Yard\r\n# Date Time  min\tz(m)      T(\xB0"
        "C) q_r\r\n";
    for (int time = 1; time <= 5; ++time)
      for (const int z : {1, 3})
        text += "01.07.2025 11." + std::to_string(time) + "0.00   " + std::to_string(10 * time) + " " +
                std::to_string(z) + " " + std::to_string(20 + time + z) + " 9 \r\n";
    series = home.Write("ATM Yard.1dt", text);
  }
  ~Graphs() override { SetProgramFile(program); }

  static void Open(GraphTool& tool, const std::string& path, int slot = 0) {
    const ScriptedUser user({path});
    tool.OpenDataFile(slot);
  }

  const std::string program = ProgramFile();
  ViewerHome home;
  std::string series;
};

}  // namespace quorvel
