#pragma once

#include <sys/resource.h>

#include <csignal>

namespace quorvel {

// While it exists, no file of this program or of those that it starts grows beyond some bytes, as on a full disk.
class FullDisk {
 public:
  explicit FullDisk(rlim_t bytes) {
    getrlimit(RLIMIT_FSIZE, &old_);
    const rlimit full{bytes, old_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  FullDisk(const FullDisk&) = delete;
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &old_);
    std::signal(SIGXFSZ, oldSignal_);
  }

 private:
  rlimit old_{};
  void (*oldSignal_)(int) = std::signal(SIGXFSZ, SIG_IGN);
};

}  // namespace quorvel
