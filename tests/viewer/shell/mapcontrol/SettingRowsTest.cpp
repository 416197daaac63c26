// Every control of every page, against the setting that it stands for.

#include <set>
#include <sstream>

#include "tests/viewer/shell/mapcontrol/MapControlFixture.h"
#include "viewer/document/files/MapFiles.h"

namespace quorvel {
namespace {

constexpr const char* Flip = "";  // for a control that is clicked

struct SettingRow {
  template <class Value>
  SettingRow(const char* control, const char* input, const Value& setting, const char* expected = nullptr,
             std::set<std::string> also = {})
      : control(control),
        input(input),
        expected(expected ? expected : input),
        also(also),
        setting(&setting),
        read([&setting] {
          std::ostringstream text;
          text << setting;
          return text.str();
        }) {}

  const char *control, *input;
  std::string expected;
  std::set<std::string> also;  // the controls of further settings that follow
  const void* setting;
  std::function<std::string()> read;
};
using Rows = std::vector<SettingRow>;

Rows LayoutRows(const TVistrelMap& map) {
  const TMapLayout& layout = map.Maplayout;
  const TMapAxisStyle &x = layout.XAxisStyle, &y = layout.YAxisStyle;
  const TMapNorthArrow& arrow = layout.NorthArrow;
  const TWMFlayer& overlay = map.WMFlayer;
  return {{"mn_mapDescription", "A street", map.MapDescription[0]},
          {"E_startx", "2.5", layout.PlotArea.x1, "5"},
          {"E_starty", "22", layout.PlotArea.y1, "5"},
          {"E_endex", "40", layout.PlotArea.x2, "80"},
          {"E_endey", "1", layout.PlotArea.y2, "47"},
          {"btWindowDrawgray", Flip, layout.Drawgray},
          {"btWindowNoDraw", Flip, layout.Drawgray},
          {"E_basex", "1000.5", x.Origin},
          {"E_basey", "-20", y.Origin},
          {"Check_ursprungoben", Flip, layout.OriginAtTop},
          {"btUseGridCoord", Flip, layout.useAbsKoord},
          {"btUseAbsCoord", Flip, layout.useAbsKoord},
          {"e_mapstartleft", "70", layout.ViewFrame.x1},
          {"E_mapstartTop", "$10", layout.ViewFrame.y1, "16"},
          {"cb_language", "2", layout.language, "3"},
          {"cb_layoutstyle", "2", layout.Layoutstyle},
          {"e_maintitle", "Title", layout.Maintitle.caption},
          {"edFontsizeTitle", "33", layout.Maintitle.fontsize},
          {"e_subtitle", "Subtitle", layout.subtitle.caption},
          {"e_textfootleft", "Left", layout.bodytext1.caption},
          {"e_textfootright", "Right", layout.bodytext2.caption},
          {"cbDrawFootnote", Flip, layout.DrawFootnote},
          {"cbPlotframe", Flip, layout.DrawMapBorder},
          {"cb_labelstyle", "0", layout.AxisLabelstyle, "-1"},
          {"e_xaxisname", "East", x.name},
          {"e_yaxisname", "North", y.name},
          {"E_intervallx", "2.5", x.labelFreq},
          {"E_intervallY", "7.5", y.labelFreq},
          {"e_ticksx", "3.9", x.tickfreq, "3"},
          {"E_ticksy", "4", y.tickfreq},
          {"e_XLabelOffset", "11", x.labeloffset},
          {"e_YLabelOffset", "12", y.labeloffset},
          {"cb_linesthroughmapX", Flip, x.LinesThroughMap},
          {"cb_linesThroughMapy", Flip, y.LinesThroughMap},
          {"e_scaleXAxis", "0.05", x.Scale, "0.1"},
          {"E_scaleyAxis", "11", y.Scale, "10"},
          {"cb_ShowNorthArrow", Flip, arrow.Show},
          {"e_maprotation", " 12.5 ", arrow.mapRotation, "12.5"},
          {"cb_ShowSecondArrow", Flip, arrow.ShowSecondary},
          {"E_SecondArrowText", "Wind", arrow.SecondaryText},
          {"E_SecondArrowRotation", "90", arrow.SecondaryRotation},
          {"colSelSecondArrow", "0x10", arrow.SecondaryColor, "16"},
          {"cb_ArrowStyle", "1", arrow.ArrowStyle, "2"},
          {"e_ArrowCenterx", "100.7", arrow.Center.x, "100"},
          {"e_ArrowCentery", "200", arrow.Center.y},
          {"e_wmfoben", "10", overlay.wmf_top},
          {"e_wmfunten", "20", overlay.wmf_bottom},
          {"e_wmflinks", "30", overlay.wmf_left},
          {"e_wmfrechts", "-40", overlay.wmf_right},
          {"e_wmforgx", "50", overlay.wmf_orgx},
          {"e_wmforgy", "60", overlay.wmf_orgy},
          {"Cb_datavorWMF", Flip, overlay.DrawWMFFirst}};
}

Rows LegendRows(const TDatalayerLegend& legend, const std::string& suffix) {
  static std::set<std::string> names;
  const auto name = [&](const char* stem) { return names.insert(stem + suffix).first->c_str(); };
  return {{name("e_legtitle"), "Air", legend.Title},
          {name("e_legunit"), "K", legend.nameDataUnit},
          {name("e_nrdigits"), "4", legend.nrdigits},
          {name("btShowMinMax"), Flip, legend.ShowMinMaxData},
          {name("btNodatafield"), Flip, legend.Shownodatafield},
          {name("E_nrfarben"), "7", legend.numbercolors},
          {name("E_minimum"), "-3.25", legend.firstvalueLegend},
          {name("E_schrittweite"), "0.0004", legend.Stepsize},
          {name("btColorDatalayerFloat"), Flip, legend.multicolor},
          {name("btColorDataLayerInvert"), Flip, legend.invertLegendColors},
          {name("E_startfarbe"), "3", legend.firstcolor},
          {name("btDataLegendAutoFit"), Flip, legend.autoscale, nullptr, {name("E_minimum"), name("E_schrittweite")}}};
}

Rows LayerRows(const TVistrelMap& map) {
  const auto& data = map.Datalayer.Legend;
  const auto& vectors = map.Vectorlayer.Legend;
  const auto& particles = map.Particlelayer;
  const auto& contours = map.Contourlayer;
  const auto& lines = contours.contourlines;
  const auto& labels = contours.labels;
  const auto& symbols = map.Symbollayer.legend;
  return {{"cb_transparent", Flip, map.Maplayout.DrawTransparent},
          {"btDatalegendIgnoreBldg", Flip, data.ignorespecials},
          {"e_nodata_id", "-1.5", data.NoDataID},
          {"btDataLegendClassified", Flip, data.classifieddata},
          {"btDataLegendContin", Flip, data.classifieddata},
          {"e_spectitle", "Objects", map.Speciallayer.legend.Title},
          {"E_veclaenge", "0.125", vectors.scaling},
          {"Cb_fillVectorheads", Flip, vectors.FillVectorHeads},
          {"Cb_vecplotzero", Flip, vectors.PlotZero},
          {"cb_useRandomVectors", Flip, vectors.useRandomVectors},
          {"e_nrRandomVectors", "77", vectors.NrRandomVectors},
          {"cbVecuseDatacolors", Flip, vectors.UseDatacolors},
          {"cb_colorVectors", "0x11", vectors.Color, "17"},
          {"cb_ShowVectorlayerLegend", Flip, vectors.Visible},
          {"e_veclegtitle", "Wind", vectors.Title},
          {"e_nrvectpfeile", "9", vectors.NrArrows},
          {"e_veclegunit", "kn", vectors.nameDataUnit},
          {"cb_particleinlet", "5", particles.ParticleInlet},
          {"e_SpecialParticleinlet", "15", particles.ParticleInletspecialID},
          {"e_nrparticles", "12", particles.NrParticles},
          {"e_particle_dt", "0.25", particles.Particle_Dt},
          {"cb_particlesize", "8", particles.particlesize},
          {"e_particlerandomrange", "5", particles.particleRandomRange},
          {"cbParticleColor", "0x12", particles.particlecolor, "18"},
          {"rb_ParticleColorFromdata", Flip, particles.useDatalayercolor},
          {"rb_ParticleFixedColor", Flip, particles.useDatalayercolor},
          {"e_particleAnimationLoops", "20", particles.ParticleAnimationLoops},
          {"cb_ParticleNoZeroField", Flip, particles.ParticleNoZeroField},
          {"cb_ParticleReplaceFinished", Flip, particles.ParticleReplaceFinished},
          {"cb_ShowParticleInMap", Flip, particles.ParticleAnimationMode},
          {"e_contour_min", "-2", contours.legend.DisplayMinValue},
          {"e_contour_max", "8", contours.legend.DisplayMaxValue},
          {"e_contour_interval", "0.5", contours.legend.LineInterval},
          {"cb_contour_ignoreSpecials", Flip, contours.IgnoreSpecials},
          {"e_contour_ignoreIDvalue", "2", contours.IgnoreIDvalue},
          {"btIsocolorPositive", "0x13", lines.color, "19"},
          {"btIsoColorZero", "0x14", lines.colorZero, "20"},
          {"btIsoColorNegative", "0x15", lines.colorNegative, "21"},
          {"cb_contourstylePositive", "2", lines.style},
          {"cb_contourstyleZero", "3", lines.styleZero},
          {"cb_contourstyleNegative", "5", lines.styleNegative},
          {"e_contour_linewidth", "9", lines.width, "5"},
          {"e_contour_linewidthZero", "2", lines.widthZero},
          {"e_contour_linewidthNegative", "3", lines.widthNegative},
          {"cb_Contour_useDatacolor", Flip, contours.useDatacolor},
          {"cb_contour_showlabels", Flip, labels.show},
          {"e_contour_labelfreq", "4", labels.labelfreq},
          {"e_contour_labelnrdigits", "5", labels.nrdigits},
          {"E_contour_labelunit", "Pa", contours.legend.nameDataUnit},
          {"cb_contour_NegativeLabelsItalic", Flip, labels.negativeItalic},
          {"cb_contour_labelsinIsolineColor", Flip, labels.InIsolineColor},
          {"cb_contour_labelrestrict", "2", labels.restrict},
          {"e_symbolnorm", "4", symbols.normalizevalue},
          {"e_symbolnorm", "0", symbols.normalizevalue, "1"},
          {"cb_symboloptExceeding", "2", symbols.drawoptionexceeing, "3"},
          {"e_scaleSymbolPerc", "250", symbols.scalesymbol, "2.5"},
          {"bt_SymbolColor", "0x16", symbols.Symbolcolor, "22"},
          {"E_symbolNoDataID", "-5", symbols.NoDataID},
          {"e_titlesymbollegend", "Share", symbols.Title},
          {"e_numbersymbols", "2", symbols.numbersymbols},
          {"e_symbolUnitname", "h", symbols.nameDataUnit}};
}

Rows SceneRows(const TVistrelMap& map) {
  const auto& scene = map.Maplayout3D;
  const auto& data = map.Datalayer3D;
  const auto& settings = data.Settings;
  const auto& box = settings.Viewport;
  const auto& facades = map.FacadeLayer3D;
  return {{"cbShowFloorGrid3D", Flip, scene.ShowFloorGrid3D},
          {"cbShowBaseFloor3D", Flip, scene.ShowBaseFloor3D},
          {"selColBaseFloor3D", "0x17", scene.BaseFloorColor3D, "23"},
          {"cbShowSurfaceplane3D", Flip, map.Skybox3D.ShowPlane},
          {"cbLight3D", Flip, scene.Light3D},
          {"shlightcol", "0x0033FF", scene.light_diffuse[1], "0.2"},
          {"tbshading", "50", scene.light_diffuse[0], "0.5", {"shlightcol"}},
          {"tb_light", "20", scene.light_ambient[2], "0.2"},
          {"tbSunheight3D", "30", scene.Sunheight3D, "60"},
          {"tbSunheight3D", "20", scene.light_verticalAngle, "-70"},
          {"tbSunPosition3D", "270", scene.SunPosition3D},
          {"tbSunPosition3D", "200", scene.light_horizontalAngle, "-20"},
          {"eInsertAt", "1.5", map.Texture3D.textureheight},
          {"cbSelect3DDatabyValue", Flip, settings.SelectbyValue},
          {"eSelLowerValue3D", "-1", settings.selectionValue.low},
          {"eSelUpperValue3D", "6.5", settings.selectionValue.high},
          {"cbSelect3DDatabyLocation", Flip, settings.SelectByLocation},
          {"eLowerX3D", "1.6", box.x1, "2"},
          {"eUpperX3D", "30", box.x2},
          {"eLowerY3D", "3", box.y1},
          {"eUpperY3D", "31", box.y2},
          {"ELowerZ3D", "4", box.z1},
          {"EUpperZ3D", "9", box.z2},
          {"cbNoZdatavolume3D", Flip, data.NoZDataVolume3D},
          {"cbAlpha3DData", "25", settings.Transparency, "0.25"},
          {"tbShrinkDataVolume3D", "70", settings.ShrinkDataVolume3D, "30"},
          {"cbData3DShowBorders", Flip, data.ShowBorders},
          {"e_nodata_id3Ddata", "-2", data.Legend.NoDataID},
          {"btDatalegendIgnoreBldg3Ddata", Flip, data.Legend.ignorespecials},
          {"btOptimizeKey3Ddata", Flip, data.OptimizeToVisualData},
          {"btDisplayXFacade", Flip, facades.DisplayX},
          {"btDisplayYFacade", Flip, facades.DisplayY},
          {"btDisplayZFacade", Flip, facades.DisplayZ},
          {"btFacadesShowBorder", Flip, facades.ShowBorders},
          {"btFacadesShowNoBorder", Flip, facades.ShowBorders},
          {"e_noDataFacade3D", "-3", facades.Legend.NoDataID}};
}

Rows FlowRows(const TVistrelMap& map) {
  const auto& flow = map.Particle3D;
  const auto& particle = flow.Particle;
  const auto& area = flow.ParticleArealimit;
  const auto& tubeLayer = map.TubeLayer3D;
  const auto& tubes = tubeLayer.TubeSettings;
  const auto& iso = map.IsoSurfaceLayer3D;
  const auto& box = iso.settings.viewport;
  return {
      {"tbParticleSpeed", "111", particle.speed, "4"},
      {"cb_particleinlet3D", "5", flow.InsertLocation, nullptr, {"uxParticleEdt", "uyParticleEdt", "uzParticleEdt"}},
      {"e_particleInletSpecID", "7", flow.InsertSpecialID},
      {"eParticleCount", "99.6", flow.NrParticles2Use, "100"},
      {"e_particleturbulence", "9", particle.turbulence},
      {"cbReplaceParticles", Flip, particle.ReplaceDead},
      {"cb_Fadeparticles", Flip, particle.Fade},
      {"edt_particlesfademin", "0.5", particle.FadeMinValue},
      {"edt_particlesfademax", "2.5", particle.FadeMaxValue},
      {"lxParticleEdt", "2", area.x1},
      {"uxParticleEdt", "100", area.x2},
      {"uxParticleEdt", "150", area.x2, "99"},
      {"lyParticleEdt", "3", area.y1},
      {"uyParticleEdt", "13", area.y2},
      {"lzParticleEdt", "4", area.z1},
      {"uzParticleEdt", "14", area.z2},
      {"uzParticleEdt", "21", area.z2, "20"},
      {"cbParticle3DColor", "0x18", particle.color, "24"},
      {"tbparticleSize", "150", particle.size3D, "1.5"},
      {"rb_particle3DDataColor", Flip, particle.UseDataColor},
      {"rb_Particle3DFixedColor", Flip, particle.UseDataColor},
      {"btParticleSphere", Flip, particle.Form, "2"},
      {"btParticleCube", Flip, particle.Form, "1"},
      {"eNumbertubes", "30", tubeLayer.NrTubesToShow},
      {"tbTubeDiameter", "100", tubes.TubeRadius, "0.2"},
      {"RbTubeFixedColor", Flip, tubes.UseDataColor},
      {"cbTubeColor", "0x19", tubes.color, "25"},
      {"rbTubeDatacolor", Flip, tubes.UseDataColor},
      {"cb_Tube3DMotionEffect", Flip, tubes.useMotionEffect},
      {"eMaxTube3DLength", "80", tubes.maxTubeLength},
      {"cbTube3DStart", "5", tubeLayer.InsertLocation},
      {"e_SpecIDTube3D", "6", tubeLayer.InsertSpecialID},
      {"E_isosurf3dTitle", "Levels", iso.legend.Title},
      {"e_isolevelsunit3D", "ppm", iso.legend.nameDataUnit},
      {"cbShowIsoSurface3DLegend", Flip, iso.legend.Visible},
      {"cbUseLevelValueasCaption", Flip, iso.legend.UseLevelValueAsCaption},
      {"CbNoGradSpecialsIso3D", Flip, iso.NoGradSpecialsIso3D},
      {"eLowerXIso3D", "5", box.x1},
      {"eUpperXIso3D", "15", box.x2},
      {"elowerYIso3D", "6", box.y1},
      {"eupperYIso3D", "16", box.y2},
      {"elowerzIso3D", "7", box.z1},
      {"eUpperZIso3D", "17", box.z2}};
}

Rows AllRows(const TVistrelMap& map) {
  Rows all;
  for (const Rows& rows :
       {LayoutRows(map), LayerRows(map), SceneRows(map), FlowRows(map), LegendRows(map.Datalayer.Legend, ""),
        LegendRows(map.Datalayer3D.Legend, "3Ddata"), LegendRows(map.FacadeLayer3D.Legend, "3Dfacade")})
    for (const SettingRow& row : rows) all.push_back(row);
  return all;
}

std::vector<std::string> ValuesOf(const Rows& rows) {
  std::vector<std::string> values;
  for (const SettingRow& row : rows) values.push_back(row.read());
  return values;
}

void Operate(QWidget& control, const std::string& input) {
  ASSERT_TRUE(control.isEnabled());
  if (auto* button = qobject_cast<QAbstractButton*>(&control)) {
    const ScriptedUser user(button->isCheckable() ? std::vector<std::string>{} : std::vector{input});
    button->click();
  } else if (auto* box = qobject_cast<QComboBox*>(&control)) {
    box->setCurrentIndex(std::stoi(input));
  } else {
    control.setProperty(control.metaObject()->userProperty().name(), input.c_str());
  }
}

TEST_F(MapControl, EachControlChangesItsSettingAndNoOther) {
  Open(true);
  for (auto* legend : {&map.Datalayer.Legend, &map.Datalayer3D.Legend, &map.FacadeLayer3D.Legend})
    legend->autoscale = false;
  Refill();
  const Rows rows = AllRows(map);
  for (std::size_t n = 0; n < rows.size(); ++n) {
    const SettingRow& row = rows[n];
    SCOPED_TRACE(row.control);
    const auto before = ValuesOf(rows);
    MapChanged = false;
    Operate(Get<QWidget>(row.control), row.input);
    Update();

    const auto after = ValuesOf(rows);
    EXPECT_NE(after[n], before[n]);
    EXPECT_EQ(after[n], !row.expected.empty() ? row.expected : before[n] == "0" ? "1" : "0");
    EXPECT_TRUE(MapChanged);
    for (std::size_t other = 0; other < rows.size(); ++other) {
      const bool follows = rows[other].setting == row.setting || rows[other].control == std::string(row.control) ||
                           row.also.contains(rows[other].control);
      EXPECT_TRUE(follows || after[other] == before[other]) << "also changed the setting of " << rows[other].control;
    }
  }
  EXPECT_EQ(silentUser.Seen, std::vector<std::string>{});
}

TEST_F(MapControl, NoControlLacksItsRow) {
  Open(true);
  std::set<std::string> tested{"e_metaname", "stereo_cb", "cbShowSkybox3D", "bt_Run2DParticles"};  // they need more
  for (const SettingRow& row : AllRows(map)) tested.insert(row.control);
  for (const QWidget* widget : Get<QWidget>("pc_mapControl").findChildren<QWidget*>(QRegularExpression("^(?!qt_)."))) {
    const auto* button = qobject_cast<const QAbstractButton*>(widget);
    const bool edits = button ? button->isCheckable() || widget->property("colour").isValid()
                              : widget->inherits("QLineEdit") || widget->inherits("QComboBox") ||
                                    widget->inherits("QSlider") || widget->inherits("QSpinBox");
    EXPECT_TRUE(!edits || tested.contains(widget->objectName().toStdString())) << qPrintable(widget->objectName());
  }
}

// Controls that show a value rounded or clamped must not write that back.
TEST_F(MapControl, UpdateWithoutAChangeLeavesTheSavedMapAsItIs) {
  for (const bool is3D : {false, true}) {
    Open(is3D);
    map.Datalayer.Legend.autoscale = false;
    map.Datalayer.Legend.Stepsize = 0.0004f;
    map.Particle3D.Particle.FadeMaxValue = 0.123456f;
    map.IsoSurfaceLayer3D.legend.Visible = true;
    layout.XAxisStyle.Origin = 0.001f;
    layout.Maintitle.fontsize = 120;
    Refill();
    const auto saved = [&] {
      EXPECT_TRUE(SaveMapFile(home / "map.VSMX", map));
      return home.Read("map.VSMX");
    };
    const std::string before = saved();
    const auto values = ValuesOf(AllRows(map));
    Update();
    EXPECT_TRUE(saved() == before);
    EXPECT_EQ(ValuesOf(AllRows(map)), values);
    EXPECT_EQ(map.MapDescriptionLines, 0);
    EXPECT_FALSE(MapChanged);
  }
  EXPECT_EQ(window.Count("Redrawmap"), 2);
}

}  // namespace
}  // namespace quorvel
