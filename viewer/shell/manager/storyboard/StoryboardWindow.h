#pragma once

#include "viewer/shell/manager/storyboard/Storyboard.h"
#include "windows/Dialog.h"

namespace quorvel {

// Lists the maps of a storyboard: beside its owner with Show, or modally with Run.
class TfrmStoryboard : public ToolWindow {
 public:
  explicit TfrmStoryboard(QWidget* owner = nullptr);

  void ShowStoryBoardData(const tStoryboard& storyboard);

 private:
  QLabel* l_basefolder = ElidedLabel("l_basefolder");
  QLabel* l_nrmaps = Label("l_nrmaps", "<0 maps>");
  QListWidget* lbmaps = Named("lbmaps", new QListWidget);
};

}  // namespace quorvel
