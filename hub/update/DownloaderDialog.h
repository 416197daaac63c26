#pragma once

#include <thread>

#include "hub/update/UpdateClient.h"
#include "windows/Dialog.h"

namespace quorvel {

// Has a worker thread download and verify the setup program, then starts it. Run is true only when it was started.
// Closing the window cancels all that.
class TupdaterFrm : public Dialog {
 public:
  explicit TupdaterFrm(const ClientOptions& options);

 private:
  void Finish(bool verified);

  tQuorhttp client_;  // the worker's until it calls Finish
  std::jthread worker_;
};

}  // namespace quorvel
