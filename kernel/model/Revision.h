#pragma once

#include <cstdint>
#include <utility>

namespace quorvel {

// Counts how often some shared fields have changed, so that what is derived from them is renewed only then. Who writes
// the fields raises it.
class Revision {
 public:
  void Raise() { ++count_; }

  // Kept by who derives something.
  class Seen {
   public:
    // True at the first call, and at the first after each change.
    bool CatchUp(const Revision& revision) { return std::exchange(count_, revision.count_) != revision.count_; }

   private:
    std::int64_t count_ = -1;
  };

 private:
  std::int64_t count_ = 0;
};

}  // namespace quorvel
