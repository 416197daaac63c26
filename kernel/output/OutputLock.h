#pragma once

#include <string>

namespace quorvel {

// Keeps a second run from writing the same results. The system frees it when the process ends, however that happens.
class OutputLock {
 public:
  OutputLock() = default;
  OutputLock(const OutputLock&) = delete;
  OutputLock& operator=(const OutputLock&) = delete;
  ~OutputLock();

  // For the results in a folder whose names begin with a text. False when another run has it; a file system without
  // locks is no reason to stop.
  [[nodiscard]] bool Take(const std::string& folder, const std::string& baseName);

 private:
  std::string path_;
  int file_ = -1;
};

}  // namespace quorvel
