#pragma once

#include <functional>
#include <string>
#include <vector>

#include "common/database/DataID.h"

namespace quorvel {

// One place of a database: the item that stands there.
struct tDBIndex {
  tQuorDataID ID;
  std::string name;
  std::string OriginID;  // "[S]" from the system database, "[U]" from the user's or the project's
};

// Takes a line for the log and the name of its style.
using tPostMessageProc = std::function<void(const std::string& text, const std::string& styleName)>;

// What tells the kinds of database objects apart on the road that they share.
struct tDatabaseKind {
  const char* ElementName;  // of an item in the database file
  const char* NameTag;      // the tag with its display name
  int Capacity;             // items that the database can hold
  int FirstNumber;          // number of position 0 in the log's list, in legends and in results
  const char* ListTotal;    // what the list's last line counts
  const char* ListTotalEnd = " used. ";
};

// A database of one kind of objects: soils, walls, plants and so on. It is filled from the system's database file and
// then from the user's or the project's, whose items replace those with the same identifier and add the others.
// Items stand at the positions 0 to NumDBUsed - 1, in `index` and in the kind's own `Data` alike.
class tQuorvelDB {
 public:
  virtual ~tQuorvelDB() = default;
  tQuorvelDB(const tQuorvelDB&) = delete;
  tQuorvelDB& operator=(const tQuorvelDB&) = delete;

  std::vector<tDBIndex> index;       // one entry for each place, used or not
  bool DBAvailable = false;          // a database file has been read
  int NumDBUsed = 0;                 // items in use
  tPostMessageProc PostMessageProc;  // where the log lines go

  // Loads both files, repairs what is invalid and logs the counts. -1 without a system file, else 0.
  int InitDBSystem(const std::string& aTrivialName, const std::string& aSystemDBName, const std::string& aUserDBName);
  // Adds the items of one file from position Indexoffset on and returns the position behind the last one.
  int LoadDB(const std::string& aFilename, int Indexoffset);
  // Empties every place.
  virtual void ClearDB() = 0;
  // Repairs invalid values; false when a repair is to be reported with the counts.
  virtual bool CheckValidity() { return true; }

  // Position of an item, whatever the letter case; -999 when there is none.
  int GetDBIndexbyID(const std::string& aID) const;
  int GetDBIndexbyName(const std::string& aName) const;
  // Identifier of the first item with this name, or an empty text.
  tQuorDataID GetDBIDbyName(const std::string& aName) const;

  // Lists the items in the log.
  void WriteDBList(const std::string& aTrivialName);

 protected:
  tQuorvelDB(const tDatabaseKind& kind, tPostMessageProc postMessage);

  const tDatabaseKind& kind_;
};

// The same with the kind's records: Data[p] belongs to index[p]. Every place exists from the start, so that position 0
// can always be read.
template <class Record>
class tDatabaseOf : public tQuorvelDB {
 public:
  std::vector<Record> Data;

  void ClearDB() override { Data = std::vector<Record>(index.size()); }

 protected:
  tDatabaseOf(const tDatabaseKind& kind, tPostMessageProc postMessage)
      : tQuorvelDB(kind, std::move(postMessage)), Data(index.size()) {}
};

}  // namespace quorvel
