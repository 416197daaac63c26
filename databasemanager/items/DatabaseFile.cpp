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

// They are held value by value, but a few lines of a file can claim any number of them.
double ValuesOfLeavesAndPictures(TDataXStorage& store) {
  double values = 0;
  for (const tKind& kind : Kinds()) {
    const int items = store.Collectelements(kind.Properties.ElementName);
    for (const tQuorPropertyDescriptor& property : kind.Properties) {
      for (int n = 0; n < items && property.DataType == edtFLOATMATRIX3D; ++n)
        values += MatrixCells(store.GetTagValueAsInt(n, "xy_cells", 0), store.GetTagValueAsInt(n, "z_cells", 0));
      for (int n = 0; n < items && property.DataType == edtBITMAP; ++n) {
        const auto [width, height] = store.GetTagSize(n, property.TagName);
        values += 1.0 * width * height;
      }
    }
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
  for (const char* root : {"QUORVEL_Datafile", "QRML"})
    if (store.Collectelements(root) > 0)
      throw std::runtime_error(damaged + "a second file begins in it, behind a line <" + root + ">.");
  if (ValuesOfLeavesAndPictures(store) > MostMatrixCells)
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
