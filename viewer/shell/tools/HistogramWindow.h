#pragma once

#include "viewer/shell/tools/Histogram.h"
#include "windows/Form.h"
#include "windows/tables/SheetView.h"

namespace quorvel {

// The window of the histogram.
class TfrmHistogram : public ToolWindow {
 public:
  explicit TfrmHistogram(QWidget* owner = nullptr);

  void BuildLayerHistogram(LayerCode code);

 private:
  QWidget* SettingsPage();
  QWidget* SetControls(int set);
  QWidget* StructurePage();
  QAction* Action(const char* name, const char* caption, const char* icon, std::function<void()> work);
  void DrawData();
  void CopyToClipboard();

  Histogram histogram_;
  Form form_;
  Chart* chart_ = Named("Chart", new Chart);
  SheetView* grid_ = Named("DataGrid", new SheetView);
};

}  // namespace quorvel
