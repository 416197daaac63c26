#include "tests/common/TemporaryFolder.h"
#include "tests/windows/support/Controls.h"
#include "viewer/shell/manager/storyboard/StoryboardWindow.h"

namespace quorvel {
namespace {

TEST(Storyboard, MarksItsFolderAndKeepsItsMapsFromFolderToFolder) {
  const TemporaryFolder first, second;
  tStoryboard storyboard;
  TfrmStoryboard window;
  const auto shown = [&] {
    window.ShowStoryBoardData(storyboard);
    return Control<QLabel>(window, "l_nrmaps").text() + Control<QListWidget>(window, "lbmaps").item(0)->text();
  };
  EXPECT_THROW(storyboard.ReadData(first.Path()), std::runtime_error);
  storyboard.CreateNewStoryboard(first.Path());
  storyboard.AddMap("dropped.vsmx");
  storyboard.CreateNewStoryboard(second.Path());
  EXPECT_NE(second.Read("storyboard.stbx").find("STBX VISTREL Storyboardfile"), std::string::npos);
  EXPECT_EQ(shown(), "<No Maps><No maps stored in Storyboard>");

  storyboard.AddMap("a.vsmx");
  storyboard.ReadData(first.Path());
  storyboard.AddMap("b.vsmx");
  EXPECT_EQ(storyboard.basefolder, first.Path());
  EXPECT_EQ(shown(), "2 Map(s)a.vsmx");
}

}  // namespace
}  // namespace quorvel
