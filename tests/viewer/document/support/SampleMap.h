#pragma once

#include <string>
#include <vector>

#include "common/text/Numbers.h"
#include "tests/viewer/document/support/FreshMap.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/document/VistrelMap.h"

namespace quorvel {

// Walks through all that a map file holds of a map behind its preview, in the file's order. It is written apart from
// the program's own description of the records, as their check. The visitor gets
//   Fixed(values): versions, counts and flags that follow from the map;
//   Look(fields): what a style brings;
//   Own(fields): what a style leaves alone.
template <class Visitor>
class StoredValues {
 public:
  StoredValues(TVistrelMap& map, Visitor& visitor) : m(map), v(visitor) {
    v.Fixed(m.MapDescriptionLines);
    for (int n = 0; n < m.MapDescriptionLines; ++n) v.Own(m.MapDescription[n]);
    v.Own(m.Maplayout.Maintitle.caption, m.Maplayout.subtitle.caption);
    Layout(m.Maplayout);
    if (m.is3DMode) Layout3D(m.Maplayout3D);
    DataAndSpecials();
    VectorsAndOverlays();
    ContoursAndSymbols();
    if (m.is3DMode) Volumes();
    if (m.is3DMode) Tubes(m.TubeLayer3D);
    Link(ExtractConnection);
  }

 private:
  void Layout(TMapLayout& l) {
    v.Fixed(100);
    for (TMapText* t : {&l.Maintitle, &l.subtitle, &l.bodytext1, &l.bodytext2})
      v.Fixed(100), v.Own(t->caption), v.Look(t->fontname, t->fontsize, t->fontsizeRel, t->Color);
    v.Look(l.language, l.DrawMapBorder, l.DrawFootnote, l.GlobalFontname, l.Layoutstyle, l.AxisLabelstyle,
           l.useAbsKoord, l.OriginAtTop, l.Showgrids, l.Scale);
    v.Own(l.PlotArea.x1, l.PlotArea.y1, l.PlotArea.x2, l.PlotArea.y2);
    v.Look(l.Drawgray, l.DrawTransparent), v.Fixed(l.x_grids, l.y_grids), v.Own(l.delta_x, l.delta_y);
    for (int i = 0; i <= l.x_grids; ++i) v.Own(l.xspacing[i], l.xlabels[i]);
    for (int j = 0; j <= l.y_grids; ++j) v.Own(l.yspacing[j], l.ylabels[j]);
    for (TMapAxisStyle* a : {&l.XAxisStyle, &l.YAxisStyle})
      v.Fixed(100), v.Own(a->name), v.Look(a->tickfreq, a->labelFreq), v.Own(a->Origin),
          v.Look(a->Scale, a->labeloffset);
    TMapNorthArrow& n = l.NorthArrow;
    v.Fixed(100), v.Own(n.mapRotation), v.Look(n.ArrowStyle, n.ArrowSize, n.Show, n.ShowSecondary);
    v.Own(n.SecondaryRotation), v.Look(n.SecondaryColor), v.Own(n.SecondaryText);
    v.Look(n.fontname, n.Center.x, n.Center.y);
  }

  void Layout3D(TMapLayout3D& l) {
    TCameraPosition& c = l.Camera.Position;
    v.Fixed(100, 100), v.Look(c.vertical, c.horizontal, c.tx, c.ty, c.tz, c.ViewerPosx, c.ViewerPosy);
    v.Fixed(l.z_grids), v.Own(l.delta_z);
    for (int k = 0; k < l.z_grids; ++k) v.Own(l.zspacing[k]);
    v.Look(l.mouse2ShiftFactor, l.ShowFloorGrid3D, l.ShowBaseFloor3D, l.BaseFloorColor3D, l.Light3D, l.Sunheight3D,
           l.SunPosition3D, l.light_verticalAngle, l.light_horizontalAngle);
  }

  void Cells(auto& grid) {
    for (int j = 0; j < m.Maplayout.y_grids; ++j)
      for (int i = 0; i < m.Maplayout.x_grids; ++i) v.Own(grid(i, j));
  }
  void Layer(TBaseMaplayer& l, int version = 100) {
    v.Fixed(version), v.Look(l.Visible), v.Fixed(true), Cells(l.Data), v.Own(l.MaxValue, l.MinValue);
  }
  void Legend(TBaseLayerLegend& l) {
    v.Fixed(100), v.Look(l.Visible, l.Selected);
    v.Own(l.Title, l.NoDataID, l.DataMaxvalue, l.DataMinvalue, l.nameDataUnit);
    v.Look(l.Position.x1, l.Position.y1, l.Position.x2, l.Position.y2);
  }

  void DataLegend(TDatalayerLegend& l) {
    TColorpalette& p = *l.ColorPalette;
    Legend(l), v.Fixed(100, 100), v.Look(p.name, p.Remark), v.Fixed(p.nrColors);
    for (TPalentry& c : std::span(p.Colors).first(p.nrColors)) v.Look(c.Red, c.Green, c.Blue, c.Colorname);
    v.Look(l.firstvalueLegend, l.Stepsize, l.firstcolor, l.invertLegendColors, l.numbercolors, l.autoscale,
           l.Shownodatafield, l.ignorespecials, l.nrdigits, l.multicolor, l.SkipNodataID, l.ShowMinMaxData,
           l.ShowNotClassifiedData, l.NoDataSpace, l.MinMaxSpace);
    v.Fixed(l.classifieddata);
    if (!l.classifieddata) return;
    v.Fixed(l.Classification.nrOfClasses);
    for (TDataClass& c : l.Classification.DataClass) v.Look(c.Title, c.lowerBound, c.upperBound);
    v.Look(l.Classification.TitleAllOtherValues, l.Classification.NoClassID);
  }

  void DataAndSpecials() {
    Layer(m.Datalayer, 101);
    for (tHelperData* h : {&m.Datalayer.HelperData1, &m.Datalayer.HelperData2})
      v.Own(h->Name, h->VarName), Cells(h->Data);
    DataLegend(m.Datalayer.Legend);
    TSpeciallayerLegend& l = m.Speciallayer.legend;
    Layer(m.Speciallayer), v.Fixed(100), Cells(m.Speciallayer.Mask);
    Legend(l), v.Fixed(101), v.Look(l.showMask, l.spec_name), v.Fixed(l.NrItems);
    for (TSpecialDefinitions& s : l.Items()) {
      v.Look(s.Color, s.Color3D, s.Name, s.ID, s.Visible, s.DrawingStyle, s.DrawingStyle3D, s.Drawoutline,
             s.DrawOutline3D, s.OutlineColor, s.OutlineColor3D, s.OutlineWidth, s.OutlineWidth3D, s.OutlineStyle,
             s.transparency3D);
      v.Fixed(int{s.ItemType}), v.Look(s.group);
    }
  }

  void VectorsAndOverlays() {
    TVectorlayerLegend& l = m.Vectorlayer.Legend;
    Layer(m.Vectorlayer), v.Fixed(100, true), Cells(m.Vectorlayer.Data2), Legend(l), v.Fixed(100);
    v.Look(l.useRandomVectors, l.NrArrows, l.NrRandomVectors, l.scaling, l.Color, l.PlotZero, l.FillVectorHeads,
           l.UseDatacolors);
    TParticlelayer& p = m.Particlelayer;
    v.Fixed(100);
    v.Look(p.ParticleInlet, p.ParticleInletspecialID, p.NrParticles, p.Particle_Dt, p.ParticleAnimationMode,
           p.ParticleNoZeroField, p.ParticleReplaceFinished, p.ShowTrajectory, p.ParticleInited,
           p.ParticleAnimationLoops, p.particlesize, p.particleRandomRange, p.particlecolor, p.useDatalayercolor);
    TWMFlayer& w = m.WMFlayer;
    v.Fixed(100, w.WMFpresent);
    if (w.WMFpresent) v.Own(w.WMFName);
    v.Own(w.wmf_top, w.wmf_bottom, w.wmf_left, w.wmf_right, w.wmf_orgx, w.wmf_orgy, w.DrawWMFFirst);
  }

  void ContoursAndSymbols() {
    TContourLayer& c = m.Contourlayer;
    TContourlineSettings& l = c.contourlines;
    Layer(c), v.Fixed(100);
    v.Look(l.color, l.colorZero, l.colorNegative, l.width, l.widthZero, l.widthNegative, l.style, l.styleZero,
           l.styleNegative, c.labels.show, c.labels.labelfreq, c.labels.nrdigits, c.labels.restrict,
           c.labels.negativeItalic, c.labels.InIsolineColor, c.useDatacolor, c.IgnoreSpecials, c.IgnoreIDvalue);
    Legend(c.legend), v.Fixed(100), v.Look(c.legend.DisplayMinValue, c.legend.DisplayMaxValue, c.legend.LineInterval);
    TSymbollayerLegend& s = m.Symbollayer.legend;
    Layer(m.Symbollayer), Legend(s), v.Fixed(100);
    v.Look(s.normalizevalue, s.Symbolcolor, s.drawoptionexceeing, s.scalesymbol, s.numbersymbols);
  }

  void Cell(float& value) { v.Own(value); }
  void Cell(std::array<float, 3>& triple) { v.Own(triple[0], triple[1], triple[2]); }
  void Layer3D(auto& l) {
    v.Fixed(100), v.Look(l.Visible), v.Fixed(true);
    ForEachCell(m.Maplayout3D.WholeGrid(), [&](int i, int j, int k) { Cell(l.Data(i, j, k)); });
    v.Own(l.maxvalue, l.minvalue);
  }
  void Box(TViewport3D& b) { v.Own(b.x1, b.x2, b.y1, b.y2, b.z1, b.z2); }  // unless both grids are the same

  void Volumes() {
    TDatalayer3D& d = m.Datalayer3D;
    Layer3D(d), v.Fixed(100), Box(d.Settings.Viewport);
    v.Look(d.Settings.SelectByLocation, d.Settings.SelectbyValue, d.Settings.selectionValue.low,
           d.Settings.selectionValue.high, d.Settings.Transparency, d.Settings.ShrinkDataVolume3D, d.ShowBorders,
           d.OptimizeToVisualData, d.NoZDataVolume3D);
    DataLegend(d.Legend), Layer3D(m.Special3D);
    TParticlelayer3D& w = m.Particle3D;
    TParticleSettings& p = w.Particle;
    Layer3D(w), v.Fixed(100);
    v.Look(p.color, p.size3D, p.Form, p.turbulence, p.speed, p.ReplaceDead, p.Fade, p.FadeMinValue, p.FadeMaxValue,
           p.UseDataColor, w.NrParticles2Use, w.InsertLocation, w.InsertSpecialID, w.refreshfrequency);
    Box(w.ParticleArealimit);
    TIsosurfaceLayer3D& iso = m.IsoSurfaceLayer3D;
    Layer3D(iso), v.Fixed(100), Box(iso.settings.viewport);
    v.Look(iso.linewidth, iso.NoGradSpecialsIso3D, iso.SwapSurfaceOrientationIso3D);
    Legend(iso.legend), v.Fixed(100, iso.legend.nrSurfaces);
    for (TIsosurface& s : std::span(iso.legend.IsoSurface).first(iso.legend.nrSurfaces))
      v.Look(s.levelValue, s.levelName, s.showMesh, s.visible, s.color, s.transparency);
    v.Look(iso.legend.UseLevelValueAsCaption);
    TFacadelayer3D& f = m.FacadeLayer3D;
    Layer3D(f), v.Fixed(100), v.Look(f.OutlineColor3D, f.DisplayX, f.DisplayY, f.DisplayZ, f.ShowBorders);
    DataLegend(f.Legend);
  }

  void Tubes(Ttubelayer3D& l) {
    TTubeSettings& s = l.TubeSettings;
    Layer3D(l), v.Fixed(102);
    v.Look(s.color, s.turbulence, s.VirtTimeStep, s.Fade, s.FadeMinValue, s.FadeMaxValue, s.UseDataColor,
           s.useMotionEffect, s.maxTubeLength, l.InsertLocation, l.InsertSpecialID, l.NrTubesToShow);
    Box(l.TubeArealimit), v.Fixed(l.NrActiveTubes());
    for (tTube3D& tube : l.Tubes3D) {
      v.Fixed(int(tube.vertices.size()));
      for (tTubeVerticeData& vertex : tube.vertices) v.Own(vertex.point.x, vertex.point.y, vertex.point.z);
    }
  }

  void Link(tExtractConnection& l) {
    TExtractOptions& o = l.UsedExtractOptions;
    v.Fixed(100), v.Own(l.FilenameA, l.FilenameB, l.Server), v.Fixed(int{l.SimFileContent}, int{o.ExtractType});
    v.Own(o.CutLevel, o.useVarnames, o.UseSimtitle, o.FollowTerrain, o.SourceIsFileB, o.ConvertToC, o.ConvertToF,
          o.CompareMode, o.Compare_percent, o.Compare_percentLimit, o.Compare_inverted);
    v.Fixed(int{l.LastActionDone});
  }

  TVistrelMap& m;
  Visitor& v;
};

// The stored values as texts that tell their kinds.
struct Listing {
  explicit Listing(TVistrelMap& map) { StoredValues(map, *this); }

  static std::string Text(int value) { return "integer " + IntText(value); }
  static std::string Text(float value) { return "float " + FixedText(value, 5); }
  static std::string Text(bool value) { return value ? "true" : "false"; }
  static std::string Text(std::uint8_t flag) { return Text(flag != 0); }
  static std::string Text(const std::string& value) { return "string " + value; }

  void Fixed(auto... values) { (all.push_back(Text(values)), ...); }
  void Look(auto... values) { Fixed(values...), (look.push_back(Text(values)), ...); }
  void Own(auto... values) { Fixed(values...), (own.push_back(Text(values)), ...); }

  std::vector<std::string> all, look, own;
};

// Gives neighbours other values. Of two variants that differ by 1, each has the opposite of the other's switches.
struct Scribbler {
  void Set(int& value) { value = 1 + (++count + variant) % 90; }
  void Set(float& value) { value = (++count + variant) % 300 + 0.25f; }
  void Set(bool& value) { value = ((++count >> variant / 2) + variant) % 2; }
  void Set(std::uint8_t& flag) { flag = (++count / 2 + variant) % 2; }
  void Set(std::string& text) { text = "text " + IntText(++count + variant) + (variant % 2 ? " °C" : ""); }

  void Fixed(auto...) {}
  void Look(auto&... fields) { (Set(fields), ...); }
  void Own(auto&... fields) { (Set(fields), ...); }

  int variant, count = 0;
};

// GlobalMap with every layer filled and every stored setting changed; a 2D map when z is 0.
inline TVistrelMap& SampleMap(int x, int y, int z, int variant = 0) {
  TVistrelMap& map = FreshMap();
  MapGridsX = x, MapGridsY = y, MapGridsZ = std::max(z, 1);
  z > 0 ? map.SetDefault3Dmap(x, y, z, 1, 1, 1) : map.SetDefault2DMap(x, y, 1, 1);
  map.MapDescriptionLines = map.Speciallayer.legend.NrItems = map.IsoSurfaceLayer3D.legend.nrSurfaces = 2;
  map.DataPalette.nrColors = map.datalayer3DPalette.nrColors = map.Facade3DPalette.nrColors = 2;
  map.Speciallayer.legend.SpecialDefinitions[0].ItemType = itGroup;
  map.Datalayer.Legend.classifieddata = map.WMFlayer.WMFpresent = true;
  map.Datalayer.Legend.Classification = {.DataClass = {{}, {}}, .nrOfClasses = 2};
  if (z > 0) map.TubeLayer3D.Tubes3D = {{{{}, {}}}, {{{}, {}, {}}}};
  ExtractConnection.SimFileContent = fcSoil;
  ExtractConnection.UsedExtractOptions.ExtractType = etBirdsEye;
  ExtractConnection.LastActionDone = acCompare3D;
  Scribbler scribbler{variant};
  StoredValues(map, scribbler);
  map.Maplayout3D.Camera.UpdateCameralocation();
  return map;
}

// Changes what map files have no place for.
inline void ChangeUnsavedSettings(TVistrelMap& map) {
  map.Maplayout.XAxisStyle.LinesThroughMap = map.Skybox3D.Visible = map.Texture3D.Visible = true;
  map.Maplayout.ViewFrame.x1 = 500;
  map.Texture3D.Texture = "yard.jpg";
  SimSLDXFile = SimSLDXName = "soils";
  map.Maplayout3D.light_ambient = map.Maplayout3D.light_diffuse = {1, 0, 0, 1};
  map.TubeLayer3D.TubeSettings.TubeRadius = map.TubeLayer3D.TubeSettings.Transparency = 0.7f;
}
inline auto UnsavedSettings(const TVistrelMap& map) {
  return std::tuple(map.Maplayout.XAxisStyle.LinesThroughMap, map.Maplayout.ViewFrame.x1, map.Skybox3D.Visible,
                    map.Texture3D.Visible, map.Texture3D.Texture, map.Maplayout3D.light_ambient,
                    map.Maplayout3D.light_diffuse, map.TubeLayer3D.TubeSettings.TubeRadius,
                    map.TubeLayer3D.TubeSettings.Transparency, SimSLDXFile, SimSLDXName);
}

// What every load must leave, however it ends.
inline bool ArraysFitTheGrid(TVistrelMap& map) {
  const TMapLayout& layout = map.Maplayout;
  bool fit = layout.x_grids == MapGridsX && layout.y_grids == MapGridsY && std::ssize(layout.xspacing) > MapGridsX &&
             std::ssize(layout._yup) > MapGridsY && map.Speciallayer.Mask.SizeJ() > MapGridsY;
  for (int code = lcData; code <= lcHelper2; ++code)
    fit = fit && map.Grid2D(code)->SizeI() == MapGridsX + 1 && map.Grid2D(code)->SizeJ() == MapGridsY + 1;
  return fit && (!map.is3DMode || (map.Maplayout3D.z_grids == MapGridsZ && map.Particle3D.Data.SizeK() > MapGridsZ &&
                                   map.FacadeLayer3D.Data.SizeI() > MapGridsX));
}

}  // namespace quorvel
