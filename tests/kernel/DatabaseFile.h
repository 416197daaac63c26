#pragma once

#include <string>
#include <vector>

namespace quorvel {

// The path of the system database that the suite ships.
std::string ShippedDatabase();

// An item of a database file. Its tags are texts such as "Height=2"; the lines of a matrix stand as in the file.
struct DatabaseItem {
  std::string element;
  std::vector<std::string> tags;
};

// Writes a database file into the scratch folder of the tests and returns its path.
std::string WriteDatabaseFile(const std::string& name, const std::vector<DatabaseItem>& items);

}  // namespace quorvel
