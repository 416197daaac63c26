#include "viewer/shell/animation/MovieMakerDialog.h"

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/MapBitmap.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/base/ViewerSettings.h"
#include "viewer/scene3d/render/SceneView.h"
#include "viewer/shell/animation/Playback.h"
#include "windows/Captions.h"

namespace quorvel {
namespace {

constexpr int MovieSettingsPage = 2;

std::string SourceSizeText() {
  const QSize size = GlobalSettings.renderCompleteMap2Movie ? MapBitmap.size() : View3DPixels();
  return IntText(size.width()) + "x" + IntText(size.height());
}

QWidget* SidePanel() {
  return Stack({Picture("film", 48), WithRole("heading", "Movie Maker "),
                WithRole("note", "Render your map into a stand-alone video."),
                WithRole("note",
                         "Video formats are supplied by ffmpeg.\nVideos may not play on systems not \n"
                         "supporting the selected video format.\nIf in doubt, use ffplay.exe for playback."),
                Spring()});
}

}  // namespace

TfrmMoviemaker::TfrmMoviemaker(FrameProgress progress)
    : Dialog("TfrmMoviemaker", "VISTREL MovieMaker"), progress_(std::move(progress)) {
  if (preset_ >= std::ssize(presets_)) preset_ = 0;
  const QStringList names = ToQStrings(presets_, &TVideoPreset::name);
  form_.OnUpdate = [this] {
    form_.Store();
    AdjustOutputExtension();
    form_.Fill();
  };
  auto& file = form_.FileName("ed_outfilename", outputFile_, {FilePrompt::Save, "Select movie filename..."});
  file.control->setMinimumWidth(48 * fontMetrics().averageCharWidth());
  connect(file.As<QLineEdit>(), &QLineEdit::editingFinished, &form_, form_.OnUpdate);  // not under the user's fingers

  QWidget* output = Grid({{"Video format: ", form_.Choice("cb_FormatPreset", names, preset_).Updates()},
                          {"Source size:", form_.Shown("l_SourceSize", SourceSizeText)},
                          {"Output filename: ", file}});
  QWidget* controls = Lines(
      {{output},
       {form_.Check("cb_CompleteMap2Movie", "Render complete map to movie", GlobalSettings.renderCompleteMap2Movie)
            .Updates()},
       {WithRole("note",
                 "If you disable this function, only the 3D image will be rendered\n"
                 "into the movie. All other elements like text or legends are gone.")},
       {form_.Check("cbCloseTerminal", "Close Terminal window when finished", closeTerminal_).Updates()},
       {form_.Check("cbPlayMovieAfter", "Play movie after creation", playAfter_).Updates()}});
  auto* settings =
      Command("btMovieSettings", "System settings...", "sliders", [] { MainWindow().ShowSettings(MovieSettingsPage); });
  SetContent(
      {Row({Padded(SidePanel()), Padded(controls)})},
      {.ok = {"btMakeMovie", "Create movie..."}, .cancel = {"AdvGlowButton3", "Close"}, .left = {Button(settings)}});
  OnAccept = [this] {
    btMakeMovieClick();
    return false;  // stays open for another format
  };
  OnReject = [this] { return !running_; };
}

void TfrmMoviemaker::Execute() {
  outputFile_ = PathInFolder(MapsDir, WithExtension(MapFileName, presets_[preset_].FileExt));
  form_.Fill();
  Run();
  DeleteMovieFrames(MovieFrameFolder());
}

void TfrmMoviemaker::AdjustOutputExtension() {
  if (!outputFile_.empty()) outputFile_ = WithExtension(outputFile_, presets_[preset_].FileExt);
}

void TfrmMoviemaker::btMakeMovieClick() {
  form_.OnUpdate();
  // The windows live on while FFmpeg runs, and a second start would delete its frames.
  const QScopedValueRollback guard(running_, true);
  QWidgetList locked = findChildren<QWidget*>(Qt::FindDirectChildrenOnly);
  locked.removeOne(&terminal_);
  for (QWidget* control : locked) control->setEnabled(false);
  const auto unlock = qScopeGuard([&] {
    for (QWidget* control : locked) control->setEnabled(true);
  });

  const auto run = [this](const auto& program, const auto& arguments, const auto& folder) {
    return terminal_.ExecTerminal(program, arguments, folder, closeTerminal_);
  };
  try {
    MakeMovie({presets_[preset_], outputFile_, playAfter_, progress_, run});
  } catch (const std::exception& failure) {
    DeleteMovieFrames(MovieFrameFolder());         // they may be what has filled the disk
    User().Tell(Severity::Error, failure.what());  // not by Attempt, which would clear the status
  }
}

}  // namespace quorvel
