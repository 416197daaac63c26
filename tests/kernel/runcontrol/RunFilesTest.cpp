#include <gmock/gmock.h>

#include <filesystem>

#include "common/system/Host.h"
#include "kernel/runcontrol/Events.h"
#include "kernel/runcontrol/reports/LogPage.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

namespace fs = std::filesystem;

// An installation of its own for what a run reads and writes in it.
class Installation : public testing::Test {
 protected:
  Installation() { SetProgramFile(root / "win64/Quorvel4"); }
  ~Installation() override { SetProgramFile(program); }

  TemporaryFolder root;
  const std::string program = ProgramFile();
};

TEST_F(Installation, PageOfARun) {
  CreateHtmlLog("RUN1");  // without a workbench there is no page
  EXPECT_FALSE(fs::exists(root / "sys.workbench"));

  fs::create_directories(root / "sys.workbench");
  fs::create_directories(root / "sys.basedata/html_elements/templates");
  root.Write("sys.basedata/html_elements/templates/header.html", "<h1>\r\nRun");
  root.Write("sys.basedata/html_elements/templates/basefiles.html", "<ul>\n");
  CreateHtmlLog("RUN1");
  EXPECT_EQ(root.Read("sys.workbench/RUN1/RUN1.logfile.html"), "<h1>\r\nRun\r\n<ul>\r\n");
  EXPECT_TRUE(fs::is_empty(root / "sys.workbench/RUN1/img"));
}

TEST_F(Installation, Events) {
  tQuorScheduler scheduler;
  scheduler.loadFromFile();
  EXPECT_TRUE(fs::is_directory(root / "sys.events"));
  EXPECT_TRUE(scheduler.fQuorEventList.empty());

  fs::create_directories(root / "sys.events/folder");
  root.Write("sys.events/b.txt", "\r\nOther");
  root.Write("sys.events/a", "first\nIrrigateSoilProfile\nLOAM\n100\n50\n0\n");
  scheduler.loadFromFile();
  ASSERT_EQ(scheduler.fQuorEventList.size(), 2);
  EXPECT_EQ(scheduler.fQuorEventList[0]->fParams[1], "IrrigateSoilProfile");

  tQuorEvent& event = *scheduler.fQuorEventList[1];
  event.fTime = MakeDateTime(2018, 7, 1, 12);
  scheduler.scheduleEvents(event.fTime - std::chrono::seconds(60));
  EXPECT_FALSE(event.fExecuted);
  scheduler.scheduleEvents(event.fTime - std::chrono::seconds(59));
  EXPECT_TRUE(event.fExecuted);
  scheduler.removeFromList(&event);
  EXPECT_EQ(scheduler.fQuorEventList.size(), 1);
}

}  // namespace
}  // namespace quorvel
