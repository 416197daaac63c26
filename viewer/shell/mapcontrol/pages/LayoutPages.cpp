#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/shell/mapcontrol/GraphicOverlay.h"
#include "viewer/shell/mapcontrol/MapWindowCorners.h"
#include "viewer/shell/mapcontrol/dialogs/GridEditDialog.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"

namespace quorvel {
namespace {

Setting<std::string> WholeWithDecimals(int& value, int decimals) {
  return {[&value, decimals] { return FixedText(value, decimals); },
          [&value](const std::string& text) { value = ReadInt(text); }};
}

QWidget* GeneralPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TMapLayout& layout = editor.Map.Maplayout;
  return SettingsPage(
      "ts_generalSettings", "General map settings",
      {RollOut(
           "Coordinate system",
           {{"Horizontal base:", form.Real("E_basex", layout.XAxisStyle.Origin, 2)},
            {"Vertical base:", form.Real("E_basey", layout.YAxisStyle.Origin, 2)},
            {form.Check("Check_ursprungoben", "Set coordinate system origin\nto top left of map", layout.OriginAtTop)},
            {form.Radios("coordinates",
                         {{"btUseAbsCoord", "Use absolute coordinates"}, {"btUseGridCoord", "Use grid coordinates"}},
                         FirstOfTwo(layout.useAbsKoord))
                 .Updates()},
            {Button(editor.ChangingIf("btEditAxis", "Edit axis segments individually...", "table",
                                      [&] { return TfrmGridedit::Execute(layout); }))}}),
       RollOut("Map core position from page border", {{"Left:", form.Whole("e_mapstartleft", layout.ViewFrame.x1)},
                                                      {"Top:", form.Whole("E_mapstartTop", layout.ViewFrame.y1)}}),
       RollOut("Language", {{"Map language:", form.Choice("cb_language", {"Deutsch", "English", "Francais"},
                                                          Shifted(layout.language, -1))}})});
}

bool ChooseBaseFont(TMapLayout& layout) {
  const auto font = User().ChooseFont({.name = layout.GlobalFontname});
  if (!font) return false;
  layout.GlobalFontname = FirstCharacters(font->name, MaxShortText);
  for (TMapText* text : {&layout.bodytext1, &layout.bodytext2, &layout.Maintitle, &layout.subtitle})
    text->fontname = layout.GlobalFontname;
  return true;
}

QWidget* TextPage(MapEditor& editor) {
  SettingsForm& form = editor.Settings2D;
  TMapLayout& layout = editor.Map.Maplayout;
  const auto text = [&](const char* name, TMapText& setting) -> Item {
    return form.Text(name, setting.caption)
        .Hint("Text support field functions such as %f: filename, %F:Full path,%d:Date, %t:Time, %D: Date/Time");
  };
  auto* font = form.Shown("l_basefont", [&] { return layout.GlobalFontname; }).control;
  form.BeforeFill.push_back([&layout, font] { font->setFont(QFont(layout.GlobalFontname.c_str())); });
  const QStringList styles{"centered heading", "vertical heading", "minimal for text"};
  return SettingsPage(
      "ts_TextAndLabels", "Text and Labels",
      {RollOut("Titles", {{"Title:"},
                          {text("e_maintitle", layout.Maintitle)},
                          {"Font size:", form.Spin("edFontsizeTitle", layout.Maintitle.fontsize, 10, 99).Updates()},
                          {"Subtitle:"},
                          {text("e_subtitle", layout.subtitle)},
                          {Button(Command("btLookupMacros", "Lookup text macros...", "question-circle",
                                          [] { MainWindow().ShowQuickLookup(); }))}}),
       RollOut("Footnotes", {{form.Check("cbDrawFootnote", "Show", layout.DrawFootnote).Updates()},
                             {"Left:", text("e_textfootleft", layout.bodytext1)},
                             {"Right:", text("e_textfootright", layout.bodytext2)}}),
       RollOut("Layout",
               {{"Style:", form.Choice("cb_layoutstyle", styles, layout.Layoutstyle)},
                {form.Check("cbPlotframe", "Draw mapframe", layout.DrawMapBorder).Updates()},
                {"Base font for map:", font, Button(editor.ChangingIf("btSelectGlobalfont", "...", nullptr, [&] {
                   return ChooseBaseFont(layout);
                 }))}})});
}

QWidget* WindowPage(MapEditor& editor) {
  SettingsForm& form = editor.Settings2D;
  TMapLayout& layout = editor.Map.Maplayout;
  TMapRect& area = layout.PlotArea;
  const auto corner = [&](const char* name, Axis2D axis, int& index) -> Item {
    return form.Text(name, {[&, axis] { return CornerText(layout, axis, index); },
                            [&, axis](const std::string& text) { index = CornerIndex(layout, axis, text); }});
  };
  form.AfterStore.push_back([&] { area = Upright(area); });
  const auto reference = [&] { return layout.useAbsKoord ? "Reference: Absolute Coordinates" : "Reference: Grids"; };
  const auto reset = [&] { layout.PlotArea = layout.WholeGrid(); };
  const auto cut = [] { return MainWindow().CutMapToWindow(); };
  return SettingsPage(
      "ts_mapWindow", "Map display window",
      {RollOut(
           "Displayed part of the map",
           {{WithRole("note", form.Shown("l_referenceWindow", reference))},
            {Grid({{"", "x", "y"},
                   {"Upper left:", corner("E_startx", Axis2D::X, area.x1), corner("E_starty", Axis2D::Y, area.y1)},
                   {"Lower right:", corner("E_endex", Axis2D::X, area.x2), corner("E_endey", Axis2D::Y, area.y2)}})},
            {Button(editor.Changing("btResetWindow", "Reset window", "arrows-fullscreen", reset))},
            {Button(editor.ChangingIf("btCatData2Window", "Cut data to window...", "scissors", cut))}}),
       RollOut("Data outside window:",
               {{form.Toggles("outsideWindow", {{"btWindowDrawgray", "Draw Gray"}, {"btWindowNoDraw", "Don't draw"}},
                              FirstOfTwo(layout.Drawgray))
                     .Updates()}})});
}

struct AxisNames {
  const char *title, *name, *labels, *ticks, *offset, *lines, *scaleLabel, *scale;
};

QWidget* AxisRollOut(Form& form, const AxisNames& names, TMapAxisStyle& axis, tScaleLogic& logic) {
  const Setting<double> scale([&] { return axis.Scale; },
                              [&](double value) { axis.Scale = std::clamp(value, 0.1, 10.0); });
  return RollOut(names.title,
                 {{"Name:", form.Text(names.name, axis.name, MaxShortText)},
                  {"Main labels/ long dashes:", form.Real(names.labels, axis.labelFreq, 2)},
                  {"Small dashes:", form.Text(names.ticks, WholeWithDecimals(axis.tickfreq, 2))},
                  {"Offset of name:", form.Whole(names.offset, axis.labeloffset)},
                  {names.scaleLabel, form.Real(names.scale, scale, 2)},
                  {form.Check(names.lines, "marker line", axis.LinesThroughMap).Updates(), Spring(),
                   Disabled(form.Toggles("", {"Linear", "LOG10"}, logic), "Axes are always drawn linear")}});
}

QWidget* AxisPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TMapLayout& layout = editor.Map.Maplayout;
  const QStringList styles{"None", "Grid style", "Map style (UTM/GK)", "User defined"};
  return SettingsPage(
      "ts_axis", "Map axis",
      {RollOut("Label style", {{form.Choice("cb_labelstyle", styles, Shifted(layout.AxisLabelstyle, 1)).Updates()}}),
       AxisRollOut(form,
                   {"Horizontal axis", "e_xaxisname", "E_intervallx", "e_ticksx", "e_XLabelOffset",
                    "cb_linesthroughmapX", "Scaling horizontal axis:", "e_scaleXAxis"},
                   layout.XAxisStyle, layout.XAxisScale),
       AxisRollOut(form,
                   {"Vertical axis", "e_yaxisname", "E_intervallY", "E_ticksy", "e_YLabelOffset", "cb_linesThroughMapy",
                    "Scaling vertical axis:", "E_scaleyAxis"},
                   layout.YAxisStyle, layout.YAxisScale)});
}

QWidget* ArrowPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TMapNorthArrow& arrow = editor.Map.Maplayout.NorthArrow;
  return SettingsPage(
      "ts_Arrows", "Settings Arrows",
      {RollOut("North arrow",
               {{form.Check("cb_ShowNorthArrow", "Show", arrow.Show).Updates()},
                {"Map rotation out of north in degree:", form.Real("e_maprotation", arrow.mapRotation, 1)}}),
       RollOut("Second arrow",
               {{form.Check("cb_ShowSecondArrow", "Show", arrow.ShowSecondary).Updates()},
                {"Label:", form.Text("E_SecondArrowText", arrow.SecondaryText)},
                {"Direction in degree:", form.Real("E_SecondArrowRotation", arrow.SecondaryRotation, 1)},
                {"Arrow color:", form.Colour("colSelSecondArrow", arrow.SecondaryColor)}}),
       RollOut(
           "Style and position",
           {{"Style:", form.Choice("cb_ArrowStyle", {"Full", "Simple type"}, Shifted(arrow.ArrowStyle, -1)).Updates()},
            {"Arrow position:", form.Text("e_ArrowCenterx", WholeWithDecimals(arrow.Center.x, 1)),
             form.Text("e_ArrowCentery", WholeWithDecimals(arrow.Center.y, 1))}})});
}

QWidget* OverlayPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TWMFlayer& overlay = editor.Map.WMFlayer;
  const Setting<std::string> file([&] { return overlay.WMFpresent ? FileNameOf(overlay.WMFName) : ""; },
                                  [&](const std::string& text) { Attempt([&] { LinkOverlay(overlay, text); }); });
  const FilePrompt prompt{.title = "Select Graphic file",
                          .filter = "All readable graphic files (*.WMF *.EMF *.GIf *.JPG *.PNG);;All Files (*)"};
  const auto units = [&](const char* name, int& value) -> Item {
    return form.Spin(name, value, -99999, 99999, 10).Updates();
  };
  const auto aspect = [&](const char* name, std::string OverlayAspect::*text) {
    return WithRole("note", form.Shown(name, [&, text] { return ShowWMFAspect(overlay).*text; }));
  };
  return SettingsPage(
      "ts_Metafile", "Graphic file overlay",
      {RollOut("Graphic file", {{form.FileName("e_metaname", file, prompt).Updates()},
                                {form.Check("Cb_datavorWMF", "Move Graphic to background", overlay.DrawWMFFirst)},
                                {Button(editor.Changing("bt_delmetalink", "Delete link to graphic", "trash",
                                                        [&] { UnlinkOverlay(overlay); }))}}),
       RollOut("Border adjustment", {{"Top:", units("e_wmfoben", overlay.wmf_top)},
                                     {"Bottom:", units("e_wmfunten", overlay.wmf_bottom)},
                                     {"Left:", units("e_wmflinks", overlay.wmf_left)},
                                     {"Right:", units("e_wmfrechts", overlay.wmf_right)},
                                     {aspect("labelxymap", &OverlayAspect::map)},
                                     {aspect("labelxy", &OverlayAspect::original)},
                                     {aspect("labelxykorr", &OverlayAspect::corrected)}}),
       RollOut("General shift", {{"x-Offset:", units("e_wmforgx", overlay.wmf_orgx)},
                                 {"y-Offset:", units("e_wmforgy", overlay.wmf_orgy)}})});
}

}  // namespace

// The window comes first: its corners are read in the coordinate system in which they were typed, before the general
// page stores another.
Items LayoutPages(MapEditor& editor) {
  return {WindowPage(editor), GeneralPage(editor), TextPage(editor),
          AxisPage(editor),   ArrowPage(editor),   OverlayPage(editor)};
}

}  // namespace quorvel
