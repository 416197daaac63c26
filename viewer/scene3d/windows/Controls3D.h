#pragma once

#include "viewer/scene3d/windows/OverviewWindow.h"
#include "viewer/scene3d/windows/Panel3D.h"
#include "viewer/scene3d/windows/ViewControlWindow.h"
#include "windows/Form.h"

namespace quorvel {

// All that the main window has for a 3D map: the panel on its page, the ribbon page "3D", the two tool windows and the
// clock of the particles, which runs while their animation does.
class Controls3D : public QObject {
 public:
  // The page is the widget that shows MapBitmap.
  Controls3D(QWidget* mainWindow, QWidget* page);
  ~Controls3D() override;

  Panel3D* const OpenGLPanel;

  Items RibbonPage(std::function<void()> showMapsAndScenes);  // once

  void Update3DViewData();  // shows the camera
  void FollowMapMode();     // the panel shows exactly in 3D maps; a 2D map also closes the tool windows
  void ShowViewControl();   // in a 3D map, near the main window's upper right corner

 private:
  bool eventFilter(QObject* toolWindow, QEvent* event) override;
  void AfterRender(bool recompiled);
  void ShowOverview();
  void SetCamera();
  void ResetCamera();
  void SetViewMode(bool global);

  QWidget* mainWindow_;
  TFrmViewControl* viewControl_;
  TfrmOverViewMap* overview_;
  QAction *firstPerson_, *thirdPerson_, *showOverview_, *showViewControl_;
  Form camera_;
  QTimer particleTimer_;
};

}  // namespace quorvel
