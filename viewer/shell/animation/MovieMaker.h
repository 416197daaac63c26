#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "windows/process/Launcher.h"

namespace quorvel {

// Makes a video of the camera path: renders its frames and lets FFmpeg encode them.

struct TVideoPreset {
  std::string name;
  std::string parameters;  // FFmpeg's options for the output
  std::string FileExt;     // with its dot
};

// The built-in preset, then those of movie/VideoPresets.infx in SysDir.
std::vector<TVideoPreset> LoadVideoPresets();

// Raises with advice when FFmpeg is not set or not there, or the path has no scene.
void CheckMovieCanBeMade();

std::string MovieFrameFolder();
std::vector<std::string> FFmpegArguments(const TVideoPreset& preset, const std::string& frameFolder,
                                         const std::string& outputFile);
std::string PlayerBeside(const std::string& ffmpeg);

// The part of the frames that is rendered, 0 to 1; nothing when that is over, however it ended.
using FrameProgress = std::function<void(std::optional<double> done)>;

struct MovieJob {
  TVideoPreset preset;
  std::string outputFile;  // a relative name lies in MapsDir
  bool playAfter = false;
  FrameProgress progress;
  // Runs a program in a folder, where the user can watch it.
  std::function<ProcessResult(const std::string& program, const std::vector<std::string>& arguments,
                              const std::string& folder)>
      run;
};

// Asks before it replaces a file. Raises when no movie could be made.
void MakeMovie(const MovieJob& job);

}  // namespace quorvel
