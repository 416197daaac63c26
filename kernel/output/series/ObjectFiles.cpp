#include "kernel/output/series/ObjectFiles.h"

#include "common/text/Numbers.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Settings.h"
#include "kernel/objects/SimulationObjects.h"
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
  const std::string time = FixedText(ModelTime / 60, 2) + " " + ModelDateStr() + " " + ModelTimeStr() + " ";
  AppendToSeries(FolderOf(object), FileOf(object, base), {time + object.StatusValues()});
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
