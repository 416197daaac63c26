#include "viewer/shell/manager/MapManager.h"

#include <QDir>
#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "common/system/DateTime.h"
#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/base/ValueStream.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/files/MapFiles.h"
#include "viewer/document/files/MapIndex.h"
#include "viewer/results/import/SolarAccessImport.h"
#include "viewer/results/navigator/DataNavigator.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

std::vector<std::string> Entries(const std::string& folder, const QStringList& patterns, QDir::Filters kinds) {
  std::vector<std::string> names;
  const QDir listing(QString::fromStdString(folder));
  for (const QString& name : listing.entryList(patterns, kinds | QDir::NoDotAndDotDot, QDir::Name | QDir::IgnoreCase))
    names.push_back(name.toStdString());
  return names;
}

// Browsing goes on past a file that can't be read: its title says so.
TPreviewMap PreviewOf(const std::string& file) {
  TPreviewMap unreadable;
  unreadable.maintitle = "(the file is damaged or no VISTREL map)";
  try {
    return (HasExtension(file, ".VSM") ? ReadOldMapPreview(file) : ReadMapPreview(file)).value_or(unreadable);
  } catch (const StreamReadError&) {
    return unreadable;
  }
}

// Renames a map and the camera path beside it, both or neither.
void RenameMap(const std::string& from, const std::string& to) {
  const std::string path = ExistingPath(WithExtension(from, ".ANIX")), newPath = WithExtension(to, ".ANIX");
  for (const std::string& target : {to, newPath})
    if (FileExists(target)) throw std::runtime_error("The file " + FileNameOf(target) + " exists already.");
  std::filesystem::rename(from, to);
  try {
    if (FileExists(path)) std::filesystem::rename(path, newPath);
  } catch (const std::filesystem::filesystem_error&) {
    std::filesystem::rename(to, from);
    throw;
  }
}

}  // namespace

void MapManager::ShowFolder(const std::string& folder) {
  folder_ = folder;
  subfolders_ = Entries(folder_, {}, QDir::Dirs);
  files_ = Entries(folder_, QString(Filter).split(';'), QDir::Files);
  Select("");
}

std::string MapManager::SelectedFile() const { return (std::filesystem::path(folder_) / selected_).string(); }

void MapManager::Select(const std::string& name) {
  selected_ = std::ranges::count(files_, name) ? name : "";
  info_ = {};
  if (selected_.empty()) return;
  info_.date = DateTimeText(FileDateTime(SelectedFile()));
  if (HasExtension(selected_, ".SI")) {
    info_.kind = MapFileInfo::SolarAccess;
    info_.type = "Quorvel ZOVID IREDID File";
    info_.preview.Mapdescription = {"This is a raw data file with ZOVID IREDID data.",
                                    "You must press \"Import data...\" to generate a VISTREL map out of it!"};
  } else {
    info_.kind = MapFileInfo::Map;
    info_.type = "VISTREL Map";
    info_.preview = PreviewOf(SelectedFile());
    info_.figureLabel = GetFigureNumberFromIndex(folder_, selected_);
  }
}

bool MapManager::HasUsableName() const { return !selected_.empty() && selected_.find('*') == std::string::npos; }

bool MapManager::LoadSelected(bool styleOnly) const {
  if (FileExists(SelectedFile())) return LoadAnyMapFile(SelectedFile(), styleOnly);
  User().Tell(Severity::Error, "There is no file " + SelectedFile() + ".");
  return false;
}

bool MapManager::OpenMap(const std::string& status) {
  BusyStatus busy(status + selected_);
  if (!LoadSelected(false)) return false;
  MapFileName = SelectedFile();
  MapsDir = folder_;
  MapChanged = false;
  ApplyFigureNumberFromIndex();
  Attempt([] { Navigator().RestoreLastAction(); });
  busy.EndWith("Done.");
  return true;
}

MapManagerResult MapManager::OpenFile() {
  if (!HasUsableName()) {
    User().Tell(Severity::Information, selected_.empty() ? "filename is empty" : "filename has * and is " + selected_);
    return ManagerCancelled;
  }
  if (info_.kind == MapFileInfo::Map) return OpenMap("Loading map ") ? MapOpened : LoadFailed;

  bool imported = false;
  Attempt([&] { imported = ImportSolarAccessFile(SelectedFile()); });
  if (!imported) return LoadFailed;
  MapFileName = NewMapFileName;
  MapChanged = false;
  return DataImported;
}

MapManagerResult MapManager::ApplyStyle() {
  if (!HasUsableName()) return ManagerCancelled;
  const BusyStatus busy("Loading map " + selected_);
  if (!LoadSelected(true)) return LoadFailed;
  MapChanged = true;
  return StyleApplied;
}

bool MapManager::OpenAndPrint() {
  if (!HasUsableName() || !OpenMap("Getting map ")) return false;
  MainWindow().DisplayNewlyLoadedMap(true);
  MainWindow().postStatus("Printing map " + selected_);
  MainWindow().PrintMap(MapFileName);
  MainWindow().SetStatus("Done", wmActionConfirmed);
  return true;
}

void MapManager::AssignFigureNumber(const std::string& label) {
  const bool taken = label != info_.figureLabel && !FigureNumberIsFree(folder_, label);
  const std::string question = "The figure number \"" + label +
                               "\" is already used by another map\nin this folder. Do you want to set it anyway?";
  if (taken && !Confirmed(question)) return;
  SetFigureNumberInIndex(folder_, selected_, label);
  info_.figureLabel = GetFigureNumberFromIndex(folder_, selected_);
  ApplyFigureNumberFromIndex();
  MainWindow().Redrawmap();
}

void MapManager::RenameAfterFigureNumber() {
  const std::string label = GetFigureNumberFromIndex(folder_, selected_);
  if (label.empty()) return;
  if (label.find_first_of(std::string_view("/\\:\0", 4)) != std::string::npos)
    throw std::runtime_error("The figure number \"" + label + "\" can't be part of a file name.");

  const std::string name = "Fig_" + label + " " + selected_;
  const std::string from = SelectedFile(), to = std::filesystem::path(from).replace_filename(name);
  RenameMap(from, to);
  if (MapFileName == from) {
    MapFileName = to;
    MainWindow().UpdateMapGUIElements();
    MainWindow().Redrawmap();  // its texts may name the file
  }
  Attempt([&] { RenameMapInIndex(folder_, from, to); });
  ShowFolder(folder_);
  Select(name);
}

std::string MapManager::FileListText(bool withFigureNumbers) const {
  const int language = GlobalMap->Maplayout.language;
  const std::string prefix = language == TMapLayout::German ? "Abb. " : language == TMapLayout::English ? "Fig. " : "";
  std::string text;
  for (const std::string& file : files_) {
    const std::string label = withFigureNumbers ? GetFigureNumberFromIndex(folder_, file) : "";
    text += (label.empty() ? "" : prefix + label + ": ") + file + "\n";
  }
  return text;
}

}  // namespace quorvel
