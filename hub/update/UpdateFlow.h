#pragma once

#include <stop_token>

#include "hub/update/HttpGet.h"

namespace quorvel {

// The road of an update: check, notes, download, signature, start of the setup program.
class UpdateFlow {
 public:
  explicit UpdateFlow(ClientOptions options) : options_(std::move(options)) {}

  // True when a setup program has been started. A silent check says nothing unless there is an update. The windows
  // stay alive meanwhile; a call that comes from them before this one has ended returns at once.
  bool CheckForUpdate(bool silent);
  void Drop() { stop_.request_stop(); }  // a check that is under way ends and shows nothing

 private:
  ClientOptions options_;
  std::stop_source stop_;
  bool busy_ = false;
};

}  // namespace quorvel
