#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/shell/mapcontrol/Samples.h"
#include "viewer/shell/mapcontrol/pages/LegendPage.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"

namespace quorvel {
namespace {

QWidget* DataPage(MapEditor& editor) {
  const char* hint = "Draws the data and special layers transparently, so that a graphic below them shows through";
  auto& transparent =
      editor.Settings2D.Check("cb_transparent", "Draw transparent Datalayer", editor.Map.Maplayout.DrawTransparent);
  return SettingsPage("ts_datalayer", "Datalayer", {RollOut("Drawing", {{transparent.Hint(hint).Updates()}})});
}

QWidget* DataLegendPage(MapEditor& editor) {
  SettingsForm& form = editor.Settings2D;
  TDatalayerLegend& legend = editor.Map.Datalayer.Legend;
  auto& ignore =
      form.Toggle("btDatalegendIgnoreBldg", "Auto ignore Buildings and DEM", legend.ignorespecials).Updates();
  return LegendPage(editor, form, legend,
                    {"ts_DatalayerLegend", "Datalayer Legend", "", "e_nodata_id", 2, {{ignore}}, true});
}

QWidget* VectorPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TVectorlayerLegend& legend = editor.Map.Vectorlayer.Legend;
  return SettingsPage(
      "ts_vectorlayer", "Vectors",
      {RollOut("Arrows", {{"Length scale vectors:", form.Real("E_veclaenge", legend.scaling, 3)},
                          {form.Check("Cb_fillVectorheads", "Filled vector arrows", legend.FillVectorHeads).Updates()},
                          {form.Check("Cb_vecplotzero", "Zero length vectors as point", legend.PlotZero).Updates()},
                          {form.Check("cb_useRandomVectors", "Draw random vectors", legend.useRandomVectors).Updates(),
                           form.Whole("e_nrRandomVectors", legend.NrRandomVectors, Form::Strict)},
                          {form.Check("cbVecuseDatacolors", "Use Data-Layer color", legend.UseDatacolors).Updates()},
                          {"Vector color:", form.Colour("cb_colorVectors", legend.Color)}}),
       RollOut("Legend", {{form.Check("cb_ShowVectorlayerLegend", "Show", legend.Visible).Updates()},
                          {"Title:", form.Text("e_veclegtitle", legend.Title)},
                          {"Number example vectors shown in legend:", form.Whole("e_nrvectpfeile", legend.NrArrows)},
                          {"Unit of vectors:", form.Text("e_veclegunit", legend.nameDataUnit)}})});
}

// Each drawing of the map moves the particles by one step.
Items ParticleAnimation(MapEditor& editor) {
  TVistrelMap& map = editor.Map;
  auto* timer = Named("Particles2DTimer", new QTimer(&editor.Settings2D));
  timer->setInterval(500);
  auto* run = Switch("bt_Run2DParticles", "Run", "play", [](bool) {});
  run->setEnabled(false);
  QObject::connect(run, &QAction::toggled, timer, [timer](bool down) { down ? timer->start() : timer->stop(); });
  QObject::connect(timer, &QTimer::timeout, [&editor, &map, run] {
    if (!map.Particlelayer.ParticleInited || map.is3DMode) return run->setChecked(false);
    if (QApplication::activeModalWidget() || QApplication::overrideCursor()) return;  // other work is changing the map
    map.Particlelayer.ParticleAnimationMode = 1;
    if (!Attempt([] { MainWindow().Redrawmap(); })) run->setChecked(false);
  });
  auto* init = Command("bt_Init2DParticles", "Initialize", "stars", [&editor, &map, run] {
    const bool hasFlow = map.Vectorlayer.hasData();
    run->setEnabled(hasFlow);
    run->setChecked(false);
    if (!hasFlow)
      return User().Tell(Severity::Error,
                         "There are no vector data to be used for a particle animation at the moment !");
    editor.Change([&] {
      map.Particlelayer.InitParticles();
      map.Particlelayer.ParticleInited = map.Particlelayer.NrParticles > 0;
      map.Particlelayer.ParticleAnimationMode = 1;
    });
    run->setChecked(map.Particlelayer.ParticleInited);
  });
  auto& shown = editor.Settings2D.Check("cb_ShowParticleInMap", "Show", map.Particlelayer.ParticleAnimationMode);
  return {Button(init), Button(run), shown};
}

QWidget* ParticlePage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TParticlelayer& layer = editor.Map.Particlelayer;
  auto& inlet = form.Choice(
      "cb_particleinlet", {"everywhere", "left", "right", "top/back", "bottom/front", "at special=", "at mouse click"},
      layer.ParticleInlet);
  const auto atSpecial = [&inlet] { return inlet.Content().toInt() == TParticlelayer::FromSpecialCells; };
  const auto [source, color] = ColorSource(
      form, {{"rb_ParticleFixedColor", "Use fixed color"}, {"rb_ParticleColorFromdata", "take color from datalayer "}},
      layer.useDatalayercolor, "cbParticleColor", layer.particlecolor);
  const QStringList sizes{"1 Pixel (recommend)", "very small ", "small", "average", "big", "very big", "huge",
                          "monster-like",        "too big"};
  return SettingsPage(
      "ts_particles", "Particles and trajectory",
      {RollOut("Animation", {ParticleAnimation(editor)}),
       RollOut(
           "Particles",
           {{"Particle inlet:", inlet},
            {"Special ID:", form.Whole("e_SpecialParticleinlet", layer.ParticleInletspecialID).EnabledIf(atSpecial)},
            {"Number particles:", form.Whole("e_nrparticles", layer.NrParticles)},
            {"Virtual time step:", form.Real("e_particle_dt", layer.Particle_Dt, 2)},
            {"Random deviation of particles (%):", form.Whole("e_particlerandomrange", layer.particleRandomRange)},
            {"Maximum length of trajectory:", form.Whole("e_particleAnimationLoops", layer.ParticleAnimationLoops)},
            {form.Check("cb_ParticleNoZeroField", "Quit particles that land in\ngrids with no flow",
                        layer.ParticleNoZeroField)},
            {form.Check("cb_ParticleReplaceFinished", "Replace particles leaving model\ndomain with new ones",
                        layer.ParticleReplaceFinished)}}),
       RollOut("Look", {{"Size:", form.Choice("cb_particlesize", sizes, layer.particlesize)},
                        {source},
                        {"Particle and trajectory color:", color}})});
}

// The colour, style and width of the isolines above, at or below 0.
Items IsolineRow(MapEditor& editor, const char* label, std::array<const char*, 3> names, TColor& color, int& style,
                 int& width) {
  constexpr TColor Grey = 0x808080;
  SettingsForm& form = editor.Settings2D;
  const bool& dataColors = editor.Map.Contourlayer.useDatacolor;
  auto& styles = LineStyleChoice(form, names[1], style);
  form.BeforeFill.push_back([&] { ShowLineStyles(styles, dataColors ? Grey : color); });
  auto& points =
      form.Whole(names[2], {[&] { return width; }, [&](int value) { width = std::clamp(value, 1, 5); }}).Updates();
  points.control->setFixedWidth(28);
  return {label, form.Colour(names[0], color).Updates().EnabledIf([&] { return !dataColors; }), styles, points, "pt"};
}

// The values reach the map with the next "Update".
QAction* SuggestIsolines(TContourLayer& layer, QLineEdit* from, QLineEdit* to, QLineEdit* interval) {
  return Command("btSuggestIsolines", "Suggest values...", "magic", [=, &layer] {
    layer.FindMinMax();
    from->setText(FixedText(layer.MinValue, 2).c_str());
    to->setText(FixedText(layer.MaxValue, 2).c_str());
    interval->setText(FixedText(RoundToDigit((layer.MaxValue - layer.MinValue) / 20, -2), 3).c_str());
  });
}

QWidget* ContourPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TContourLayer& layer = editor.Map.Contourlayer;
  auto& lines = layer.contourlines;
  auto& labels = layer.labels;
  auto* from = form.Real("e_contour_min", layer.legend.DisplayMinValue, 2).As<QLineEdit>();
  auto* to = form.Real("e_contour_max", layer.legend.DisplayMaxValue, 2).As<QLineEdit>();
  auto* interval = form.Real("e_contour_interval", layer.legend.LineInterval, 2).As<QLineEdit>();
  const QStringList restrictions{"no restriction", "medium smooth segments", "smooth segments"};
  return SettingsPage(
      "ts_Contourlayer", "Contourlayer ",
      {RollOut("Levels", {{"Draw isolines from ", from},
                          {"to", to},
                          {"Drawing interval between isolines:", interval},
                          {Button(SuggestIsolines(layer, from, to, interval))},
                          {form.Check("cb_contour_ignoreSpecials",
                                      "Do not draw lines to\nspecial layer ID=", layer.IgnoreSpecials)
                               .Updates(),
                           form.Whole("e_contour_ignoreIDvalue", layer.IgnoreIDvalue)}}),
       RollOut(
           "Lines",
           {{Grid({IsolineRow(editor, "> 0", {"btIsocolorPositive", "cb_contourstylePositive", "e_contour_linewidth"},
                              lines.color, lines.style, lines.width),
                   IsolineRow(editor, "= 0", {"btIsoColorZero", "cb_contourstyleZero", "e_contour_linewidthZero"},
                              lines.colorZero, lines.styleZero, lines.widthZero),
                   IsolineRow(editor, "< 0",
                              {"btIsoColorNegative", "cb_contourstyleNegative", "e_contour_linewidthNegative"},
                              lines.colorNegative, lines.styleNegative, lines.widthNegative)})},
            {form.Check("cb_Contour_useDatacolor", "Use settings from Datalayer\nlegend to color isolines",
                        layer.useDatacolor)
                 .Updates()}}),
       RollOut("Labels",
               {{form.Check("cb_contour_showlabels", "Show labels at isolines", labels.show).Updates()},
                {"Label Distance in grids:", form.Whole("e_contour_labelfreq", labels.labelfreq)},
                {"Nr of digits:", form.Whole("e_contour_labelnrdigits", labels.nrdigits)},
                {"Unit name:", form.Text("E_contour_labelunit", layer.legend.nameDataUnit)},
                {form.Check("cb_contour_NegativeLabelsItalic", "Draw negative labels italic", labels.negativeItalic)
                     .Updates()},
                {form.Check("cb_contour_labelsinIsolineColor", "Label color is same color as isoline",
                            labels.InIsolineColor)
                     .Updates()},
                {form.Choice("cb_contour_labelrestrict", restrictions, labels.restrict).Updates()}})});
}

QWidget* SymbolPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TSymbollayerLegend& legend = editor.Map.Symbollayer.legend;
  const Setting<double> norm([&] { return legend.normalizevalue; },
                             [&](float value) { legend.normalizevalue = value == 0 ? 1 : value; });
  const QStringList exceeding{"restrict to 1", "restrict to 1, draw red", "don't draw"};
  return SettingsPage(
      "ts_Symbollayer", "Symbollayer",
      {RollOut("Values", {{"Normalization value:", form.Real("e_symbolnorm", norm, 2)},
                          {"\"No Data\" ID:", form.Whole("E_symbolNoDataID", Scaled(legend.NoDataID, 1))},
                          {"Handle values exceeding 1:"},
                          {form.Choice("cb_symboloptExceeding", exceeding, Shifted(legend.drawoptionexceeing, -1))}}),
       RollOut("Symbols", {{"Scale symbol size in % of grid cell:",
                            form.Spin("e_scaleSymbolPerc", Scaled(legend.scalesymbol, 100), 1, 400).Updates()},
                           {"Symbol color:", form.Colour("bt_SymbolColor", legend.Symbolcolor).Updates()}})});
}

QWidget* SymbolLegendPage(MapEditor& editor) {
  Form& form = editor.Settings2D;
  TSymbollayerLegend& legend = editor.Map.Symbollayer.legend;
  return SettingsPage(
      "ts_SymbollayerLegend", "Symbollayer Legend",
      {RollOut("Legend", {{"Title:", form.Text("e_titlesymbollegend", legend.Title)},
                          {"Numer example symbols in key:", form.Whole("e_numbersymbols", legend.numbersymbols)},
                          {"Unit of symbols:", form.Text("e_symbolUnitname", legend.nameDataUnit)}})});
}

}  // namespace

Items LayerPages(MapEditor& editor) {
  return {DataPage(editor),    DataLegendPage(editor), VectorPage(editor),      ParticlePage(editor),
          ContourPage(editor), SymbolPage(editor),     SymbolLegendPage(editor)};
}

}  // namespace quorvel
