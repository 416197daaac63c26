#pragma once

#include <span>
#include <string>

#include "windows/tables/Sheet.h"

namespace quorvel {

// Tables as files for other programs. A failure raises an exception and leaves an old file as it was.

// By the extension, in any letter case: ".XLS" a workbook, ".CSV" comma-separated values, ".DOC" a document in the
// rich text format, ".TXT" text with tabs, ".HTML" a page. False, and nothing is written, for any other.
bool ExportSheet(const Sheet& sheet, const std::string& path);

// An .XLS file of several sheets, in which numbers keep all their digits. Names are made fit for it and unique. A
// sheet of more than 65,536 rows or 256 columns is refused; a text ends after 255 characters.
void ExportWorkbook(std::span<const Sheet> sheets, const std::string& path);

// The smallest spreadsheet file there is: one sheet without a name, all cells as texts in the code page.
bool SaveGridAsExcel(const Sheet& grid, const std::string& path);

}  // namespace quorvel
