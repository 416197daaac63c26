#include "viewer/shell/manager/storyboard/Storyboard.h"

#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Paths.h"

namespace quorvel {
namespace {

std::string StoryboardFile(const std::string& folder) { return folder + "/storyboard.stbx"; }

}  // namespace

bool tStoryboard::StoryboardExists(const std::string& folder) { return FileExists(StoryboardFile(folder)); }

void tStoryboard::CreateNewStoryboard(const std::string& folder) {
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = "STBX VISTREL Storyboardfile", .Version = 1, .Remark = ""});
  file.InitXFileWriter(StoryboardFile(folder));
  file.FinalizeXDataFile();
  ResetData();
  basefolder = folder;
}

void tStoryboard::ReadData(const std::string& folder) {
  basefolder = folder;
  if (!StoryboardExists(folder)) throw std::runtime_error("Trying to read Storybook data without Storybook file");
}

}  // namespace quorvel
