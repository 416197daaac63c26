#include "kernel/setup/area/Receptors.h"

#include <algorithm>
#include <string>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"

namespace quorvel {

namespace {

// Two names can make one file name, and the series of both would end up in the same files.
bool ReceptorNameExists(const std::string& name) {
  const auto known = std::ranges::find(ReceptorList, SafeFileName(name),
                                       [](const tReceptor& receptor) { return SafeFileName(receptor.name); });
  if (known == ReceptorList.end()) return false;
  if (known->name != name)
    PostLogLine("** Receptor \"" + name + "\" has the same file names as \"" + known->name + "\" and is left out",
                fStWarning);
  return true;
}

void AddReceptor(const std::string& name, tGridCell2D column) {
  if (ReceptorNameExists(name)) return;
  ReceptorList.push_back({name, column.i, column.j});
  ReceptorsActive = true;
}

void ReadMatrix(TDataXStorage& file) {
  if (file.Collectelements("receptors2D") <= 0) return;
  PostLogLine("::  Model_loader: Receptors (Matrix)...", fStSmall);
  TArray2DString ids(NX - 2 * NestingGrids, NY - 2 * NestingGrids);
  file.GetTagValueAsStringMatrix(0, "ID_receptors", "", ids);
  for (int i = 0; i < ids.SizeI(); ++i)
    for (int j = 0; j < ids.SizeJ(); ++j)
      if (const std::string id(Trim(ids(i, j))); !id.empty()) AddReceptor("Receptor " + id, ModelColumn(i + 1, j + 1));
  if (ReceptorsActive) PostLogLine(":: INX File contains Receptors", fStSmall);
}

void ReadList(TDataXStorage& file) {
  const int count = file.Collectelements("Receptors");
  if (count > 0) PostLogLine("::  Model_loader: Receptors (List)...", fStSmall);
  for (int n = 0; n < count; ++n) {
    const std::string name = file.GetTagValueAsString(n, "name", "");
    // The list counts columns from 0.
    if (!name.empty())
      AddReceptor(name,
                  ModelColumn(file.GetTagValueAsInt(n, "cell_i", 1) + 1, file.GetTagValueAsInt(n, "cell_j", 1) + 1));
  }
  if (ReceptorsActive) PostLogLine(":: INX File contains Receptors", fStSmall);
}

}  // namespace

void ReadReceptors(TDataXStorage& file) {
  ReceptorList.clear();
  ReceptorsActive = false;
  ReadMatrix(file);
  ReadList(file);
}

void ValidateReceptors() {
  std::erase_if(ReceptorList, [](const tReceptor& receptor) {
    if (!IsOutsideModelArea2D(receptor.i, receptor.j)) return false;
    PostLogLine("Invalid receptor: " + std::to_string(receptor.i) + " , " + std::to_string(receptor.j) + "  (Removed)");
    return true;
  });
  ReceptorsActive = !ReceptorList.empty();
}

}  // namespace quorvel
