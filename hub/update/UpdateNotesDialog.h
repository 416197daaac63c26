#pragma once

#include <thread>

#include "hub/update/HttpGet.h"
#include "windows/Dialog.h"

namespace quorvel {

// Shows what is new in the update, as soon as the page has come. Run is true only after "Update".
class TupdateInfoFrm : public Dialog {
 public:
  explicit TupdateInfoFrm(const ClientOptions& options);

 private:
  std::jthread fetching_;
};

}  // namespace quorvel
