#include "viewer/document/files/MapFormat.h"

#include "common/system/Files.h"
#include "viewer/document/files/FormatParts.h"
#include "viewer/document/files/Records.h"

namespace quorvel {
namespace {

constexpr const char* Magic = "VSMX";
constexpr int FormatVersion = 20170001;
constexpr int LastVersionWithoutTubes = 20170000;

bool StartsWithMagic(TReader& reader) try { return reader.ReadString() == Magic; } catch (const StreamReadError&) {
  return false;
}

// All between the magic and the layout. Returns the format's version.
int TransferHead(RecordStream& stream, TPreviewMap& head) {
  const int version = stream.Version(FormatVersion);
  stream.Style(head.is3DMap);
  const int width = stream.Value(head.picture.width());
  const int height = stream.Value(head.picture.height());
  TransferPixels(stream, head.picture, width, height);
  TransferDescription(stream, head.Mapdescription);
  stream.Style(head.maintitle, head.subtitle);
  return version;
}

void TransferMap(RecordStream& stream, TVistrelMap& map, bool is3D, int version) {
  TMapNorthArrow& arrow = map.Maplayout.NorthArrow;
  const bool shown = arrow.Show, secondaryShown = arrow.ShowSecondary;
  Transfer(stream, map.Maplayout);
  if (stream.StyleOnly() && is3D) {  // a scene has no arrows, whatever its switches say
    arrow.Show = shown;
    arrow.ShowSecondary = secondaryShown;
  }
  if (is3D) Transfer(stream, map.Maplayout3D);
  if (stream.FullLoad()) {
    map.is3DMode = is3D;
    Empty2DLayers(map);
    Empty3DLayers(map);
  }
  Transfer2DLayers(stream, map);
  if (is3D) Transfer3DLayers(stream, map, version > LastVersionWithoutTubes);

  tExtractConnection link = stream.Reading() ? tExtractConnection{} : ExtractConnection;
  Transfer(stream, link);
  if (stream.FullLoad()) ExtractConnection = link;
}

}  // namespace

void SaveMap(TVistrelMap& map, const std::string& name, const QImage& PreviewPic) {
  TPreviewMap head{map.is3DMode,
                   WhitePreview(),
                   {map.MapDescription.begin(), map.MapDescription.begin() + map.MapDescriptionLines},
                   map.Maplayout.Maintitle.caption,
                   map.Maplayout.subtitle.caption};
  if (!PreviewPic.isNull())
    head.picture = PreviewPic.scaled(head.picture.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  map.SizeArrays();

  FileReplacement file(name);
  TWriter writer([&](std::string_view bytes) { file.Write(bytes); });
  RecordStream stream(writer);
  writer.WriteString(Magic);
  TransferHead(stream, head);
  TransferMap(stream, map, map.is3DMode, FormatVersion);
  writer.Flush();
  file.Finish();
}

bool LoadMap(TVistrelMap& map, const std::string& name, bool StyleOnly) {
  std::ifstream file = OpenMapFile(name);
  TReader reader(file);
  if (!StartsWithMagic(reader)) return false;
  RecordStream stream(reader, StyleOnly);
  TPreviewMap head;
  const int version = TransferHead(stream, head);

  const LoadGuard guard(map);
  if (!StyleOnly) {
    map.InitMap();
    SetDescription(map, head.Mapdescription);
  }
  TransferMap(stream, map, head.is3DMap, version);
  return true;
}

std::optional<TPreviewMap> ReadMapPreview(const std::string& name) {
  std::ifstream file = OpenMapFile(name);
  TReader reader(file);
  if (!StartsWithMagic(reader)) return std::nullopt;
  RecordStream stream(reader, false);
  TPreviewMap head;
  TransferHead(stream, head);
  return head;
}

}  // namespace quorvel
