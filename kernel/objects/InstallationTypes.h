#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "common/keyedfile/DataXStorage.h"
#include "common/text/Strings.h"
#include "kernel/model/Constants.h"
#include "kernel/model/input/InputCheck.h"

namespace quorvel {

// The types of a kind of installation, from a database file of their own. A `Type` knows the name of its elements in
// the file (ElementName), reads one of them (Read) and has an identifier (fID).
template <class Type>
class tInstallationTypes {
 public:
  std::vector<Type> fDBList;  // in file order

  // Adds the types of a file. False when there is no such file or it is no database.
  bool LoadFromFile(const std::string& aFilename) {
    TDataXStorage file;
    if (file.InitXFileReader(aFilename) != 1) return false;
    InputCheck check(file, aFilename);
    if (!check.CheckAll()) return false;
    const int count = file.Collectelements(Type::ElementName);
    for (int n = 0; n < count; ++n) fDBList.emplace_back().Read(file, n);
    return count >= 0;
  }

  // Position of the first type with this identifier, whatever the letter case; -999 when there is none.
  int GetObjectDBIndex(std::string_view ID) const {
    const auto type = std::find_if(fDBList.begin(), fDBList.end(), HasID(ID));
    return type == fDBList.end() ? Missing : static_cast<int>(type - fDBList.begin());
  }

  // The type of an object: the last one with its identifier, which must be there.
  const Type& TypeOfObject(std::string_view ID) const {
    return *std::find_if(fDBList.rbegin(), fDBList.rend(), HasID(ID));
  }

 private:
  static auto HasID(std::string_view ID) {
    return [ID](const Type& type) { return EqualsIgnoringCase(type.fID, ID); };
  }
};

}  // namespace quorvel
