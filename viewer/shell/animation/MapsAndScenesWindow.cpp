#include "viewer/shell/animation/MapsAndScenesWindow.h"

#include "common/system/Paths.h"
#include "common/text/TypedNumbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/scene3d/Scene3D.h"
#include "viewer/shell/animation/MovieMakerDialog.h"
#include "viewer/shell/animation/Playback.h"
#include "viewer/shell/animation/SceneList.h"
#include "windows/Captions.h"
#include "windows/Theme.h"

namespace quorvel {

TfrmMapsAndScenes::TfrmMapsAndScenes()
    : btReplaceScene(Command("btReplaceScene", "Replace scene at 0 s", "arrow-repeat", [this] { ReplaceScene(); })),
      btDeleteScene(Command("btDeleteScene", "Delete scene at 0 S", "trash", [this] { DeleteScene(); })),
      bt_PreviewAniFromSelection(Switch("bt_PreviewAniFromSelection", "Run animation from selected scene", "skip-end",
                                        [this](bool) { TogglePreview(bt_PreviewAniFromSelection, Selected()); })),
      bt_PreviewAnimation(Switch("bt_PreviewAnimation", "Run animation from the start", "play",
                                 [this](bool) { TogglePreview(bt_PreviewAnimation, 0); })) {
  Named("TfrmMapsAndScenes", this)->setWindowTitle("Maps and Scenes");
  auto* add = Command("AddPos3DBt", "Add scene", "plus-lg", [this] { AddScene(); });
  auto* open = Command("btOpenAnimation", "Open an animation", "folder2-open", [this] {
    if (OpenAnimation()) RebuildScenes();
  });
  auto* save = Command("btSaveAsAnimation", "Save this animation as...", "box-arrow-in-down", [this] {
    if (SaveAnimationAs()) WritePositionList();
  });
  auto* movie =
      Command("btMakeMovie", "Generate movie from animation using FFmpeg...", "film", [this] { MakeMovie(); });
  movie->setIconText("Movie...");
  auto* clear = Command("btNewScript", "New animation", "file-earmark-plus", [this] { NewScript(); });

  auto* layout = new QVBoxLayout(this);
  layout->addWidget(RollOut("Scene", {{"at time", TimestampEdt},
                                      {"Name/ Description", e_scenename},
                                      {"Increment:", e_IncrementAnimation},
                                      {Widening(Button(add))},
                                      {Widening(Button(btReplaceScene))},
                                      {Widening(Button(btDeleteScene))}}));
  layout->addWidget(Stack({WithRole("heading", roAnimationlist),
                           Row({IconButton(bt_PreviewAnimation), IconButton(bt_PreviewAniFromSelection), Button(movie),
                                Spring(), IconButton(clear), IconButton(open), IconButton(save)}),
                           firstSteps_, PositionLB, l_time, movie_bar}),
                    1);
  movie_bar->hide();
  PositionLB->setIconSize(ThumbnailSize);
  connect(PositionLB, &QListWidget::currentRowChanged, this, [this] { FollowSelection(); });
  for (const auto chosen : {&QListWidget::itemClicked, &QListWidget::itemActivated})
    connect(PositionLB, chosen, this, [this] { Attempt([this] { ShowSelectedScene(); }); });
  FlightTimer->setInterval(20);
  connect(FlightTimer, &QTimer::timeout, this, [this] { FlightTimerTimer(); });
  WritePositionList();
}

int TfrmMapsAndScenes::Selected() const {
  return PositionLB->currentRow() < AnimationScript.NrPathpoints() ? PositionLB->currentRow() : -1;
}

float TfrmMapsAndScenes::Increment() const { return TypedFloat(e_IncrementAnimation->text().toStdString()); }

void TfrmMapsAndScenes::RebuildScenes() {
  StopPreview();
  MakeSceneThumbnails();
  WritePositionList();
}

void TfrmMapsAndScenes::WritePositionList() {
  PositionLB->clear();
  for (const TPathpoint& scene : AnimationScript.Pathpoints)
    new QListWidgetItem(Untinted(QPixmap::fromImage(scene.thumbnail)), SceneCaption(scene).c_str(), PositionLB);
  roAnimationlist->setText(FileNameOf(AnimationScript.name).c_str());
  roAnimationlist->setHidden(AnimationScript.name.empty());
  const bool empty = AnimationScript.Pathpoints.empty();
  firstSteps_->setVisible(empty);
  TimestampEdt->setText(ProposedTimeText(empty ? 0 : AnimationScript.GetScriptLength() + Increment()).c_str());
  PositionLB->setCurrentRow(0);
  FollowSelection();
}

// The two buttons always name the scene that they would act on.
void TfrmMapsAndScenes::FollowSelection() {
  for (QAction* command : {btReplaceScene, btDeleteScene}) command->setEnabled(Selected() >= 0);
  if (Selected() < 0) return;
  const std::string time = SecondsText(AnimationScript.Pathpoints[Selected()].Timemark);
  SetCaption(btReplaceScene, "Replace scene at " + time + " s");
  SetCaption(btDeleteScene, "Delete scene at " + time + " s");
}

void TfrmMapsAndScenes::AddScene() {
  const float time = ReadSceneTime(TimestampEdt->text().toStdString());
  Add3DPosition(time, e_scenename->text().toStdString());
  WritePositionList();
  TimestampEdt->setText(ProposedTimeText(time + Increment()).c_str());
  e_scenename->clear();
}

void TfrmMapsAndScenes::ReplaceScene() {
  if (Selected() < 0) return;
  Add3DPosition(AnimationScript.Pathpoints[Selected()].Timemark, e_scenename->text().toStdString());
  WritePositionList();
}

void TfrmMapsAndScenes::DeleteScene() {
  AnimationScript.RemovePosition(Selected());
  MapChanged = true;
  WritePositionList();
}

void TfrmMapsAndScenes::NewScript() {
  if (!AnimationScript.Pathpoints.empty()) MapChanged = true;
  AnimationScript.resetanimation();
  RebuildScenes();
}

void TfrmMapsAndScenes::ShowSelectedScene() {
  if (Selected() < 0) return;
  StopPreview();
  const TPathpoint& scene = AnimationScript.Pathpoints[Selected()];
  e_scenename->setText(scene.name.c_str());
  l_time->setText((SecondsText(scene.Timemark) + " s").c_str());
  GotoPathpoint(Selected(), true);
}

void TfrmMapsAndScenes::TogglePreview(QAction* button, int firstScene) {
  if (FlightTimer->isActive() || firstScene < 0 || AnimationScript.Pathpoints.empty()) return StopPreview();
  StartAnimationAt(button == bt_PreviewAnimation ? 0 : AnimationScript.Pathpoints[firstScene].Timemark);
  FlightTimer->start();
}

void TfrmMapsAndScenes::FlightTimerTimer() {
  bool goesOn = false;
  if (!AnimationScript.Pathpoints.empty() && Scene().is3DMode) {
    Attempt([&] { goesOn = AnimationStep(FlightTimer->interval() / 1000.0f); });
    ShowTime();
  }
  if (!goesOn) StopPreview();
}

void TfrmMapsAndScenes::ShowTime() {
  if (const int scene = AnimationScript.GetTimePathIndex(AnimationTime); scene >= 0) PositionLB->setCurrentRow(scene);
  l_time->setText((FixedText(AnimationTime, 2, 2) + " s").c_str());
}

void TfrmMapsAndScenes::StopPreview() {
  if (FlightTimer->isActive()) MainWindow().Copy3DSettingstoGUI();  // the path has changed the data settings
  FlightTimer->stop();
  for (QAction* button : {bt_PreviewAniFromSelection, bt_PreviewAnimation}) button->setChecked(false);
}

void TfrmMapsAndScenes::MakeMovie() {
  StopPreview();
  CheckMovieCanBeMade();
  MainWindow().CopyGUITo3DSettings();
  TfrmMoviemaker([this](std::optional<double> done) {
    movie_bar->setVisible(done.has_value());
    movie_bar->setValue(RoundToWhole(100 * done.value_or(0)));
    ShowTime();
    repaint();
  }).Execute();
}

}  // namespace quorvel
