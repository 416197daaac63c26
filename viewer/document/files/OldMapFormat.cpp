// VSM files: a raw head, then values whose version tells which groups follow.

#include <cstring>

#include "common/text/Encoding.h"
#include "viewer/document/ExtractConnection.h"
#include "viewer/document/files/FormatParts.h"
#include "viewer/document/files/MapFormat.h"
#include "viewer/document/files/OldMapSettings.h"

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

// All behind the head: the settings, then cells and grid.
class OldMapReader {
 public:
  OldMapReader(TVistrelMap& map, TReader& reader, bool styleOnly, int version)
      : map_(map), layout_(map.Maplayout), reader_(reader), in_(reader, styleOnly), version_(version) {}

  void Read(const RawHead& head) {
    TakePalette(head);
    is3D_ = ReadOldSettings(map_, reader_, in_, version_);
    const auto corner = [&](int n) { return std::clamp(head.plotArea[n], -1, 1'000'000); };
    if (in_.FullLoad()) layout_.SetDisplayArea(corner(0), corner(1), corner(2), corner(3));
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

  // All layers' values of a cell stand together.
  void ReadCells() {
    bool data = false, special = false, vectors = false, contours = false, symbols = false;
    in_.Style(data, special, vectors);
    in_.Skip(bool{});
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
    if (is3D_) in_.ExpectGrid(double(in_.x_grids) * in_.y_grids * in_.z_grids);
    if (in_.FullLoad()) {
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
    for (int k = 0; k < in_.z_grids; ++k) in_.StyleOnly() ? in_.Skip(float{}) : in_.Style(layout.zspacing[k]);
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
    ReadOldColorSteps(in_, layer.Legend);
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
    map.InitMap();
    if (head.HasPreview()) SetDescription(map, head.preview.Mapdescription);
    map.Maplayout.NorthArrow.Show = false;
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
