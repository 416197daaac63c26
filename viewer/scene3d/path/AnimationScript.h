#pragma once

#include <QImage>
#include <string>
#include <vector>

#include "viewer/scene3d/Camera.h"
#include "viewer/scene3d/layers/DataLayer3D.h"

namespace quorvel {

// A scene of a camera path. Files keep neither its name nor its thumbnail.
struct TPathpoint {
  TCameraPosition camera = {};  // of the global view
  TDatalayer3DSettings settingsData3D = {};
  float Timemark = 0;  // seconds
  std::string name = {};
  QImage thumbnail = {};
};

// A camera path: scenes, between which the camera and the settings of the data layer are interpolated.
class TAnimationscript {
 public:
  static constexpr int fps = 25;  // frames per second of a movie

  std::vector<TPathpoint> Pathpoints;  // in the order of their times, which are not negative
  std::string name;                    // the file last opened or saved

  int NrPathpoints() const { return Pathpoints.size(); }
  void resetanimation() { *this = {}; }

  // Replaces the scene of that time if there is one; the time's sign doesn't count. Returns the scene's index.
  int AddPosition(float timestamp, TPathpoint settings);
  void RemovePosition(int index);

  float GetScriptLength() const { return Pathpoints.empty() ? 0 : Pathpoints.back().Timemark; }
  // The scene that starts the stretch; -1 before the first and from the last on.
  int GetTimePathIndex(float time) const;
  TPathpoint GetInterpolatedPathpoint(float time) const;  // camera and settings; needs a scene

  // ANIX files. Failed writing raises. Loading is false, and changes nothing, when the file is missing, of another kind
  // or without scenes; the defaults stand for data settings that it lacks.
  void saveanimation(const std::string& filename);
  bool loadanimation(const std::string& filename, const TDatalayer3DSettings& defaults);
};

// The viewer's camera path. It is kept beside the map's file, and emptied with every other map.
inline TAnimationscript AnimationScript;

}  // namespace quorvel
