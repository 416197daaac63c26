#include "viewer/base/ViewerSettings.h"

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/FileKind.h"
#include "common/system/Paths.h"
#include "viewer/base/ViewerGlobals.h"

namespace quorvel {
namespace {

constexpr const char* Element = "vistrel_settings";
constexpr const char* FFmpegTag = "path2ffmpeg";

constexpr struct {
  const char* tag;
  std::string* folder;
} RememberedFolders[] = {{"mapsdir", &MapsDir}, {"datadir1", &DataDir1}, {"datadir2", &DataDir2}};

std::string SettingsFile() { return SysDir + "/lastrun.infx"; }

}  // namespace

void LoadGlobalSettings() {
  MapsDir = DataDir1 = DataDir2 = HomeDir;
  TDataXStorage file;
  if (!OpenFileOfKind(file, SettingsFile(), "INFX")) return;
  if (file.Collectelements(Element) <= 0) return;
  for (const auto& [tag, folder] : RememberedFolders) {
    const std::string stored = PathFromText(file.GetTagValueAsString(0, tag, HomeDir));
    if (FolderExists(stored)) *folder = ExistingPath(stored);
  }
  GlobalSettings.ffmpegpath = file.GetTagValueAsString(0, FFmpegTag, "");
}

void SaveGlobalSettings() {
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = "INFX VISTREL Info file", .Version = 1, .Remark = ""});
  file.InitXFileWriter(SettingsFile());
  file.InitNewElement(Element);
  for (const auto& [tag, folder] : RememberedFolders) file.AddTagAsString(tag, *folder);
  file.AddTagAsString(FFmpegTag, GlobalSettings.ffmpegpath);
  file.FinalizeElement();
  file.FinalizeXDataFile();
}

}  // namespace quorvel
