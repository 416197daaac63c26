#include "viewer/scene3d/windows/ViewControlWindow.h"

#include "viewer/scene3d/Scene3D.h"
#include "viewer/scene3d/render/Navigation.h"
#include "viewer/scene3d/windows/ExportBitmapDialog.h"

namespace quorvel {

TFrmViewControl::TFrmViewControl(QWidget* owner) : ToolWindow("TFrmViewControl", "View Control", owner) {
  setAttribute(Qt::WA_ShowWithoutActivating);
  MoveTimer->setInterval(20);
  connect(MoveTimer, &QTimer::timeout, this, [this] {
    heldMove_();
    ShowCameraMove();
  });
  connect(this, &QDialog::finished, MoveTimer, &QTimer::stop);  // closed with a button still down

  SetContent({Row({Grid({{Held("moveforwardBt", "forward", "arrow-up", &TCamera::moveforward, 2),
                          Held("movebackwardBt", "backward", "arrow-down", &TCamera::movebackward, 2)},
                         {Held("moveleftBt", "left", "arrow-left", &TCamera::moveleft, 2),
                          Held("moverightBt", "right", "arrow-right", &TCamera::moveright, 2)}}),
                   Grid({{"Zoom", Held("zoomINBt", "+", nullptr, &TCamera::zoomin, 2),
                          Held("zoomoutBt", "-", nullptr, &TCamera::zoomout, 2)},
                         {"Height", Held("bt_increaseHeight", "+", nullptr, &TCamera::changeHeight, -1),
                          Held("bt_decreaseHeight", "-", nullptr, &TCamera::changeHeight, 1)}}),
                   IconButton(ExportImageCommand("btScreencopy"))})});
}

QToolButton* TFrmViewControl::Held(const char* name, const char* caption, const char* icon,
                                   void (TCamera::*move)(float), float step) {
  QToolButton* button = Button(Command(name, caption, icon, [] {}));
  button->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
  connect(button, &QToolButton::pressed, this, [=, this] {
    heldMove_ = [=] { (SceneCamera().*move)(step); };
    MoveTimer->start();
  });
  connect(button, &QToolButton::released, MoveTimer, &QTimer::stop);
  return button;
}

}  // namespace quorvel
