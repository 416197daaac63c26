#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/shell/mapcontrol/CheckList.h"
#include "viewer/shell/mapcontrol/Samples.h"
#include "viewer/shell/mapcontrol/SpecialSets.h"
#include "viewer/shell/mapcontrol/dialogs/SpecialStyleDialog.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"
#include "windows/Captions.h"

namespace quorvel {
namespace {

std::vector<CheckList::Line> ItemLines(const TSpeciallayerLegend& legend) {
  std::vector<CheckList::Line> lines;
  for (const TSpecialDefinitions& item : legend.Items()) {
    if (item.ItemType == itGroup)
      lines.push_back({.text = item.Name, .checked = item.Visible, .heading = true});
    else
      lines.push_back({IntText(item.ID) + "  " + item.Name, item.Visible, SpecialSample(item)});
  }
  return lines;
}

bool AddItem(TSpeciallayerLegend& legend) {
  const int index = legend.BearNewLegendItem();
  if (index < 0)
    throw std::runtime_error("The legend has no room for more than " + IntText(legend.NrItems) + " items.");
  const bool confirmed = TDlgSetSLDStyle::execute(legend.SpecialDefinitions[index]);
  if (!confirmed) --legend.NrItems;
  return confirmed;
}

// The commands for the selected item; they are enabled while there is one.
std::array<QAction*, 4> ItemCommands(MapEditor& editor, CheckList* list) {
  TSpeciallayerLegend& legend = editor.Map.Speciallayer.legend;
  const auto move = [&legend, list](int direction) {
    return [=, &legend] {
      const int target = list->Selected() + direction;
      if (target < 0 || target >= legend.NrItems) return false;
      legend.MoveItem(list->Selected(), direction);
      list->setCurrentRow(target);
      return true;
    };
  };
  const std::array commands{
      editor.ChangingIf(
          "bt_EditSLDItem", "Edit...", nullptr,
          [&legend, list] { return TDlgSetSLDStyle::execute(legend.SpecialDefinitions[list->Selected()]); }),
      editor.ChangingIf("bt_DeleteSLDItem", "Delete", nullptr,
                        [&legend, list] { return DeleteSpecialItem(legend, list->Selected()); }),
      editor.ChangingIf("bt_MoveSLDItemUp", "Move up", "arrow-up", move(-1)),
      editor.ChangingIf("bt_MoveSLDItemDown", "Move down", "arrow-down", move(1))};
  const auto enable = [=] {
    for (QAction* command : commands) command->setEnabled(list->Selected() >= 0);
  };
  QObject::connect(list, &QListWidget::itemSelectionChanged, &editor.Settings2D, enable);
  enable();
  return commands;
}

QWidget* MoreButton(MapEditor& editor) {
  TVistrelMap& map = editor.Map;
  const auto hideUnused = [&map] {
    if (!map.is3DMode) HideUnusedSpecials(map.Speciallayer);
    return !map.is3DMode;
  };
  return WithMenu(Button(Command("bt_more", "More...", nullptr, [] {})),
                  {editor.ChangingIf("mnHideUnused", "Hide unused items", nullptr, hideUnused),
                   editor.Changing("mnOrganizeGroups", "Organize items into groups...", nullptr,
                                   [&map] { map.Speciallayer.legend.GenerateGroups(); }),
                   editor.ChangingIf("mnAppendSLDX", "Append SLDX file...", nullptr,
                                     [&map] { return OpenSLDX(map.Speciallayer.legend, true); })});
}

QWidget* ItemsRollOut(MapEditor& editor) {
  TSpeciallayerLegend& legend = editor.Map.Speciallayer.legend;
  auto* list = new CheckList("cb_Specials", 9 * 20 + 4);
  auto* empty = Named("tx_nospecials", Note("There are no specials defined. Use \"Add..\" to  define new"));
  editor.Settings2D.BeforeFill.push_back([=, &legend] {
    list->Show(ItemLines(legend));
    empty->setVisible(legend.NrItems == 0);
  });
  const auto [edit, remove, up, down] = ItemCommands(editor, list);
  list->OnCheck = [&](int line, bool checked) {
    editor.Change([&] { legend.SpecialDefinitions[line].Visible = checked; });
  };
  list->OnDoubleClick = [edit = edit](int) { edit->trigger(); };
  auto* add = editor.ChangingIf("bt_NewSLDItem", "Add...", nullptr, [&legend, list] {
    if (!AddItem(legend)) return false;
    list->Show(ItemLines(legend));
    list->setCurrentRow(legend.NrItems - 1);  // which scrolls it into view
    return true;
  });
  return RollOut("Special definitions",
                 {{empty},
                  {list},
                  {Button(edit), Button(add), Button(remove), Spring(), IconButton(up), IconButton(down)},
                  {MoreButton(editor)}});
}

QWidget* SetsRollOut(MapEditor& editor) {
  TSpeciallayerLegend& legend = editor.Map.Speciallayer.legend;
  auto* defaults =
      editor.Changing("bt_quorvelSLD", "Quorvel Defaults...", "buildings", [&] { LoadDefaultSpecials(legend); });
  defaults->setToolTip("Load the standard Quorvel Special Definitions");
  auto* simulation = editor.ChangingIf("bt_SetSimSLDX", "", "box-seam", [&] { return LoadSimulationSpecials(legend); });
  simulation->setToolTip("Load simulation specific SLDX sets (if available)");
  editor.Settings2D.BeforeFill.push_back([simulation] {
    const QString name = SimSLDXName.empty() ? "(no simulation set)" : SimSLDXName.c_str();
    simulation->setText(name);
    simulation->setIconText(Literally(QFontMetrics(qApp->font()).elidedText(name, Qt::ElideMiddle, 200)));
  });
  const auto saving = [&](const char* name, const char* caption, void (*save)(TSpeciallayerLegend&)) {
    return Button(editor.ChangingIf(name, caption, nullptr, [&legend, save] {
      const std::string before = legend.spec_name;
      save(legend);
      return legend.spec_name != before;
    }));
  };
  return RollOut(
      "Special layer sets (SLDX)",
      {{"Set name:",
        editor.Settings2D.ShownPath("l_SLDSet", [&] { return FileNameOf(PathFromText(legend.spec_name)); })},
       {Button(defaults)},
       {Button(simulation)},
       {Button(editor.Changing("bt_NewSLD", "New", nullptr, [&] { NewSpecialSet(legend); })),
        Button(editor.ChangingIf("bt_OpenSLD", "Open...", nullptr, [&] { return OpenSLDX(legend, false); })),
        saving("btSaveSLDFile", "Save", SaveSpecialSet), saving("bt_SaveSLDas", "Save as...", SaveSpecialSetAs)}});
}

}  // namespace

Items SpecialPages(MapEditor& editor) {
  auto& title = editor.Settings2D.Text("e_spectitle", editor.Map.Speciallayer.legend.Title);
  return {
      SettingsPage("ts_Settingsspecial", "Special-Layer", {ItemsRollOut(editor), SetsRollOut(editor)}),
      SettingsPage("ts_SpeciallayerLegend", "Speciallayer Legend", {RollOut("Legend", {{"Legend Title:", title}})})};
}

}  // namespace quorvel
