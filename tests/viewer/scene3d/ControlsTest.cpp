#include <QTest>

#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "tests/viewer/base/RecordingMainWindow.h"
#include "tests/viewer/base/ViewerHome.h"
#include "tests/viewer/scene3d/support/SceneWorld.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"
#include "viewer/scene3d/windows/Controls3D.h"
#include "viewer/scene3d/windows/ExportBitmapDialog.h"

namespace quorvel {
namespace {

class Controls : public testing::Test, public RecordingMainWindow, protected WorksWindow {
 protected:
  Controls() {
    world.AddItem(1, 0);
    world.Fill(world.Special3D, {0, 1, 2, 3, 0, 0}, 1);  // in the north-west
    world.Fill(world.FacadeLayer3D, {0, 1, 2, 3, 1, 1}, {-999, -999, 4});
    Row(controls.RibbonPage({}))->setParent(&window);
    page->resize(600, 500);
    window.show();
    controls.FollowMapMode();
    ShowCameraMove();
  }
  void Update3DViewData() override { controls.Update3DViewData(); }
  const QObject& Window() const override { return window; }

  ScriptedUser user;
  ViewerHome home;
  SceneWorld world{6, 4, 4, 10};
  QWidget window;
  QWidget* page = new QWidget(&window);
  Controls3D controls{&window, page};
  Panel3D& panel = *controls.OpenGLPanel;
};

TEST_F(Controls, TheRibbonShowsAndSetsTheCamera) {
  EXPECT_EQ(panel.geometry(), QRect(11, 11, 398, 388));
  Edit("e_camhorizontal").setText("-30");
  Edit("e_tz").setText("-60");
  Click("btApply3Dsettings");
  EXPECT_EQ(Edit("e_camhorizontal").text(), "330.00");
  EXPECT_EQ(world.Eye().tz, -60);
  Click("btReset3D");
  Click("bt_FirstPersonViewMode");
  EXPECT_FALSE(world.Maplayout3D.Camera.globalview);
  EXPECT_EQ(Edit("e_camvertical").text() + " " + Edit("e_ty").text(), "315.00 106.07");
  Click("btReset3D");
  EXPECT_FALSE(world.Maplayout3D.Camera.globalview);
  EXPECT_EQ(Edit("e_ty").text() + " " + Edit("e_tz").text(), "0.00 -150.00");
}

TEST_F(Controls, KeysWalkOnlyWhenSwitchedOnAndTheMousePicks) {
  QTest::keyClick(&panel, Qt::Key_D);
  EXPECT_EQ(world.Eye().tx, 0);
  Click("btKeyboardNavigation");
  QTest::keyClick(&panel, Qt::Key_D, Qt::ShiftModifier);
  EXPECT_EQ(world.Eye().tx, -12);

  std::string value;
  panel.OnPick = [&](const PickReadOut& pick) { value = pick.value; };
  const QPoint roof = PixelOf({-15, 15, 10});
  const QImage unmarked = View3DImage;
  QMouseEvent move(QEvent::MouseMove, roof, roof, Qt::NoButton, {}, {});
  QApplication::sendEvent(&panel, &move);
  EXPECT_EQ(value, "4.0000");
  EXPECT_NE(View3DImage, unmarked);
  QTest::mouseClick(&panel, Qt::RightButton, {}, roof);
  EXPECT_EQ(Count("ExploreGrid 1 3 1 2"), 1);

  QTest::mousePress(page, Qt::LeftButton, {}, {500, 450});
  QTest::mouseRelease(page, Qt::LeftButton, Qt::ShiftModifier, {550, 450});
  EXPECT_EQ(world.Eye().horizontal, 5);
}

TEST_F(Controls, OnAFineScreenTheViewIsAsSharpAsThePageAndPicksTheSame) {
  const QScopedValueRollback page(MapBitmap, QImage(1, 1, QImage::Format_RGB32));
  MapBitmap.setDevicePixelRatio(2);
  Render3DView();
  EXPECT_EQ(View3DImage.size(), 2 * panel.size());
  const QPoint roof = PixelOf({-15, 15, 10}) / 2;
  QMouseEvent move(QEvent::MouseMove, roof, roof, Qt::NoButton, {}, {});
  QApplication::sendEvent(&panel, &move);
  EXPECT_EQ(std::pair(PickedWallKind, PickedCell), std::pair(2, std::array{1, 3, 1}));
}

TEST_F(Controls, TheViewControlMovesWhileAButtonIsHeld) {
  Click("btControlWindow");
  auto& right = Control<QToolButton>(window, "moverightBt");
  right.click();
  EXPECT_EQ(world.Eye().tx, -2) << "the shortest tap is a step";
  QTest::mousePress(&right, Qt::LeftButton);
  EXPECT_TRUE(QTest::qWaitFor([&] { return world.Eye().tx <= -8; }, 60'000));
  QTest::mouseRelease(&right, Qt::LeftButton);
  EXPECT_FALSE(Control<QTimer>(window, "MoveTimer").isActive());
  QTest::mousePress(&right, Qt::LeftButton);
  right.window()->close();
  EXPECT_FALSE(Control<QTimer>(window, "MoveTimer").isActive());
  EXPECT_FALSE(Control<QToolButton>(window, "btControlWindow").isChecked());
}

TEST_F(Controls, ParticlesRunByThemselves) {
  world.Fill(world.Particle3D, world.Grid(), {1, 0, 0});
  world.Particle3D.ParticleArealimit = {0, 0, 0, 0, 0, 0};
  world.Particle3D.NrParticles2Use = 1;
  world.Particle3D.InitAnimation();
  Render3DView();
  EXPECT_TRUE(QTest::qWaitFor([&] { return world.Particle3D.Particles3D[0].x > 0.04f; }, 60'000));
}

TEST_F(Controls, TheOverviewShowsBuildingsAndTheLineOfSight) {
  world.Eye() = {.vertical = 0, .horizontal = 90};  // above the middle, heading east
  Click("btMapOverview");
  QImage plan = Control<QWidget>(window, "mappanel").grab().toImage();
  const auto at = [&](int x, int y) { return plan.pixelColor(plan.rect().center() + QPoint(x, -y) * 5.7); };
  EXPECT_NEAR(at(-20, 10).red(), 77, 1);
  EXPECT_EQ(at(-20, -10), Qt::white);
  EXPECT_GT(at(20, 0).red(), at(20, 0).green() + 150);

  world.Eye().horizontal = 300;  // towards the house
  ShowCameraMove();
  plan = Control<QWidget>(window, "mappanel").grab().toImage();
  EXPECT_NEAR(at(-20, 10).red(), 77, 1) << "the cone hides no building";
}

TEST_F(Controls, TheExportReportsOnlyAFileThatWasWritten) {
  MapsDir = home.Path();
  for (const auto& [width, file, message] : {std::tuple("abc", "a.bmp", "above 0"),
                                             {"40", "missing/a.bmp", "missing/a.bmp"},
                                             {"40", "a.bmp", "Rendering saved to file "}}) {
    user.Seen.clear();
    QTimer::singleShot(0, [&, width = width, file = file] {
      Control<QLineEdit>("e_width").setText(width);
      Control<QLineEdit>("e_height").setText("30");
      Control<QLineEdit>("e_Filename").setText(file);
      auto& buttons = Control<QDialogButtonBox>("buttons");
      buttons.button(QDialogButtonBox::Ok)->click();
      if (buttons.isVisible()) buttons.button(QDialogButtonBox::Cancel)->click();
    });
    const bool written = TDlgExport3DBMPOptions().Execute();
    EXPECT_EQ(written, FileExists(home / "a.bmp"));
    ASSERT_EQ(user.Seen.size(), 1u);
    EXPECT_TRUE(ContainsIgnoringCase(user.Seen[0], message)) << user.Seen[0];
    EXPECT_EQ(Mode, wmIdle);
  }
  EXPECT_EQ(QImage((home / "a.bmp").c_str()).size(), QSize(40, 30));

  ScriptedUser careful({"No"});
  QTimer::singleShot(0, [&] {
    Control<QLineEdit>("e_Filename").setText("a.bmp");
    Control<QLineEdit>("e_width").setText("50");
    auto& buttons = Control<QDialogButtonBox>("buttons");
    buttons.button(QDialogButtonBox::Ok)->click();
    buttons.button(QDialogButtonBox::Cancel)->click();
  });
  EXPECT_FALSE(TDlgExport3DBMPOptions().Execute());
  EXPECT_EQ(QImage((home / "a.bmp").c_str()).size(), QSize(40, 30));
}

}  // namespace
}  // namespace quorvel
