#pragma once

#include <array>
#include <string>

namespace quorvel {

struct TGlobalSettings {
  std::string ffmpegpath;
  int RightGlassColor = 2;  // of the anaglyph glasses: 0 red, 1 green, 2 blue
  int LeftGlassColor = 0;
  std::array<bool, 3> leftglassRGB{true, false, false};  // the colours that each eye's pass draws;
  std::array<bool, 3> rightglassRGB{false, true, true};  // SetStereoGlassColors writes them
  bool renderCompleteMap2Movie = true;                   // the whole page, not only the 3D view
};

inline TGlobalSettings GlobalSettings;

// lastrun.infx in SysDir keeps MapsDir, DataDir1, DataDir2 and the path of FFmpeg. A folder that is not given or no
// longer exists is HomeDir.
void LoadGlobalSettings();
void SaveGlobalSettings();

}  // namespace quorvel
