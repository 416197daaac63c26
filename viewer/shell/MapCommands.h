#pragma once

#include <functional>
#include <string>

#include "viewer/document/VistrelMap.h"

namespace quorvel {

// What the main window does with the map as a whole.

// Makes GlobalMap with its default palettes and reads the settings. Raises when the installation has no SysDir.
void StartViewer(
    const std::string& installRoot, const std::function<void(const char* step)>& progress = [](const char*) {});

// Asks whether a changed map shall be saved, and saves it. The map may be replaced unless the result is Cancelled,
// which is also that of a failed write.
enum SaveQueryResult { Unchanged, GoOn, Cancelled };
SaveQueryResult SaveQuery();

// True when the map has been written. Otherwise its name and MapChanged are what they were.
bool savemapClick();
bool savemapasDlg();

void NewMap();
void OpenMap();
void LoadFileParam(const std::string& filename);
void ExportMap();
QImage PictureOfMap();  // as on the screen, with the 3D view in its frame
void ClearMapLayer(TBaseMaplayer& layer);

}  // namespace quorvel
