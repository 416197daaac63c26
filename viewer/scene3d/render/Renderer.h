#pragma once

#include <QOffscreenSurface>
#include <QOpenGLContext>
#include <QOpenGLShaderProgram>
#include <QOpenGLVertexArrayObject>
#include <map>

#include "viewer/scene3d/render/Frame.h"
#include "viewer/scene3d/render/GpuObjects.h"

namespace quorvel {

// Draws frames with OpenGL, in a context of its own and without a window. Failures raise std::runtime_error.
//
// Opaque faces come first, then opaque lines, then all that is translucent. Nothing is sorted, so a move of the camera
// rebuilds nothing; instead the nearest translucent surface of each pixel is drawn aside and laid on last, and what is
// behind never covers it.
class Renderer : QOpenGLExtraFunctions {
 public:
  Renderer();
  ~Renderer();

  QImage Render(const Frame& frame, QSize size, const Frustum& frustum, DepthPicture* depths = nullptr);

  int Uploads() const { return uploads_; }  // batches, since it was made

 private:
  enum class Stage { Faces, Lines, Translucent };
  struct View {
    QMatrix4x4 modelView, projection;
    Lighting lighting;
  };
  struct Uploaded {
    std::weak_ptr<const Mesh> mesh;
    std::unique_ptr<GpuBatch> batch;
  };

  void DrawEye(const Eye& eye, const View& view, QSize size, std::vector<float>* depths);
  void DrawTranslucent(const Eye& eye, const View& view, QSize size);
  void DrawItems(const std::vector<DrawItem>& items, Stage stage, const View& view, bool behindNearest = false);
  void DrawBatch(const DrawItem& item, const Batch& batch, const View& view, bool behindNearest);
  QOpenGLShaderProgram& UseProgram(const char* vertex, const char* fragment, const QByteArray& defines);
  static Stage StageOf(const Batch& batch);
  static bool HasTranslucent(const DrawItem& item);

  QOffscreenSurface surface_;
  QOpenGLContext context_;
  std::optional<RenderTarget> picture_, nearest_;
  QOpenGLVertexArrayObject noVertices_;
  std::map<std::pair<const char*, QByteArray>, QOpenGLShaderProgram> programs_;
  std::map<const Batch*, Uploaded> uploaded_;
  int uploads_ = 0;
};

}  // namespace quorvel
