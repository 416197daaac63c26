#include "viewer/shell/tools/MaskTool.h"

#include <algorithm>
#include <optional>

#include "common/keyedfile/DataXStorage.h"
#include "common/keyedfile/FileKind.h"
#include "common/system/Paths.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "windows/SavePrompt.h"

namespace quorvel {

namespace {

using Mask = Field2<std::uint8_t>;
using Place = TdlgMaskTool::Place;
enum Mode { Replace, Merge };

Mask& MaskAt(Place place) {
  static Mask memory;
  memory.Resize(MapGridsX + 1, MapGridsY + 1);
  return place == Place::InMap ? GlobalMap->Speciallayer.Mask : memory;
}

// Over the cells that the map and the source both have.
void Put(const Mask& source, Place destination, Mode mode, const char* status) {
  const TMapLayout& layout = GlobalMap->Maplayout;
  Mask& target = MaskAt(destination);
  for (int x = 0; x < std::min(layout.x_grids, source.SizeI()); ++x)
    for (int y = 0; y < std::min(layout.y_grids, source.SizeJ()); ++y)
      target(x, y) = source(x, y) || (mode == Merge && target(x, y));
  if (destination == Place::InMap) MapChanged = true;
  MainWindow().SetStatus(status, wmActionConfirmed);
}

std::optional<std::string> ChooseMaskFile(FilePrompt prompt) {
  prompt.filter = "VISTREL Masks (*.MASKX);;All Files (*)";
  prompt.extension = "MASKX";
  prompt.start = MapsDir + "/" + WithExtension(FileNameOf(MapFileName), ".MASKX");
  return prompt.purpose == FilePrompt::Save ? ChooseFileToSave(prompt) : User().ChooseFile(prompt);
}

struct MaskFile {
  int columns = 0, rows = 0;
  Mask flags;  // as far as they lie in the map
};

std::optional<MaskFile> ReadMaskFile(const std::string& path) {
  TDataXStorage file;
  if (!OpenFileOfKind(file, path, "MASKX")) return std::nullopt;
  MaskFile mask;
  file.Collectelements("Mask_dimension");
  mask.columns = file.GetTagValueAsInt(0, "x_grids", 0);
  mask.rows = file.GetTagValueAsInt(0, "y_grids", 0);
  mask.flags.Resize(std::clamp(mask.columns, 0, MapGridsX), std::clamp(mask.rows, 0, MapGridsY));
  try {
    if (file.Collectelements("Mapmask") > 0 && file.GetTagValueAsBoolMatrix(0, "maskflags", mask.flags) == 0)
      return mask;
  } catch (const std::runtime_error&) {  // the flags are missing
  }
  return std::nullopt;
}

}  // namespace

void TdlgMaskTool::ClearMask() { Put(Mask(MapGridsX, MapGridsY), InMap, Replace, "Mask in map cleared."); }

void TdlgMaskTool::ClearMaskinMemory() {
  Put(Mask(MapGridsX, MapGridsY), InMemory, Replace, "Mask in memeory cleared.");
}

void TdlgMaskTool::StoreMask() { Put(MaskAt(InMap), InMemory, Replace, "Mask stored to memory"); }

void TdlgMaskTool::GetMaskfromMemory() { Put(MaskAt(InMemory), InMap, Replace, "Copied mask from memory."); }

void TdlgMaskTool::MergeMaskfromMemory() { Put(MaskAt(InMemory), InMap, Merge, "Merged mask in memeory to map."); }

void TdlgMaskTool::MergeWithMemory() { Put(MaskAt(InMap), InMemory, Merge, "Merged mask in map to memory."); }

void TdlgMaskTool::SaveMask(Place source) {
  const auto path = ChooseMaskFile(
      {.purpose = FilePrompt::Save, .title = source == InMap ? "Save mask in map as..." : "Save mask in memory as..."});
  if (!path) return;
  const TMapLayout& layout = GlobalMap->Maplayout;
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = "MASKX Quorvel VISTREL Masking file", .Version = 1, .Remark = ""});
  file.InitXFileWriter(*path);
  file.InitNewElement("Mask_dimension");
  file.AddTagAsInt("x_grids", layout.x_grids);
  file.AddTagAsInt("y_grids", layout.y_grids);
  file.FinalizeElement();
  file.InitNewElement("Mapmask");
  file.AddTagAsBoolMatrix("maskflags", layout.x_grids, layout.y_grids, 1, MaskAt(source));
  file.FinalizeElement();
  file.FinalizeXDataFile();
  MainWindow().SetStatus("Mask saved.", wmActionConfirmed);
}

void TdlgMaskTool::LoadMask(Place destination) {
  const auto path = ChooseMaskFile({.title = destination == InMap ? "Read mask to Map..." : "Read mask to Memory..."});
  if (!path) return;
  const auto mask = ReadMaskFile(*path);
  if (!mask) return User().Tell(Severity::Error, "This file could not be paresed as a VISTREL MASKX file");
  const bool fits = mask->columns == GlobalMap->Maplayout.x_grids && mask->rows == GlobalMap->Maplayout.y_grids;
  const char* question = "The dimensions of the selected mask file do not match with the recent map!\nLoad anyway?";
  if (fits || Confirmed(question)) Put(mask->flags, destination, Replace, "Mask loaded from file.");
}

}  // namespace quorvel
