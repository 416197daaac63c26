// The geometry of noisy fields of N x N x 35 cells, and a frame of the scene beside the same quads from a bare vertex
// buffer. Needs a display: LP_NUM_THREADS=2 xvfb-run -a bench_Scene3D

#include <benchmark/benchmark.h>

#include <QOffscreenSurface>
#include <QOpenGLFramebufferObject>
#include <QOpenGLFunctions_2_1>

#include "tests/viewer/scene3d/support/SceneWorld.h"
#include "viewer/scene3d/render/Renderer.h"

namespace quorvel {
namespace {

constexpr int Levels = 35;
constexpr QSize Screen(1160, 840);

// Half of all cells are selected, and nearly all are cut by the surface: no field is worse.
void FillWithNoise(SceneWorld& world) {
  std::mt19937 random(1);
  ForEachCell(world.Grid(), [&](int i, int j, int k) {
    world.IsoSurfaceLayer3D.Data(i, j, k) = world.Datalayer3D.Data(i, j, k) = random() % 2000 / 1000.0f;
  });
  world.Datalayer3D.Visible = true;
  world.Datalayer3D.Settings = {.SelectbyValue = true, .selectionValue = {1.5f, 0.5f}};
}

void DataVolume(benchmark::State& state) {
  SceneWorld world(state.range(), state.range(), Levels);
  FillWithNoise(world);
  for (auto _ : state) state.counters["quads"] = world.Datalayer3D.DrawLayer(true)->front().vertices.size() / 4;
}
BENCHMARK(DataVolume)->Arg(125)->Arg(250)->Unit(benchmark::kMillisecond);

void IsoSurface(benchmark::State& state) {
  SceneWorld world(state.range(), state.range(), Levels);
  FillWithNoise(world);
  world.AddLevel(1.0005f);
  for (auto _ : state)
    state.counters["triangles"] = world.IsoSurfaceLayer3D.DrawLayer(true)->front().indices.size() / 3;
}
BENCHMARK(IsoSurface)->Arg(125)->Arg(250)->Unit(benchmark::kMillisecond);

// The frame of a noisy volume that fills most of the view.
Frame NoisyFrame(SceneWorld& world) {
  static int argumentCount = 1;
  static char name[] = "bench", *arguments[] = {name};
  if (!qGuiApp) new QGuiApplication(argumentCount, arguments);
  FillWithNoise(world);
  world.Maplayout3D.Light3D = true;
  world.Eye().tz = -1.2f * world.Maplayout3D.maxdx - Levels;
  return ComposeFrame();
}

void SceneFrame(benchmark::State& state) {
  SceneWorld world(state.range(), state.range(), Levels);
  const Frame frame = NoisyFrame(world);
  Renderer renderer;
  renderer.Render(frame, Screen, Frustum::OfPicture(Screen));
  const int uploads = renderer.Uploads();
  for (auto _ : state) renderer.Render(ComposeFrame(), Screen, Frustum::OfPicture(Screen), &View3DDepths);
  state.counters["uploads"] = renderer.Uploads() - uploads;
  state.counters["quads"] = world.Datalayer3D.DrawLayer(false)->front().vertices.size() / 4;
}

void BareVertexBuffer(benchmark::State& state) {
  SceneWorld world(state.range(), state.range(), Levels);
  const Frame frame = NoisyFrame(world);
  const auto& vertices = world.Datalayer3D.DrawLayer(false)->front().vertices;
  QOffscreenSurface surface;
  surface.create();
  QOpenGLContext context;
  context.create();
  context.makeCurrent(&surface);
  QOpenGLFunctions_2_1 gl;
  gl.initializeOpenGLFunctions();
  QOpenGLFramebufferObject target(Screen, QOpenGLFramebufferObject::Depth);
  target.bind();
  QOpenGLBuffer buffer;
  buffer.create();
  buffer.bind();
  buffer.allocate(vertices.data(), vertices.size() * sizeof(Vertex));
  gl.glVertexPointer(3, GL_FLOAT, sizeof(Vertex), nullptr);
  gl.glColorPointer(4, GL_UNSIGNED_BYTE, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, colour)));
  gl.glNormalPointer(GL_BYTE, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, normal)));
  for (const GLenum array : {GL_VERTEX_ARRAY, GL_COLOR_ARRAY, GL_NORMAL_ARRAY}) gl.glEnableClientState(array);
  for (const GLenum feature : {GL_DEPTH_TEST, GL_CULL_FACE, GL_LIGHTING, GL_LIGHT0, GL_COLOR_MATERIAL})
    gl.glEnable(feature);

  const Frustum view = Frustum::OfPicture(Screen);
  gl.glViewport(0, 0, Screen.width(), Screen.height());
  gl.glLoadMatrixf(frame.eyes[0].modelView.constData());
  gl.glMatrixMode(GL_PROJECTION);
  gl.glFrustum(view.left, view.right, view.bottom, view.top, Frustum::Near, Frustum::Far);
  QImage image(Screen, QImage::Format_RGB32);
  const auto draw = [&] {
    gl.glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    gl.glDrawArrays(GL_QUADS, 0, vertices.size());
    gl.glReadPixels(0, 0, Screen.width(), Screen.height(), GL_BGRA, GL_UNSIGNED_BYTE, image.bits());
  };
  draw();
  for (auto _ : state) draw();
}

// 100,000, a million and 3.3 million quads.
void FrameSizes(benchmark::internal::Benchmark* bench) {
  bench->Arg(43)->Arg(137)->Arg(250)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->MinTime(2);
}
BENCHMARK(SceneFrame)->Apply(FrameSizes);
BENCHMARK(BareVertexBuffer)->Apply(FrameSizes);

}  // namespace
}  // namespace quorvel
