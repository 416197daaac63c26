#pragma once

#include <map>

#include "common/keyedfile/DataXStorage.h"
#include "tests/windows/support/EmptyInstallation.h"
#include "tests/windows/support/Environment.h"

namespace quorvel {

// An installation with a configuration folder and a temporary folder of its own.
class HubInstallation : public EmptyInstallation {
 public:
  HubInstallation() { CreateFolder(*this / "tmp"); }

  void SetOnline(const std::map<std::string, std::string>& settings) const {
    TDataXStorage file;
    file.SetDataXFileMetadata({.ContentInfo = "online", .Version = 1, .Remark = ""});
    file.InitXFileWriter(*this / "sys.basedata/online.infox");
    file.InitNewElement("online");
    for (const auto& [tag, value] : settings) file.AddTagAsString(tag, value);
    file.FinalizeElement();
    file.FinalizeXDataFile();
  }

 private:
  ScopedVariable configuration_{"XDG_CONFIG_HOME", *this / "config"}, temporary_{"TMPDIR", *this / "tmp"};
};

}  // namespace quorvel
