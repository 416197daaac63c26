#include "viewer/results/export/ExportData.h"

#include "viewer/results/export/LayerWorkbook.h"
#include "windows/Captions.h"
#include "windows/Form.h"
#include "windows/tables/SheetView.h"

namespace quorvel {

namespace {

class ExportDialog : public Dialog {
 public:
  explicit ExportDialog(LayerWorkbook& workbook) : Dialog("TdlgExportData", "Export Data"), workbook_(workbook) {
    tabs_->setExpanding(false);
    tabs_->setDrawBase(false);
    connect(tabs_, &QTabBar::currentChanged, &form_, [this](int sheet) {
      workbook_.active = sheet;
      Refresh();
    });
    SetContent({LayerGroup(), ExportGroup(), tabs_, expvars_grid}, {.ok = NoButton, .cancel = "Close"}, {820, 640});
    Refresh();
  }

 private:
  QWidget* LayerGroup() {
    constexpr std::array names{"cbExpData", "cbExpSpecial", "cbExpVectx", "cbExpVecty", "cbExpContour", "cbExpSymbol"};
    Items boxes;
    for (std::size_t n = 0; n < names.size(); ++n)
      boxes.push_back(form_.Check(names[n], ExportedLayerNames[n], workbook_.layers[n]).Updates().Then([this] {
        workbook_.FillLayerSheet();
        Refresh();
      }));
    return Group("Select data", {boxes});
  }

  QWidget* ExportGroup() {
    const Setting<std::string> name([this] { return workbook_.sheets.back().name; },
                                    [this](const std::string& text) { workbook_.sheets.back().name = text; });
    return Group("Export Data",
                 {{Row({"Data Set:", form_.Text("e_dataname", name).Updates().Then([this] { ShowTabs(); })})},
                  {Button(Command("btExport", "Export Sheet(s) to file...", "table", [this] { workbook_.Export(); })),
                   form_.Check("cbActiveSheetOnly", "Only active sheet", workbook_.activeSheetOnly).Updates(), Spring(),
                   Button(btDeleteSheet)}});
  }

  void ShowTabs() {
    const QSignalBlocker quiet(tabs_);
    const int count = static_cast<int>(workbook_.sheets.size());
    while (tabs_->count() > count) tabs_->removeTab(0);
    while (tabs_->count() < count) tabs_->addTab({});
    for (int n = 0; n < count; ++n) tabs_->setTabText(n, Literally(workbook_.sheets[n].name.c_str()));
    tabs_->setCurrentIndex(workbook_.active);
  }

  void Refresh() {
    ShowTabs();
    expvars_grid->Show(workbook_.sheets[workbook_.active]);
    btDeleteSheet->setEnabled(workbook_.sheets.size() > 1);
    form_.Fill();
  }

  LayerWorkbook& workbook_;
  Form form_;
  QTabBar* tabs_ = Named("sheets", new QTabBar);
  SheetView* expvars_grid = Named("expvars_grid", new SheetView);
  QAction* btDeleteSheet = Command("btDeleteSheet", "Delete sheet", "trash", [this] {
    workbook_.DeleteSheet();
    Refresh();
  });
};

}  // namespace

void TdlgExportData::Execute() {
  static LayerWorkbook workbook;
  workbook.AddSheet();
  ExportDialog(workbook).Run();
}

}  // namespace quorvel
