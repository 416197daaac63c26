#include "kernel/databases/Database.h"

#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Paths.h"
#include "common/text/Strings.h"
#include "kernel/databases/ItemReader.h"
#include "kernel/model/input/InputCheck.h"

namespace quorvel {

tQuorvelDB::tQuorvelDB(const tDatabaseKind& kind, tPostMessageProc postMessage)
    : index(kind.Capacity), PostMessageProc(std::move(postMessage)), kind_(kind) {}

void tQuorvelDB::Echo(const std::string& text, const std::string& style) const {
  if (!PostMessageProc) throw std::logic_error("Quorvel DB object has no function to forward ECHO calls to...");
  PostMessageProc(text, style);
}

void tQuorvelDB::reset() {
  ClearDB();
  NumDBUsed = 0;
  DBAvailable = false;
}

int tQuorvelDB::InitDBSystem(const std::string& aTrivialName, const std::string& aSystemDBName,
                             const std::string& aUserDBName) {
  reset();
  const std::string line(37, '-');
  for (const std::string& text : {line, aTrivialName, line}) Echo(text, "st");

  actOriginID = "[S]";
  NumDBUsed = LoadDB(aSystemDBName, 0);
  if (!DBAvailable) {
    Echo("?? Fatal Error: Cannot open " + aTrivialName + "  (System) !", "sterror");
    return -1;
  }
  const std::string getting = ":: Getting " + aTrivialName + " (";
  Echo(getting + "System):  OK. Found " + std::to_string(NumDBUsed) + " items", "stsmall");

  actOriginID = "[U]";
  const int fromSystem = NumDBUsed;
  NumDBUsed = LoadDB(aUserDBName, fromSystem);
  Echo(getting + FileNameOf(aUserDBName) + "):  OK. Added " + std::to_string(NumDBUsed - fromSystem) + " items",
       "stsmall");

  const std::string check = ":: " + aTrivialName + ": Check validity...  ";
  if (CheckValidity())
    Echo(check + "OK", "stsmall");
  else
    Echo(check + "Errors corrected", "mtwarning");
  return 0;
}

int tQuorvelDB::LoadDB(const std::string& aFilename, int Indexoffset) {
  TDataXStorage file;
  if (file.InitXFileReader(aFilename) != 1) return Indexoffset;
  InputCheck check(file, aFilename, [this](const std::string& line) { Echo(line, "stwarning"); });
  const int items = file.Collectelements(kind_.Properties.ElementName);
  int end = Indexoffset;
  for (int n = 0; n < items; ++n) {
    const tItemReader item(file, n, kind_.Properties);
    tDBIndex entry{.ID = {}, .name = {}, .OriginID = actOriginID, .fault = {}};
    item.Read("ID", entry.ID);
    entry.ID = FullDataID(entry.ID);
    entry.fault = check.CheckItem(kind_.Properties.ElementName, n, entry.ID);
    item.Read(kind_.Properties[NameProperty].TagName, entry.name);

    int position = GetDBIndexbyID(entry.ID);
    if (position < 0) {
      if (end >= kind_.Capacity) continue;
      position = end++;
    }
    index[position] = entry;
    LoadDataRec(item, position);
  }
  DBAvailable = true;
  return end;
}

int tQuorvelDB::GetDBIndexbyID(const std::string& aID) const {
  if (aID.empty()) return -999;
  const std::string id = FilledDataID(aID);
  for (int p = 0; p < NumDBUsed; ++p)
    if (EqualsIgnoringCase(index[p].ID, id)) return p;
  return -999;
}

int tQuorvelDB::GetDBIndexbyName(const std::string& aName) const {
  for (int p = 0; p < NumDBUsed; ++p)
    if (EqualsIgnoringCase(index[p].name, aName)) return p;
  return -999;
}

tQuorDataID tQuorvelDB::GetDBIDbyName(const std::string& aName) const {
  const int position = GetDBIndexbyName(aName);
  return position < 0 ? tQuorDataID() : index[position].ID;
}

std::string tQuorvelDB::ItemText(int position, int number) const {
  return "#" + std::to_string(number) + ": ID=" + index[position].ID + " Name=" + index[position].name + " ";
}

bool tQuorvelDB::Require(bool condition, float& value, float repaired, const std::string& message) const {
  if (!condition) {
    value = repaired;
    Echo(message, "sterror");
  }
  return condition;
}

void tQuorvelDB::RequireThickness(std::array<float, 3>& layers, const std::string& error) const {
  auto& [outer, center, inner] = layers;
  Require(outer > 0, outer, 0.01f, error + "Thickness outer layer = 0 **");
  Require(center > 0, center, 0.01f, error + "Thickness center layer = 0 **");
  Require(inner > 0, inner, 0.01f, error + "Thickness inner layer = 0 **");
}

void tQuorvelDB::WriteDBList(const std::string& aTrivialName) const {
  const std::string line = " " + std::string(37, '-');
  for (const std::string& text : {line, aTrivialName, line}) Echo(text, "st");
  WriteListTitle();
  for (int p = 0; p < NumDBUsed; ++p)
    Echo(" #" + std::to_string(CodeOf(p)) + " (" + index[p].ID + ") " + index[p].OriginID + " :" + index[p].name +
             ListText(p),
         "stsmall");
  Echo(" Total: " + std::to_string(NumDBUsed) + kind_.ListTotal + std::to_string(kind_.Capacity) + kind_.ListTotalEnd,
       "st");
  Echo(line, "st");
}

}  // namespace quorvel
