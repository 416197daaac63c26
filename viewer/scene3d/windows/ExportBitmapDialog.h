#pragma once

#include "viewer/scene3d/render/BitmapRender.h"
#include "windows/Form.h"

namespace quorvel {

// Asks for the size and the file of a picture of the 3D view, and shows it growing.
class TDlgExport3DBMPOptions : public Dialog {
 public:
  TDlgExport3DBMPOptions();

  bool Execute();  // true when the file has been written

 private:
  bool Export();  // false when an existing file shall stay
  void ShowPreview(const QImage& picture);

  static inline tExport3DBMPOptions options_;  // the size is kept from one export to the next
  Form form_;
  QLabel* pbPreview = Label("pbPreview");
};

QAction* ExportImageCommand(const char* name);  // opens the dialog

}  // namespace quorvel
