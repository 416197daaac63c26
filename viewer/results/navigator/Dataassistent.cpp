#include "viewer/results/navigator/Dataassistent.h"

#include "common/text/Numbers.h"
#include "common/workspace/OnlineSettings.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/files/ExtractProgress.h"
#include "viewer/results/navigator/NavigatorTexts.h"
#include "windows/Captions.h"
#include "windows/Theme.h"
#include "windows/WebPages.h"

namespace quorvel {

namespace {

constexpr int WidthWithFileMap = 340;

std::string Letter(FileSetID set) { return set == SetA ? "A" : "B"; }

}  // namespace

TDataassistent::TDataassistent(DataNavigator& navigator)
    : navigator_(navigator),
      fileMap_(new TDatafilemapGraphics(navigator.fileMap)),
      l_message(ElidedLabel("l_message")),
      pbDataAssi(Named("pbDataAssi", new QProgressBar)) {
  setObjectName("TDataassistent");
  setWindowTitle("DataNavigator");
  setMinimumWidth(WidthWithFileMap);
  pbDataAssi->setTextVisible(false);
  navigator.options.originAtTop = GlobalMap && GlobalMap->Maplayout.OriginAtTop;

  const auto on = [this](NavigatorPage one, NavigatorPage other) {
    return [=, this] { return navigator_.Page() == one || navigator_.Page() == other; };
  };
  auto* layout = new QVBoxLayout(this);
  layout->setContentsMargins({});
  layout->setSpacing(0);
  layout->addWidget(Padded(PageButtons()));
  layout->addWidget(
      Page({ShownIf(on(PageFilesA, PageFilesB), FilesPage()), ShownIf(on(Page2D, Page3D), VariablesPage()),
            ShownIf(on(Page2D, Page2D), Column({CutPage(), RunPage(false)})),
            ShownIf(on(Page3D, Page3D), RunPage(true)), ShownIf(on(PageOptions, PageOptions), OptionsPage())}),
      1);
  QWidget* progress = Padded(Row({WithRole("note", l_message), pbDataAssi}));
  progress->layout()->setContentsMargins(progress->layout()->contentsMargins().left(), 0, 0, 0);
  layout->addWidget(progress);

  form_.OnUpdate = [this] {
    form_.Store();
    Refresh();
  };
  navigator.OnChange = [this] { Refresh(); };
  ExtractProgressDisplay = [this](const std::string& text, std::optional<int> percent) { ShowProgress(text, percent); };
  ShowExtractStatus("");
  Refresh();
}

TDataassistent::~TDataassistent() {
  navigator_.OnChange = [] {};
  ExtractProgressDisplay = nullptr;
}

QSize TDataassistent::sizeHint() const { return {WidthWithFileMap, 600}; }

QWidget* TDataassistent::ShownIf(std::function<bool()> condition, Item item) {
  refreshSteps_.push_back([=] { item.widget->setVisible(condition()); });
  return item.widget;
}

QWidget* TDataassistent::Titled(std::function<std::string()> title, QWidget* rollOut) {
  auto* head = rollOut->findChild<QToolButton*>({}, Qt::FindDirectChildrenOnly);
  refreshSteps_.push_back([=] { head->setText(QString::fromStdString(title())); });
  return rollOut;
}

QWidget* TDataassistent::PageButtons() {
  const auto page = [this](NavigatorPage shown, const char* name, const char* caption, const char* icon) {
    return Switch(name, caption, icon, [=, this](bool) { navigator_.ShowPage(shown); });
  };
  pageButtons_ = {page(PageFilesA, "btShowFilesA", "File Set A", nullptr), page(Page2D, "btShow2D", "2D Map", "map"),
                  page(Page3D, "btShow3D", "3D Map", "box"), page(PageOptions, "btShowOptions", "Options", "sliders"),
                  page(PageFilesB, "btShowFilesB", "File Set B", nullptr)};
  OneOf(pageButtons_);
  const auto wide = [this](NavigatorPage shown) {
    QToolButton* button = Button(pageButtons_[shown]);
    button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);  // the sets get their icons later
    return Widening(button);
  };
  QAction* help = Command("btHelpFile", "Help on the output files", "question-circle", [this] { ShowHelp(); });
  return Stack({Row({wide(PageFilesA), wide(PageFilesB), IconButton(help)}),
                Row({wide(Page2D), wide(Page3D), wide(PageOptions)})});
}

QWidget* TDataassistent::FilesPage() {
  const auto set = [this]() -> const FileSet& { return navigator_.sets[navigator_.SetInView()]; };
  const auto withLetter = [this](std::string text) {
    return [=, this] { return text + Letter(navigator_.SetInView()); };
  };
  fileMap_->Selectionlabel = ElidedLabel("l_datafileInfo");
  fileMap_->OnDoubleClick = [this](TtimeSlice slice) { Attempt([&] { navigator_.StepTo(slice); }); };
  QAction* select = Command("selectpool", "Select file...", "folder2-open", [this] { navigator_.SelectFile(); });

  return Column(
      {Titled(withLetter("Select Main Data File "),
              RollOut("", {{Button(select)},
                           {Note("Select a new data file or double-click\nin the File Map to load a file. ")}})),
       Titled(withLetter(" Data File "),
              RollOut("", {{form_.ShownPath("L_maindatafile", [=] { return FileText(set(), "(none)"); })},
                           {form_.Shown("L_datasizeMain", [=] { return GridText(set()); })},
                           {form_.Shown("l_datatype", [=] { return ContentText(set().Header().fileContent); })
                                .VisibleIf([=] { return set().file.IsLoaded(); })}})),
       Titled(withLetter("File map Set "),
              RollOut("", {{WithRole("note", form_.ShownPath("l_basefolder", [=] { return set().series.rootfolder; }))},
                           {fileMap_->Selectionlabel},
                           {WithRole("note",
                                     form_.Shown("l_actionDblClick", [this] { return DoubleClickText(navigator_); }))},
                           {fileMap_}}))});
}

Form::Field& TDataassistent::VariableChoice(const char* name, int& variable, const std::vector<std::string>& entries) {
  Form::Field& field = form_.Choice(name, {}, variable).Updates().EnabledIf([&entries] { return entries.size() > 1; });
  field.As<QComboBox>()->setMaxVisibleItems(20);
  variableBoxes_.push_back({field.As<QComboBox>(), entries});
  return field;
}

QWidget* TDataassistent::VariablesPage() {
  VariableAssignment& variables = navigator_.variables;
  const VariableLists& lists = navigator_.lists;
  NavigatorOptions& options = navigator_.options;
  const auto in3D = [this] { return navigator_.Page() == Page3D; };
  const Setting<int> source([this] { return navigator_.SourceID(); },
                            [this](int set) { navigator_.SelectSource(static_cast<FileSetID>(set)); });
  Form::Field& sources =
      form_.Toggles("", {{"btSelectSetA", "File Set A"}, {"btSelectSetB", "File Set B"}}, source).Updates();
  refreshSteps_.push_back([this, setB = sources.control->findChild<QWidget*>("btSelectSetB")] {
    setB->setEnabled(navigator_.SetsAreComparable());
  });

  Form::Field& keepSpecials =
      form_.Toggle("btDontCompareSpecials", "", options.extract.DontCompareSpecials)
          .Updates()
          .Hint("Do not substract (compare) special layer data when working in \"Compare..\" mode");
  keepSpecials.As<QToolButton>()->setIcon(Icon("lock"));
  const auto hasRotation = [this] { return navigator_.sets[SetA].Header().ModelRotation != MissingValue; };

  QWidget* layers = Grid(
      {{"Data:", VariableChoice("cbData", variables.data, lists.plain)},
       {form_.Shown("l_contour", [=] { return in3D() ? "Iso-3D:" : "Contour:"; }),
        VariableChoice("cbContour", variables.contour, lists.plain)},
       {form_.Shown("l_symbolOrFacades", [=] { return in3D() ? "Facades:" : "Symbol:"; }),
        Row({VariableChoice("cbSymbol", variables.symbol, lists.plain).VisibleIf(std::not_fn(in3D)),
             VariableChoice("cbFacades", variables.facade, lists.facade).VisibleIf(in3D)})},
       {"Vector:", Row({"X", VariableChoice("cbVectorX", variables.vectorX, lists.plain)})},
       {"", Row({"Y", VariableChoice("cbVectorY", variables.vectorY, lists.plain)})},
       {"", Row({"Z", VariableChoice("cbVectorZ", variables.vectorZ, lists.plain)})},
       {"Special:", Row({VariableChoice("cbSpecial", variables.special, lists.special), keepSpecials})},
       {"Arrows:", form_.Check("cbImportRotation", "Import model ration", options.importRotation)
                       .Updates()
                       .EnabledIf(hasRotation)},
       {"", form_.Choice("cbSecondaryArrow", {"<nothing>", "Wind direction ", "Sun azimuth"}, options.secondaryArrow)
                .Updates()}});
  return RollOut("Assign Map Layers and Elements", {{sources}, {layers}});
}

QWidget* TDataassistent::CutPage() {
  const Setting<int> level([this] { return navigator_.CutLevel(); },
                           [this](int typed) { navigator_.cutLevel = typed; });
  const auto hasTerrain = [this] { return navigator_.sets[SetA].file.HasTerrain; };
  cutTypes_ =
      form_.Toggles("", {{"sb_xy", "X-Y"}, {"sb_xz", "X-Z"}, {"sb_yz", "Y-Z"}}, navigator_.cutPlane).Updates().control;
  se_cut = form_.Spin("se_cut", level, 0, 0).Updates().As<QSpinBox>();
  const auto name = [this] { return std::array{"k=", "j=", "i="}[navigator_.cutPlane]; };
  const auto meters = [this] {
    return navigator_.CanExtract() ? "=" + FixedText(navigator_.CutHeight(), 4) + " meter" : "";
  };

  return RollOut(
      "Define Type and Position of View Plane",
      {{cutTypes_},
       {Row({form_.Shown("L_cutname", name), se_cut, form_.Shown("l_metercut", meters)})},
       {Row({"Handle topography:",
             form_
                 .Toggles("", {{"btFlatCut", "Flat cut"}, {"btFollowTerrain", "Follow terrain"}},
                          navigator_.options.extract.FollowTerrain)
                 .Updates()
                 .VisibleIf(hasTerrain),
             WithRole("note", ShownIf(std::not_fn(hasTerrain), Label("l_noTerrain", "(No topography in file)")))})}});
}

QWidget* TDataassistent::RunPage(bool is3D) {
  const auto run = [=, this](bool compare) {
    return [=, this] { is3D ? navigator_.Create3D(compare) : navigator_.Create2D(compare); };
  };
  QAction* extract = Command(is3D ? "bt_create3D" : "bt_create2D", "", "box-arrow-in-left", run(false));
  QAction* compare = Command(is3D ? "bt_compare3D" : "bt_compare2D", "", "plus-slash-minus", run(true));
  QAction* swap = Command(is3D ? "btSwapRefObs3D" : "btSwapRefObs2D", "Ref <>Obs", "arrow-left-right", [this] {
    navigator_.options.extract.Compare_inverted ^= true;
    Refresh();
  });
  const std::string kind = is3D ? "3D" : "2D";
  refreshSteps_.push_back([=, this] {
    const QString what = QString::fromStdString(kind) + (navigator_.sets[SetA].HoldsFacades() ? " Facade..." : "...");
    for (const auto& [command, verb] : {std::pair(extract, "Extract "), std::pair(compare, "Compare ")}) {
      command->setText(verb + what);
      command->setIconText(verb + what);
    }
    extract->setEnabled(navigator_.CanExtract() && (!is3D || navigator_.HasLayers()));
    compare->setEnabled(navigator_.SetsAreComparable());
  });

  const auto comparable = [this] { return navigator_.SetsAreComparable(); };
  const auto compared = [this](const char* name, bool reference) {
    return WithRole("note", form_.ShownPath(name, [=, this] { return ComparedFileText(navigator_, reference); }));
  };
  const auto task = [=, this] { return "Extract Set " + Letter(navigator_.SourceID()) + " to " + kind + " map"; };
  const auto source = [this] { return FileText(navigator_.Source(), "(No data file selected)"); };
  return RollOut(
      is3D ? "Generate 3D Map (Main Data)" : "Generate 2D map",
      {{form_.Shown(is3D ? "l_extract3D" : "l_extract2D", task)},
       {WithRole("note", form_.ShownPath(is3D ? "l_source3D" : "l_source2D", source))},
       {Button(extract)},
       {form_.Shown(is3D ? "l_compare3D" : "l_compare2D",
                    [this] { return ComparisonText(navigator_.options.extract); })},
       {Button(compare), ShownIf(comparable, Button(swap))},
       {WithRole("note",
                 form_.Shown(is3D ? "l_differ3D" : "l_differ2D", [this] { return WhyNotComparable(navigator_); })
                     .VisibleIf([this] { return !WhyNotComparable(navigator_).empty(); }))},
       {ShownIf(comparable, Grid({{"Ref:", compared(is3D ? "l_reference3D" : "l_reference2D", true)},
                                  {"Obs:", compared(is3D ? "l_observation3D" : "l_observation2D", false)}}))}});
}

QWidget* TDataassistent::OptionsPage() {
  NavigatorOptions& options = navigator_.options;
  TExtractOptions& extract = options.extract;
  const auto check = [this](const char* name, const char* caption, bool& option) -> Items {
    return {form_.Check(name, caption, option).Updates()};
  };
  QAction* macros = Command("btQickhelp", "?", nullptr, [] { MainWindow().ShowQuickLookup(); });
  return Column(
      {RollOut("General Extract Options",
               {check("slQuorvelDefaults", "Use Quorvel defaults for variable selection", options.useDefaultVariables),
                check("slConvertToC", "Convert K to °C when extracting", extract.ConvertToC),
                check("slConvertToF", "Convert °C to F when extracting", extract.ConvertToF),
                check("slOriginAtTop", "Set map co-ordinate origin to top-left", options.originAtTop),
                check("slResetViewPort", "Reset map window after extracting", extract.ResetViewPort),
                check("slBirdEye", "Enable \"Bird eye\" extration mode for xy cuts", extract.BirdEyeMode),
                check("slStoreLink", "Store extract information for Live! connection", options.storeLink)}),
       RollOut("Generate Names and Labels",
               {{Row({"Display cut level in 2D maps in:",
                      form_.Toggle("btLevelInGrids", "Grids", options.labelInGrids).Updates(),
                      form_.Toggle("btLevelInMeter", "Meter", options.labelInMeter).Updates()})},
                check("slVariableNames", "Copy variables names to map", extract.useVarnames),
                check("slSimulationTitle", "Copy simulation title to map", extract.UseSimtitle),
                {form_.Check("slAddPrefix", "Add prefix before title", options.addPrefix).Updates(),
                 form_.Text("e_preambleTitle", options.prefix).Updates(), Button(macros)}}),
       RollOut(
           "Data Comparison Options",
           {{"Define Compare Mode"},
            {form_
                 .Radios(
                     "rgCompareMode",
                     {"Absolute Change\n(Observation- Reference)", "Percental Change\n[(Observ./Reference)-1)*100]"},
                     extract.Compare_percent)
                 .Updates()},
            {"Percental change: Ignore values lower than ", form_.Text("e_percLimit", options.percentLimit).Updates()},
            {"Define Compare Order"},
            {form_.Radios("rgCompareOrder", {"Reference is Set B ", "Reference is Set A"}, extract.Compare_inverted)
                 .Updates()}})});
}

void TDataassistent::Refresh() {
  FillVariableBoxes();
  UpdateButtons();
  for (const auto& step : refreshSteps_) step();
  form_.Fill();
  fileMap_->PlotFilemap();
}

void TDataassistent::FillVariableBoxes() {
  for (const auto& [box, entries] : variableBoxes_) {
    const QStringList texts = ToQStrings(entries);
    QStringList present;
    for (int n = 0; n < box->count(); ++n) present << box->itemText(n);
    if (texts == present) continue;
    const QSignalBlocker quiet(box);
    box->clear();
    box->addItems(texts);
    box->view()->setMinimumWidth(box->view()->sizeHintForColumn(0) + 2 * box->iconSize().width());
  }
}

void TDataassistent::UpdateButtons() {
  const bool loadedA = navigator_.sets[SetA].file.IsLoaded(), loadedB = navigator_.sets[SetB].file.IsLoaded();
  pageButtons_[navigator_.Page()]->setChecked(true);
  pageButtons_[PageFilesA]->setIcon(loadedA ? Icon("check-circle") : QIcon());
  pageButtons_[PageFilesB]->setIcon(
      loadedB ? Icon(navigator_.SetsAreComparable() ? "check-circle" : "exclamation-triangle") : QIcon());
  pageButtons_[Page3D]->setEnabled(!loadedA || navigator_.HasLayers());

  cutTypes_->setEnabled(navigator_.CanExtract());
  for (const char* vertical : {"sb_xz", "sb_yz"})
    cutTypes_->findChild<QWidget*>(vertical)->setEnabled(navigator_.HasLayers());
  se_cut->setEnabled(navigator_.HasLayers());
  const QSignalBlocker quiet(se_cut);
  se_cut->setMaximum(navigator_.CutMaximum());
}

void TDataassistent::ShowProgress(const std::string& text, std::optional<int> percent) {
  pbDataAssi->setVisible(percent.has_value());
  pbDataAssi->setValue(percent.value_or(0));
  l_message->setText(QString::fromStdString(text));
  l_message->repaint();
}

void TDataassistent::ShowHelp() const {
  const std::string host = LoadOnlineSettings().helpHost;
  if (host.empty())
    OpenHelpPage(navigator_.HelpPage());  // which says that it can't
  else
    MainWindow().ShowWWW("http://" + host + "/" + navigator_.HelpPage());
}

}  // namespace quorvel
