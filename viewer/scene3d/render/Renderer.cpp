#include "viewer/scene3d/render/Renderer.h"

#include <stdexcept>

#include "viewer/scene3d/render/Shaders.h"

namespace quorvel {
namespace {

constexpr int PictureUnit = 0, DepthUnit = 1;
constexpr float LineDistanceFactor = 0.998f;  // lines are drawn this much nearer, in front of the faces they lie on

// How a surface answers to the light, in the terms of the shader.
struct Material {
  QVector3D ambient{1, 1, 1};
  QVector3D ownDiffuse = {}, ownSpecular = {}, fixedDiffuse = {}, fixedSpecular = {};
  float shininess = 0;
};

Material MaterialOf(Finish finish, const Lighting& light) {
  if (!light.on || finish == Finish::Unlit) return {};
  if (finish == Finish::Glossy)
    return {.ambient = light.ambient, .ownSpecular = {1, 1, 1}, .fixedDiffuse = 0.2f * light.diffuse, .shininess = 80};
  if (finish == Finish::Dull) return {.ambient = light.ambient, .ownDiffuse = light.diffuse};
  return {.ambient = light.ambient,
          .ownDiffuse = light.diffuse,
          .fixedSpecular = light.specular,
          .shininess = light.shininess};
}

// Upside down, so that OpenGL's first row is the picture's top row.
QMatrix4x4 Projection(const Frustum& frustum) {
  QMatrix4x4 projection;
  projection.frustum(frustum.left, frustum.right, frustum.top, frustum.bottom, Frustum::Near, Frustum::Far);
  return projection;
}

}  // namespace

Renderer::Renderer() {
  QSurfaceFormat format(QSurfaceFormat::DeprecatedFunctions);  // for lines wider than a pixel
  format.setVersion(3, 3);
  format.setProfile(QSurfaceFormat::CoreProfile);
  context_.setFormat(format);
  const auto start = [&] {
    if (!context_.create() || context_.isOpenGLES() || context_.format().version() < format.version()) return false;
    surface_.setFormat(context_.format());
    surface_.create();
    return context_.makeCurrent(&surface_);
  };
  if (!start()) throw std::runtime_error("3D maps cannot be shown: this system has no OpenGL 3.3.");

  initializeOpenGLFunctions();
  picture_.emplace();
  nearest_.emplace();
  noVertices_.create();
  glFrontFace(GL_CW);  // upside down
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
}

Renderer::~Renderer() { context_.makeCurrent(&surface_); }

QImage Renderer::Render(const Frame& frame, QSize size, const Frustum& frustum, DepthPicture* depths) {
  QImage image(size, QImage::Format_RGB32);
  if (image.isNull() || !context_.makeCurrent(&surface_)) throw std::runtime_error("The 3D view cannot be drawn.");
  std::erase_if(uploaded_, [](const auto& entry) { return entry.second.mesh.expired(); });

  picture_->Bind(size);
  glColorMask(true, true, true, true);
  glClearColor(1, 1, 1, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  for (const Eye& eye : frame.eyes) {
    const bool measured = depths && &eye == &frame.eyes.front();
    if (measured) {
      depths->depths.resize(static_cast<std::size_t>(size.width()) * size.height());
      depths->size = size;
      depths->frustum = frustum;
      depths->modelView = eye.modelView;
    }
    DrawEye(eye, {eye.modelView, Projection(frustum), frame.lighting}, size, measured ? &depths->depths : nullptr);
  }
  glReadPixels(0, 0, size.width(), size.height(), GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, image.bits());
  if (glGetError() == GL_OUT_OF_MEMORY) {
    uploaded_.clear();
    throw std::runtime_error("The 3D scene is too large for the graphics memory.");
  }
  return image;
}

void Renderer::DrawEye(const Eye& eye, const View& view, QSize size, std::vector<float>* depths) {
  glColorMask(eye.colours[0], eye.colours[1], eye.colours[2], true);
  glClear(GL_DEPTH_BUFFER_BIT);

  View turned = view;
  turned.modelView.setColumn(3, {0, 0, 0, 1});
  glDepthMask(false);
  DrawItems({{eye.sky}}, Stage::Faces, turned);
  glDepthMask(true);

  DrawItems(eye.items, Stage::Faces, view);
  if (depths) glReadPixels(0, 0, size.width(), size.height(), GL_DEPTH_COMPONENT, GL_FLOAT, depths->data());
  DrawItems(eye.items, Stage::Lines, view);
  if (std::ranges::any_of(eye.items, HasTranslucent)) DrawTranslucent(eye, view, size);
}

void Renderer::DrawTranslucent(const Eye& eye, const View& view, QSize size) {
  nearest_->Bind(size);
  glColorMask(true, true, true, true);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  DrawItems(eye.items, Stage::Translucent, view);

  picture_->Bind(size);
  nearest_->BindAsTextures(PictureUnit, DepthUnit);
  glColorMask(eye.colours[0], eye.colours[1], eye.colours[2], true);
  glDepthMask(false);
  glEnable(GL_BLEND);
  DrawItems(eye.items, Stage::Translucent, view, true);

  UseProgram(shaders::OverlayVertex, shaders::OverlayFragment, {});
  glDisable(GL_CULL_FACE);
  noVertices_.bind();
  glDrawArrays(GL_TRIANGLES, 0, 3);
  glDisable(GL_BLEND);
  glDepthMask(true);
}

Renderer::Stage Renderer::StageOf(const Batch& batch) {
  if (batch.translucent) return Stage::Translucent;
  return batch.primitive == Primitive::Lines ? Stage::Lines : Stage::Faces;
}

bool Renderer::HasTranslucent(const DrawItem& item) {
  return item.mesh && std::ranges::any_of(
                          *item.mesh, [](const Batch& batch) { return batch.translucent && !batch.vertices.empty(); });
}

void Renderer::DrawItems(const std::vector<DrawItem>& items, Stage stage, const View& view, bool behindNearest) {
  for (const DrawItem& item : items) {
    if (!item.mesh) continue;
    for (const Batch& batch : *item.mesh)
      if (StageOf(batch) == stage && !batch.vertices.empty()) DrawBatch(item, batch, view, behindNearest);
  }
}

void Renderer::DrawBatch(const DrawItem& item, const Batch& batch, const View& view, bool behindNearest) {
  const Material material = MaterialOf(batch.finish, view.lighting);
  QByteArray defines;
  if (material.shininess > 0) defines += "#define SHINY\n";
  if (!batch.texture.isNull()) defines += "#define TEXTURED\n";
  if (behindNearest) defines += "#define BEHIND_NEAREST\n";

  QOpenGLShaderProgram& program = UseProgram(shaders::SurfaceVertex, shaders::SurfaceFragment, defines);
  const QVector3D towardsViewer = view.modelView.row(2).toVector3D();
  program.setUniformValue("modelView", view.modelView);
  program.setUniformValue("projection", view.projection);
  program.setUniformValue("size", item.size);
  program.setUniformValue("distanceFactor", batch.primitive == Primitive::Lines ? LineDistanceFactor : 1.0f);
  program.setUniformValue("towardsLight", view.lighting.towardsLight);
  program.setUniformValue("halfway", (view.lighting.towardsLight + towardsViewer).normalized());
  program.setUniformValue("ambient", material.ambient);
  program.setUniformValue("ownDiffuse", material.ownDiffuse);
  program.setUniformValue("ownSpecular", material.ownSpecular);
  program.setUniformValue("fixedDiffuse", material.fixedDiffuse);
  program.setUniformValue("fixedSpecular", material.fixedSpecular);
  program.setUniformValue("keyed", batch.finish == Finish::Keyed);
  program.setUniformValue("shininess", material.shininess);

  // Just enough to outweigh the rounding of depths, for picks read them.
  glPolygonOffset(0.02f * item.rank, 3.0f * item.rank);
  glLineWidth(std::max(1.0f, batch.lineWidth));
  batch.closed ? glEnable(GL_CULL_FACE) : glDisable(GL_CULL_FACE);

  Uploaded& uploaded = uploaded_[&batch];
  if (!uploaded.batch) {
    uploaded = {item.mesh, std::make_unique<GpuBatch>(batch)};
    ++uploads_;
  }
  uploaded.batch->Draw(item.copies ? &*item.copies : nullptr);
}

QOpenGLShaderProgram& Renderer::UseProgram(const char* vertex, const char* fragment, const QByteArray& defines) {
  QOpenGLShaderProgram& program = programs_[{vertex, defines}];
  if (!program.isLinked()) {
    const QByteArray head = "#version 330 core\n" + defines;
    program.removeAllShaders();
    const bool built = program.addShaderFromSourceCode(QOpenGLShader::Vertex, head + vertex) &&
                       program.addShaderFromSourceCode(QOpenGLShader::Fragment, head + fragment) && program.link();
    if (!built) throw std::runtime_error("OpenGL refuses the 3D view: " + program.log().toStdString());
  }
  program.bind();
  program.setUniformValue("picture", PictureUnit);
  program.setUniformValue("nearestDepths", DepthUnit);
  return program;
}

}  // namespace quorvel
