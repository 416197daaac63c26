#include "viewer/scene3d/layers/Scenery.h"

#include "common/system/Paths.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/scene3d/layers/TextureFile.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

constexpr int GroundImage = 2;

std::string SkyFile(const std::string& name) { return HomeDir + "/sys.basedata/skyboxtextures/" + name; }

Batch Picture(const QImage& image, const Quad& corners, Finish finish, Rgba tint = White) {
  Batch batch{.finish = finish, .texture = image};
  batch.AddQuad(corners, OutwardNormal(HighZ), tint);
  return batch;
}

// A level picture with its top to the north.
Quad NorthUp(const Box& area) {
  const auto [southWest, northWest, northEast, southEast] = area.Face(LowZ);
  return {northWest, southWest, southEast, northEast};
}

Batch DrawBaseFloor3D(const TMapLayout3D& layout) {
  Batch floor{.finish = Finish::Dull};
  floor.AddQuad(layout.ModelArea(layout.GroundSurfaceZLevel - 0.1f).Face(LowZ), OutwardNormal(HighZ),
                ToRgba(Color2NRGB(layout.BaseFloorColor3D)));
  return floor;
}

Batch DrawFloorGrid3D(const TMapLayout3D& layout) {
  const float west = layout.halfx, south = layout.halfy, z = layout.GroundSurfaceZLevel;
  Batch grid = Batch::Lines(1);
  for (const float x : layout.absX) grid.AddLine({west + x, south, z}, {west + x, -south, z}, Black);
  for (const float y : layout.absY) grid.AddLine({west, south + y, z}, {-west, south + y, z}, Black);
  return grid;
}

}  // namespace

Mesh TFloor3D::BuildGeometry() {
  Mesh mesh;
  if (Layout3D->ShowBaseFloor3D) mesh.push_back(DrawBaseFloor3D(*Layout3D));
  if (Layout3D->ShowFloorGrid3D) mesh.push_back(DrawFloorGrid3D(*Layout3D));
  return mesh;
}

void TSkybox3D::ResetLayerSettings() {
  Visible = false;
  ShowPlane = true;
}

bool TSkybox3D::SkyBoxAvailable() const {
  return std::ranges::all_of(SkyBoxName, [](const std::string& name) { return FileExists(SkyFile(name)); });
}

void TSkybox3D::LoadSkyBox() {
  std::ranges::transform(SkyBoxName, images_.begin(), [](const auto& name) { return ReadTextureFile(SkyFile(name)); });
  SkyImagesLoaded = std::ranges::none_of(images_, &QImage::isNull);
  DiscardGeometry();
  sky_.reset();
  if (SkyImagesLoaded)
    GenerateSkyBox(5, 5, 5);
  else
    Visible = false;
}

void TSkybox3D::GenerateSkyBox(float width, float height, float depth) {
  const float x = width / 2, y = depth / 2, z = height / 2;
  // Upright as seen from inside, between its left and its right edge.
  const auto wall = [z](float leftX, float leftY, float rightX, float rightY) {
    return Quad{{{leftX, leftY, z}, {leftX, leftY, -z}, {rightX, rightY, -z}, {rightX, rightY, z}}};
  };
  const Quad faces[] = {
      wall(-x, -y, -x, y), wall(-x, y, x, y),  NorthUp({{-x, -y, -z}, {x, y, -z}}), NorthUp({{-x, y, z}, {x, -y, z}}),
      wall(x, y, x, -y),   wall(x, -y, -x, -y)};
  Mesh mesh;
  for (int n = 0; n < 6; ++n) mesh.push_back(Picture(images_[n], faces[n], Finish::Unlit));
  sky_ = std::make_shared<const Mesh>(std::move(mesh));
}

Mesh TSkybox3D::BuildGeometry() {
  const float z = Layout3D->GroundSurfaceZLevel - 0.2f;
  const Box plane{{-2000, -2000, z}, {2000, 2000, z}};
  return MeshOf(Picture(images_[GroundImage], NorthUp(plane), Finish::Plain, ToRgba({0.7f, 0.7f, 0.7f})));
}

void TTexture3D::ResetLayerSettings() {
  Visible = false;
  Texture.clear();
  textureheight = 0;
}

void TTexture3D::GetTexture() {
  triedFile_ = Texture;
  image_ = Texture.empty() ? QImage() : ReadTextureFile(Texture);
  DiscardGeometry();
  if (!Texture.empty() && image_.isNull()) User().Tell(Severity::Error, "Could not load the image " + Texture);
}

void TTexture3D::GetTextureIfNew() {
  if (Texture != triedFile_) GetTexture();
}

Mesh TTexture3D::BuildGeometry() {
  return MeshOf(Picture(image_, NorthUp(Layout3D->ModelArea(textureheight)), Finish::Plain));
}

}  // namespace quorvel
