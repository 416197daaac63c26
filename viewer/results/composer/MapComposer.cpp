#include "viewer/results/composer/MapComposer.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/document/VistrelMap.h"
#include "windows/Captions.h"

namespace quorvel {

namespace {

constexpr int MostCells = 10000;

}  // namespace

TMapComposer::TMapComposer(QWidget* owner) : ToolWindow("TMapComposer", "Map composer", owner) {
  composer_.originAtTop = GlobalMap->Maplayout.OriginAtTop;
  SetContent({PoolGroup(), VariablesGroup(), PlaceGroup(), ExtractGroup()},
             {.ok = NoButton, .cancel = {"b_closeAssistant", "Close"}});
  findChild<QWidget*>("b_closeAssistant")->setToolTip("Close DataNavigator (Settings remain unchanged)");
  form_.OnUpdate = [this] {
    form_.Store();
    Refresh();
  };
  Refresh();
}

QToolButton* TMapComposer::Action(const char* name, const char* caption, const char* icon, std::function<void()> work) {
  return Button(Command(name, caption, icon, [=, this] {
    form_.Store();
    work();
    Refresh();
  }));
}

QWidget* TMapComposer::PoolGroup() {
  PoolComposer& c = composer_;
  const auto size = [&c] {
    return c.HasPool() ? IntText(c.ii) + " x " + IntText(c.jj) + " x " + IntText(c.kk) + " grid points" : "";
  };
  return Lines(
      {{Action("selectpool", "Open Datapool (.QDI/.QDT)", "folder2-open", [&c] { c.SelectPool(); }),
        Action("bt_previous", "Previous", "chevron-left", [&c] { c.Step(-1); }),
        Action("bt_next", "Next", "chevron-right", [&c] { c.Step(1); }),
        Action("Reset_bt", "Reset", "arrow-counterclockwise", [&c] { c.Reset(); })},
       {form_.ShownPath("l_name", [&c] { return c.HasPool() ? FileNameOf(c.quorheader.InfoFilename) : "<no file>"; })},
       {form_.ShownPath("L_text", [&c] { return c.quorheader.Title; }), form_.Shown("l_datasize", size)},
       {form_.Check("cb_quorvel", "Use Quorvel defaults", c.useDefaults),
        form_.Check("cb_noReset", "No reset of selections after new file", c.keepAssignments)}});
}

QWidget* TMapComposer::VariablesGroup() {
  const Caption buttons[] = {{"bt_put2Data", "Data:"},        {"bt_put2Special", "Special:"},
                             {"bt_put2VectorX", "Vector x:"}, {"bt_put2VectorY", "Vector y:"},
                             {"bt_put2Vectorz", "Vector z:"}, {"bt_put2Iso", "Contour:"},
                             {"bt_put2symbol", "Symbol:"}};
  std::vector<Items> lines;
  for (int slot = 0; slot < PoolComposer::SlotCount; ++slot) {
    int& variable = composer_.assigned[slot];
    const auto assign = [this, &variable] {
      if (varlistbox->currentRow() >= 0) variable = varlistbox->currentRow();
    };
    QToolButton* button = Action(buttons[slot].name, buttons[slot].text, "arrow-right", assign);
    button->setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Fixed);  // all as wide as the widest
    lines.push_back({button, form_.ShownPath("", [this, &variable] { return composer_.VariableTexts()[variable]; })});
  }
  return Group("Variables in file:", {{varlistbox, Grid(lines)}});
}

QWidget* TMapComposer::PlaceGroup() {
  PoolComposer& c = composer_;
  const auto size = [this](const char* name, int& cells) -> Item {
    return form_.Spin(name, cells, 1, MostCells).Updates();
  };
  const auto offset = [this](const char* name, int& cells) -> Form::Field& {
    return form_.Spin(name, cells, -MostCells, MostCells);
  };
  QWidget* fields = Grid({{"", "X", "Y", "Z"},
                          {"Size of map", size("Xsize_edt", c.ii), size("Ysize_edt", c.jj), size("Zsize_edt", c.kk)},
                          {"Insert at", offset("Xinsert_edt", c.insertX), offset("Yinsert_edt", c.insertY),
                           offset("Zinsert_edt", c.insertZ).EnabledIf([] { return false; })},
                          {"Cut grids from data (x/y):", offset("e_cutx", c.reduceX), offset("E_cuty", c.reduceY)}});
  return Group("Place in the map", {{fields}});
}

QWidget* TMapComposer::ExtractGroup() {
  PoolComposer& c = composer_;
  const auto name = [&c] { return std::array{"Cut at z=", "Cut at y=", "Cut at x="}[c.plane]; };
  const auto meters = [&c] { return c.HasPool() ? "=" + FixedText(c.CutMeters(), 2) + " meter" : ""; };
  return Group(
      "Extraction",
      {{form_.Toggles("", {{"sb_xy", "X-Y"}, {"sb_xz", "X-Z"}, {"sb_yz", "Y-Z"}}, c.plane).Updates(),
        form_.Shown("L_cutname", name), form_.Spin("se_cut", c.cut, 0, 0).Updates(), form_.Shown("l_metercut", meters)},
       {form_.Check("Cb_usenames", "Copy variables names to map", c.useNames),
        form_.Check("cb_ursprung_oben", "Co-ordinate origin top-left", c.originAtTop)},
       {Action("bt_create2D", "Extract 2D Cut", "map", [&c] { c.Create2D(); }),
        Action("bt_create3D", "Extract 3D ", "box", [&c] { c.Create3D(); })}});
}

void TMapComposer::Refresh() {
  const int chosen = varlistbox->currentRow();
  varlistbox->clear();
  if (composer_.HasPool()) varlistbox->addItems(ToQStrings(composer_.VariableTexts()));
  varlistbox->setCurrentRow(chosen);

  const bool layers = composer_.kk > 1;
  for (const char* name : {"sb_xz", "sb_yz", "se_cut"}) findChild<QWidget*>(name)->setEnabled(layers);
  findChild<QAction*>("bt_create3D")->setEnabled(composer_.HasPool() && layers);
  auto* create2D = findChild<QAction*>("bt_create2D");
  create2D->setEnabled(composer_.HasPool());
  create2D->setIconText(layers ? "Extract 2D Cut" : "Extract 2D");

  composer_.cut = std::min(composer_.cut, composer_.CutMaximum());
  auto* cut = findChild<QSpinBox*>("se_cut");
  const QSignalBlocker quiet(cut);
  cut->setMaximum(composer_.CutMaximum());
  form_.Fill();
}

}  // namespace quorvel
