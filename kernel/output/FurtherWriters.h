#pragma once

#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

// PENDING: the writers of further topics. Each moves to a file of its own when it is built.

void WriteFrondelFiles(const std::string& base);
void WriteFrondelData(const std::string& name, const std::string& title, tSimFileState state);
void WriteNestingQDX(const std::string& name, const std::string& title, tSimFileState state);
void WriteStrolvanData(const std::string& name);
void WriteRuzazeduData(const std::string& name, tSimFileState state);
void WriteRuzazeduMaterialProfile();
void ExportBuildingCSV();

// Says in one line of the log which of them the run asks for.
void ReportFurtherWriters();

}  // namespace quorvel
