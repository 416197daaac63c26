#include "viewer/scene3d/windows/ViewControlWindow.h"

#include "viewer/scene3d/Scene3D.h"
#include "viewer/scene3d/render/Navigation.h"
#include "viewer/scene3d/windows/ExportBitmapDialog.h"

namespace quorvel {

TFrmViewControl::TFrmViewControl(QWidget* owner) : ToolWindow("TFrmViewControl", "View Control", owner) {
  setAttribute(Qt::WA_ShowWithoutActivating);
  MoveTimer->setInterval(20);
  connect(MoveTimer, &QTimer::timeout, this, [this] { heldMove_(); });
  connect(this, &QDialog::finished, MoveTimer, &QTimer::stop);  // closed with a button still down

  QWidget* buttons =
      Grid({{Held("moveforwardBt", "forward", &TCamera::moveforward, 2),
             Held("movebackwardBt", "backward", &TCamera::movebackward, 2), "Zoom",
             Held("zoomINBt", "+", &TCamera::zoomin, 2), Held("zoomoutBt", "-", &TCamera::zoomout, 2),
             IconButton(ExportImageCommand("btScreencopy"))},
            {Held("moveleftBt", "left", &TCamera::moveleft, 2), Held("moverightBt", "right", &TCamera::moveright, 2),
             "Height", Held("bt_increaseHeight", "+", &TCamera::changeHeight, -1),
             Held("bt_decreaseHeight", "-", &TCamera::changeHeight, 1)}});
  SetContent({buttons}, {NoButton, NoButton}, buttons->sizeHint());  // narrower than a dialog: it lies over the ribbon
  layout()->setSizeConstraint(QLayout::SetFixedSize);
}

QToolButton* TFrmViewControl::Held(const char* name, const char* caption, void (TCamera::*move)(float), float step) {
  QToolButton* button = Button(Command(name, caption, nullptr, [] {}));
  button->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  connect(button, &QToolButton::pressed, this, [=, this] {
    heldMove_ = [=] {
      (SceneCamera().*move)(step);
      ShowCameraMove();
    };
    MoveTimer->start();
    heldMove_();  // a tap may be over before the first tick
  });
  connect(button, &QToolButton::released, MoveTimer, &QTimer::stop);
  return button;
}

}  // namespace quorvel
