#include "tests/kernel/DatabaseFile.h"

#include <fstream>

#include "tests/common/TemporaryFolder.h"

namespace quorvel {

std::string ShippedDatabase() { return SOURCE_FOLDER "/data/sys.basedata/database.qdb"; }

std::string WriteDatabaseFile(const std::string& name, const std::vector<DatabaseItem>& items) {
  const std::string path = ScratchPath(name);
  std::ofstream file(path, std::ios::binary);
  file << "<QUORVEL_Datafile>\r\n<Header>\r\n<filetype>DATA</filetype>\r\n<version>1</version>\r\n</Header>\r\n";
  for (const DatabaseItem& item : items) {
    file << "  <" << item.element << ">\r\n";
    for (const std::string& tag : item.tags) {
      const auto equals = tag.find('=');
      if (tag.front() == '<' || equals == std::string::npos) {
        file << tag << "\r\n";
        continue;
      }
      const std::string tagName = tag.substr(0, equals);
      file << "     <" << tagName << "> " << tag.substr(equals + 1) << " </" << tagName << ">\r\n";
    }
    file << "  </" << item.element << ">\r\n";
  }
  file << "</QUORVEL_Datafile>\r\n";
  return path;
}

}  // namespace quorvel
