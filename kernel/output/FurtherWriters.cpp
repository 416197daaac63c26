// PENDING: the writers of further topics
#include "kernel/output/FurtherWriters.h"

#include <utility>

#include "kernel/model/Log.h"
#include "kernel/model/Settings.h"

namespace quorvel {

void WriteFrondelFiles(const std::string&) {}
void WriteFrondelData(const std::string&, const std::string&, tSimFileState) {}
void WriteNestingQDX(const std::string&, const std::string&, tSimFileState) {}
void WriteStrolvanData(const std::string&) {}
void WriteRuzazeduData(const std::string&, tSimFileState) {}
void WriteRuzazeduMaterialProfile() {}
void ExportBuildingCSV() {}

void ReportFurtherWriters() {
  const std::pair<bool, const char*> topics[] = {{OutputNesting, "nesting data"},
                                                 {OutputAgents, "agent data"},
                                                 {OutputBPS, "tables of buildings"},
                                                 {OutputFrondel, "Frondel data"},
                                                 {RuzazeduActive, "ruzazedualysis data"}};
  std::string wanted;
  for (const auto& [active, topic] : topics)
    if (active) wanted.append(wanted.empty() ? "" : ", ").append(topic);
  if (!wanted.empty()) PostLogLine("** This version does not write yet: " + wanted, fStWarning);
}

}  // namespace quorvel
