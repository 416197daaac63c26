#include "viewer/shell/manager/storyboard/StoryboardWindow.h"

namespace quorvel {

TfrmStoryboard::TfrmStoryboard(QWidget* owner) : ToolWindow("TfrmStoryboard", "Storyboard", owner) {
  l_basefolder->setText("<No base folder>");
  SetContent({Stack({WithRole("heading", "VISTREL Storyboard"),
                     Lines({{"Base Folder: ", l_basefolder}, {"Storyboard", l_nrmaps}}), lbmaps})},
             {NoButton, {"AdvGlowButton1", "Close"}}, {520, 420});
}

void TfrmStoryboard::ShowStoryBoardData(const tStoryboard& storyboard) {
  l_basefolder->setText(QString::fromStdString(storyboard.basefolder));
  lbmaps->clear();
  for (const tStoryboardItem& item : storyboard.items) lbmaps->addItem(QString::fromStdString(item.Filename));
  if (storyboard.items.empty()) lbmaps->addItem("<No maps stored in Storyboard>");
  l_nrmaps->setText(storyboard.items.empty() ? "<No Maps>" : QString::number(storyboard.items.size()) + " Map(s)");
}

}  // namespace quorvel
