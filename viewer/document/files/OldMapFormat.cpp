// VSM files: a raw head, then values whose version tells which groups follow.

#include <cstring>

#include "common/text/Encoding.h"
#include "common/text/Strings.h"
#include "viewer/document/files/FormatParts.h"
#include "viewer/document/files/MapFormat.h"
#include "viewer/document/files/Records.h"

namespace quorvel {
namespace {

template <std::size_t Capacity>
struct ShortText {
  std::uint8_t length;
  char characters[Capacity];

  std::string Text() const { return TextOfWindows1252({characters, std::min<std::size_t>(length, Capacity)}); }
};

struct [[gnu::packed]] RawHead {
  std::int32_t plotArea[4];
  std::int32_t pageRectangles[8];  // every drawing computes them anew
  ShortText<50> paletteName;
  std::int16_t nrColors;
  struct {
    std::uint8_t red, green, blue;
    ShortText<20> name;
  } colors[101];
  char unused[8];
};
static_assert(sizeof(RawHead) == 2533);

// For values that are passed over.
constexpr int AnInteger = 0;
constexpr float AFloat = 0;
constexpr bool ABoolean = false;

struct OldHead {
  RawHead raw;
  int version;
  TPreviewMap preview{false,
                      WhitePreview(),
                      {"(file is in old format which does not support map descriptions)"},
                      "(old format)",
                      "(old format)"};

  bool HasPreview() const { return version > 140; }
};

OldHead ReadHead(TReader& reader) {
  OldHead head{};
  std::memcpy(&head.raw, reader.ReadBytes(sizeof head.raw).data(), sizeof head.raw);
  head.version = reader.ReadInteger();
  if (head.raw.nrColors < 0) throw StreamReadError();
  if (!head.HasPreview()) return head;
  RecordStream stream(reader, false);
  stream.Style(head.preview.maintitle, head.preview.subtitle);
  TransferDescription(stream, head.preview.Mapdescription);
  const int lastX = reader.ReadInteger();
  const int lastY = reader.ReadInteger();
  TransferPixels(stream, head.preview.picture, lastX + 1.0, lastY + 1.0);
  return head;
}

// All behind the head, group by group.
class OldMapReader {
 public:
  OldMapReader(TVistrelMap& map, TReader& reader, bool styleOnly, int version)
      : map_(map), layout_(map.Maplayout), reader_(reader), in_(reader, styleOnly), version_(version) {}

  void Read(const RawHead& head) {
    TakePalette(head);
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
    if (in_.x_grids == layout_.x_grids && in_.y_grids == layout_.y_grids)
      layout_.SetDisplayArea(head.plotArea[0], head.plotArea[1], head.plotArea[2], head.plotArea[3]);
    if (version_ > 100) Read3DSettings();
    ReadCells();
    ReadGridLines();
    if (version_ > 101) Read3DData();
  }

 private:
  void TakePalette(const RawHead& head) {
    TColorpalette& palette = map_.DataPalette;
    palette.name = head.paletteName.Text();
    palette.Remark = "(imported from file)";
    palette.nrColors = std::min<int>(head.nrColors, palette.Colors.size());
    for (std::size_t n = 0; n < palette.Colors.size(); ++n)
      palette.Colors[n] = {head.colors[n].red, head.colors[n].green, head.colors[n].blue, head.colors[n].name.Text()};
  }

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
    TWMFlayer& layer = map_.WMFlayer;
    layer.DeleteWMFFile();
    in_.Style(layer.WMFpresent, layer.Visible, layer.WMFName, layer.wmf_top, layer.wmf_bottom, layer.wmf_left,
              layer.wmf_right, layer.wmf_orgx, layer.wmf_orgy, layer.DrawWMFFirst);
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
    in_.Style(legend.normalizevalue, legend.Symbolcolor, legend.drawoptionexceeing, legend.scalesymbol);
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
    in_.Style(arrow.SecondaryColor, arrow.ArrowStyle);
  }

  void ReadTexts() {
    in_.Content(layout_.Maintitle.caption, layout_.subtitle.caption, layout_.bodytext1.caption,
                layout_.bodytext2.caption);
    in_.Style(layout_.language);
    if (version_ > 100) in_.Style(layout_.DrawMapBorder);
    layout_.GlobalFontname = version_ >= 105 ? FirstCharacters(reader_.ReadString(), MaxShortText) : "Tahoma";
  }

  // What the legends of data and facades both begin with.
  void ReadColorSteps(TDatalayerLegend& legend) {
    in_.Content(legend.Title, legend.nameDataUnit);
    in_.Style(legend.Visible, legend.firstvalueLegend, legend.Stepsize);
    in_.Content(legend.NoDataID);
    in_.Style(legend.autoscale);
    in_.Within(0, TColorpalette::MaxColors, legend.firstcolor);
    in_.Style(legend.numbercolors);
    in_.Distances(legend.Position.x1, legend.Position.y1);
    in_.Style(legend.multicolor);
  }

  void ReadDataLegend() {
    TDatalayerLegend& legend = map_.Datalayer.Legend;
    ReadColorSteps(legend);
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
    in_.Style(layout_.Layoutstyle);
    in_.Skip(AnInteger);
    ReadFrameCorner();
    in_.Content(layout_.delta_x, layout_.delta_y);
    in_.Style(x.labelFreq, y.labelFreq);
    in_.Content(x.name, y.name);
    if (version_ > 120) in_.Style(x.Scale, y.Scale);
    if (version_ > 130) in_.Style(x.labeloffset, y.labeloffset);
    in_.Skip(AnInteger);
    in_.Style(map_.Datalayer.Visible);
    ReadGridCounts();
    in_.Style(layout_.AxisLabelstyle, layout_.useAbsKoord, x.Origin, y.Origin, layout_.OriginAtTop, x.LinesThroughMap,
              layout_.Showgrids);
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
    TViewport3D& box = layer.settings.viewport;
    in_.Style(box.x1, box.y1, box.x2, box.y2, box.z1, box.z2);
  }

  // All layers' values of a cell stand together.
  void ReadCells() {
    bool data = false, special = false, vectors = false, contours = false, symbols = false;
    in_.Style(data, special, vectors);
    in_.Skip(ABoolean);
    if (version_ >= 107) in_.Style(contours);
    if (version_ >= 120) in_.Style(symbols);
    for (int j = 0; j < in_.y_grids; ++j) {
      for (int i = 0; i < in_.x_grids; ++i) {
        const auto read = [&](auto& grid) { in_.StyleOnly() ? in_.Skip(grid(0, 0)) : in_.Style(grid(i, j)); };
        if (data) read(map_.Datalayer.Data);
        if (special) read(map_.Speciallayer.Data);
        if (special && version_ > 153) read(map_.Speciallayer.Mask);
        if (vectors) read(map_.Vectorlayer.Data);
        if (vectors) read(map_.Vectorlayer.Data2);
        if (contours) read(map_.Contourlayer.Data);
        if (symbols) read(map_.Symbollayer.Data);
      }
    }
  }

  void ReadGridLines() {
    const auto at = [this](auto& array, int n) -> auto& { return array[in_.StyleOnly() ? 0 : n]; };
    for (int i = 0; i < in_.x_grids; ++i) in_.Content(at(layout_.xspacing, i), at(layout_.xlabels, i));
    for (int j = 0; j < in_.y_grids; ++j) in_.Content(at(layout_.yspacing, j), at(layout_.ylabels, j));
    if (version_ > 143) in_.Content(layout_.xlabels.back(), layout_.ylabels.back());
  }

  // A 2D map's file may hold volumes, too. They are dropped, as those of a style are.
  bool TakesVolumes() const { return in_.FullLoad() && map_.is3DMode; }

  template <class Cell>
  bool ReadVolume(Field3<Cell>& volume) {
    if (!reader_.ReadBoolean()) return false;
    for (int k = 0; k < in_.z_grids; ++k)
      for (int j = 0; j < in_.y_grids; ++j)
        for (int i = 0; i < in_.x_grids; ++i) TakesVolumes() ? in_.Style(volume(i, j, k)) : in_.Skip(Cell{});
    return true;
  }

  void Read3DData() {
    TMapLayout3D& layout = map_.Maplayout3D;
    in_.z_grids = reader_.ReadCount(2);
    if (in_.FullLoad()) {
      if (is3D_) in_.ExpectGrid(double(in_.x_grids) * in_.y_grids * in_.z_grids);
      MapGridsZ = layout.z_grids = std::max(in_.z_grids, 1);
      layout.zspacing.assign(MapGridsZ + 1, 1);
      map_.is3DMode = is3D_;
      Empty3DLayers(map_);
    }
    if (ReadVolume(map_.Datalayer3D.Data) && in_.FullLoad())
      map_.Datalayer3D.Legend.Title = map_.Datalayer.Legend.Title;
    ReadVolume(map_.Special3D.Data);
    if (version_ > 133) ReadVolume(map_.Particle3D.Data);
    if (version_ > 139) ReadFacades();
    for (int k = 0; k < in_.z_grids; ++k) in_.StyleOnly() ? in_.Skip(AFloat) : in_.Style(layout.zspacing[k]);
    layout.Set3DXYZBounds();
  }

  void ReadFacades() {
    struct Face {
      int i, j, k, component;
      float value;
    };
    TFacadelayer3D& layer = map_.FacadeLayer3D;
    in_.Style(layer.Visible);
    std::vector<Face> faces;
    if (reader_.ReadBoolean()) {
      for (Face face{}; (face.i = reader_.ReadInteger()) != -1; faces.push_back(face))
        in_.Style(face.j, face.k, face.component, face.value);
    }
    ReadColorSteps(layer.Legend);
    in_.Style(layer.Legend.ignorespecials, layer.Legend.ShowMinMaxData);
    if (version_ >= 142) in_.Style(layer.Legend.invertLegendColors);
    if (!TakesVolumes()) return;

    layer.ClearLayer(layer.Legend.NoDataID);  // only now is it known what marks a face without a value
    for (const auto& [i, j, k, component, value] : faces)
      if (map_.Maplayout3D.isIn3DDomain(i, j, k) && component >= 0 && component <= 2)
        layer.Data(i, j, k)[component] = value;
  }

  TVistrelMap& map_;
  TMapLayout& layout_;
  TReader& reader_;
  RecordStream in_;
  const int version_;
  bool is3D_ = false;  // the file's mode
};

}  // namespace

bool LoadOldMap(TVistrelMap& map, const std::string& name, bool StyleOnly) {
  std::ifstream file = OpenMapFile(name);
  if (!file) return false;
  TReader reader(file);
  const OldHead head = ReadHead(reader);

  const LoadGuard guard(map);
  if (!StyleOnly) {
    SetDescription(map, head.HasPreview() ? head.preview.Mapdescription : std::vector<std::string>());
    map.is3DMode = false;
    Empty3DLayers(map);
    map.Speciallayer.ResetLayerSettings();
    map.Maplayout.NorthArrow.Show = map.Maplayout.NorthArrow.ShowSecondary = false;
    ExtractConnection = {};  // these files know of no results
  }
  OldMapReader(map, reader, StyleOnly, head.version).Read(head.raw);
  return true;
}

std::optional<TPreviewMap> ReadOldMapPreview(const std::string& name) {
  std::ifstream file = OpenMapFile(name);
  if (!file) return std::nullopt;
  TReader reader(file);
  return ReadHead(reader).preview;
}

}  // namespace quorvel
