#include "viewer/scene3d/windows/Panel3D.h"

#include "viewer/base/MainWindowPort.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/scene3d/render/SceneView.h"

namespace quorvel {
namespace {

bool IsTyping() {
  const QWidget* focus = QApplication::focusWidget();
  return focus && focus->testAttribute(Qt::WA_InputMethodEnabled);
}

}  // namespace

Panel3D::Panel3D(QWidget* page) : QWidget(page) {
  setObjectName("OpenGLPanel");
  setStatusTip("Move the mouse with Ctrl to look around, with Shift to walk. Shift and the wheel zoom.");
  setMouseTracking(true);
  setFocusPolicy(Qt::ClickFocus);
  setAttribute(Qt::WA_OpaquePaintEvent);
  hide();
  qApp->installEventFilter(this);
}

void Panel3D::ShowRendered() {
  const QSize size = Get3DViewSize(ZoomFactor);
  const TMapRect frame = Scene().Maplayout3D.Layout2DContext->ViewFrame;
  setGeometry({QPoint(qCeil(frame.x1 / ZoomFactor) + 1, qCeil(frame.y1 / ZoomFactor) + 1), size});
  repaint();  // at once: flights and movies don't return to the event loop
}

void Panel3D::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  if (!View3DImage.isNull()) return painter.drawImage(rect(), View3DImage);
  painter.fillRect(rect(), palette().window());
  painter.drawText(rect(), Qt::AlignCenter, "The 3D view is not available.");
}

void Panel3D::Pick(QPoint position) {
  const auto marked = [] {
    return PickedWallKind == NothingPicked ? std::pair<int, std::array<int, 3>>(NothingPicked, {})
                                           : std::pair(PickedWallKind, PickedCell);
  };
  const auto before = marked();
  const QPoint pixel = position * MapBitmap.devicePixelRatio();
  const PickReadOut readOut = Pick3DFacadeElement(pixel.x(), pixel.y());
  if (OnPick) OnPick(readOut);
  if (marked() == before) return;
  View3DChanged = true;
  Render3DView();
}

void Panel3D::mouseMoveEvent(QMouseEvent* event) {
  const bool looks = event->modifiers() & Qt::ControlModifier;
  const bool moves = event->modifiers() == Qt::ShiftModifier && event->buttons() == Qt::NoButton;
  setCursor(looks || moves ? Qt::SizeAllCursor : Qt::ArrowCursor);
  if (looks || moves) {
    PickedWallKind = NothingPicked;  // a marker that followed would double the renders
    mouse_.Handle3DMouseMove(event->globalPosition().toPoint(), looks ? MouseNavigation::Look : MouseNavigation::Move);
  } else {
    mouse_.Restart();
    Pick(event->position().toPoint());
  }
}

void Panel3D::mousePressEvent(QMouseEvent* event) {
  if (event->button() == Qt::RightButton && PickedWallKind != NothingPicked)
    MainWindow().ExploreGrid(PickedCell[0], PickedCell[1], PickedCell[2], PickedWallKind);
}

void Panel3D::wheelEvent(QWheelEvent* event) {
  constexpr int Notch = QWheelEvent::DefaultDeltasPerStep;
  if (event->modifiers() != Qt::ShiftModifier) return;
  wheelTravel_ += event->angleDelta().y();
  for (; wheelTravel_ <= -Notch; wheelTravel_ += Notch) ZoomIn3DView();
  for (; wheelTravel_ >= Notch; wheelTravel_ -= Notch) ZoomOut3DView();
}

bool Panel3D::eventFilter(QObject* receiver, QEvent* event) {
  if (!receiver->isWidgetType() || !isVisible()) return false;
  const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
  if (isKey) return static_cast<QWidget*>(receiver)->window() == window() && HandleKey(*static_cast<QKeyEvent*>(event));
  return receiver == parent() && HandlePageEvent(*event);
}

bool Panel3D::HandleKey(const QKeyEvent& event) {
  if (event.type() == QEvent::KeyRelease) {
    mouse_.Restart();
    return false;
  }
  if (event.key() == Qt::Key_Control || event.key() == Qt::Key_Shift) mouse_.Restart(QCursor::pos());
  if (!KeyboardNavigation || IsTyping() || !Navigate3DByKey(event.key(), event.modifiers())) return false;
  if (OnKeyStep) OnKeyStep(ViewerPlaceText(), ViewerAnglesText());
  return true;
}

bool Panel3D::HandlePageEvent(QEvent& event) {
  if (event.type() == QEvent::Wheel) {
    wheelEvent(static_cast<QWheelEvent*>(&event));
    return true;
  }
  if (event.type() != QEvent::MouseButtonPress && event.type() != QEvent::MouseButtonRelease) return false;
  const auto& click = static_cast<QMouseEvent&>(event);
  if (event.type() == QEvent::MouseButtonPress) {
    mouse_.Begin3DMouseDrag(click.position().toPoint());
    parentWidget()->setCursor(Qt::SizeAllCursor);
  } else {
    if (click.modifiers() == Qt::ShiftModifier) mouse_.End3DMouseDrag(click.position().toPoint());
    parentWidget()->unsetCursor();
  }
  return true;
}

}  // namespace quorvel
