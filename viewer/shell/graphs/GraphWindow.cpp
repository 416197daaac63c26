#include "viewer/shell/graphs/GraphWindow.h"

#include "windows/Captions.h"

namespace quorvel {
namespace {

// Two captions of the same kind, such as "X1" and "X2".
void SetAxisCaptions(QWidget* buttons, const QString& axis) {
  for (int number = 1; auto* button : buttons->findChildren<QAbstractButton*>())
    button->setText(axis + QString::number(number++));
}

}  // namespace

TfrmVistrelview::TfrmVistrelview(QWidget* owner) : ToolWindow("TfrmVistrelview", "VISTREL Graph for GNUPlot", owner) {
  auto* generated = form_.Memo("generatedScript", tool_.generatedScript).As<QPlainTextEdit>();
  generated->setReadOnly(true);
  QTabWidget* pages =
      Tabs("pages", {{"Data file(s)", Padded(DataFilesPage())},
                     {"MyScript", Padded(WithRole("code", form_.Memo("myScript", tool_.myScript).Updates()))},
                     {"Generated Script", Padded(WithRole("code", generated))},
                     {"Data Selection", Padded(DataSelectionPage())},
                     {"Global Options", Padded(GlobalOptionsPage())},
                     {"Axis", Padded(AxisPage())},
                     {"Graphics File", Padded(GraphicsFilePage())},
                     {"Library", Padded(LibraryPage())}});
  const auto add = [this](ScriptExtent extent) { return [=, this] { tool_.AddToMyScript(extent); }; };
  const Items commands{
      Button(Action("PreviewPlot", "Preview Plot", "graph-up", [this] { tool_.PreviewPlot(); })),
      Button(Action("btPlotMyScript", "Preview MyScript", "play", [this] { tool_.PreviewMyScript(); })), Spring(),
      Button(Action("AddAsPlot", "Add entire section ", "file-earmark-plus", add(ScriptExtent::FullSettings))),
      Button(Action("AddCMDOnly", "Add only plot cmd", "plus", add(ScriptExtent::PlotCommand)))};
  picture_->setAlignment(Qt::AlignCenter);
  picture_->setScaledContents(true);
  picture_->setMinimumSize(400, 300);
  picture_->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
  QSplitter* halves = Growing(Split(Qt::Horizontal, {Stack({pages, Row(commands)}), WithRole("desk", picture_)}));
  halves->setStretchFactor(1, 1);
  SetContent({halves}, {NoButton, NoButton}, {1580, 622});
  halves->setSizes({766, 780});

  form_.OnUpdate = [this] {
    form_.Store();
    Refresh();
  };
  Attempt([this] { tool_.library.Collect_Scriptfiles(); });
  ShowCategories();
  Refresh();
  showPNG();
}

QAction* TfrmVistrelview::Action(const char* name, const char* caption, const char* icon, std::function<void()> work) {
  return Command(name, caption, icon, [=, this] {
    Attempt(work);
    Refresh();
    showPNG();
  });
}

void TfrmVistrelview::Refresh() {
  FillVariableLists();
  ShowAxisCaptions();
  fileSwitches_[1]->setEnabled(!tool_.graph.dataFiles[1].empty());
  fileSwitches_[tool_.sheetSlot]->setChecked(true);
  seriesSettings_->setEnabled(tool_.HasVariable());
  findInterval_->setEnabled(tool_.fileType == GraphFileType::TimeSeries);
  for (QSpinBox* edit : thinningEdits_) {
    const QSignalBlocker quiet(edit);
    const int rows = std::ssize(tool_.graph.table.rows);
    edit->setMaximum(std::max({rows - 1, tool_.Series().skipCount, tool_.Series().pointInterval}));
  }
  form_.Fill();
  sheet_->CopyDatasheet2Grid();
}

void TfrmVistrelview::FillVariableLists() {
  const QStringList names = ToQStrings(tool_.graph.table.names);
  for (QComboBox* list : independentLists_) {
    const QSignalBlocker quiet(list);
    const int chosen = list->currentIndex();
    list->clear();
    list->addItems(QStringList("<None>") + names);
    list->setCurrentIndex(chosen);
  }

  // The items are kept, for one of them may be under the user's hands.
  const QSignalBlocker quiet(variables_);
  while (variables_->count() > names.size()) delete variables_->item(variables_->count() - 1);
  while (variables_->count() < names.size()) variables_->addItem("");
  for (int n = 0; n < names.size(); ++n) {
    const tSeriesSettings& series = tool_.graph.series[n];
    variables_->item(n)->setText(series.hiddenInSheet ? "[" + names[n] + "]" : names[n]);
    variables_->item(n)->setCheckState(series.selected ? Qt::Checked : Qt::Unchecked);
  }
  variables_->setCurrentRow(tool_.selectedVariable - 1);
  variables_->setWrapping(tool_.fileType != GraphFileType::General);
}

void TfrmVistrelview::ShowAxisCaptions() {
  const bool x = tool_.graph.independentAxis == Graph::X;
  SetAxisCaptions(valueAxisButtons_, x ? "Y" : "X");
  SetAxisCaptions(independentAxisButtons_, x ? "X" : "Y");
}

void TfrmVistrelview::showPNG() {
  if (tool_.picture.empty()) return picture_->setText("The preview appears here.");
  picture_->setPixmap(QPixmap::fromImage(QImage::fromData(QByteArray::fromStdString(tool_.picture))));
}

void TfrmVistrelview::ShowCategories() {
  const QStringList names = ToQStrings(tool_.library.Categories());
  categories_->clear();
  categories_->addItems(QStringList(names.empty() ? "<No scripts found>" : "<All categories>") + names);
  categories_->setEnabled(!names.empty());
  newCategory_->clear();
  newCategory_->addItems(names);
  newCategory_->setCurrentText("");
}

void TfrmVistrelview::cb_scriptcategoriesChange() {
  const bool all = categories_->currentIndex() < 1;
  scriptNames_->clear();
  const auto category = all ? std::nullopt : std::optional(categories_->currentText().toStdString());
  scriptNames_->addItems(ToQStrings(tool_.library.Names(category)));
}

std::optional<std::string> TfrmVistrelview::SelectedScript() const {
  const auto selected = scriptNames_->selectedItems();
  return selected.empty() ? std::nullopt : std::optional(selected.last()->text().toStdString());
}

}  // namespace quorvel
