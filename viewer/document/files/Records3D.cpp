// The records of the 3D layers and their legends.

#include "common/text/Strings.h"
#include "viewer/document/files/Records.h"

namespace quorvel {
namespace {

template <class Cell>
void TransferBase(RecordStream& stream, TCellLayer3D<Cell>& layer) {
  stream.Version(100);
  stream.Style(layer.Visible);
  if (!stream.Value(!stream.Reading() && layer.hasData())) return;
  stream.Cells(layer.Data);
  stream.Content(layer.maxvalue, layer.minvalue);
}

// The cells of a style's grid are other places in another grid.
void Transfer(RecordStream& stream, TViewport3D& box) {
  TViewport3D read = box;
  stream.Numbers(read.x1, read.x2, read.y1, read.y2, read.z1, read.z2);
  if (stream.x_grids == MapGridsX && stream.y_grids == MapGridsY && stream.z_grids == MapGridsZ) box = read;
}

void Transfer(RecordStream& stream, TDatalayer3D& layer) {
  TDatalayer3DSettings& settings = layer.Settings;
  TransferBase(stream, layer);
  stream.Version(100);
  Transfer(stream, settings.Viewport);
  stream.Style(settings.SelectByLocation, settings.SelectbyValue, settings.selectionValue.low,
               settings.selectionValue.high, settings.Transparency, settings.ShrinkDataVolume3D);
  stream.Style(layer.ShowBorders, layer.OptimizeToVisualData, layer.NoZDataVolume3D);
}

void Transfer(RecordStream& stream, TParticlelayer3D& layer) {
  TParticleSettings& particle = layer.Particle;
  TransferBase(stream, layer);
  stream.Version(100);
  stream.Style(particle.color, particle.size3D);
  stream.Numbers(particle.Form, particle.turbulence);
  stream.Style(particle.speed, particle.ReplaceDead, particle.Fade, particle.FadeMinValue, particle.FadeMaxValue,
               particle.UseDataColor);
  stream.Within(0, MaxParticles3D, layer.NrParticles2Use);
  stream.Style(layer.InsertLocation, layer.InsertSpecialID, layer.refreshfrequency);
  Transfer(stream, layer.ParticleArealimit);
}

void Transfer(RecordStream& stream, TIsosurfaceLayer3D& layer) {
  TransferBase(stream, layer);
  stream.Version(100);
  Transfer(stream, layer.settings.viewport);
  stream.Style(layer.linewidth, layer.NoGradSpecialsIso3D, layer.SwapSurfaceOrientationIso3D);
}

void Transfer(RecordStream& stream, TIsoSurfaceLayerLegend& legend) {
  TransferBase(stream, legend);
  stream.Version(100);
  legend.nrSurfaces = stream.Table(legend.IsoSurface, stream.Count(legend.nrSurfaces, 10), [&](TIsosurface& surface) {
    stream.Style(surface.levelValue, surface.levelName, surface.showMesh, surface.visible, surface.color,
                 surface.transparency);
    if (stream.Reading()) surface.levelName = FirstCharacters(surface.levelName, MaxIsoLevelName);
  });
  stream.Style(legend.UseLevelValueAsCaption);
}

void Transfer(RecordStream& stream, TFacadelayer3D& layer) {
  TransferBase(stream, layer);
  stream.Version(100);
  stream.Style(layer.OutlineColor3D, layer.DisplayX, layer.DisplayY, layer.DisplayZ, layer.ShowBorders);
}

void Transfer(RecordStream& stream, std::vector<tTube3D>& tubes) {
  const int count = stream.Count(tubes.size(), 2);
  for (int n = 0; n < count; ++n) {
    std::vector<tTubeVerticeData>& vertices = (stream.Reading() ? tubes.emplace_back() : tubes[n]).vertices;
    vertices.resize(stream.Count(vertices.size(), 6));
    for (tTubeVerticeData& vertex : vertices) stream.Style(vertex.point.x, vertex.point.y, vertex.point.z);
  }
}

void Transfer(RecordStream& stream, Ttubelayer3D& layer) {
  TTubeSettings& settings = layer.TubeSettings;
  TransferBase(stream, layer);
  const int version = stream.Version(102);
  stream.Style(settings.color, settings.turbulence, settings.VirtTimeStep, settings.Fade, settings.FadeMinValue,
               settings.FadeMaxValue, settings.UseDataColor);
  settings.useMotionEffect = version > 100 ? stream.Value(settings.useMotionEffect) : true;
  settings.maxTubeLength = version > 101 ? stream.Value(settings.maxTubeLength) : 100;
  stream.Style(layer.InsertLocation, layer.InsertSpecialID);
  stream.Within(0, MaxParticles3D, layer.NrTubesToShow);
  Transfer(stream, layer.TubeArealimit);

  std::vector<tTube3D> read;
  Transfer(stream, stream.Reading() ? read : layer.Tubes3D);
  if (stream.FullLoad()) layer.Tubes3D = std::move(read);
}

}  // namespace

void Transfer3DLayers(RecordStream& stream, TScene3D& scene, bool withTubes) {
  Transfer(stream, scene.Datalayer3D);
  Transfer(stream, scene.Datalayer3D.Legend);
  TransferBase(stream, scene.Special3D);
  Transfer(stream, scene.Particle3D);
  Transfer(stream, scene.IsoSurfaceLayer3D);
  Transfer(stream, scene.IsoSurfaceLayer3D.legend);
  Transfer(stream, scene.FacadeLayer3D);
  Transfer(stream, scene.FacadeLayer3D.Legend);
  if (withTubes) Transfer(stream, scene.TubeLayer3D);
}

}  // namespace quorvel
