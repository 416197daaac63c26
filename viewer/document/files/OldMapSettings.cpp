#include "viewer/document/files/OldMapSettings.h"

#include "common/text/Strings.h"
#include "viewer/document/files/FormatParts.h"
#include "viewer/document/files/Records.h"

namespace quorvel {
namespace {

// For values that are passed over.
constexpr int AnInteger = 0;
constexpr float AFloat = 0;
constexpr bool ABoolean = false;

// Group by group; the version tells which of them a file has.
class SettingsReader {
 public:
  SettingsReader(TVistrelMap& map, TReader& reader, RecordStream& in, int version)
      : map_(map), layout_(map.Maplayout), reader_(reader), in_(in), version_(version) {}

  bool Read() {
    ReadSpecialLayer();
    ReadVectorLayer();
    if (version_ > 108) ReadParticleLayer();
    ReadMetafileLayer();
    if (version_ > 106) ReadContourLayer();
    if (version_ > 119) ReadSymbolLayer();
    if (version_ > 129) ReadNorthArrow();
    ReadTexts();
    ReadDataLegend();
    ReadLayout();
    if (version_ > 100) Read3DSettings();
    return is3D_;
  }

 private:
  void ReadSpecialItem(TSpecialDefinitions& item) {
    item = {};
    if (version_ < 150) {
      in_.Style(item.Color, item.ID, item.Name, item.Visible);
      item.Color3D = item.Color;
      return;
    }
    in_.Style(item.Visible, item.ID, item.Color, item.Color3D, item.DrawingStyle, item.DrawingStyle3D, item.Drawoutline,
              item.DrawOutline3D, item.OutlineColor, item.OutlineColor3D);
    in_.Distances(item.OutlineWidth, item.OutlineWidth3D);
    in_.Style(item.transparency3D, item.Name);
    if (version_ >= 152 && reader_.ReadInteger() == itGroup) item.ItemType = itGroup;
  }

  void ReadSpecialLayer() {
    TSpeciallayerLegend& legend = map_.Speciallayer.legend;
    const int count = version_ >= 151 ? reader_.ReadCount(25) : 10;
    legend.NrItems =
        in_.Table(legend.SpecialDefinitions, count, [this](TSpecialDefinitions& item) { ReadSpecialItem(item); });
    in_.Style(map_.Speciallayer.Visible, legend.Visible);
    in_.Content(legend.Title);
    in_.Distances(legend.Position.x1, legend.Position.y1);
    in_.Style(legend.spec_name);
  }

  void ReadVectorLayer() {
    TVectorlayerLegend& legend = map_.Vectorlayer.Legend;
    in_.Style(map_.Vectorlayer.Visible, legend.Visible);
    in_.Distances(legend.Position.x1, legend.Position.y1);
    in_.Content(legend.Title);
    in_.Style(legend.scaling);
    in_.Content(legend.nameDataUnit);
    in_.Distances(legend.NrArrows);
    in_.Style(legend.Color, legend.PlotZero);
    if (version_ > 108) in_.Style(legend.UseDatacolors);
    if (version_ > 130) in_.Style(legend.useRandomVectors);
  }

  void ReadParticleLayer() {
    TParticlelayer& layer = map_.Particlelayer;
    in_.Style(layer.ParticleInlet);
    in_.Within(1, TParticlelayer::MaxParticles, layer.NrParticles);
    in_.Style(layer.Particle_Dt, layer.ParticleNoZeroField, layer.ParticleReplaceFinished, layer.ShowTrajectory);
    in_.Within(0, MaxParticleSteps / layer.ParticlesInUse(), layer.ParticleAnimationLoops);
    in_.Style(layer.particlesize, layer.particleRandomRange);
  }

  void ReadMetafileLayer() {
    TWMFlayer ofStyle(layout_);  // the overlay shows the map's own place
    TWMFlayer& layer = in_.StyleOnly() ? ofStyle : map_.WMFlayer;
    in_.Style(layer.WMFpresent, layer.Visible, layer.WMFName);
    in_.Distances(layer.wmf_top, layer.wmf_bottom, layer.wmf_left, layer.wmf_right, layer.wmf_orgx, layer.wmf_orgy);
    in_.Style(layer.DrawWMFFirst);
  }

  void ReadContourLayer() {
    TContourLayer& layer = map_.Contourlayer;
    TContourlineSettings& lines = layer.contourlines;
    TLabelsSettings& labels = layer.labels;
    in_.Style(layer.Visible, layer.legend.DisplayMinValue, layer.legend.DisplayMaxValue, layer.legend.LineInterval,
              lines.color, layer.useDatacolor);
    if (version_ <= 109) return;
    in_.Style(lines.colorZero, lines.colorNegative, labels.show, labels.labelfreq, labels.nrdigits);
    in_.Content(layer.legend.nameDataUnit);
    in_.Style(labels.restrict, labels.negativeItalic, labels.InIsolineColor, layer.IgnoreSpecials, layer.IgnoreIDvalue,
              lines.style, lines.styleZero, lines.styleNegative);
    in_.Distances(lines.width, lines.widthZero, lines.widthNegative);
  }

  void ReadSymbolLayer() {
    TSymbollayerLegend& legend = map_.Symbollayer.legend;
    in_.Style(map_.Symbollayer.Visible);
    in_.Content(legend.Title);
    in_.Style(legend.Selected, legend.Visible);
    in_.Content(legend.NoDataID);
    in_.Style(legend.normalizevalue, legend.Symbolcolor);
    in_.Numbers(legend.drawoptionexceeing);
    in_.Style(legend.scalesymbol);
    in_.Distances(legend.numbersymbols);
    in_.Content(legend.nameDataUnit);
  }

  void ReadNorthArrow() {
    TMapNorthArrow& arrow = layout_.NorthArrow;
    in_.Content(arrow.mapRotation);
    in_.Skip(AFloat);
    arrow.ArrowSize = 0.5;
    in_.Style(arrow.Show, arrow.ShowSecondary);
    in_.Content(arrow.SecondaryText, arrow.SecondaryRotation);
    in_.Style(arrow.SecondaryColor);
    in_.Numbers(arrow.ArrowStyle);
  }

  void ReadTexts() {
    in_.Content(layout_.Maintitle.caption, layout_.subtitle.caption, layout_.bodytext1.caption,
                layout_.bodytext2.caption);
    in_.Numbers(layout_.language);
    if (version_ > 100) in_.Style(layout_.DrawMapBorder);
    layout_.GlobalFontname = version_ >= 105 ? FirstCharacters(reader_.ReadString(), MaxShortText) : "Tahoma";
  }

  void ReadDataLegend() {
    TDatalayerLegend& legend = map_.Datalayer.Legend;
    ReadOldColorSteps(in_, legend);
    if (version_ > 100) in_.Style(legend.ignorespecials);
    legend.ShowMinMaxData = version_ >= 132 && reader_.ReadBoolean();
    legend.invertLegendColors = version_ >= 145 && reader_.ReadBoolean();
  }

  void ReadFrameCorner() {
    if (version_ > 130) in_.Within(0, MapPageHeight / 2, layout_.ViewFrame.x1, layout_.ViewFrame.y1);
  }

  void ReadGridCounts() {
    in_.x_grids = reader_.ReadCount(4);
    in_.y_grids = reader_.ReadCount(4);
    if (in_.x_grids < 1 || in_.y_grids < 1) throw StreamReadError();
    in_.ExpectGrid(double(in_.x_grids) * in_.y_grids);
    if (in_.StyleOnly()) return;
    MapGridsX = layout_.x_grids = in_.x_grids;
    MapGridsY = layout_.y_grids = in_.y_grids;
    layout_.SizeArrays(MapGridsX, MapGridsY);
    Empty2DLayers(map_);
  }

  void ReadLayout() {
    TMapAxisStyle &x = layout_.XAxisStyle, &y = layout_.YAxisStyle;
    in_.Numbers(layout_.Layoutstyle);
    in_.Skip(AnInteger);
    ReadFrameCorner();
    in_.Content(layout_.delta_x, layout_.delta_y);
    in_.Style(x.labelFreq, y.labelFreq);
    in_.Content(x.name, y.name);
    if (version_ > 120) in_.Style(x.Scale, y.Scale);
    if (version_ > 130) in_.Distances(x.labeloffset, y.labeloffset);
    in_.Skip(AnInteger);
    in_.Style(map_.Datalayer.Visible);
    ReadGridCounts();
    in_.Numbers(layout_.AxisLabelstyle);
    in_.Style(layout_.useAbsKoord);
    in_.Content(x.Origin, y.Origin);
    in_.Style(layout_.OriginAtTop, x.LinesThroughMap, layout_.Showgrids);
    y.LinesThroughMap = x.LinesThroughMap;
    ReadFrameCorner();
    in_.Skip(AFloat, AnInteger, AnInteger);
    in_.Style(layout_.Scale, layout_.Drawgray);
    in_.Skip(std::string());
    in_.Style(map_.Datalayer.Legend.multicolor);
    in_.Skip(AnInteger);
    in_.Style(layout_.DrawTransparent);
  }

  void Read3DSettings() {
    TMapLayout3D& layout = map_.Maplayout3D;
    TDatalayer3D& data = map_.Datalayer3D;
    in_.Skip(AnInteger, AFloat, AFloat, AFloat, AFloat, AnInteger, AnInteger);
    in_.Style(is3D_, data.ShowBorders);
    in_.Skip(ABoolean, ABoolean, ABoolean, AFloat, AFloat, ABoolean, AnInteger, AFloat);
    in_.Skip(AFloat, AnInteger, AnInteger, AnInteger, AnInteger, AnInteger, AnInteger);
    if (version_ > 105) {
      in_.Style(layout.ShowFloorGrid3D, data.NoZDataVolume3D, data.Settings.ShrinkDataVolume3D);
      in_.Skip(ABoolean);
    }
    if (version_ > 152) Transfer(in_, data.Legend);
    if (version_ > 142) in_.Style(layout.ShowBaseFloor3D, layout.BaseFloorColor3D);
    if (version_ > 132) ReadCameraAndParticles();
    if (version_ > 107) ReadIsoSurfaces();
  }

  void ReadCameraAndParticles() {
    TCamera& camera = map_.Maplayout3D.Camera;
    TCameraPosition& at = camera.Position;
    TParticlelayer3D& particles = map_.Particle3D;
    in_.Skip(ABoolean);
    in_.Style(camera.globalview, at.vertical, at.horizontal, at.tx, at.ty, at.tz);
    camera.UpdateCameralocation();
    in_.Skip(ABoolean);
    in_.Style(particles.Particle.size3D, particles.Particle.speed);
    in_.Within(0, MaxParticles3D, particles.NrParticles2Use);
    if (particles.NrParticles2Use == 0) particles.NrParticles2Use = 5000;
    in_.Skip(AnInteger, AnInteger, AnInteger, AnInteger, ABoolean, ABoolean, ABoolean, ABoolean, ABoolean, ABoolean);
  }

  void ReadIsoSurfaces() {
    TIsosurfaceLayer3D& layer = map_.IsoSurfaceLayer3D;
    TIsoSurfaceLayerLegend& legend = layer.legend;
    legend.nrSurfaces = 0;  // the file has no count: they are in use up to the last visible one
    for (int n = 0; n < MaxIsoSurfaces; ++n) {
      TIsosurface& surface = legend.IsoSurface[n] = {};
      in_.Style(surface.color);
      in_.Skip(AnInteger, AnInteger);
      in_.Style(surface.levelValue, surface.visible);
      if (surface.visible) legend.nrSurfaces = n + 1;
    }
    in_.Style(legend.Visible);
    in_.Content(legend.Title, legend.nameDataUnit);
    in_.Skip(ABoolean);
    in_.Style(layer.NoGradSpecialsIso3D, layer.SwapSurfaceOrientationIso3D);
    in_.Skip(AnInteger);
    if (version_ > 110) in_.Skip(ABoolean);
    in_.Skip(AnInteger, AnInteger);
    TViewport3D ofStyle;  // the cells of its grid
    TViewport3D& box = in_.StyleOnly() ? ofStyle : layer.settings.viewport;
    in_.Numbers(box.x1, box.y1, box.x2, box.y2, box.z1, box.z2);
  }

  TVistrelMap& map_;
  TMapLayout& layout_;
  TReader& reader_;
  RecordStream& in_;
  const int version_;
  bool is3D_ = false;  // the file's mode
};

}  // namespace

bool ReadOldSettings(TVistrelMap& map, TReader& reader, RecordStream& in, int version) {
  return SettingsReader(map, reader, in, version).Read();
}

void ReadOldColorSteps(RecordStream& in, TDatalayerLegend& legend) {
  in.Content(legend.Title, legend.nameDataUnit);
  in.Style(legend.Visible, legend.firstvalueLegend, legend.Stepsize);
  in.Content(legend.NoDataID);
  in.Style(legend.autoscale);
  in.Within(0, TColorpalette::MaxColors, legend.firstcolor);
  in.Style(legend.numbercolors);
  in.Distances(legend.Position.x1, legend.Position.y1);
  in.Style(legend.multicolor);
}

}  // namespace quorvel
