#include "viewer/shell/mapcontrol/dialogs/PaletteDialog.h"

#include "viewer/map2d/palette/Palette.h"
#include "viewer/shell/mapcontrol/Samples.h"
#include "viewer/shell/mapcontrol/dialogs/AtMouse.h"
#include "windows/Theme.h"

namespace quorvel {
namespace {

constexpr QSize SampleSize(100, 20);
constexpr int LineHeight = 40;

// The folder is read each time, for the colour mixer may have saved a palette since.
void buildColorList(QListWidget& list, const std::string& folder, const std::string& actPalette) {
  TColorpalette inventory;
  inventory.CreateColorInventory(folder);
  for (const auto& [info, filename] : inventory.palettelist) {
    TColorpalette palette;
    if (!palette.ReadPalettefromXFile(filename)) continue;
    const QPixmap sample =
        CanvasSample(SampleSize, [&](Canvas& canvas) { palette.DrawSampleColorBar(canvas, clWhite, false); });
    auto* line = new QListWidgetItem(Untinted(sample), info.c_str(), &list);
    line->setData(Qt::UserRole, filename.c_str());
    line->setSizeHint({0, LineHeight});
    if (list.count() == 1 || filename == actPalette) list.setCurrentItem(line);
  }
  if (list.count() == 0) list.addItem("No palette found");
}

}  // namespace

std::string TdlgSelectPalette::execute(const std::string& folder, const std::string& actPalette) {
  auto* list = Named("lb_palettelist", new QListWidget);
  list->setIconSize(SampleSize);
  list->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  buildColorList(*list, folder, actPalette);
  Dialog dialog("TdlgSelectPalette", "Select palette");
  dialog.SetContent({WithRole("heading", "Select color palette"), list}, {.ok = "Select"}, {440, 520});
  QObject::connect(list, &QListWidget::itemDoubleClicked, &dialog, &QDialog::accept);
  PlaceAtMouse(dialog, 10, 0.5);
  if (!dialog.Run() || !list->currentItem()) return "";
  return list->currentItem()->data(Qt::UserRole).toString().toStdString();
}

}  // namespace quorvel
