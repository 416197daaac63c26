#include "viewer/scene3d/windows/Controls3D.h"

#include "viewer/scene3d/render/SceneView.h"
#include "viewer/scene3d/windows/ExportBitmapDialog.h"

namespace quorvel {

Controls3D::Controls3D(QWidget* mainWindow, QWidget* page)
    : OpenGLPanel(new Panel3D(page)),
      mainWindow_(mainWindow),
      viewControl_(new TFrmViewControl(mainWindow)),
      overview_(new TfrmOverViewMap(mainWindow)),
      firstPerson_(Switch("bt_FirstPersonViewMode", "1st Person", "person", [this](bool) { SetViewMode(false); })),
      thirdPerson_(Switch("bt_GlobalViewMode", "3rd Person", "globe", [this](bool) { SetViewMode(true); })),
      showOverview_(Switch("btMapOverview", "Map Overview", "map",
                           [this](bool down) { down ? ShowOverview() : overview_->hide(); })),
      showViewControl_(Switch("btControlWindow", "Control Window", "dpad",
                              [this](bool down) { down ? ShowViewControl() : viewControl_->hide(); })) {
  OneOf({firstPerson_, thirdPerson_})->setParent(this);
  viewControl_->installEventFilter(this);
  overview_->installEventFilter(this);
  OnView3DRendered = [this](bool recompiled) { AfterRender(recompiled); };

  particleTimer_.setSingleShot(true);  // each render winds it up, so a slow scene leaves time for the user
  connect(&particleTimer_, &QTimer::timeout, this, [] {
    View3DChanged = false;
    if (Scene().Particle3D.AnimationRunning) Render3DView();
  });
}

Controls3D::~Controls3D() { OnView3DRendered = {}; }

Items Controls3D::RibbonPage(std::function<void()> showMapsAndScenes) {
  const auto edit = [this](const char* name, float& value) {
    QWidget* control = camera_.Real(name, value, 2).control;
    control->setFixedWidth(control->fontMetrics().horizontalAdvance("-0000.000"));
    return control;
  };
  TCameraPosition& at = SceneCamera().Position;
  auto* keyboard = Switch("btKeyboardNavigation", "Keyboard Naviagtion", "keyboard", [this](bool down) {
    OpenGLPanel->KeyboardNavigation = down;
    if (down) OpenGLPanel->setFocus();
  });
  keyboard->setStatusTip("W, A, S, D and the arrows walk, Q and Y rise and sink. With Shift the arrows look around.");
  return {ToolGroup("3D Controls and Windows",
                    {LargeButton(Command("btMapsAndScenes", "Maps and Scenes", "film", showMapsAndScenes)),
                     Column({Button(showOverview_), Button(showViewControl_)})}),
          ToolGroup("Camera Position",
                    {Grid({{"Cam vertical view:", edit("e_camvertical", at.vertical), "", "Cam Position:"},
                           {"Cam horizontal view:", edit("e_camhorizontal", at.horizontal), "",
                            Row({edit("e_tx", at.tx), edit("e_ty", at.ty), edit("e_tz", at.tz)})}}),
                     Column({Button(Command("btApply3Dsettings", "Set camera ", "check2", [this] { SetCamera(); })),
                             Button(Command("btReset3D", "Reset camera ", "arrow-counterclockwise",
                                            [this] { ResetCamera(); }))})}),
          ToolGroup("Movement", {Column({Button(firstPerson_), Button(thirdPerson_)}), LargeButton(keyboard)}),
          ToolGroup("Export", {LargeButton(ExportImageCommand("btExportHighRes"))})};
}

void Controls3D::Update3DViewData() {
  (SceneCamera().globalview ? thirdPerson_ : firstPerson_)->setChecked(true);
  SceneCamera().UpdateCameralocation();
  if (overview_->isVisible()) overview_->mapdraw(false);
  camera_.Fill();
}

void Controls3D::FollowMapMode() {
  OpenGLPanel->setVisible(Scene().is3DMode);
  if (Scene().is3DMode) return;
  viewControl_->hide();
  overview_->hide();
}

void Controls3D::ShowViewControl() {
  if (!Scene().is3DMode || viewControl_->isVisible()) return;
  viewControl_->adjustSize();
  viewControl_->move(mainWindow_->frameGeometry().topRight() + QPoint(-viewControl_->width() - 50, 15));
  viewControl_->show();
}

// At first in the main window's lower right corner, where it doesn't cover the view.
void Controls3D::ShowOverview() {
  if (!overview_->testAttribute(Qt::WA_Moved))
    overview_->move(mainWindow_->geometry().bottomRight() - overview_->rect().bottomRight() - QPoint(10, 60));
  overview_->show();
}

// The buttons of the tool windows are down while these are open, however they were closed.
bool Controls3D::eventFilter(QObject* toolWindow, QEvent* event) {
  if (event->type() == QEvent::Show || event->type() == QEvent::Hide)
    (toolWindow == overview_ ? showOverview_ : showViewControl_)->setChecked(event->type() == QEvent::Show);
  return false;
}

void Controls3D::AfterRender(bool recompiled) {
  OpenGLPanel->ShowRendered();
  if (overview_->isVisible()) overview_->mapdraw(recompiled);
  const TParticlelayer3D& particles = Scene().Particle3D;
  if (particles.AnimationRunning && !View3DImage.isNull() && !particleTimer_.isActive())
    particleTimer_.start(std::max(particles.refreshfrequency, 1));
}

void Controls3D::SetCamera() {
  camera_.Store();
  ShowCameraMove();
}

// The view mode stays.
void Controls3D::ResetCamera() {
  SceneCamera().Position = {};
  ShowCameraMove();
}

void Controls3D::SetViewMode(bool global) {
  if (SceneCamera().globalview != global) SceneCamera().Switchviewmode();
  ShowCameraMove();
}

}  // namespace quorvel
