#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"

namespace quorvel {

// What is taken out of a result. The numbers stand in map files.
enum TExtractType : std::uint8_t {
  etNone = 0,
  etCutXY = 1,  // at layer k
  etCutXZ = 2,  // at row j
  etCutYZ = 3,  // at column i
  etVolume = 10,
  etBirdsEye = 101  // the highest value that is not empty, up to layer k
};

// The options of one extraction or comparison.
struct TExtractOptions {
  std::uint8_t ExtractType = etNone;
  int CutLevel = 0;          // the k, j or i of the cut, from 0
  bool useVarnames = false;  // names and units go into the legends
  bool UseSimtitle = false;
  bool FollowTerrain = false;
  bool ResetViewPort = false;
  bool SourceIsFileB = false;
  bool ConvertToC = false;
  bool ConvertToF = false;
  bool CompareMode = false;
  bool Compare_percent = false;
  float Compare_percentLimit = 0;  // references below this give 0 %
  bool Compare_inverted = false;   // the reference is set A instead of set B
  bool DontCompareSpecials = false;
  bool BirdEyeMode = false;
};

// "XY-Cut at k=3"; empty for what is no cut.
std::string CutText(const TExtractOptions& options);

enum tExtractAction {
  acNothing,
  acExtract2D,
  acCompare2D,
  acExtractFacade2D,
  acCompareFacade2D,
  acExtract3D,
  acCompare3D,
  acExtractFacade3D,
  acCompareFacade3D
};

inline bool IsComparison(tExtractAction action) {
  return action == acCompare2D || action == acCompareFacade2D || action == acCompare3D || action == acCompareFacade3D;
}

using tCellSizes = std::array<std::vector<float>, 3>;  // m, of columns, rows and levels; empty when unknown

// The cut that the cells of the 2D layers belong to.
struct tCutCells {
  std::uint8_t plane = etNone;  // etCutXY, also for a bird's-eye view, etCutXZ or etCutYZ; etVolume for none of them
  int columns = 0, rows = 0;    // of the whole cut; 0 when a map file held only a part of it
  int left = 0, top = 0;        // columns and rows that have been cut off the map since
};

// The link of a map to the results that its data came from: the "Live! connection".
struct tExtractConnection {
  bool isAlive = false;              // the files that the last action needs exist
  std::string FilenameA, FilenameB;  // headers
  std::string Server;                // only ever comes from a map file
  tSimFileContent SimFileContent = fcUnknown;
  TExtractOptions UsedExtractOptions;
  tExtractAction LastActionDone = acNothing;

  // --- What only this session knows, for map files have no place for it ---
  tCutCells Cells = {};
  tCellSizes CellSizes = {};  // of the result that the last run has read
  // By layer code: time and simulation of what fills it; empty when unknown.
  std::map<int, std::string> LayerTimes = {};
  bool SpecialsAreClasses = false;  // of the data layer's values: they go with these
};

// The link of the map that is shown. The navigator's runs fill it, map files carry it, the user may clear it.
inline tExtractConnection ExtractConnection;

// Sets isAlive by the files that exist, and forgets a missing file B that the action did not need.
void CheckExtractConnection(tExtractConnection& link);

// 2 alive; 1 a file is named but missing; 0 no link.
inline int GetConnectionState() { return ExtractConnection.isAlive ? 2 : ExtractConnection.FilenameA.empty() ? 0 : 1; }

}  // namespace quorvel
