#include "viewer/shell/mapcontrol/SpecialSets.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "common/keyedfile/FileKind.h"
#include "common/system/FileSearch.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "viewer/base/ViewerGlobals.h"
#include "windows/UserPort.h"

namespace quorvel {
namespace {

std::string DefaultsFile() { return SpecialsDir + "/quorvel.sldx"; }
bool IsOldFormat(const std::string& file) { return HasExtension(file, ".SLD"); }

void ReadSet(TSpeciallayerLegend& legend, const std::string& file, bool append) {
  if (!(IsOldFormat(file) ? legend.ReadOLDSLDFile(file) : legend.ReadSLDFile(file, append)))
    throw std::runtime_error("Cannot read the special definitions in " + file + ".");
}

std::set<float> SpecialCodes(const TVistrelMap& map) {
  std::set<float> codes;
  const auto add = [&](float code) {
    if (code > 0) codes.insert(code);
  };
  if (map.is3DMode)
    ForEachCell(map.Maplayout3D.WholeGrid(), [&](int i, int j, int k) { add(map.Special3D.At(i, j, k)); });
  else
    for (int i = 0; i < map.Maplayout.x_grids; ++i)
      for (int j = 0; j < map.Maplayout.y_grids; ++j) add(map.Speciallayer.Data(i, j));
  return codes;
}

bool Suits(const TSpeciallayerLegend& legend, const std::set<float>& codes) {
  if (codes.empty()) return legend.NrItems > 0;
  return std::ranges::any_of(legend.Items(), [&](const auto& item) { return codes.contains(item.ID); });
}

// The sets of a simulation only name items of its databases. Any other may be the user's work.
bool HasOwnItems(const TSpeciallayerLegend& legend) {
  constexpr int FirstDatabaseCode = 1000;
  return std::ranges::any_of(legend.Items(),
                             [](const auto& item) { return item.ID >= 0 && item.ID < FirstDatabaseCode; });
}

// Frondel's classes have gone with the data that they were made of. Their set would hide all trees.
bool IsLeftByClasses(const TSpeciallayerLegend& legend, const std::set<float>& codes) {
  return EqualsIgnoringCase(FileNameOf(legend.spec_name), "PETClasses.sldx") &&
         std::ranges::none_of(codes, IsPETClassCode);
}

}  // namespace

bool DeleteSpecialItem(TSpeciallayerLegend& legend, int index) {
  const auto items = legend.Items();
  if (!Confirmed("Do you really want to delete special \"" + items[index].Name + "\" ?")) return false;
  std::shift_left(items.begin() + index, items.end(), 1);
  --legend.NrItems;
  legend.GarbageCollection();
  return true;
}

void HideUnusedSpecials(TSpeciallayer& layer) {
  for (TSpecialDefinitions& item : layer.legend.Items()) item.Visible = layer.SpecialValueExists(item.ID);
}

void NewSpecialSet(TSpeciallayerLegend& legend) {
  legend.DeleteSLDInfo();
  legend.spec_name.clear();
}

void LoadDefaultSpecials(TSpeciallayerLegend& legend) { ReadSet(legend, DefaultsFile(), false); }

bool LoadSimulationSpecials(TSpeciallayerLegend& legend) {
  if (SimSLDXFile.empty()) {
    User().Tell(Severity::Information, "There is no context sensitive preset available at the moment!");
    return false;
  }
  ReadSet(legend, SimSLDXFile, false);
  return true;
}

void LoadSpecialsOfExtraction(TVistrelMap& map) {
  TSpeciallayerLegend& legend = map.Speciallayer.legend;
  const std::set<float> codes = SpecialCodes(map);
  if (IsLeftByClasses(legend, codes)) NewSpecialSet(legend);
  const auto takeIfSuited = [&](const std::string& file) {
    if (!FileExists(file)) return false;
    TSpeciallayerLegend trial(map.Maplayout);
    ReadSet(trial, file, false);
    if (!Suits(trial, codes)) return false;
    ReadSet(legend, file, false);
    return true;
  };
  // What the user has changed in the simulation's set stays until a run writes that anew.
  if (legend.spec_name == SimSLDXFile && legend.IsOfPresentFile() && Suits(legend, codes)) return;
  if (takeIfSuited(SimSLDXFile)) return;
  if (!Suits(legend, codes) && !HasOwnItems(legend)) takeIfSuited(DefaultsFile());
}

bool OpenSLDX(TSpeciallayerLegend& legend, bool AppendFile) {
  const auto file =
      User().ChooseFile({.title = "Open Special Definition File",
                         .filter = "Special Definition File (*.SLDX);;Special Deinition File, old (*.SLD)",
                         .start = FileExists(legend.spec_name) ? legend.spec_name : SpecialsDir});
  if (file) ReadSet(legend, *file, AppendFile);
  return file.has_value();
}

// A map or a style names the set, and may name any file: only a special set is replaced unasked.
void SaveSpecialSet(TSpeciallayerLegend& legend) {
  const std::string file = legend.spec_name;
  if (!file.starts_with('/') || !IsFileOfKind(file, "SLDX")) return SaveSpecialSetAs(legend);
  legend.WriteSLDFile(file);
}

void SaveSpecialSetAs(TSpeciallayerLegend& legend) {
  const auto chosen = User().ChooseFile({.purpose = FilePrompt::Save,
                                         .title = "Save Special-Layer Set...",
                                         .filter = "Special Definition Set (*.SLDX)",
                                         .extension = "SLDX",
                                         .start = SpecialsDir + "/NewFile.SLDX"});
  if (!chosen) return;
  if (IsOldFormat(*chosen))
    return User().Tell(Severity::Error,
                       "Old style .SLD files can only be read, but no longer saved in VISTREL!\n"
                       "Default format now is .SLDX !");
  const std::string file = HasExtension(*chosen, ".SLDX") ? *chosen : *chosen + ".SLDX";
  if (!MayWriteInstead(*chosen, file)) return;
  legend.WriteSLDFile(file);
  legend.spec_name = file;
}

}  // namespace quorvel
