// The records of the two layouts and of the link to the results.

#include <vector>

#include "common/text/Strings.h"
#include "viewer/document/files/Records.h"

namespace quorvel {
namespace {

void Transfer(RecordStream& stream, TMapText& text) {
  stream.Version(100);
  stream.Content(text.caption);
  stream.Style(text.fontname);
  stream.Distances(text.fontsize);
  stream.Style(text.fontsizeRel, text.Color);
}

void Transfer(RecordStream& stream, TMapAxisStyle& axis) {
  stream.Version(100);
  stream.Content(axis.name);
  if (stream.FullLoad()) axis.name = FirstCharacters(axis.name, MaxShortText);
  stream.Numbers(axis.tickfreq);
  stream.Style(axis.labelFreq);
  stream.Content(axis.Origin);
  stream.Style(axis.Scale);
  stream.Distances(axis.labeloffset);
}

void Transfer(RecordStream& stream, TMapNorthArrow& arrow) {
  stream.Version(100);
  stream.Content(arrow.mapRotation);
  stream.Numbers(arrow.ArrowStyle);
  stream.Style(arrow.ArrowSize, arrow.Show, arrow.ShowSecondary);
  stream.Content(arrow.SecondaryRotation);
  stream.Style(arrow.SecondaryColor);
  stream.Content(arrow.SecondaryText);
  stream.Style(arrow.fontname);
  stream.Distances(arrow.Center.x, arrow.Center.y);
}

void Transfer(RecordStream& stream, TCamera& camera) {
  if (!stream.Reading() && !camera.globalview) camera.Switchviewmode();
  TCameraPosition& at = camera.Position;
  stream.Version(100);
  stream.Style(at.vertical, at.horizontal, at.tx, at.ty, at.tz, at.ViewerPosx, at.ViewerPosy);
  if (!stream.Reading()) return;
  camera.globalview = true;  // the values are those of this view
  camera.UpdateCameralocation();
}

int GridCount(RecordStream& stream, int present) {
  constexpr int SmallestFloat = 2;
  const int count = stream.Count(present, SmallestFloat);
  if (count < 1) throw StreamReadError();
  return count;
}

// The grid lines of one direction, in arrays of their own: the layout gets a new grid only when it is whole.
struct GridLineValues {
  std::vector<float> spacing;
  std::vector<std::string> labels;

  void Transfer(RecordStream& stream, int cells) {
    for (int n = 0; n <= cells; ++n) {
      if (n >= std::ssize(spacing)) spacing.emplace_back();
      if (n >= std::ssize(labels)) labels.emplace_back();
      stream.Style(spacing[n], labels[n]);
    }
  }
};

void TransferGrid(RecordStream& stream, TMapLayout& layout) {
  stream.x_grids = GridCount(stream, layout.x_grids);
  stream.y_grids = GridCount(stream, layout.y_grids);
  stream.Expect(double(stream.x_grids) * stream.y_grids);  // the mask has a byte for each cell
  stream.Content(layout.delta_x, layout.delta_y);
  GridLineValues columns{layout.xspacing, layout.xlabels}, rows{layout.yspacing, layout.ylabels};
  columns.Transfer(stream, stream.x_grids);
  rows.Transfer(stream, stream.y_grids);
  if (!stream.FullLoad()) return;

  MapGridsX = layout.x_grids = stream.x_grids;
  MapGridsY = layout.y_grids = stream.y_grids;
  layout.xspacing = std::move(columns.spacing);
  layout.xlabels = std::move(columns.labels);
  layout.yspacing = std::move(rows.spacing);
  layout.ylabels = std::move(rows.labels);
  layout.SizeArrays(MapGridsX, MapGridsY);
}

// Raises at a number that names no value of the enumeration.
template <class Enum>
void TransferOrdinal(RecordStream& stream, Enum& value, int last) {
  const int ordinal = stream.Value(int{value});
  if (ordinal < 0 || ordinal > last) throw StreamReadError();
  value = static_cast<Enum>(ordinal);
}

}  // namespace

void Transfer(RecordStream& stream, TMapLayout& layout) {
  stream.Version(100);
  for (TMapText* text : {&layout.Maintitle, &layout.subtitle, &layout.bodytext1, &layout.bodytext2})
    Transfer(stream, *text);
  stream.Numbers(layout.language);
  stream.Style(layout.DrawMapBorder, layout.DrawFootnote, layout.GlobalFontname);
  if (stream.Reading()) layout.GlobalFontname = FirstCharacters(layout.GlobalFontname, MaxShortText);
  stream.Numbers(layout.Layoutstyle, layout.AxisLabelstyle);
  stream.Style(layout.useAbsKoord, layout.OriginAtTop, layout.Showgrids, layout.Scale);
  TMapRect shown = layout.PlotArea;
  stream.Numbers(shown.x1, shown.y1, shown.x2, shown.y2);
  stream.Style(layout.Drawgray, layout.DrawTransparent);
  TransferGrid(stream, layout);
  if (stream.FullLoad()) layout.PlotArea = shown;
  Transfer(stream, layout.XAxisStyle);
  Transfer(stream, layout.YAxisStyle);
  Transfer(stream, layout.NorthArrow);
}

void Transfer(RecordStream& stream, TMapLayout3D& layout) {
  stream.Version(100);
  Transfer(stream, layout.Camera);
  stream.z_grids = GridCount(stream, layout.z_grids);
  stream.ExpectGrid(double(stream.x_grids) * stream.y_grids * stream.z_grids);
  stream.Content(layout.delta_z);
  std::vector<float> spacing = layout.zspacing;
  spacing.resize(stream.z_grids + 1);
  for (int k = 0; k < stream.z_grids; ++k) stream.Style(spacing[k]);
  if (stream.FullLoad()) {
    MapGridsZ = layout.z_grids = stream.z_grids;
    layout.zspacing = std::move(spacing);
    layout.Set3DXYZBounds();
  }
  stream.Style(layout.mouse2ShiftFactor, layout.ShowFloorGrid3D, layout.ShowBaseFloor3D, layout.BaseFloorColor3D,
               layout.Light3D);
  stream.Numbers(layout.Sunheight3D, layout.SunPosition3D);
  stream.Style(layout.light_verticalAngle, layout.light_horizontalAngle);
}

void Transfer(RecordStream& stream, tExtractConnection& link) {
  TExtractOptions& options = link.UsedExtractOptions;
  stream.Version(100);
  stream.Style(link.FilenameA, link.FilenameB, link.Server);
  TransferOrdinal(stream, link.SimFileContent, fcBoughwayWindSectors);
  TransferOrdinal(stream, options.ExtractType, 255);
  stream.Within(0, 1'000'000, options.CutLevel);
  stream.Style(options.useVarnames, options.UseSimtitle, options.FollowTerrain, options.SourceIsFileB,
               options.ConvertToC, options.ConvertToF, options.CompareMode, options.Compare_percent,
               options.Compare_percentLimit, options.Compare_inverted);
  TransferOrdinal(stream, link.LastActionDone, acCompareFacade3D);
}

}  // namespace quorvel
