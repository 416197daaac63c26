#pragma once

#include "common/system/Files.h"
#include "common/system/Host.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {

// A folder that counts as the installation while a test runs, with the empty folders "sys.basedata" and "Workspace".
class EmptyInstallation : public TemporaryFolder {
 public:
  EmptyInstallation() {
    for (const char* folder : {"win32", "sys.basedata", "Workspace"}) CreateFolder(*this / folder);
    SetProgramFile(*this / "win32/Program");
  }
  ~EmptyInstallation() { SetProgramFile(programBefore_); }

 private:
  std::string programBefore_ = ProgramFile();
};

}  // namespace quorvel
