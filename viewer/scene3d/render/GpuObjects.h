#pragma once

#include <QOpenGLBuffer>
#include <QOpenGLExtraFunctions>
#include <QOpenGLTexture>

#include "viewer/scene3d/geometry/Mesh.h"

namespace quorvel {

// What the renderer keeps in OpenGL. Its context is current whenever one of these is made, used or destroyed.

// Colours and depths to draw into; both can be read as textures afterwards.
class RenderTarget : QOpenGLExtraFunctions {
 public:
  RenderTarget();
  RenderTarget(const RenderTarget&) = delete;
  ~RenderTarget();

  void Bind(QSize size);  // its content is lost when the size is new; throws when OpenGL refuses it
  void BindAsTextures(int colourUnit, int depthUnit);

 private:
  QSize size_;
  GLuint framebuffer_ = 0;
  std::array<GLuint, 2> textures_{};  // colours, depths
};

// A batch, uploaded.
class GpuBatch : QOpenGLExtraFunctions {
 public:
  explicit GpuBatch(const Batch& batch);
  GpuBatch(const GpuBatch&) = delete;
  ~GpuBatch();

  void Draw(const std::vector<Copy>* copies);  // once when there is no list; a texture goes to unit 0

 private:
  void Upload(GLenum kind, GLuint buffer, const auto& items, GLenum usage);

  GLenum mode_;
  GLsizei count_;
  bool indexed_;
  GLuint vertexArray_ = 0;
  std::array<GLuint, 3> buffers_{};  // vertices, indices, copies
  std::unique_ptr<QOpenGLTexture> texture_;
};

}  // namespace quorvel
