#include "viewer/scene3d/windows/ExportBitmapDialog.h"

#include "common/system/Paths.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {

TDlgExport3DBMPOptions::TDlgExport3DBMPOptions() : Dialog("TDlgExport3DBMPOptions", "Export 3D View to Bitmap") {
  pbPreview->setFixedSize(560, 320);
  pbPreview->setAlignment(Qt::AlignCenter);
  const FilePrompt prompt{FilePrompt::Save, "Select Output file", "Bitmap (*.BMP)", ".BMP"};
  SetContent({Padded(pbPreview),
              Group("Export Name", {{"Filename:", form_.FileName("e_Filename", options_.filename, prompt)}}),
              Group("Export Dimensions", {{"Image width (px):", form_.Whole("e_width", options_.width)},
                                          {"Image height (px):", form_.Whole("e_height", options_.height)}})},
             {.ok = "Export..."});
  OnAccept = [this] { return Export(); };
}

bool TDlgExport3DBMPOptions::Execute() {
  options_.filename = PathInFolder(MapsDir, WithExtension(MapFileName, ".BMP"));
  form_.Fill();
  ShowPreview(View3DImage);
  return Run();
}

void TDlgExport3DBMPOptions::ShowPreview(const QImage& picture) {
  if (picture.isNull()) return;
  const QSize size = picture.size().scaled(pbPreview->size(), Qt::KeepAspectRatio).expandedTo({1, 1});
  const QImage sample = picture.scaled(3 * size);  // smoothing all of a huge picture after every tile takes too long
  pbPreview->setPixmap(QPixmap::fromImage(sample.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)));
  pbPreview->repaint();
}

bool TDlgExport3DBMPOptions::Export() {
  form_.Store();
  if (options_.filename.empty()) throw std::runtime_error("Please enter a file name.");
  tExport3DBMPOptions options = options_;
  options.filename = PathInFolder(MapsDir, options.filename);
  if (!MayReplace(options.filename)) return false;
  options.Preview = [this](const QImage& growing) { ShowPreview(growing); };
  {
    const BusyStatus busy("Composing Renderings...");
    Render3DToBitmap(options);
  }
  User().Tell(Severity::Information, "Rendering saved to file " + options.filename);
  return true;
}

QAction* ExportImageCommand(const char* name) {
  return Command(name, "Export HighRes Image", "camera", [] { TDlgExport3DBMPOptions().Execute(); });
}

}  // namespace quorvel
