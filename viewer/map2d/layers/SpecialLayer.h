#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "common/legend/SpecialDefinitions.h"
#include "common/system/DateTime.h"
#include "viewer/map2d/layers/BaseLayer.h"
#include "viewer/map2d/palette/Palette.h"

namespace quorvel {

// Cells of these codes are buildings and the like: they hold no air, and no value worth counting.
inline bool IsObstacleCode(float code) { return code == 1 || code == 2; }

// The codes of Frondel's classes; the one before them is a cell without a value.
inline constexpr int FirstPETClassCode = 20, LastPETClassCode = 28;
inline bool IsPETClassCode(float code) { return code >= FirstPETClassCode - 1 && code <= LastPETClassCode; }

// Names, colours and styles of the codes, for the 2D and the 3D special layer.
class TSpeciallayerLegend : public TBaseLayerLegend {
 public:
  static constexpr int MaxItems = 201;
  static constexpr int MaxItemsFromFiles = 200;

  using TBaseLayerLegend::TBaseLayerLegend;

  std::string spec_name;      // the definition file last read or written
  DateTime fileWritten = {};  // when that was written then; a map file doesn't say
  int NrItems = 0;
  std::array<TSpecialDefinitions, MaxItems> SpecialDefinitions;
  bool showMask = false;

  std::span<TSpecialDefinitions> Items() { return std::span(SpecialDefinitions).first(NrItems); }
  std::span<const TSpecialDefinitions> Items() const { return std::span(SpecialDefinitions).first(NrItems); }
  bool IsOfPresentFile() const { return fileWritten == FileDateTime(spec_name); }  // not of one since replaced
  void SetItems(std::span<const TSpecialDefinitions> items);                       // as many as there is room for

  int BearNewLegendItem();  // its index; -1 when the table is full
  void MoveItem(int index, int direction);
  void DeleteSLDInfo();
  void GenerateGroups();     // ungrouped items first, then each group under a header
  void GarbageCollection();  // drops items of ID 0 and repeated IDs

  // Of the last visible item of that ID; -1 when there is none, and for the value 0.
  int QuerySLDIndexByValue(float value) const;
  TColor QueryColorbyValue(float value, bool Mode3d) const;
  int QueryStyleByValue(float value) const;
  tNRGBcolor GetBrushColorNRGB(float value, bool Mode3d) const;  // white when there is none
  std::string QuerySpecialName(float value) const;               // of the first item, visible or not; else "???"

  // Reading is false, and changes nothing, when there is no such file or it is no definition file. Failed writing and
  // a short old file raise.
  bool ReadSLDFile(const std::string& filename, bool Append);
  bool ReadOLDSLDFile(const std::string& filename);
  void WriteSLDFile(const std::string& filename);

  void Plot(bool Mode3d) override;
  int GetHeight() const override;

 private:
  void NoteFile(const std::string& filename);
};

// A code for each cell; 0 is none.
class TSpeciallayer : public TBaseMaplayer {
 public:
  explicit TSpeciallayer(TMapLayout& layout);

  TSpeciallayerLegend legend;
  Field2<std::uint8_t> Mask;  // not 0: the user has marked the cell

  void ResetLayerSettings() override;
  void DrawLayer() override;
  void ClearMask() { Mask.Fill(0); }
  bool SpecialValueExists(float value) const;
};

}  // namespace quorvel
