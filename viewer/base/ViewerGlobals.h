#pragma once

#include <string>

namespace quorvel {

// What all windows of the viewer share. As everywhere, folders have no "/" at their end.

inline std::string ViewerTitle = "VISTREL";  // with the version, from SetViewerHome on

// The installation; see SetViewerHome.
inline std::string HomeDir;
inline std::string SysDir;       // HomeDir/sys.vistrel
inline std::string SpecialsDir;  // SysDir/specials: sets of special-layer definitions
inline std::string ColorsDir;    // HomeDir/sys.colors
inline std::string PalettesDir;  // ColorsDir/palettes
inline std::string ColorCollectionFile;

// The folders used last, kept from one session to the next.
inline std::string MapsDir;
inline std::string DataDir1, DataDir2;  // of the file sets A and B

inline constexpr const char* NewMapFileName = "NewMap.vsm";  // the name of a map that has no file yet
inline std::string MapFileName = NewMapFileName;
inline bool MapChanged = false;  // set by whoever changes map data; saving and loading clear it
inline bool MapShown = false;    // the main window is ready to draw

// The special-layer definitions that the last extraction found beside its result files; empty without any.
inline std::string SimSLDXFile;
inline std::string SimSLDXName;  // without folder and extension

inline bool MovieRendering3D = false;  // while the frames of a movie are rendered

// Puts every value above and GlobalSettings to its start, for an installation in that folder.
void SetViewerHome(const std::string& installRoot);

}  // namespace quorvel
