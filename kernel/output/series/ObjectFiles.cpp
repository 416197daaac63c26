#include "kernel/output/series/ObjectFiles.h"

#include "kernel/model/Settings.h"
#include "kernel/objects/SimulationObjects.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"

namespace quorvel {

namespace {

std::string FolderOf(const tQuorObject& object) { return ObjectsFolder + "/" + KindOfObject(object.fID); }
std::string FileOf(const tQuorObject& object, const std::string& base) { return base + " " + object.FName + ".DAT"; }

void InitStatusFile(const tQuorObject& object, const std::string& base) {
  WriteResultLines(FolderOf(object), FileOf(object, base), {object.StatusHeader()});
}

void SaveObject(tQuorObject& object, const std::string& base) {
  const std::string time = SeriesTimeText() + " ";
  const std::string values = object.StatusValues();
  WatchValues(values, "the status of " + object.FName);
  AppendToSeries(FolderOf(object), FileOf(object, base), {time + values});
}

}  // namespace

void InitStatusFiles(const std::string& base) {
  const tQuorObjectsManager& objects = GetObjectsManager();
  for (int n = 0; n < objects.ListCount(); ++n) InitStatusFile(*objects.GetObject(n), base);
}

void SaveObjects(const std::string& base) {
  if (!OutputObjects) return;
  const tQuorObjectsManager& objects = GetObjectsManager();
  for (int n = 0; n < objects.ListCount(); ++n) SaveObject(*objects.GetObject(n), base);
}

}  // namespace quorvel
