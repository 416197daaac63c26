#include "viewer/scene3d/render/Navigation.h"

#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/scene3d/Scene3D.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {
namespace {

constexpr float Stride = 12;  // m

struct KeyStep {
  using Step = void (TCamera::*)(float);
  int key;
  Step plain;  // by 1
  Step shifted;
  float shiftedBy;
};

constexpr KeyStep KeySteps[] = {{Qt::Key_Up, &TCamera::moveforward, &TCamera::LookUp, 1},
                                {Qt::Key_Down, &TCamera::movebackward, &TCamera::LookDown, 1},
                                {Qt::Key_Right, &TCamera::moveright, &TCamera::Lookright, 1},
                                {Qt::Key_Left, &TCamera::moveleft, &TCamera::LookLeft, 1},
                                {Qt::Key_W, &TCamera::moveforward, &TCamera::moveforward, Stride},
                                {Qt::Key_S, &TCamera::movebackward, &TCamera::movebackward, Stride},
                                {Qt::Key_D, &TCamera::moveright, &TCamera::moveright, Stride},
                                {Qt::Key_A, &TCamera::moveleft, &TCamera::moveleft, Stride},
                                {Qt::Key_Q, &TCamera::moveup, &TCamera::moveup, Stride + 1},
                                {Qt::Key_Y, &TCamera::movedown, &TCamera::movedown, Stride + 1}};

std::string Text(float value) { return FixedText(value, 1, 2); }

}  // namespace

void ShowCameraMove() {
  View3DChanged = true;
  MainWindow().Update3DViewData();
  Render3DView();
}

bool Navigate3DByKey(int key, Qt::KeyboardModifiers modifiers) {
  const auto* step = std::ranges::find(KeySteps, key, &KeyStep::key);
  if (step == std::end(KeySteps)) return false;
  if ((modifiers & ~Qt::KeypadModifier) == Qt::ShiftModifier)
    (SceneCamera().*step->shifted)(step->shiftedBy);
  else
    (SceneCamera().*step->plain)(1);
  ShowCameraMove();
  return true;
}

void ZoomIn3DView() {
  SceneCamera().zoomin(Stride);
  ShowCameraMove();
}

void ZoomOut3DView() {
  SceneCamera().zoomout(Stride);
  ShowCameraMove();
}

std::string ViewerPlaceText() {
  const TCameraPosition& at = SceneCamera().Position;
  return "x: " + Text(at.ViewerPosx) + " y:" + Text(at.ViewerPosy) + " z:" + Text(-at.tz);
}

std::string ViewerAnglesText() {
  const TCameraPosition& at = SceneCamera().Position;
  return "camera.horizontal: " + Text(at.horizontal) + " camera.vertical " + Text(at.vertical);
}

void MouseNavigation::Handle3DMouseMove(QPoint position, Mode mode) {
  const QPoint back = last_.value_or(position) - position;
  const int travel = std::max(std::abs(back.x()), std::abs(back.y()));
  if (last_ && travel < 2) return;
  if (!std::exchange(last_, position)) return;

  if (mode == Look) {
    const float haste = travel / 50.0f;
    SceneCamera().Lookright(back.x() * haste);
    SceneCamera().LookDown(back.y() * haste);
  } else {
    const float pixelsPerMetre = Scene().Maplayout3D.mouse2ShiftFactor;  // typed by the user
    const float step = pixelsPerMetre != 0 ? travel / pixelsPerMetre : 0;
    SceneCamera().moveforward(SignOf(back.y()) * step);
    SceneCamera().moveleft(SignOf(back.x()) * step);
  }
  ShowCameraMove();
}

void MouseNavigation::End3DMouseDrag(QPoint position) {
  const QPoint back = std::exchange(dragStart_, position) - position;
  SceneCamera().Position.vertical -= back.y() / 10.0f;
  SceneCamera().Position.horizontal -= back.x() / 10.0f;
  ShowCameraMove();
}

}  // namespace quorvel
