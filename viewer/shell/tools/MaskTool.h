#pragma once

namespace quorvel {

// The mask of the map (TSpeciallayer::Mask), a second one in memory, and mask files. The caller redraws.
struct TdlgMaskTool {
  enum Place { InMap, InMemory };

  static void ClearMask();
  static void ClearMaskinMemory();
  static void StoreMask();
  static void GetMaskfromMemory();
  static void MergeMaskfromMemory();
  static void MergeWithMemory();
  static void SaveMask(Place source);  // both ask for a file
  static void LoadMask(Place destination);
};

}  // namespace quorvel
