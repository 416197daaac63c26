#include "databasemanager/items/DatabaseFile.h"

#include <algorithm>
#include <stdexcept>

#include "common/database/PlantRecords.h"
#include "common/keyedfile/DataXStorage.h"
#include "common/system/Paths.h"
#include "common/workspace/Workspace.h"
#include "databasemanager/items/Kinds.h"

namespace quorvel {

namespace {

// Both are held value by value, but a few lines of a file can claim any number of them.
double LeavesAndPixels(TDataXStorage& store) {
  double values = 0;
  for (const tKind& kind : Kinds())
    for (int n = store.Collectelements(kind.Properties.ElementName) - 1; n >= 0; --n) {
      if (kind.Properties.IndexOf("xy_cells") >= 0)
        values += MatrixCells(store.GetTagValueAsInt(n, "xy_cells", 0), store.GetTagValueAsInt(n, "z_cells", 0));
      values += store.RunLengthPixels(n, "Photo");
    }
  return values;
}

}  // namespace

void OpenDatabaseFile(TDataXStorage& store, const std::string& filename) {
  const std::string type = store.GetDataXFileMetadata(filename).ContentInfo;
  if (store.InitXFileReader(filename) != 1) throw std::runtime_error("The file \"" + filename + "\" cannot be read.");
  const auto holds = [&](const tKind& kind) { return store.Collectelements(kind.Properties.ElementName) > 0; };
  if (type.empty() || (!type.starts_with("DATA") && std::ranges::none_of(Kinds(), holds)))
    throw std::runtime_error("The file \"" + filename + "\" is not a Quorvel database.");

  // Items would be missing without a word, and the next save would take them out of the file for good.
  const std::string damaged = "The file \"" + filename + "\" is damaged: ";
  if (store.IsCutOff()) throw std::runtime_error(damaged + "it doesn't end with </QUORVEL_Datafile>.");
  if (const std::string element = store.FirstUnclosedElement(); !element.empty())
    throw std::runtime_error(damaged + "an element <" + element + ">, or a tag in it, is not closed.");
  if (store.HoldsSecondFile()) throw std::runtime_error(damaged + "a second file is joined to its end.");
  if (LeavesAndPixels(store) > MostMatrixCells)
    throw std::runtime_error(damaged + "its pictures, or the leaves of its 3D plants, would take all memory.");
}

void UpdateDatabaseFile(TDataXStorage& store, const std::string& filename) {
  if (!FileExists(filename)) CreateEmptyDatabaseFile(filename);
  try {
    OpenDatabaseFile(store, filename);
  } catch (const std::runtime_error& refusal) {
    throw std::runtime_error(std::string(refusal.what()) + " Nothing was saved to it.");
  }
  if (store.InitXFileUpdater(filename) != 1) throw std::runtime_error("The file \"" + filename + "\" is gone.");
}

}  // namespace quorvel
