#pragma once

#include <optional>
#include <string>

#include "databasemanager/items/Database.h"

namespace quorvel {

// The commands that move whole databases between files and nodes. None drops a change without a question. A file that
// cannot be read or written raises std::runtime_error, unless said otherwise.

void ReloadDatabase(TQvDatabase& database);
void SaveAsPackage(TQvDatabase& database, const tQvCollections& kinds, const std::string& title);
bool SaveUserDB(TQvDatabase& database);  // to a file of the user's choice; false when he cancels
void ImportUserDB(TQvDatabase& database);

bool SaveClipboardData(TQvDatabase& database);  // likewise
void OpenClipboard(TQvDatabase& database);
void CloseClipboard(TQvDatabase& database);

// Asks about unsaved changes and saves them. False when the user cancels or a save fails, which is shown.
bool MayClose(TQvDatabase& database);

std::optional<std::string> AskWhereToSave(const std::string& title, const std::string& start = "");

}  // namespace quorvel
