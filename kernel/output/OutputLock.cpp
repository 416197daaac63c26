#include "kernel/output/OutputLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

#include "common/system/Paths.h"

namespace quorvel {

namespace {

// Not when a run that has just ended took the file away.
bool IsFileAt(const std::string& path, int file) {
  struct stat ofPath, ofFile;
  return stat(path.c_str(), &ofPath) == 0 && fstat(file, &ofFile) == 0 && ofPath.st_ino == ofFile.st_ino;
}

}  // namespace

OutputLock::~OutputLock() {
  if (file_ < 0) return;
  unlink(path_.c_str());
  close(file_);
}

bool OutputLock::Take(const std::string& folder, const std::string& baseName) {
  path_ = folder + "/" + SafeFileName(baseName) + ".lock";
  while ((file_ = open(path_.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666)) >= 0) {
    const bool locked = flock(file_, LOCK_EX | LOCK_NB) == 0;
    const bool taken = !locked && errno == EWOULDBLOCK;
    if (!taken && (!locked || IsFileAt(path_, file_))) return true;
    close(file_);
    file_ = -1;
    if (taken) return false;
  }
  return true;
}

}  // namespace quorvel
