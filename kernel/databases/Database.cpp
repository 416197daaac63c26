#include "kernel/databases/Database.h"

#include <algorithm>
#include <cctype>

namespace quorvel {

namespace {

char Upper(char c) { return static_cast<char>(std::toupper(static_cast<unsigned char>(c))); }

bool SameText(const std::string& a, const std::string& b) {
  return a.size() == b.size() &&
         std::equal(a.begin(), a.end(), b.begin(), [](char x, char y) { return Upper(x) == Upper(y); });
}

}  // namespace

tQuorvelDB::tQuorvelDB(const tDatabaseKind& kind, tPostMessageProc postMessage)
    : index(kind.Capacity), PostMessageProc(std::move(postMessage)), kind_(kind) {}

int tQuorvelDB::InitDBSystem(const std::string&, const std::string&, const std::string&) { return 0; }  // PENDING

int tQuorvelDB::LoadDB(const std::string&, int Indexoffset) { return Indexoffset; }  // PENDING

int tQuorvelDB::GetDBIndexbyID(const std::string& aID) const {
  if (aID.empty()) return -999;
  const std::string id = aID.size() < 6 ? std::string(6 - aID.size(), '0') + aID : aID;
  for (int p = 0; p < NumDBUsed; ++p)
    if (SameText(index[p].ID, id)) return p;
  return -999;
}

int tQuorvelDB::GetDBIndexbyName(const std::string& aName) const {
  for (int p = 0; p < NumDBUsed; ++p)
    if (SameText(index[p].name, aName)) return p;
  return -999;
}

tQuorDataID tQuorvelDB::GetDBIDbyName(const std::string& aName) const {
  const int p = GetDBIndexbyName(aName);
  return p < 0 ? tQuorDataID() : index[p].ID;
}

void tQuorvelDB::WriteDBList(const std::string&) {}  // PENDING

}  // namespace quorvel
