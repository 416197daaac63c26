#pragma once

#include "viewer/shell/animation/MovieMaker.h"
#include "windows/Form.h"
#include "windows/process/TerminalWindow.h"

namespace quorvel {

// Asks for format and file of a movie, and makes it.
class TfrmMoviemaker : public Dialog {
 public:
  explicit TfrmMoviemaker(FrameProgress progress);

  void Execute();  // the frames are deleted when it closes

 private:
  void AdjustOutputExtension();
  void btMakeMovieClick();

  // Kept from one movie to the next.
  static inline int preset_ = 0;
  static inline bool closeTerminal_ = false, playAfter_ = true;

  const std::vector<TVideoPreset> presets_ = LoadVideoPresets();
  std::string outputFile_;
  FrameProgress progress_;
  bool running_ = false;
  Form form_;
  TfrmTerminal terminal_{this};
};

}  // namespace quorvel
