#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/scene3d/render/SceneView.h"
#include "viewer/shell/mapcontrol/CellRange.h"
#include "viewer/shell/mapcontrol/SceneLight.h"
#include "viewer/shell/mapcontrol/pages/LegendPage.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"

namespace quorvel {
namespace {

// It belongs to the viewer, not to the map.
QCheckBox* StereoSwitch(const TVistrelMap& map) {
  auto* box = Named("stereo_cb", new QCheckBox("Activate stereoscopic view\n(red-cyan anaglyphs)"));
  QObject::connect(box, &QCheckBox::toggled, [&map](bool on) {
    StereoView3D = on;
    if (map.is3DMode) Attempt([] { Render3DView(); });
  });
  return box;
}

QWidget* GeneralPage(MapEditor& editor) {
  Form& form = editor.Settings3D;
  TMapLayout3D& layout = editor.Map.Maplayout3D;
  TSkybox3D& sky = editor.Map.Skybox3D;
  const auto available = [&] { return sky.SkyBoxAvailable(); };
  auto& missing = form.Shown("stSkyboxErrorMsg", [] { return "Skybox undefined or images are missing"; });
  return SettingsPage(
      "ts_general3D", "General map settings 3D",
      {RollOut("View", {{StereoSwitch(editor.Map)}}),
       RollOut("Floor",
               {{form.Check("cbShowFloorGrid3D", "Show model grid on floor", layout.ShowFloorGrid3D).Updates()},
                {form.Check("cbShowBaseFloor3D", "Fill floor with color", layout.ShowBaseFloor3D).Updates(),
                 form.Colour("selColBaseFloor3D", layout.BaseFloorColor3D).Updates()}}),
       RollOut("Skybox",
               {{form.Check("cbShowSkybox3D", "Add skybox to VISTREL map", sky.Visible).Updates().EnabledIf(available)},
                {form.Check("cbShowSurfaceplane3D", "Visualize ground surface plane", sky.ShowPlane).Updates()},
                {WithRole("error", missing.VisibleIf(std::not_fn(available)))}})});
}

QWidget* LightPage(MapEditor& editor) {
  SettingsForm& form = editor.Settings3D;
  const auto light = std::make_shared<SceneLight>(editor.Map.Maplayout3D);
  form.BeforeFill.push_back([light] { light->ReadDiffuse(); });
  const auto render = [&editor] {  // the light needs no new geometry
    editor.CopyGUITo3DSettings();
    if (editor.Map.is3DMode) Render3DView();
  };
  const auto setting = [light](int (SceneLight::*get)() const, void (SceneLight::*set)(int)) {
    return Setting<int>(std::bind_front(get, light), std::bind_front(set, light));
  };
  const auto slider = [&](const char* name, Setting<int> value, int high, const Items& marks) {
    return Scale(form.Slider(name, value, 0, high).Then(render), marks);
  };
  using L = SceneLight;
  return SettingsPage(
      "ts_LightVision3D", "Light and Vision",
      {RollOut("Light",
               {{form.Check("cbLight3D", "Enable light model", editor.Map.Maplayout3D.Light3D).Then(render)},
                {"Shading", slider("tbshading", setting(&L::Shading, &L::SetShading), 100, {"Soft", "Hard"})},
                {"Brightness", slider("tb_light", setting(&L::Brightness, &L::SetBrightness), 100, {"Dark", "Bright"})},
                {"Color of light", form.Colour("shlightcol", setting(&L::Color, &L::SetColor)).Then(render)}}),
       RollOut("Sun",
               {{"Elevation", slider("tbSunheight3D", setting(&L::Zenith, &L::SetZenith), 100, {"Zenit", "Horizon"})},
                {"Direction",
                 slider("tbSunPosition3D", setting(&L::Direction, &L::SetDirection), 360, {"N", "S", "N"})}})});
}

bool ChooseGroundImage(TVistrelMap& map) {
  const auto file = User().ChooseFile({.title = "Load Texture 3D",
                                       .filter = "Bitmap (*.BMP);;JPEG (*.JPG);;TGA (*.TGA)",
                                       .start = map.Texture3D.Texture});
  if (!file) return false;
  map.Texture3D.Texture = *file;
  if (map.is3DMode) map.Texture3D.GetTexture();
  return true;
}

QWidget* ImagePage(MapEditor& editor) {
  Form& form = editor.Settings3D;
  TTexture3D& image = editor.Map.Texture3D;
  const auto name = [&] { return image.Texture.empty() ? "(none)" : FileNameOf(PathFromText(image.Texture)); };
  return SettingsPage(
      "ts_Image3D", "Image Overlay",
      {RollOut("Image overlay 3D",
               {{form.ShownPath("l_image3Dname", name)},
                {Button(editor.ChangingIf("btLoadimage3D", "Load...", "folder2-open",
                                          [&] { return ChooseGroundImage(editor.Map); })),
                 Button(editor.Changing("btRemove3Dimage", "Remove", "trash", [&] { image.Texture.clear(); }))},
                {"Insert image at height (m):", form.Real("eInsertAt", image.textureheight, 0)}})});
}

QWidget* DataViewport(MapEditor& editor) {
  constexpr std::array<const char*, 4> Names[] = {
      {"btData3DWholeX", "btData3DThinXAxis", "btData3DMoveXleft", "btData3DMoveXright"},
      {"btData3DWholeY", "btData3DThinYAxis", "btData3DMoveYleft", "btData3DMoveYright"},
      {"btData3DWholeZ", "btData3DThinZAxis", "btData3DMoveZdown", "btData3DMoveZup"}};
  TVistrelMap& map = editor.Map;
  TViewport3D& box = map.Datalayer3D.Settings.Viewport;
  auto lines =
      ViewportEdits(editor, {"eLowerX3D", "eUpperX3D", "eLowerY3D", "eUpperY3D", "ELowerZ3D", "EUpperZ3D"}, box);
  for (int axis = 0; axis < 3; ++axis) {
    const auto button = [&](int which, const char* caption, const char* icon, std::function<void(CellRange)> work) {
      const auto change = [&, axis, work] { work({box, map.Maplayout3D.WholeGrid(), axis}); };
      lines[axis].push_back(IconButton(editor.Changing(Names[axis][which], caption, icon, change)));
    };
    button(0, "Whole axis", "arrows-expand", &CellRange::Whole);
    button(1, "Thin slice", "arrows-collapse", &CellRange::Thin);
    button(2, "Move by -1", axis == 2 ? "arrow-down" : "arrow-left", [](CellRange range) { range.Move(-1); });
    button(3, "Move by +1", axis == 2 ? "arrow-up" : "arrow-right", [](CellRange range) { range.Move(1); });
  }
  return Grid(lines);
}

QWidget* DataPage(MapEditor& editor) {
  Form& form = editor.Settings3D;
  TDatalayer3D& layer = editor.Map.Datalayer3D;
  TDatalayer3DSettings& settings = layer.Settings;
  auto* low = form.Real("eSelLowerValue3D", settings.selectionValue.low, 2).As<QLineEdit>();
  auto* high = form.Real("eSelUpperValue3D", settings.selectionValue.high, 2).As<QLineEdit>();
  auto* fullRange =
      Command("bt_Data3DSetFullRange", "Full range", "arrows-expand", [=, &layer] { ShowRange(layer, low, high); });
  const Setting<int> size([&] { return RoundToPage(100 - settings.ShrinkDataVolume3D); },
                          [&](int percent) { settings.ShrinkDataVolume3D = 100 - percent; });
  auto *alphaText = Label("l_alpha3D"), *sizeText = Label("l_shrink3D", "0%");
  auto* sizeSlider = form.Slider("tbShrinkDataVolume3D", size, 0, 100).As<QSlider>();
  QObject::connect(sizeSlider, &QSlider::valueChanged, sizeText,
                   [=](int percent) { sizeText->setText(QString::number(percent) + "%"); });
  return SettingsPage(
      "ts_datalayer3D", "Datalayer 3D",
      {RollOut("Values", {{form.Check("cbSelect3DDatabyValue", "Filter by data value", settings.SelectbyValue),
                           Spring(), Button(fullRange)},
                          {Row({"from", low, "to", high})}}),
       RollOut("Location", {{form.Check("cbSelect3DDatabyLocation", "Filter by location", settings.SelectByLocation)},
                            {DataViewport(editor)}}),
       RollOut(
           "Look",
           {{"Transparency", form.Slider("cbAlpha3DData", Scaled(settings.Transparency, 100), 0, 100, alphaText),
             alphaText},
            {"Data cube size: ", sizeSlider, sizeText},
            {form.Check("cbNoZdatavolume3D", "Draw flat data volumes\n(No z-extension)", layer.NoZDataVolume3D)
                 .Updates()},
            {form.Check("cbData3DShowBorders", "Show borders of volumes or grids", layer.ShowBorders).Updates()}})});
}

QWidget* DataLegendPage(MapEditor& editor) {
  SettingsForm& form = editor.Settings3D;
  TDatalayer3D& layer = editor.Map.Datalayer3D;
  const std::vector<Items> options{
      {form.Toggle("btDatalegendIgnoreBldg3Ddata", "Auto ignore Buildings and DEM", layer.Legend.ignorespecials)},
      {form.Toggle("btOptimizeKey3Ddata", "Optimize key to visible data ", layer.OptimizeToVisualData)}};
  return LegendPage(editor, form, layer.Legend,
                    {"ts_DatalayerLegend3D", "Datalayer 3D legend", "3Ddata", "e_nodata_id3Ddata", 2, options});
}

QWidget* FacadePage(MapEditor& editor) {
  Form& form = editor.Settings3D;
  TFacadelayer3D& layer = editor.Map.FacadeLayer3D;
  return SettingsPage(
      "ts_Facadelayer3D", "Facadelayer 3D",
      {RollOut("Display facade element", {{form.Toggle("btDisplayXFacade", "X walls", layer.DisplayX).Updates(),
                                           form.Toggle("btDisplayYFacade", "Y walls", layer.DisplayY).Updates(),
                                           form.Toggle("btDisplayZFacade", "Roofs", layer.DisplayZ).Updates()}}),
       RollOut("Borders facade elements",
               {{form.Toggles("", {{"btFacadesShowBorder", "Show borders"}, {"btFacadesShowNoBorder", "No borders"}},
                              FirstOfTwo(layer.ShowBorders))
                     .Updates()}})});
}

QWidget* FacadeLegendPage(MapEditor& editor) {
  return LegendPage(editor, editor.Settings3D, editor.Map.FacadeLayer3D.Legend,
                    {"ts_facadelayer3DLegend", "Facadelayer 3D legend", "3Dfacade", "e_noDataFacade3D", 0});
}

}  // namespace

Items ScenePages(MapEditor& editor) {
  return {GeneralPage(editor),    LightPage(editor),  ImagePage(editor),       DataPage(editor),
          DataLegendPage(editor), FacadePage(editor), FacadeLegendPage(editor)};
}

}  // namespace quorvel
