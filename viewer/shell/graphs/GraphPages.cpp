#include <span>

#include "viewer/shell/graphs/GraphWindow.h"
#include "windows/Captions.h"

namespace quorvel {

QWidget* TfrmVistrelview::DataFilesPage() {
  const auto line = [this](int slot, const char* switchName, const char* caption, const char* openName) {
    fileSwitches_[slot] = Action(switchName, caption, nullptr, [=, this] { tool_.ShowInSheet(slot); });
    fileSwitches_[slot]->setCheckable(true);
    const std::string& path = tool_.graph.dataFiles[slot];
    const Setting<std::string> shown([&path] { return path.empty() ? "<none>" : path; }, [](std::string) {});
    auto* box = form_.Text(slot == 0 ? "datafile1" : "datafile2", shown).As<QLineEdit>();
    box->setReadOnly(true);
    return Row({Button(fileSwitches_[slot]), box,
                Button(Action(openName, "Open...", "folder2-open", [=, this] { tool_.OpenDataFile(slot); }))});
  };
  QWidget* page =
      Stack({line(0, "sb_activefile1", "File 1:", "btopenfile1"), line(1, "sb_activefile2", "File 2:", "btopenfile2"),
             sheet_, WithRole("note", form_.Shown("filetype", [this] { return tool_.FileTypeText(); }))});
  OneOf({fileSwitches_[0], fileSwitches_[1]});
  return page;
}

QWidget* TfrmVistrelview::DataSelectionPage() {
  Graph& graph = tool_.graph;
  variables_->setResizeMode(QListView::Adjust);
  connect(variables_, &QListWidget::currentRowChanged, &form_, [this](int row) {
    tool_.selectedVariable = row + 1;
    Refresh();
  });
  connect(variables_, &QListWidget::itemChanged, &form_, [this](QListWidgetItem* item) {
    tool_.graph.series[variables_->row(item)].selected = item->checkState() == Qt::Checked;
  });
  const auto independent = [&](int n, const char* name) -> Items {
    independentLists_[n] = form_.Choice(name, {"<None>"}, graph.independentVariables[n]).Updates().As<QComboBox>();
    const auto caption = [&graph, n] {
      return (graph.independentAxis == Graph::X ? "X" : "Y") + std::to_string(n + 1) + " axis";
    };
    Item label = form_.Shown(n == 0 ? "independentAxis1" : "independentAxis2", caption);
    label.isText = true;
    return {label, independentLists_[n]};
  };
  QWidget* axes = Group(
      "Independent variable",
      {{"Independent axis:", form_.Radios("rg_indepaxis", {"X", "Y"}, graph.independentAxis, Qt::Horizontal).Updates()},
       independent(0, "independentVariable1"),
       independent(1, "independentVariable2"),
       {form_.Check("dateTimeAxis", "is date/time axis", graph.dateTimeAxis).Updates(),
        form_.Check("optimiseLabels", "optimise labels", graph.optimiseDateLabels).Updates()}});
  return Split(Qt::Horizontal, {variables_, Column({axes, seriesSettings_ = SeriesSettings()})});
}

QWidget* TfrmVistrelview::SeriesSettings() {
  const auto number = [this](auto member) {
    return Setting<int>([=, this] { return tool_.Series().*member; },
                        [=, this](int value) { tool_.Series().*member = value; });
  };
  const auto flag = [this](bool tSeriesSettings::*member) {
    return Setting<bool>([=, this] { return tool_.Series().*member; },
                         [=, this](bool value) { tool_.Series().*member = value; });
  };
  const Setting<int> skip([this] { return tool_.Series().skipCount; },
                          [this](int count) { tool_.SetThinning(count, tool_.Series().pointInterval); });
  const Setting<int> interval([this] { return tool_.Series().pointInterval; },
                              [this](int count) { tool_.SetThinning(tool_.Series().skipCount, count); });
  const auto title = [this] {
    return "Settings for " + (tool_.HasVariable() ? tool_.graph.table.names[tool_.selectedVariable - 1] : "");
  };
  using Series = tSeriesSettings;
  valueAxisButtons_ = form_.Toggles("valueAxis", {"X1", "X2"}, number(&Series::secondValueAxis)).Updates().control;
  independentAxisButtons_ =
      form_.Toggles("independentAxis", {"Y1", "Y2"}, number(&Series::secondIndependentAxis)).Updates().control;
  thinningEdits_ = {form_.Spin("skipCount", skip, 0, 0).Updates().As<QSpinBox>(),
                    form_.Spin("pointInterval", interval, 0, 0).Updates().As<QSpinBox>()};
  findInterval_ = Action("bt_findinterval", "find interval", nullptr, [this] { tool_.FindInterval(); });
  const auto hasFile2 = [this] { return !tool_.graph.dataFiles[1].empty(); };
  return Column(
      {WithRole("group", form_.Shown("seriesTitle", title)),
       Lines({{"Value axis:", valueAxisButtons_},
              {"Drawn against:", independentAxisButtons_},
              {"Style:", form_.Choice("lineStyle", ToQStrings(SeriesStyles), number(&Series::lineStyle)).Updates()},
              {"Smoothing:",
               form_.Choice("smoothMode", ToQStrings(SmoothingModes), number(&Series::smoothMode)).Updates()},
              {"Skip data", thinningEdits_[0]},
              {"Interval", thinningEdits_[1]},
              {Spring(), Button(findInterval_),
               Button(Action("bt_alldata", "use for all data", nullptr, [this] { tool_.UseThinningForAll(); }))},
              {"Source:", form_.Toggle("fromFile1", "File 1", flag(&Series::fromFile1)).Updates(),
               form_.Toggle("fromFile2", "File 2", flag(&Series::fromFile2)).Updates().EnabledIf(hasFile2)},
              {form_.Check("hiddenInSheet", "Hide variable", flag(&Series::hiddenInSheet)).Updates(), Spring(),
               Button(Action("bt_renameSeries", "Rename", "pencil", [this] { tool_.RenameVariable(); }))}})});
}

QWidget* TfrmVistrelview::GlobalOptionsPage() {
  Graph& graph = tool_.graph;
  const Setting<int> style([&graph] { return graph.globalStyle - 1; }, [&graph](int n) { graph.globalStyle = n + 1; });
  const QStringList positions{"<no key>",       "left - top", "left - bottom", "right - top",
                              "right - bottom", "below",      "outside"};
  QAction* extract =
      Action("bt_writeback", "Extract variable to file", "box-arrow-right", [this] { tool_.ExtractVariableToFile(); });
  return Column(
      {Group("Lines",
             {{"Global style:", form_.Choice("globalStyle", ToQStrings(SeriesStyles).mid(1, 6), style).Updates()}}),
       Group("Legend", {{"Position:", form_.Choice("legendPosition", positions, graph.legendPosition).Updates()},
                        {"Title:", form_.Text("legendTitle", graph.legendTitle).Updates()},
                        {form_.Check("legendFrame", "Show frame", graph.legendFrame).Updates()}}),
       Group("Borders", {{form_.Check("borderBottom", "Bottom", graph.borders[0]).Updates(),
                          form_.Check("borderLeft", "Left", graph.borders[1]).Updates(),
                          form_.Check("borderTop", "Top", graph.borders[2]).Updates(),
                          form_.Check("borderRight", "Right", graph.borders[3]).Updates()}}),
       Group("Thinned-out copy",
             {{Note("Writes the rows that the selected variable's skip and interval leave.")}, {Button(extract)}})});
}

QWidget* TfrmVistrelview::AxisPage() {
  const auto group = [this](Graph::Axis which, const std::string& caption) {
    GraphAxis& axis = tool_.graph.axes[which];
    const auto name = [&](const char* start) { return start + caption; };
    const auto byHand = [&axis] { return !axis.autoscale; };
    const auto limit = [&](const char* start, std::string label, float& value) -> Items {
      Item text = form_.Shown("", [=] { return label; }).VisibleIf(byHand);
      text.isText = true;
      return {text, form_.Real(name(start).c_str(), value, 2).Updates().VisibleIf(byHand)};
    };
    return Group(caption.c_str(),
                 {{"Title:", form_.Text(name("title").c_str(), axis.title).Updates()},
                  {"Type:", form_.Choice(name("type").c_str(), {"linear", "log (10)", "log (2)"}, axis.type).Updates()},
                  {form_.Check(name("zeroAxis").c_str(), "Show zero axis", axis.showZeroAxis).Updates()},
                  {form_.Check(name("cb_autoscale").c_str(), "Autoscale", axis.autoscale).Updates()},
                  limit("minimum", "Minimum:", axis.minimum),
                  limit("maximum", "Maximum:", axis.maximum)});
  };
  return Column({Split(Qt::Horizontal, {group(Graph::X1, "X1"), group(Graph::Y1, "Y1")}),
                 Split(Qt::Horizontal, {group(Graph::X2, "X2"), group(Graph::Y2, "Y2")})});
}

QWidget* TfrmVistrelview::GraphicsFilePage() {
  const QStringList formats = ToQStrings(GraphFormats, &GraphFormat::entry);
  const Setting<int> format([this] { return tool_.format; }, [this](int position) { tool_.SetFormat(position); });
  QAction* browse = Action("bt_selgraphfile", "Browse...", "folder2-open", [this] { tool_.ChooseGraphicsFile(); });
  QAction* generate = Action("bt_makeGraphicsfile", "Generate graphics file from MyScript", "file-earmark-image",
                             [this] { tool_.MakeGraphicsFile(); });
  return Column({Lines({{"Output file:", form_.Text("outputName", tool_.outputName).Updates(), IconButton(browse)},
                        {"Format:", form_.Choice("cbGraphmode", formats, format).Updates()},
                        {"Colors:", form_.Choice("colour", {"Monochrome", "Color"}, tool_.colour).Updates()},
                        {Note("A file name without a folder is written beside data file 1.")},
                        {Button(generate)}})});
}

QWidget* TfrmVistrelview::LibraryPage() {
  auto* description = Named("scriptDescription", Note(""));
  connect(categories_, &QComboBox::currentIndexChanged, &form_, [this] { cb_scriptcategoriesChange(); });
  connect(scriptNames_, &QListWidget::itemSelectionChanged, &form_, [=, this] {
    const auto name = SelectedScript();
    const auto* entry = name ? tool_.library.Find(*name) : nullptr;
    description->setText(entry ? entry->description.c_str() : "");
  });
  categories_->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
  newCategory_ = form_.TextChoice("scriptCategory", {}, newScript_.category).Updates().As<QComboBox>();
  const auto take = [this](bool replace) { return [=, this] { tool_.TakeFromLibrary(SelectedScript(), replace); }; };
  QAction* reload = Action("bt_reload_Scriptlib", "Reload", "arrow-clockwise", [this] {
    tool_.library.Collect_Scriptfiles();
    ShowCategories();
  });
  QAction* save = Action("bt_savescript", "Save", "save", [this] {
    if (tool_.library.Save(newScript_, tool_.MyScriptLines())) ShowCategories();
  });
  return Stack({Row({categories_, IconButton(reload)}), scriptNames_, description,
                Row({Button(Action("bt_addLib2Myscript", "Add to MyScript", "plus", take(false))),
                     Button(Action("bt_newMyscript", "New MyScript", "file-earmark", take(true)))}),
                Group("Keep MyScript in the library",
                      {{"Name:", form_.Text("scriptName", newScript_.name).Updates()},
                       {"Category:", newCategory_},
                       {"Description:", form_.Text("newDescription", newScript_.description).Updates()},
                       {Spring(), Button(save)}})});
}

}  // namespace quorvel
