#pragma once

#include <string>

#include "databasemanager/items/Database.h"

namespace quorvel {

// The commands that move whole databases between files and nodes. None drops a change without a question. A file that
// cannot be read or written raises std::runtime_error, unless said otherwise.

void ReloadDatabase(TQvDatabase& database);
void SaveAsPackage(TQvDatabase& database, const tQvCollections& kinds, const std::string& title);
void SaveDataAs(TQvDatabase& database, const tQuorDataItems& items, const std::string& title);  // one kind
bool SaveUserDB(TQvDatabase& database);  // to a file of the user's choice; false when he cancels
void ImportUserDB(TQvDatabase& database);

bool SaveClipboardData(TQvDatabase& database);  // likewise
void OpenClipboard(TQvDatabase& database);
void CloseClipboard(TQvDatabase& database);

// Asks about unsaved changes and saves them. False when the user cancels or a save fails, which is shown.
bool MayClose(TQvDatabase& database);

}  // namespace quorvel
