#include "viewer/shell/tools/FrondelDialog.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/shell/tools/PETClasses.h"
#include "windows/Form.h"
#include "windows/charts/Chart.h"

namespace quorvel {

namespace {

constexpr int ShareTableWidth = 270;

// With the number that it has in the chart.
std::string ClassName(int n) { return IntText(n) + "  " + std::string(Trim(PETClassNames[n])); }

void WriteBack() {
  WritePETClassesToSpecials(*GlobalMap, lcData);
  ExtractConnection.SpecialsAreClasses = true;
  MapChanged = true;
  MainWindow().Redrawmap();
  MainWindow().UpdateMapGUIElements();
  MainWindow().SetStatus("The special layer holds the classes. Its definition file PETClasses.sldx shows them.",
                         wmShowHint);
}

class FrondelDialog : public Dialog {
 public:
  FrondelDialog() : Dialog("TfrmFrondel", "Frondel Tool") {
    meResults->setLineWrapMode(QPlainTextEdit::NoWrap);
    WithRole("code", meResults);
    QAction* copy = Command("btCopyMemo", "Copy Text", "clipboard", [this] { CopyText(); });
    tsRun = Tabs("tsRun", {{"Define Classes", Padded(ClassesPage())},
                           {"Class Distribution", Padded(DistributionPage())},
                           {"Results (Text)", Padded(Stack({meResults, Row({Button(copy)})}))}});
    QAction* writeBack = Command("btWriteBackMap", "Write classification back to map", "map", WriteBack);
    SetContent({Sources(), tsRun}, {.ok = {"btOk", "OK"}, .cancel = NoButton, .left = {Button(writeBack)}}, {760, 640});
    form_.Fill();
  }

 private:
  QWidget* Sources() {
    const TDatalayer& layer = GlobalMap->Datalayer;
    QAction* compare = Command("btFrondelCompare", "Run Frondel (Scenario Comparison)", "play", [this] {
      results_ = {AnalysePETClasses(*GlobalMap, lcHelper1), AnalysePETClasses(*GlobalMap, lcHelper2)};
      Report(ComparisonReport(results_[0], results_[1]));
    });
    compare->setEnabled(!layer.HelperData1.Name.empty());
    QAction* single = Command("btFrondelSingle", "Run Frondel (Single Scenario)", "play", [this] {
      results_ = {AnalysePETClasses(*GlobalMap, lcData)};
      const TMapLayout& layout = GlobalMap->Maplayout;
      Report(SingleScenarioReport(results_[0], layout.ExpandTextMacros(layout.Maintitle.caption)));
    });
    const auto file = [this](const char* name, const tHelperData& data) -> Item {
      return form_.ShownPath(name, [&data] { return FileNameOf(data.Name); });
    };
    return Column(
        {Group("Available Data (Single Scenario):",
               {{form_.ShownPath("l_SingleScenario", [&layer] { return layer.Legend.Title; }), Button(single)}}),
         Group("Available Data (Comparison):",
               {{Grid({{"Data Source Reference Situation:", file("l_referenceSource", layer.HelperData1)},
                       {"Data Source Scenario Situation:", file("l_ScenarioSource", layer.HelperData2)}})},
                {Spring(), Button(compare)}})});
  }

  static QWidget* ClassesPage() {
    std::vector<Items> lines{
        {WithRole("note", "Class"), WithRole("note", "Weight"), WithRole("note", "PET below (°C)")}};
    for (int n = 0; n < PETClassCount; ++n) {
      lines.push_back({ClassName(n), FixedText(PETClassWeights[n], 2)});
      if (n < PETClassCount - 1)
        lines.back().push_back(Label(("e_class" + IntText(n)).c_str(), FixedText(PETClassBounds[n + 1], 2).c_str()));
    }
    return Grid(lines);
  }

  QWidget* DistributionPage() {
    const auto share = [this](const std::string& name, std::size_t column, int n) -> Item {
      return form_.Shown((name + IntText(n)).c_str(), [=, this] {
        return column < results_.size() ? FixedText(results_[column].percentages[n], 2) + "%" : "";
      });
    };
    std::vector<Items> lines{{"", WithRole("note", "Reference"), WithRole("note", "Scenario")}};
    for (int n = 0; n < PETClassCount; ++n)
      lines.push_back({ClassName(n), share("l_percSQClass", 0, n), share("l_percScenClass", 1, n)});
    QWidget* shares = Grid(lines);
    shares->setMinimumWidth(ShareTableWidth);
    return Row({shares, chart_});
  }

  ChartContent Distribution() const {
    ChartContent chart{.bottom = {"from \"Very Cold\" (0) to \"Very Hot\" (8)"}, .left = {"%", 0}};
    for (const TPETClassStatistics& result : results_) {
      const bool reference = chart.series.empty();
      ChartSeries series{reference ? ChartSeries::Bars : ChartSeries::Line, reference ? "Reference" : "Scenario"};
      for (int n = 0; n < PETClassCount; ++n) series.points.push_back({double(n), result.percentages[n]});
      chart.series.push_back(series);
    }
    if (results_.size() > 1) chart.legend = ChartContent::LegendBelow;
    return chart;
  }

  void Report(const std::vector<std::string>& lines) {
    meResults->clear();
    for (const std::string& line : lines) meResults->appendPlainText(QString::fromStdString(line));
    meResults->moveCursor(QTextCursor::Start);
    chart_->Show(Distribution());
    form_.Fill();
    if (tsRun->currentIndex() == 0) tsRun->setCurrentIndex(1);
  }

  void CopyText() {
    if (!meResults->textCursor().hasSelection()) meResults->selectAll();
    meResults->copy();
  }

  std::vector<TPETClassStatistics> results_;  // a single scenario, or reference and scenario
  Form form_;
  QTabWidget* tsRun;
  QPlainTextEdit* meResults = TextView("meResults");
  Chart* chart_ = new Chart;
};

}  // namespace

void TfrmFrondel::Execute() { FrondelDialog().Run(); }

}  // namespace quorvel
