#include "viewer/shell/animation/MovieMaker.h"

#include <QScopeGuard>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/FileKind.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "common/text/Lists.h"
#include "common/text/Strings.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/scene3d/path/AnimationScript.h"
#include "viewer/shell/animation/Playback.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

void RenderFrames(const FrameProgress& progress) {
  const auto ended = qScopeGuard([&] { progress(std::nullopt); });
  RenderMovieFrames(MovieFrameFolder(), [&](int frame, int last) { progress(static_cast<double>(frame) / last); });
}

// FFmpeg ends with 0 also when only its last write has failed, and merely says so.
std::string LostWrite(const std::string& output) {
  for (const char* complaint : {"Error writing trailer", "Error closing file"})
    if (const std::size_t at = output.find(complaint); at != output.npos)
      return output.substr(at, output.find('\n', at) - at);
  return "";
}

}  // namespace

std::vector<TVideoPreset> LoadVideoPresets() {
  std::vector<TVideoPreset> presets{{"AVI, Size: like Screen, Quality: Best", "-qscale 1 ", ".avi"}};
  const std::string filename = SysDir + "/movie/VideoPresets.infx";
  TDataXStorage file;
  if (!OpenFileOfKind(file, filename, "INFX")) return presets;
  const int count = file.Collectelements("ffmpeg_preset");
  for (int n = 0; n < count; ++n)
    presets.push_back({file.GetTagValueAsString(n, "name", "(unknown)"), file.GetTagValueAsString(n, "parameters", ""),
                       file.GetTagValueAsString(n, "fileext", ".avi")});
  return presets;
}

void CheckMovieCanBeMade() {
  const std::string& ffmpeg = GlobalSettings.ffmpegpath;
  const std::string advice =
      "go to the VISTREL General Settings \r\nand tell the system, where your ffmpeg installion can be found....";
  if (ffmpeg.empty())
    throw std::runtime_error(
        "To create videos, you need to have ffmpeg installed on your system.\r\nIf you have ffmpeg installed, please " +
        advice);
  if (!FileExists(ffmpeg))
    throw std::runtime_error("Your path to ffmpeg (" + ffmpeg + ") is invalid.\r\nPlease " + advice);
  if (AnimationScript.Pathpoints.empty()) throw std::runtime_error("The animation has no scene. Please add one first.");
}

std::string MovieFrameFolder() { return SysDir + "/tempMovie"; }

std::vector<std::string> FFmpegArguments(const TVideoPreset& preset, const std::string& frameFolder,
                                         const std::string& outputFile) {
  std::vector<std::string> arguments{"-f", "image2", "-y", "-i",
                                     ReplaceAll(frameFolder, "%", "%%") + "/frame_%05d.bmp"};
  for (std::string& word : SplitWords(preset.parameters, " ")) arguments.push_back(std::move(word));
  arguments.push_back(outputFile);
  return arguments;
}

std::string PlayerBeside(const std::string& ffmpeg) {
  return PathInFolder(FolderOf(ffmpeg), ReplaceAll(FileNameOf(ffmpeg), "ffmpeg", "ffplay"));
}

void MakeMovie(const MovieJob& job) {
  CheckMovieCanBeMade();
  if (job.outputFile.empty()) throw std::runtime_error("Please enter a file name for the movie.");
  const std::string ffmpeg = AbsolutePath(GlobalSettings.ffmpegpath), output = PathInFolder(MapsDir, job.outputFile);
  if (!FolderExists(FolderOf(output))) throw std::runtime_error("There is no folder " + FolderOf(output));
  if (!MayReplace(output)) return;
  OutputFolder movie(output);

  BusyStatus busy("Rendering movie...");
  busy.EndWith("The movie was not made.");
  RenderFrames(job.progress);
  MainWindow().Copy3DSettingstoGUI();

  MainWindow().SetStatus("Processing movie with ffmpeg...", wmBusyGeneral);
  const ProcessResult result =
      job.run(ffmpeg, FFmpegArguments(job.preset, MovieFrameFolder(), movie.File()), FolderOf(ffmpeg));
  const std::string failure = result.Succeeded() ? LostWrite(result.output) : result.failure;
  if (!failure.empty() || !FileExists(movie.File()))
    throw std::runtime_error("The movie " + output + " was not made.\n" + failure);
  movie.Finish();
  if (job.playAfter) LaunchProcess(PlayerBeside(ffmpeg), {"-i", output}, FolderOf(ffmpeg));
  busy.EndWith("Done.");
}

}  // namespace quorvel
