#pragma once

#include "windows/Layout.h"

namespace quorvel {

// The editor of the camera path, for a dock of the main window.
class TfrmMapsAndScenes : public QWidget {
 public:
  TfrmMapsAndScenes();

  void RebuildScenes();      // after the script was replaced: new thumbnails, and the list
  void WritePositionList();  // also proposes the next time

 private:
  void AddScene();
  void ReplaceScene();
  void DeleteScene();
  void NewScript();
  void ShowSelectedScene();
  void FollowSelection();
  void TogglePreview(QAction* button, int firstScene);
  void FlightTimerTimer();
  void StopPreview();
  void MakeMovie();
  void ShowTime();
  int Selected() const;  // -1 for none
  float Increment() const;

  QLineEdit* TimestampEdt = Named("TimestampEdt", new QLineEdit("0"));
  QLineEdit* e_scenename = Named("e_scenename", new QLineEdit);
  QLineEdit* e_IncrementAnimation = Named("e_IncrementAnimation", new QLineEdit("5"));
  QLabel* roAnimationlist = ElidedLabel("roAnimationlist");
  QLabel* firstSteps_ = Note("Add a scene for each view that the camera is to pass. A flight needs two or more.");
  QListWidget* PositionLB = Named("PositionLB", new QListWidget);
  QLabel* l_time = Label("l_time", "0 s");
  QProgressBar* movie_bar = Named("movie_bar", new QProgressBar);
  QTimer* FlightTimer = Named("FlightTimer", new QTimer(this));
  QAction *btReplaceScene, *btDeleteScene, *bt_PreviewAniFromSelection, *bt_PreviewAnimation;
};

}  // namespace quorvel
