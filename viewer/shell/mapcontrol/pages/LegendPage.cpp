#include "viewer/shell/mapcontrol/pages/LegendPage.h"

#include "common/text/Numbers.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/shell/mapcontrol/CheckList.h"
#include "viewer/shell/mapcontrol/Samples.h"
#include "viewer/shell/mapcontrol/dialogs/ColorMixerDialog.h"
#include "viewer/shell/mapcontrol/dialogs/PaletteDialog.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"
#include "windows/Theme.h"

namespace quorvel {
namespace {

bool SelectPalette(TColorpalette& palette) {
  const std::string file = TdlgSelectPalette::execute(palette.paletteFolder, palette.name);
  if (file.empty()) return false;
  if (!palette.ReadPalettefromXFile(file)) throw std::runtime_error(file + " is not a palette file.");
  return true;
}

bool EditColors(TColorpalette& palette) {
  const TColorpalette before = palette;
  TFarbdialog::Execute("Set 1:Colors 0..9", "Set 2:Colors 10..19", ColorsDir, palette);
  return palette.Colors != before.Colors || palette.Remark != before.Remark || palette.name != before.name;
}

std::vector<CheckList::Line> ClassLines(const TClassification& classes) {
  std::vector<CheckList::Line> lines;
  for (const TDataClass& one : classes.DataClass)
    lines.push_back(
        {FixedText(one.lowerBound, 3) + "<=  Value <" + FixedText(one.upperBound, 3) + " | " + one.Title, one.Show});
  lines.push_back({classes.TitleAllOtherValues, classes.ShowAllOtherValues});
  return lines;
}

class LegendRollOuts {
 public:
  LegendRollOuts(MapEditor& editor, SettingsForm& form, TDatalayerLegend& legend, const LegendPageKind& kind)
      : editor(editor), form(form), legend(legend), kind(kind) {}

  QWidget* Texts() {
    std::vector<Items> lines{{"Title:"},
                             {form.Text(Name("e_legtitle"), legend.Title)},
                             {"Unit name:", form.Text(Name("e_legunit"), legend.nameDataUnit)},
                             {"Number of digits:", form.Whole(Name("e_nrdigits"), legend.nrdigits)},
                             {Toggle("btShowMinMax", "Min/Max", legend.ShowMinMaxData),
                              Toggle("btNodatafield", "No Data", legend.Shownodatafield)}};
    if (kind.classes)
      lines.push_back(
          {form.Toggles("classified", {{"btDataLegendContin", "Continuous"}, {"btDataLegendClassified", "Classified"}},
                        legend.classifieddata)
               .Updates()});
    return RollOut("Texts", lines);
  }

  QWidget* Steps() {
    const auto notFitted = [&legend = legend] { return !legend.autoscale; };
    Form::Field& count = form.Whole(Name("E_nrfarben"), legend.numbercolors, Form::Strict);
    count.Hint("For 11 to 20 select a palette of 20 steps, and start colorizing at index 0");
    std::vector<Items> lines{
        {"Number colors/ classes:", count},
        {"First value in legend:", form.Real(Name("E_minimum"), legend.firstvalueLegend, 3).EnabledIf(notFitted)},
        {"Step size/Class width:", form.Real(Name("E_schrittweite"), legend.Stepsize, 3).EnabledIf(notFitted)},
        {"\"No Data\" ID:", form.Real(kind.noDataName, legend.NoDataID, kind.noDataDecimals)},
        {Toggle("btDataLegendAutoFit", "Auto Fit", legend.autoscale)}};
    lines.insert(lines.end(), kind.options.begin(), kind.options.end());
    form.AfterStore.push_back([&legend = legend] { legend.Fit(); });
    return RollOut("Legend classes (Continuous Data)", lines);
  }

  // Shown in place of the steps. The classes come from the map's file and can't be edited.
  QWidget* Classes(QWidget* steps) {
    auto* list = new CheckList("cbDataClasses", 84);
    const auto button = [](const char* caption) {
      return Disabled(Button(Command("", caption, nullptr, [] {})),
                      "Classes come with a map file and cannot be edited");
    };
    auto* classes =
        RollOut("Legend classes (Classified Data)", {{list}, {button("Edit..."), button("Add..."), button("Delete")}});
    form.BeforeFill.push_back([=, &legend = legend] {
      list->Show(ClassLines(legend.Classification));
      classes->setVisible(legend.classifieddata);
      steps->setVisible(!legend.classifieddata);
    });
    return classes;
  }

  QWidget* Colors() {
    TColorpalette& palette = *legend.ColorPalette;
    auto* bar = Label(Name("colimageDatalayer"));
    form.BeforeFill.push_back([bar, &legend = legend] {
      const TColor ground = FromQColor(bar->palette().color(QPalette::Window));
      bar->setPixmap(CanvasSample({130, 40}, [&](Canvas& canvas) { legend.DrawLegendColorBar(canvas, ground, true); }));
    });
    auto* remark = form.Shown(Name("l_datapaletteName"), [&] { return palette.Remark; }).As<QLabel>();
    remark->setWordWrap(true);
    return RollOut("Colors",
                   {{remark},
                    {bar},
                    {Button(editor.ChangingIf(Name("btSelectDatalayerPalette"), "Select palette...", "palette",
                                              [&] { return SelectPalette(palette); })),
                     Button(editor.ChangingIf(Name("btEditDalayerColors"), "Edit colors...", "eyedropper",
                                              [&] { return EditColors(palette); }))},
                    {"Start colorizing at index#:", form.Whole(Name("E_startfarbe"), legend.firstcolor, Form::Strict)},
                    {Toggle("btColorDatalayerFloat", "Floating", legend.multicolor),
                     Toggle("btColorDataLayerInvert", "Invert", legend.invertLegendColors)}});
  }

 private:
  QByteArray Name(const char* stem) const { return QByteArray(stem) + kind.suffix; }
  Item Toggle(const char* name, const char* caption, bool& setting) {
    return form.Toggle(Name(name), caption, setting).Updates();
  }

  MapEditor& editor;
  SettingsForm& form;
  TDatalayerLegend& legend;
  const LegendPageKind& kind;
};

}  // namespace

QWidget* LegendPage(MapEditor& editor, SettingsForm& form, TDatalayerLegend& legend, const LegendPageKind& kind) {
  LegendRollOuts rollOuts(editor, form, legend, kind);
  Items content{rollOuts.Texts(), rollOuts.Steps()};
  if (kind.classes) content.push_back(rollOuts.Classes(content.back().widget));
  content.push_back(rollOuts.Colors());
  return SettingsPage(kind.name, kind.heading, content);
}

}  // namespace quorvel
