#include "viewer/shell/ribbon/MaskMenu.h"

#include "viewer/base/MainWindowPort.h"
#include "viewer/shell/tools/MaskTool.h"

namespace quorvel {

QToolButton* MaskOperationsButton() {
  using Tool = TdlgMaskTool;
  const auto redrawn = [](const char* name, const char* caption, std::function<void()> work) {
    return Command(name, caption, nullptr, [work] {
      work();
      MainWindow().Redrawmap();
    });
  };
  QToolButton* button = WithMenu(LargeButton(Command("btMaskOperations", "Operations...", "intersect", [] {})), {});
  QMenu* inMap =
      Menu(button, {redrawn("mn_ClearMask", "Clear Mask in Map", Tool::ClearMask),
                    Command("mn_SaveMask", "Save Mask in Map...", nullptr, [] { Tool::SaveMask(Tool::InMap); }),
                    redrawn("mn_LoadMask", "Load Mask to Map...", [] { Tool::LoadMask(Tool::InMap); }),
                    Command("mn_StoreMask", "Copy Mask to Memory", nullptr, Tool::StoreMask),
                    redrawn("mn_MergeWithMemory", "Merge with Mask in Memory", Tool::MergeWithMemory)});
  QMenu* inMemory =
      Menu(button, {Command("mn_ClearMaskinMemory", "Clear Mask in Memory", nullptr, Tool::ClearMaskinMemory),
                    Command("mn_SaveMemory", "Save Mask in Memory...", nullptr, [] { Tool::SaveMask(Tool::InMemory); }),
                    redrawn("mn_LoadMemory", "Load Mask to Memory...", [] { Tool::LoadMask(Tool::InMemory); }),
                    redrawn("mn_GetMaskfromMemory", "Copy Mask to Map", Tool::GetMaskfromMemory),
                    redrawn("mn_MergeMaskfromMemory", "Merge with Mask in Map", Tool::MergeMaskfromMemory)});
  button->menu()->addMenu(inMap)->setText("Mask in Map");
  button->menu()->addMenu(inMemory)->setText("Mask in Memory");
  return button;
}

}  // namespace quorvel
