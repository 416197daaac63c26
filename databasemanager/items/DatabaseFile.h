#pragma once

#include <string>

namespace quorvel {

class TDataXStorage;

// Opens a database for reading. Raises std::runtime_error, with the file's name, when it is missing, cannot be read, is
// something else than a database, or is so damaged that items would be lost.
void OpenDatabaseFile(TDataXStorage& store, const std::string& filename);

// Opens it to have some of its kinds replaced; a missing one is made. Refuses what OpenDatabaseFile refuses.
void UpdateDatabaseFile(TDataXStorage& store, const std::string& filename);

}  // namespace quorvel
