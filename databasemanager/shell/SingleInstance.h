#pragma once

#include <QLocalServer>
#include <QLockFile>
#include <functional>

namespace quorvel {

// Sees to it that a user runs one database manager for an installation: two would save over each other's changes.
class SingleInstance {
 public:
  // The first one takes the place. A later one asks that one to show itself.
  SingleInstance();

  bool IsFirst() const { return first_; }
  std::function<void()> OnSecondStart = [] {};

 private:
  QString place_;
  QLockFile lock_;
  QLocalServer server_;
  bool first_;
};

}  // namespace quorvel
