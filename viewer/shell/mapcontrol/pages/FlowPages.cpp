#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/shell/mapcontrol/CheckList.h"
#include "viewer/shell/mapcontrol/Samples.h"
#include "viewer/shell/mapcontrol/dialogs/IsoSurfaceDialog.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"

namespace quorvel {
namespace {

// In the order of StartLocation.
QStringList StartNames() {
  return {"everywhere", "left (west)", "right (east)", "back (north)", "front (south)", "at marker (special)"};
}

std::function<bool()> StartsAtMarkers(const Form::Field& start) {
  return [&start] { return start.Content().toInt() == StartAtMarkers; };
}

QWidget* ParticleArea(Form& form, TParticlelayer3D& layer) {
  TViewport3D& area = layer.ParticleArealimit;
  const auto upper = [&](const char* name, int& bound, int (TLayer3D::*grids)() const, int margin) -> Item {
    const auto limit = [&, grids, margin](int typed) {
      bound = typed > (layer.*grids)() ? (layer.*grids)() - margin : typed;
    };
    return form.Whole(name, {[&] { return bound; }, limit});
  };
  return Grid({{"x", form.Whole("lxParticleEdt", area.x1), upper("uxParticleEdt", area.x2, &TLayer3D::x_grids, 1)},
               {"y", form.Whole("lyParticleEdt", area.y1), upper("uyParticleEdt", area.y2, &TLayer3D::y_grids, 1)},
               {"z", form.Whole("lzParticleEdt", area.z1), upper("uzParticleEdt", area.z2, &TLayer3D::z_grids, 0)}});
}

// The 3D panel's timer runs while the layer's animation does.
Items ParticleButtons(MapEditor& editor) {
  TParticlelayer3D& layer = editor.Map.Particle3D;
  auto* start = editor.ChangingIf("btStartParticle3D", "Start", "play", [&] {
    layer.InitAnimation();
    return false;  // nothing that a map file holds
  });
  auto* pause = editor.ChangingIf("btPauseResumeParticle3D", "Pause", "pause", [&] {
    layer.AnimationRunning = false;
    return false;
  });
  editor.Settings3D.BeforeFill.push_back([&layer, pause] { pause->setEnabled(layer.AnimationRunning); });
  return {Button(start), Button(pause)};
}

QWidget* FadeRollOut(MapEditor& editor) {
  SettingsForm& form = editor.Settings3D;
  TVistrelMap& map = editor.Map;
  TParticleSettings& particle = map.Particle3D.Particle;
  const auto limit = [&](const char* name, float& value) {
    return form.Real(name, value, 2).EnabledIf([&] { return particle.Fade; }).As<QLineEdit>();
  };
  auto *low = limit("edt_particlesfademin", particle.FadeMinValue),
       *high = limit("edt_particlesfademax", particle.FadeMaxValue);
  auto* range = Named("l_datalayer3Dminmax", Note(""));
  const auto showRange = [&map, range] {
    TDatalayer3D& data = map.Datalayer3D;
    if (map.is3DMode) data.FindMinMax();
    range->setText(QString::fromStdString("Min: " + FixedText(data.minvalue, 2) +
                                          " max: " + FixedText(data.maxvalue, 2) + " " + data.Legend.nameDataUnit));
  };
  form.BeforeFill.push_back(showRange);
  auto* takeRange = Command("btUpdateData3dMinMax", "Use range of the data", "arrows-expand", [=, &map] {
    ShowRange(map.Datalayer3D, low, high);
    showRange();
  });
  return RollOut(
      "Fading", {{form.Check("cb_Fadeparticles", "Fade particles depending\non Datalayer 3D", particle.Fade).Updates()},
                 {"Minimum value (particle appears): ", low},
                 {"Maximum value (particle fully visible):", high},
                 {range},
                 {Button(takeRange)}});
}

QWidget* ParticlePage(MapEditor& editor) {
  Form& form = editor.Settings3D;
  TParticlelayer3D& layer = editor.Map.Particle3D;
  TParticleSettings& particle = layer.Particle;
  const Setting<int> speed([&] { return RoundToPage(151 - particle.speed * 10); },
                           [&](int position) { particle.speed = (151 - position) / 10.f; });
  auto& start = form.Choice("cb_particleinlet3D", StartNames(),
                            {[&] { return layer.InsertLocation; }, [&](int chosen) { layer.StartFrom(chosen); }});
  const auto [source, color] = ColorSource(
      form, {{"rb_Particle3DFixedColor", "Use fixed color"}, {"rb_particle3DDataColor", "Use color from datalyer 3D"}},
      particle.UseDataColor, "cbParticle3DColor", particle.color);
  return SettingsPage(
      "ts_particle3d", "Particle Animation",
      {RollOut(
           "Animation",
           {ParticleButtons(editor),
            {"Speed", Scale(form.Slider("tbParticleSpeed", speed, 1, 150), {"slow", "fast"})},
            {"Particle start:", start.Updates()},
            {"Special ID to use:",
             form.Whole("e_particleInletSpecID", layer.InsertSpecialID).EnabledIf(StartsAtMarkers(start))},
            {"Number of particles used:", form.Real("eParticleCount", Rounded(layer.NrParticles2Use), 0)},
            {"Random variation of particles in path  (%)",
             form.Real("e_particleturbulence", Rounded(particle.turbulence), 0)},
            {form.Check("cbReplaceParticles", "Reinsert particles that\nhave left the area", particle.ReplaceDead)}}),
       RollOut(
           "Look",
           {{form.Toggles("", {{"btParticleCube", "Cube"}, {"btParticleSphere", "Sphere"}}, Shifted(particle.Form, -1))
                 .Updates()},
            {"Size", Scale(form.Slider("tbparticleSize", Scaled(particle.size3D, 100), 0, 200), {"small", "large"})},
            {source.Updates()},
            {"Particle color:", color.Updates()}}),
       FadeRollOut(editor),
       RollOut("Section", {{"Restrict particles to sections of the model"}, {ParticleArea(form, layer)}})});
}

QWidget* TubePage(MapEditor& editor) {
  Form& form = editor.Settings3D;
  Ttubelayer3D& layer = editor.Map.TubeLayer3D;
  TTubeSettings& tubes = layer.TubeSettings;
  const Setting<int> number([&] { return layer.NrTubesToShow; },
                            [&](int typed) {
                              if (typed > 0) layer.NrTubesToShow = typed;
                            });
  auto& start = form.Choice("cbTube3DStart", StartNames(), layer.InsertLocation);
  const auto [source, color] =
      ColorSource(form, {{"RbTubeFixedColor", "Use fixed color"}, {"rbTubeDatacolor", "Use color from Datalayer 3D"}},
                  tubes.UseDataColor, "cbTubeColor", tubes.color);
  const auto generated = [&] { return layer.NrActiveTubes() > 0 ? IntText(layer.NrActiveTubes()) : "None"; };
  return SettingsPage(
      "ts_TubeLayer3D", "TubularBells 3D",
      {RollOut("Tubes", {{"Number of Tubes:", form.Whole("eNumbertubes", number)},
                         {"Max Length:", form.Whole("eMaxTube3DLength", Scaled(tubes.maxTubeLength, 1))},
                         {"Tube start:", start},
                         {"Special ID to use:",
                          form.Whole("e_SpecIDTube3D", layer.InsertSpecialID).EnabledIf(StartsAtMarkers(start))},
                         {Button(editor.Changing("btRebuildTubes", "Re-Build Tube Geometry", "arrow-repeat",
                                                 [&] { layer.GenerateTubes(); }))},
                         {"Tubes generated:", form.Shown("lNumberTubes3D", generated)}}),
       RollOut("Look", {{"Tube Diameter:", Scale(form.Slider("tbTubeDiameter", Scaled(tubes.TubeRadius, 500), 1, 100),
                                                 {"small", "large"})},
                        {source.Updates()},
                        {"Tube color:", color.Updates()},
                        {form.Check("cb_Tube3DMotionEffect", "Use Motion Effect", tubes.useMotionEffect)}})});
}

std::vector<CheckList::Line> SurfaceLines(const TIsoSurfaceLayerLegend& legend) {
  std::vector<CheckList::Line> lines;
  for (const TIsosurface& surface : std::span(legend.IsoSurface).first(legend.nrSurfaces))
    lines.push_back({FixedText(surface.levelValue, 3) + "  " + surface.levelName, surface.visible,
                     SurfaceSample(surface.color, surface.showMesh)});
  return lines;
}

QWidget* LevelsRollOut(MapEditor& editor) {
  TIsoSurfaceLayerLegend& legend = editor.Map.IsoSurfaceLayer3D.legend;
  auto* list = new CheckList("cb_isosurf3D", 5 * 20 + 4);
  auto* empty = Named("t_nolevelsIsoSurf", Note("There are no levels defined yet. Use \"Add..\" to add levels"));
  editor.Settings3D.BeforeFill.push_back([=, &legend] {
    list->Show(SurfaceLines(legend));
    empty->setVisible(legend.nrSurfaces == 0);
  });
  list->OnCheck = [&](int line, bool checked) { editor.Change([&] { legend.IsoSurface[line].visible = checked; }); };
  list->OnDoubleClick = [&](int line) {
    editor.ChangeIf([&] { return TDlgSetIsoSurface3D::execute(legend.IsoSurface[line]); });
  };
  auto* add = editor.ChangingIf("btAddIsoSurface3D", "Add...", "plus-lg", [&, list] {
    if (!legend.AddSurface()) return false;
    editor.Copy3DSettingstoGUI();
    list->setCurrentRow(legend.nrSurfaces - 1);
    TDlgSetIsoSurface3D::execute(legend.IsoSurface[legend.nrSurfaces - 1]);  // cancelled, the surface stays
    return true;
  });
  auto* histogram =
      Command("bt_HistoIsosurfacelayer3D", "Histogram", "bar-chart", [] { MainWindow().ShowIsoSurfaceHistogram(); });
  return RollOut("Levels", {{empty}, {list}, {Button(add), Button(histogram)}});
}

QWidget* IsoSurfacePage(MapEditor& editor) {
  Form& form = editor.Settings3D;
  TIsosurfaceLayer3D& layer = editor.Map.IsoSurfaceLayer3D;
  TIsoSurfaceLayerLegend& legend = layer.legend;
  const BoxNames bounds{"eLowerXIso3D", "eUpperXIso3D", "elowerYIso3D", "eupperYIso3D", "elowerzIso3D", "eUpperZIso3D"};
  return SettingsPage(
      "ts_isosurf3D", "Isosurfaces 3D",
      {LevelsRollOut(editor),
       RollOut("Legend", {{form.Check("cbShowIsoSurface3DLegend", "Show", legend.Visible).Updates()},
                          {"Title:", form.Text("E_isosurf3dTitle", legend.Title)},
                          {"Unit:", form.Text("e_isolevelsunit3D", legend.nameDataUnit)},
                          {form.Check("cbUseLevelValueasCaption", "Use isosurface value as label ",
                                      legend.UseLevelValueAsCaption)}}),
       RollOut("Section", {{Grid(ViewportEdits(editor, bounds, layer.settings.viewport))},
                           {form.Check("CbNoGradSpecialsIso3D", "Ignore grid points with\n\"Specials\" in Isosurf",
                                       layer.NoGradSpecialsIso3D)}})});
}

}  // namespace

Items FlowPages(MapEditor& editor) { return {ParticlePage(editor), TubePage(editor), IsoSurfacePage(editor)}; }

}  // namespace quorvel
