#include "viewer/results/explorer/MapExplorer.h"

#include "common/system/Paths.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/PleaseWait.h"
#include "viewer/base/ViewerGlobals.h"
#include "windows/Theme.h"

namespace quorvel {

namespace {

constexpr int HighestFileMap = 160;  // pixels; more days scroll

QIcon Swatch(TColor colour) {
  QPixmap swatch(16, 5);
  swatch.fill(ToQColor(colour));
  return Untinted(swatch);
}

}  // namespace

TDlgMapExplorer::TDlgMapExplorer(QWidget* owner) : ToolWindow("TDlgMapExplorer", "Map Explorer", owner) {
  QWidget* choices = Column({ElementGroup(), RangeGroup()});
  choices->setFixedWidth(fileMap_->width() + 24);
  QSplitter* results = Growing(Split(Qt::Vertical, {chart_, SheetGroup()}));
  results->setSizes({400, 260});
  SetContent({Row({choices, results})}, {NoButton, NoButton}, {1120, 720});

  form_.OnUpdate = [this] {
    form_.Store();
    RefreshDisplay();
  };
  fileMap_->OnChange = [this] { RefreshDisplay(); };
  connect(clVariables, &QListWidget::currentRowChanged, &form_, [this] { form_.Fill(); });
  connect(clVariables, &QListWidget::itemChanged, &form_, [this](QListWidgetItem* item) {
    exploration_.dataSheet.VariableSeries[clVariables->row(item)].Show = item->checkState() == Qt::Checked;
    clVariables->setCurrentItem(item);
    RefreshDisplay();
  });
}

QWidget* TDlgMapExplorer::ElementGroup() {
  const Exploration& shown = exploration_;
  return Group("Map Explorer",
               {{form_.Shown("l_caption1", [&] { return shown.ElementHeading(); }),
                 form_.Shown("l_MapCoords", [&] { return shown.Coordinates(); })},
                {WithRole("note", form_.Shown("L_elementtype", [&] { return shown.ElementType(); }))},
                {Row({"Data View Name:", form_.Text("e_DataViewname", exploration_.dataSheet.Name).Updates()})}});
}

Setting<int> TDlgMapExplorer::AxisOfChosenVariable() {
  const auto chosen = [this] { return clVariables->currentRow(); };
  return {[=, this] { return chosen() >= 0 && exploration_.plotOptions[chosen()].rightXAxis; },
          [=, this](int right) {
            if (chosen() >= 0) exploration_.plotOptions[chosen()].rightXAxis = right;
          }};
}

QWidget* TDlgMapExplorer::RangeGroup() {
  const Exploration& shown = exploration_;
  fileMap_->StartSeriesLabel = ElidedLabel("l_SeriesFrom");
  fileMap_->EndSeriesLabel = ElidedLabel("l_SeriesTo");
  clVariables->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
  const auto time = [&] { return shown.Header().simdate + "  " + shown.Header().simtime; };
  return Group("Set data range",
               {{WithRole("note", form_.ShownPath("l_basefolder", [&] { return shown.Folder(); }))},
                {Row({"Data displayed in map: ", form_.Shown("l_timedisplayed", time)})},
                {Grid({{"Time Series:", fileMap_->StartSeriesLabel}, {"", fileMap_->EndSeriesLabel}})},
                {Widening(days_)},
                {Note("For a chart, set a time series with the right mouse button and tick variables.")},
                {"Select Variables:"},
                {clVariables},
                {form_.Toggles("", {{"btLeftAxis", "Left Axis"}, {"btRightAxis", "Right Axis"}}, AxisOfChosenVariable())
                     .Updates()
                     .EnabledIf([this] { return clVariables->currentRow() >= 0; }),
                 Spring(),
                 IconButton(Command("btSelectPalette", "Select palette...", "palette", [this] { SelectPalette(); }))}});
}

QWidget* TDlgMapExplorer::SheetGroup() {
  const Setting<int> onlySelected([this] { return !exploration_.showAll; },
                                  [this](int only) { exploration_.showAll = !only; });
  return Group(
      "Spread Sheet",
      {{Row({"Show Variables:",
             form_.Toggles("", {{"btShowAllvar", "All"}, {"btShowSelectedVar", "Selected"}}, onlySelected).Updates(),
             Spring(), Button(Command("btExport", "Export Sheets...", "table", [this] { exploration_.Export(); }))})},
       {datavars_grid}});
}

bool TDlgMapExplorer::Collect(GridElement picked) {
  const BusyStatus busy("Launching grid explorer...");
  const bool fromB = ExtractConnection.UsedExtractOptions.SourceIsFileB;
  TfrmPleaseWait waiting;
  waiting.Execute("Collecting data...", "Extracting data of simulation files",
                  "Base: " + FileNameOf(fromB ? ExtractConnection.FilenameB : ExtractConnection.FilenameA));
  return exploration_.Open(picked);
}

void TDlgMapExplorer::startup(int i, int j, int k, int kind) {
  if (!Exploration::LinkIsAlive() || !Collect({i, j, k, kind})) return;
  FillVariableList();
  RefreshDisplay();
  Show();
}

void TDlgMapExplorer::SelectPalette() {
  const auto chosen = MainWindow().ChoosePalette(exploration_.palette.name);
  if (!chosen) return;
  exploration_.palette.ReadPalettefromXFile(*chosen);
  FillVariableList();
  RefreshDisplay();
}

void TDlgMapExplorer::FillVariableList() {
  const QSignalBlocker quiet(clVariables);
  clVariables->clear();
  for (int v = 0; const tVariableSeries& variable : exploration_.dataSheet.VariableSeries) {
    auto* item = new QListWidgetItem(Swatch(exploration_.ColourOf(v++)), QString::fromStdString(variable.CaptionVar),
                                     clVariables);
    item->setCheckState(variable.Show ? Qt::Checked : Qt::Unchecked);
  }
}

void TDlgMapExplorer::RefreshDisplay() {
  exploration_.FollowFileMap();
  fileMap_->PlotFilemap();
  days_->setFixedHeight(std::min(fileMap_->height(), HighestFileMap));
  datavars_grid->Show(exploration_.FillDataGrid());
  chart_->Show(exploration_.FillChart());
  form_.Fill();
}

}  // namespace quorvel
