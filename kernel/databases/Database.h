#pragma once

#include <array>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "common/database/DataID.h"
#include "common/database/Properties.h"

namespace quorvel {

class tItemReader;

// One place of a database: the item that stands there.
struct tDBIndex {
  tQuorDataID ID;
  std::string name;
  std::string OriginID;  // "[S]" from the system database, "[U]" from the user's or the project's
  std::string fault;     // why no run can use the item; empty = none
};

// Takes a line for the log and the name of its style.
using tPostMessageProc = std::function<void(const std::string& text, const std::string& styleName)>;
inline void Silent(const std::string&, const std::string&) {}

// What tells the kinds of database objects apart on the road that they share.
struct tDatabaseKind {
  const tQuorPropertyDescriptions& Properties;
  int Capacity;           // items that the database can hold
  int FirstNumber;        // number of position 0 in the log's list, in legends and in results
  const char* ListTotal;  // what the list's last line counts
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
  // Adds the items of one file from position Indexoffset on and returns the position behind the last one. An item whose
  // identifier is in use replaces the one that has it. What finds no place is left out.
  int LoadDB(const std::string& aFilename, int Indexoffset);
  // Empties the whole database.
  void reset();
  // Repairs invalid values; false when the counts in the log are to mention it.
  virtual bool CheckValidity() { return true; }

  // Position of the first item with this identifier or name, whatever the letter case; -999 when there is none.
  int GetDBIndexbyID(const std::string& aID) const;
  int GetDBIndexbyName(const std::string& aName) const;
  // Its identifier, or an empty text.
  tQuorDataID GetDBIDbyName(const std::string& aName) const;

  // The code of the item at a position in legends and results.
  int CodeOf(int position) const { return kind_.FirstNumber + position; }

  // Lists the items in the log.
  void WriteDBList(const std::string& aTrivialName) const;

 protected:
  tQuorvelDB(const tDatabaseKind& kind, tPostMessageProc postMessage);

  virtual void ClearDB() = 0;
  // Reads an item into its place; its index entry is there already.
  virtual void LoadDataRec(const tItemReader& item, int position) = 0;
  // What the list says between its title and the items, and of an item behind its name.
  virtual void WriteListTitle() const {}
  virtual std::string ListText(int) const { return {}; }

  // Names an item in messages about it.
  std::string ItemText(int position, int number) const;
  // Replaces a value that does not fulfil its condition, and says so in the log. Returns the condition.
  bool Require(bool condition, float& value, float repaired, const std::string& message) const;
  // The same for the three layers of a wall or a substrate; `error` begins the message.
  void RequireThickness(std::array<float, 3>& layers, const std::string& error) const;

  static bool IsFraction(float value) { return value >= 0 && value <= 1; }

  // Writes a line to the log.
  void Echo(const std::string& text, const std::string& style) const;

  const tDatabaseKind& kind_;

 private:
  std::string actOriginID;  // mark of the items that are being loaded
};

// The same with the kind's records: Data[p] belongs to index[p]. Every place exists from the start, so that position 0
// can always be read.
template <class Record>
class tDatabaseOf : public tQuorvelDB {
 public:
  std::vector<Record> Data;

 protected:
  tDatabaseOf(const tDatabaseKind& kind, tPostMessageProc postMessage)
      : tQuorvelDB(kind, std::move(postMessage)), Data(index.size()) {}

  virtual void ReadRecord(const tItemReader& item, const tDBIndex& entry, Record& record) const = 0;

 private:
  void ClearDB() override { Data = std::vector<Record>(index.size()); }
  void LoadDataRec(const tItemReader& item, int position) override {
    Data[position] = Record{};
    ReadRecord(item, index[position], Data[position]);
  }
};

}  // namespace quorvel
