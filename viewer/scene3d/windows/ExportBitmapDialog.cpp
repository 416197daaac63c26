#include "viewer/scene3d/windows/ExportBitmapDialog.h"

#include "common/system/Paths.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {

TDlgExport3DBMPOptions::TDlgExport3DBMPOptions() : Dialog("TDlgExport3DBMPOptions", "Export 3D View to Bitmap") {
  pbPreview->setFixedSize(420, 260);
  pbPreview->setAlignment(Qt::AlignCenter);
  const FilePrompt prompt{FilePrompt::Save, "Select Output file", "Bitmap (*.BMP)", ".BMP"};
  SetContent({pbPreview, Group("Export Name", {{"Filename:", form_.FileName("e_Filename", options_.filename, prompt)}}),
              Group("Export Dimensions", {{"Image width (px):", form_.Whole("e_width", options_.width)},
                                          {"Image height (px):", form_.Whole("e_height", options_.height)}})},
             {.ok = "Export..."});
  OnAccept = [this] {
    Export();
    return true;
  };
}

bool TDlgExport3DBMPOptions::Execute() {
  options_.filename = PathInFolder(MapsDir, WithExtension(MapFileName, ".BMP"));
  form_.Fill();
  ShowPreview(View3DImage);
  return Run();
}

void TDlgExport3DBMPOptions::ShowPreview(const QImage& picture) {
  if (picture.isNull()) return;
  pbPreview->setPixmap(QPixmap::fromImage(picture.scaled(pbPreview->size(), Qt::KeepAspectRatio)));
  pbPreview->repaint();
}

void TDlgExport3DBMPOptions::Export() {
  form_.Store();
  if (options_.filename.empty()) throw std::runtime_error("Please enter a file name.");
  tExport3DBMPOptions options = options_;
  options.filename = PathInFolder(MapsDir, options.filename);
  options.Preview = [this](const QImage& growing) { ShowPreview(growing); };
  {
    const BusyStatus busy("Composing Renderings...");
    Render3DToBitmap(options);
  }
  User().Tell(Severity::Information, "Rendering saved to file " + options.filename);
}

}  // namespace quorvel
