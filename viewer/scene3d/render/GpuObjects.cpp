#include "viewer/scene3d/render/GpuObjects.h"

#include <stdexcept>

namespace quorvel {
namespace {

enum Attribute { PositionAttribute, ColourAttribute, NormalAttribute, OffsetAttribute };  // as in the shader
enum Buffer { VertexBuffer, IndexBuffer, CopyBuffer };

const void* At(std::size_t offset) { return reinterpret_cast<const void*>(offset); }

LongList<std::uint32_t> TrianglesOfQuads(std::size_t vertices) {
  constexpr std::uint32_t Corners[] = {0, 1, 2, 0, 2, 3};
  LongList<std::uint32_t> indices(vertices / 4 * 6);
  for (std::size_t n = 0; n < indices.size(); ++n) indices[n] = n / 6 * 4 + Corners[n % 6];
  return indices;
}

std::unique_ptr<QOpenGLTexture> TextureOf(QImage image, int largest) {
  if (image.width() > largest || image.height() > largest)
    image = image.scaled(image.size().boundedTo({largest, largest}), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  auto texture = std::make_unique<QOpenGLTexture>(image.convertToFormat(QImage::Format_RGB32));
  texture->setMinMagFilters(QOpenGLTexture::LinearMipMapNearest, QOpenGLTexture::Linear);
  texture->setWrapMode(QOpenGLTexture::ClampToEdge);
  return texture;
}

}  // namespace

RenderTarget::RenderTarget() {
  initializeOpenGLFunctions();
  glGenFramebuffers(1, &framebuffer_);
  glGenTextures(2, textures_.data());
}

RenderTarget::~RenderTarget() {
  glDeleteFramebuffers(1, &framebuffer_);
  glDeleteTextures(2, textures_.data());
}

void RenderTarget::Bind(QSize size) {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer_);
  glViewport(0, 0, size.width(), size.height());
  if (size == size_) return;
  const auto attach = [&](GLenum attachment, GLuint texture, GLint storage, GLenum format, GLenum type) {
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, storage, size.width(), size.height(), 0, format, type, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, texture, 0);
    glBindTexture(GL_TEXTURE_2D, 0);
  };
  size_ = {};
  attach(GL_COLOR_ATTACHMENT0, textures_[0], GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE);
  attach(GL_DEPTH_ATTACHMENT, textures_[1], GL_DEPTH_COMPONENT32F, GL_DEPTH_COMPONENT, GL_FLOAT);
  if (glGetError() != GL_NO_ERROR || glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    throw std::runtime_error("OpenGL cannot draw a 3D view of this size.");
  size_ = size;
}

void RenderTarget::BindAsTextures(int colourUnit, int depthUnit) {
  glActiveTexture(GL_TEXTURE0 + depthUnit);
  glBindTexture(GL_TEXTURE_2D, textures_[1]);
  glActiveTexture(GL_TEXTURE0 + colourUnit);
  glBindTexture(GL_TEXTURE_2D, textures_[0]);
}

void GpuBatch::Upload(GLenum kind, GLuint buffer, const auto& items, GLenum usage) {
  glBindBuffer(kind, buffer);
  glBufferData(kind, items.size() * sizeof(items[0]), items.data(), usage);
}

GpuBatch::GpuBatch(const Batch& batch) : mode_(batch.primitive == Primitive::Lines ? GL_LINES : GL_TRIANGLES) {
  initializeOpenGLFunctions();
  glGenVertexArrays(1, &vertexArray_);
  glGenBuffers(buffers_.size(), buffers_.data());
  glBindVertexArray(vertexArray_);

  Upload(GL_ARRAY_BUFFER, buffers_[VertexBuffer], batch.vertices, GL_STATIC_DRAW);
  glVertexAttribPointer(PositionAttribute, 3, GL_FLOAT, false, sizeof(Vertex), At(offsetof(Vertex, position)));
  glVertexAttribPointer(ColourAttribute, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), At(offsetof(Vertex, colour)));
  glVertexAttribPointer(NormalAttribute, 4, GL_BYTE, true, sizeof(Vertex), At(offsetof(Vertex, normal)));
  for (const Attribute attribute : {PositionAttribute, ColourAttribute, NormalAttribute})
    glEnableVertexAttribArray(attribute);

  const bool quads = batch.primitive == Primitive::Quads;
  const auto ofQuads = TrianglesOfQuads(quads ? batch.vertices.size() : 0);
  const auto& indices = quads ? ofQuads : batch.indices;
  indexed_ = !indices.empty();
  count_ = indexed_ ? indices.size() : batch.vertices.size();
  if (indexed_) Upload(GL_ELEMENT_ARRAY_BUFFER, buffers_[IndexBuffer], indices, GL_STATIC_DRAW);

  if (batch.texture.isNull()) return;
  GLint largest = 0;
  glGetIntegerv(GL_MAX_TEXTURE_SIZE, &largest);
  texture_ = TextureOf(batch.texture, largest);
}

GpuBatch::~GpuBatch() {
  glDeleteVertexArrays(1, &vertexArray_);
  glDeleteBuffers(buffers_.size(), buffers_.data());
}

void GpuBatch::Draw(const std::vector<Copy>* copies) {
  glBindVertexArray(vertexArray_);
  if (texture_) texture_->bind(0u);
  if (copies) {
    Upload(GL_ARRAY_BUFFER, buffers_[CopyBuffer], *copies, GL_STREAM_DRAW);
    glVertexAttribPointer(OffsetAttribute, 3, GL_FLOAT, false, sizeof(Copy), At(offsetof(Copy, position)));
    glVertexAttribPointer(ColourAttribute, 4, GL_UNSIGNED_BYTE, true, sizeof(Copy), At(offsetof(Copy, colour)));
    glEnableVertexAttribArray(OffsetAttribute);
    glVertexAttribDivisor(OffsetAttribute, 1);
    glVertexAttribDivisor(ColourAttribute, 1);
  } else {
    glVertexAttrib3f(OffsetAttribute, 0, 0, 0);
  }
  const GLsizei times = copies ? copies->size() : 1;
  if (indexed_)
    glDrawElementsInstanced(mode_, count_, GL_UNSIGNED_INT, nullptr, times);
  else
    glDrawArraysInstanced(mode_, 0, count_, times);
}

}  // namespace quorvel
