#pragma once

#include <string>
#include <vector>

#include "viewer/document/files/MapFormat.h"

namespace quorvel {

enum MapManagerResult { LoadFailed = -2, ManagerCancelled = -1, MapOpened = 1, DataImported = 2, StyleApplied = 3 };

// What the manager tells of the selected file.
struct MapFileInfo {
  enum { Nothing, Map, SolarAccess } kind = Nothing;
  std::string type, date;
  TPreviewMap preview;
  std::string figureLabel;  // empty: none is assigned
};

// Browses the maps of a folder, and does with one of them what the user asks for.
class MapManager {
 public:
  static constexpr const char* Filter = "*.VSMX;*.VSM;*.SI";

  explicit MapManager(const std::string& folder) { ShowFolder(folder); }

  void ShowFolder(const std::string& folder);  // selects nothing
  void Select(const std::string& name);        // one of Files(); any other selects nothing

  const std::string& Folder() const { return folder_; }
  const std::vector<std::string>& Subfolders() const { return subfolders_; }  // names, in their order
  const std::vector<std::string>& Files() const { return files_; }
  const std::string& SelectedName() const { return selected_; }
  std::string SelectedFile() const;  // with its folder
  const MapFileInfo& Info() const { return info_; }

  // With the selected file. Nothing has been tried when the result is ManagerCancelled.
  MapManagerResult OpenFile();
  MapManagerResult ApplyStyle();
  bool OpenAndPrint();
  void AssignFigureNumber(const std::string& label);
  void RenameAfterFigureNumber();  // raises std::runtime_error, and changes nothing, when that can't be

  std::string FileListText(bool withFigureNumbers) const;

 private:
  bool HasUsableName() const;
  bool LoadSelected(bool styleOnly) const;
  bool OpenMap(const std::string& status);

  std::string folder_, selected_;
  std::vector<std::string> subfolders_, files_;
  MapFileInfo info_;
};

}  // namespace quorvel
