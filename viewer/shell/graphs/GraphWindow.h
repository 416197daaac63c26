#pragma once

#include "viewer/shell/graphs/GraphSheet.h"
#include "viewer/shell/graphs/GraphTool.h"
#include "windows/Dialog.h"
#include "windows/Form.h"

namespace quorvel {

// Line charts of receptor series, inflow profiles and any other table of columns, drawn by gnuplot.
class TfrmVistrelview : public ToolWindow {
 public:
  explicit TfrmVistrelview(QWidget* owner = nullptr);
  ~TfrmVistrelview() override { delete sheet_; }  // before the tool that it reads

 private:
  QWidget* DataFilesPage();
  QWidget* DataSelectionPage();
  QWidget* SeriesSettings();
  QWidget* GlobalOptionsPage();
  QWidget* AxisPage();
  QWidget* GraphicsFilePage();
  QWidget* LibraryPage();

  // A command after which the window shows the tool's state, however it has ended.
  QAction* Action(const char* name, const char* caption, const char* icon, std::function<void()> work);

  void Refresh();
  void FillVariableLists();
  void ShowAxisCaptions();
  void showPNG();
  void ShowCategories();
  void cb_scriptcategoriesChange();
  std::optional<std::string> SelectedScript() const;

  GraphTool tool_;
  ScriptLibrary::Entry newScript_{.name = "MyScript", .category = "", .description = "<Description of script>"};
  Form form_;

  QLabel* picture_ = Label("picture");
  GraphSheet* sheet_ = new GraphSheet(tool_);
  QListWidget* variables_ = Named("clb_varlist", new QListWidget);
  std::array<QAction*, 2> fileSwitches_{};
  std::array<QComboBox*, 2> independentLists_{};
  std::array<QSpinBox*, 2> thinningEdits_{};
  QWidget *valueAxisButtons_ = nullptr, *independentAxisButtons_ = nullptr, *seriesSettings_ = nullptr;
  QAction* findInterval_ = nullptr;
  QComboBox* categories_ = Named("cb_scriptcategories", new QComboBox);
  QComboBox* newCategory_ = nullptr;
  QListWidget* scriptNames_ = Named("lb_scriptnames", new QListWidget);
};

}  // namespace quorvel
