#pragma once

#include <string>

namespace quorvel {

// Opens the databases of soils and soil profiles. Negative when a system database file is missing.
int GetSoilDB(const std::string& systemFile, const std::string& userFile);

// Gives every column the soils and surface properties of its profile; unknown identifiers become the first record.
// False when a database is empty.
bool LinkSoilDatabases();

}  // namespace quorvel
