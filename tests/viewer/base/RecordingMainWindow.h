#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"

namespace quorvel {

// The main window of a test: notes what it is told.
class RecordingMainWindow : public MainWindowPort {
 public:
  void SetStatus(const std::string& msg, tworkingmode mode) override {
    Mode = mode;
    postStatus(msg);
  }
  void postStatus(const std::string& msg) override { Statuses.push_back(msg); }
  void Redrawmap() override { Calls.push_back("Redrawmap"); }
  void setzoom(float newzoom) override { Calls.push_back("setzoom " + FixedText(newzoom, 2)); }
  void DisplayNewlyLoadedMap(bool rebuildScenes) override {
    Calls.push_back(rebuildScenes ? "DisplayNewlyLoadedMap true" : "DisplayNewlyLoadedMap false");
  }
  void UpdateMapGUIElements() override { Calls.push_back("UpdateMapGUIElements"); }
  void Update3DViewData() override { Calls.push_back("Update3DViewData"); }
  void BuildMapTree() override { Calls.push_back("BuildMapTree"); }
  void CopySettingstoGUI() override { Calls.push_back("CopySettingstoGUI"); }
  void Copy3DSettingstoGUI() override { Calls.push_back("Copy3DSettingstoGUI"); }
  void CopyGUItoSettings() override { Calls.push_back("CopyGUItoSettings"); }
  void CopyGUITo3DSettings() override { Calls.push_back("CopyGUITo3DSettings"); }
  void NeueKarte1Click() override { Calls.push_back("NeueKarte1Click"); }
  void PrintMap(const std::string& mapName) override { Calls.push_back("PrintMap " + mapName); }
  void ShowWWW(const std::string& address) override { Calls.push_back("ShowWWW " + address); }
  void ShowQuickLookup() override { Calls.push_back("ShowQuickLookup"); }
  void ExploreGrid(int i, int j, int k, int kind) override {
    Calls.push_back("ExploreGrid " + IntText(i) + " " + IntText(j) + " " + IntText(k) + " " + IntText(kind));
  }

  int Count(const std::string& call) const { return std::ranges::count(Calls, call); }

  std::vector<std::string> Calls;  // all but the status, in their order, with their arguments
  std::vector<std::string> Statuses;
  tworkingmode Mode = wmIdle;
};

}  // namespace quorvel
