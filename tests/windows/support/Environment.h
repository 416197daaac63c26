#pragma once

#include <QtGlobal>
#include <filesystem>
#include <string>

#include "tests/common/TemporaryFolder.h"

namespace quorvel {

// A variable of the environment with another value while a test runs.
class ScopedVariable {
 public:
  ScopedVariable(const char* name, const std::string& value) : name_(name), before_(qgetenv(name)) {
    qputenv(name, value.c_str());
  }
  ScopedVariable(const ScopedVariable&) = delete;
  ~ScopedVariable() { before_.isNull() ? qunsetenv(name_) : qputenv(name_, before_); }

 private:
  const char* name_;
  QByteArray before_;
};

// A program that stands for a real one. Returns its path.
inline std::string WriteScript(const TemporaryFolder& folder, const std::string& name, const std::string& commands) {
  std::filesystem::create_directories(std::filesystem::path(folder / name).parent_path());
  const std::string path = folder.Write(name, "#!/bin/sh\n" + commands + "\n");
  std::filesystem::permissions(path, std::filesystem::perms::owner_all);
  return path;
}

}  // namespace quorvel
