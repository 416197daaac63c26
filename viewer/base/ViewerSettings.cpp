#include "viewer/base/ViewerSettings.h"

#include <system_error>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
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
  if (!StartsWithIgnoringCase(file.GetDataXFileMetadata(SettingsFile()).ContentInfo, "INFX")) return;
  file.InitXFileReader(SettingsFile());
  if (file.Collectelements(Element) <= 0) return;
  for (const auto& [tag, folder] : RememberedFolders) {
    const std::string stored = PathFromText(file.GetTagValueAsString(0, tag, HomeDir));
    if (FolderExists(stored)) *folder = ExistingPath(stored);
  }
  GlobalSettings.ffmpegpath = file.GetTagValueAsString(0, FFmpegTag, "");
}

bool SaveGlobalSettings() try {
  TDataXInfo info;
  info.ContentInfo = "INFX VISTREL Info file";
  info.Version = 1;
  TDataXStorage file;
  file.SetDataXFileMetadata(info);
  file.InitXFileWriter(SettingsFile());
  file.InitNewElement(Element);
  for (const auto& [tag, folder] : RememberedFolders) file.AddTagAsString(tag, *folder);
  file.AddTagAsString(FFmpegTag, GlobalSettings.ffmpegpath);
  file.FinalizeElement();
  file.FinalizeXDataFile();
  return true;
} catch (const std::system_error&) {
  return false;
}

}  // namespace quorvel
