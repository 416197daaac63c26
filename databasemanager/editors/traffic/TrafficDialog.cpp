#include "databasemanager/editors/traffic/TrafficDialog.h"

#include "databasemanager/views/Resources.h"
#include "windows/Captions.h"
#include "windows/Keyboard.h"

namespace quorvel {

namespace {

using enum TrafficToolbox::Vehicle;

struct Generator {
  const char *name, *caption, *heading, *explanation, *prompt;
};

constexpr Generator DlgGenerateNO{"TDlgGenerateNO", "Generate NO/NO2 data", "Generate NO and NO2 data",
                                  "If emission factors are only given as NOx mix, this tool helps to split the "
                                  "emission into a NO and primary NO2 component.",
                                  "Fraction of primary NO2 in the NOx value:"};
constexpr Generator DlgGeneratePMFraction{"TDlgGeneratePMFraction", "Generate PM 2.5 fraction data",
                                          "Generate PM 2.5 Fraction data",
                                          "If emission factors are only given as PM10, this tool helps to calculate "
                                          "the emission of PM 2.5 as a fraction of the PM10 data.",
                                          "Amount of PM 2.5 in PM 10 value:"};

bool AskFraction(const Generator& generator, double& fraction) {
  Form form;
  const Items content{Stack({WithRole("heading", generator.heading), Note(generator.explanation),
                             Row({generator.prompt, form.RealSpin("edFraction", fraction, 0, 1, 2, 0.05)})})};
  return form.RunDialog(generator.name, generator.caption, content, DialogButtons{.ok = "Generate data"});
}

template <class Widget>
Widget* High(int pixels, Widget* widget) {
  widget->setFixedHeight(pixels);
  widget->setSizePolicy(widget->sizePolicy().horizontalPolicy(), QSizePolicy::Fixed);
  return widget;
}

std::vector<std::string> HourLabels() {
  std::vector<std::string> labels;
  for (int hour = 0; hour < TrafficToolbox::Hours; ++hour) labels.push_back(TrafficToolbox::HourLabel(hour));
  return labels;
}

// Column 0 of a table holds the heads of its rows.
void ShowCells(NumberTable& table, const auto& rows) {
  for (int row = 0; row < std::ssize(rows); ++row)
    for (int column = 0; column < std::ssize(rows[row]); ++column) table.SetCell(row, column + 1, rows[row][column]);
}

void ReadCells(NumberTable& table, auto& rows) {
  for (int row = 0; row < std::ssize(rows); ++row)
    for (int column = 0; column < std::ssize(rows[row]); ++column) rows[row][column] = table.Cell(row, column + 1);
}

}  // namespace

bool TDlgTrafficEmission::execute(TrafficToolbox& toolbox, tSource& source) {
  toolbox.Open(source);
  TDlgTrafficEmission dialog(toolbox, source);
  const bool stored = dialog.Run();
  dialog.ReadControls();  // the mix and the factors stay for the next source, also after "Cancel"
  return stored;
}

TDlgTrafficEmission::TDlgTrafficEmission(TrafficToolbox& toolbox, tSource& source)
    : Dialog("TDlgTrafficEmission", "Traffic Toolbox"), toolbox_(toolbox), source_(source) {
  QSplitter* stacks = Growing(Split(Qt::Horizontal, {Page({Distribution(), Composition()}),
                                                     Page({EmissionFactors(), EmissionProfile(), AdditionalData()})}));
  SetContent({stacks}, {}, {1390, 830});
  stacks->setSizes({600, 770});
  OnAccept = [this] {
    ReadControls();
    toolbox_.Store(source_);
    return true;
  };
  Refresh();
}

QWidget* TDlgTrafficEmission::Distribution() {
  const QStringList streets = ToQStrings(TrafficToolbox::StreetTypes);
  const auto update = [this] { toolbox_.UpdateDistribution(); };
  traffic_->setFixedWidth(190);
  traffic_->verticalHeader()->hide();
  traffic_->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
  return RollOut("Distribution of Traffic Flow",
                 {{"Type of street segment: ",
                   form_.Choice("cbStreetType", streets, toolbox_.StreetType).Then([this, update] { Work(update); })},
                  {"Daily Traffic Value DTV (Veh/24h):", form_.Text("edDTV", toolbox_.DTV)},
                  {"Number of lanes in this street segment: ", form_.Text("edLanes", toolbox_.Lanes)},
                  {ToolButton("btUpdateDistribution", "Update distribution", "arrow-repeat", update)},
                  {High(250, trafficChart_), High(250, traffic_)}});
}

QWidget* TDlgTrafficEmission::Composition() {
  const auto share = [this](const char* name, TrafficToolbox::Vehicle vehicle) {
    QWidget* field = form_.Text(name, toolbox_.Shares[vehicle]).As<QWidget>();
    field->setFixedWidth(64);
    return field;
  };
  QWidget* shares = Grid({{"PC (Passenger cars):", cars_},
                          {"LDV (Light Duty Vehicles/ Transporter): ", share("edLDV", LDV)},
                          {"HDV (Heavy Duty Vehicles):", share("edHDV", HDV)},
                          {"Urban Bus (Public Transport):", share("edBus", Bus)},
                          {"Coaches: ", share("edCoach", Coach)},
                          {"MC (Motocycles): ", share("edMC", MC)}});
  QWidget* update =
      ToolButton("btUpdateComposition", "Update", "arrow-repeat", [this] { toolbox_.UpdateComposition(); });
  return RollOut("Traffic Composition", {{Row({"Contribution of Vehicle Category to overall traffic in percent"})},
                                         {Stack({shares, update}), High(230, mixChart_)}});
}

QWidget* TDlgTrafficEmission::EmissionFactors() {
  factors_->SetHeads({"", "PC", "LDV", "HDV", "Bus", "Coach", "MC"}, {"User", "PM10", "PM2.5", "NOx", "NO", "NO2"});
  const auto generateNO = [this] {
    if (AskFraction(DlgGenerateNO, toolbox_.NO2Fraction)) toolbox_.GenerateNO();
  };
  const auto generatePM = [this] {
    if (AskFraction(DlgGeneratePMFraction, toolbox_.PM25Fraction)) toolbox_.GeneratePMFraction();
  };
  return RollOut("Basic Emission Factors",
                 {{Row({"Emission Factors for the given traffic scenario per vehicle class"})},
                  {WithRole("note", "(Data given for one vehicle in [g] per [km])")},
                  {High(172, factors_)},
                  {ToolButton("btGenerateNO", "Generate NO/NO2 Data...", "magic", generateNO),
                   ToolButton("btGeneratePM", "Set PM 2.5 Fraction...", "magic", generatePM)}});
}

// The heads of the columns are check boxes, and so stand above the table.
QWidget* TDlgTrafficEmission::EmissionProfile() {
  std::vector<std::string> columns{"Hour"};
  Items heads{"Hour"};
  for (int column = 0; const char* head : TrafficToolbox::ColumnHeads) {
    columns.push_back(head);
    heads.push_back(form_.Check("", head, toolbox_.Calculated[column++]));
  }
  profile_->SetHeads(columns, HourLabels());
  profile_->horizontalHeader()->hide();
  for (const Item& head : heads) head.widget->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
  QWidget* headRow = Grid({heads});
  headRow->layout()->setSpacing(0);
  headRow->layout()->setContentsMargins(4, 0, profile_->verticalScrollBar()->sizeHint().width(), 4);

  auto* swatch = new QLabel;
  swatch->setPixmap(ColourPatch(source_.Color(), {16, 16}));
  return RollOut(
      "Hourly Emission Profile",
      {{swatch, WithRole("strong", Label("lSource", source_.Caption().c_str()))},
       {Row({"Hourly Emission Data per lane:", WithRole("note", "All values in [µg/(m*s)] for a Line Source")})},
       {Column({headRow, High(170, profile_)})},
       {ToolButton("btCalculate", "Calculate emission profile", "calculator", [this] { toolbox_.Calculate(); }),
        ToolButton("btExport", "Export Data...", "box-arrow-up-right", [this] { toolbox_.Export(source_); })}});
}

QWidget* TDlgTrafficEmission::AdditionalData() {
  QWidget* copy = ToolButton("btCopyToRemark", "Copy Traffic data to remark", "clipboard-plus",
                             [this] { toolbox_.CopyTrafficToRemark(); });
  return RollOut("Additional Data", {{Row({"Remark:", Spring(), copy})},
                                     {High(64, form_.Memo("memoRemark", toolbox_.Remark).As<QWidget>())}});
}

QWidget* TDlgTrafficEmission::ToolButton(const char* name, const char* caption, const char* icon,
                                         std::function<void()> work) {
  return Button(Command(name, caption, icon, [this, work] { Work(work); }));
}

void TDlgTrafficEmission::Work(const std::function<void()>& work) {
  ReadControls();
  work();
  Refresh();
}

// Enter in a field is not "OK": that would store a profile which is not yet calculated from the field.
void TDlgTrafficEmission::keyPressEvent(QKeyEvent* event) {
  if (!IsEnter(*event)) Dialog::keyPressEvent(event);
}

void TDlgTrafficEmission::ReadControls() {
  form_.Store();
  ReadCells(*factors_, toolbox_.Factors);
  ReadCells(*profile_, toolbox_.Profile);
}

void TDlgTrafficEmission::Refresh() {
  form_.Fill();
  ShowCells(*factors_, toolbox_.Factors);
  ShowCells(*profile_, toolbox_.Profile);
  cars_->setText(toolbox_.Shares[PC].c_str());
  WithRole(toolbox_.MixIsValid() ? "strong" : "error", cars_);

  ChartSeries bars{ChartSeries::Bars};
  Sheet table{"", {{"Hour", "q (Veh/h)"}}};
  for (int hour = 0; const int vehicles : toolbox_.HourlyTraffic()) {
    bars.points.push_back({1.0 * hour, 1.0 * vehicles});
    table.rows.push_back({TrafficToolbox::HourLabel(hour++), vehicles});
  }
  trafficChart_->Show(
      {.title = "Traffic Distribution ", .series = {bars}, .bottom = {"Hour"}, .left = {"Vehicles/hr"}});
  traffic_->Show(table);

  ChartSeries pie{ChartSeries::Pie};
  for (int vehicle = 0; const char* slice : {"Cars", "LDV", "HDV", "Urban Bus", "Coach", "Motorcycle"})
    pie.points.push_back({0, toolbox_.Mix()[vehicle++], slice});
  mixChart_->Show({.series = {pie}, .legend = ChartContent::LegendRight});
}

}  // namespace quorvel
