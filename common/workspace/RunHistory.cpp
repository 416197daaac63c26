#include "common/workspace/RunHistory.h"

namespace quorvel {

// PENDING
std::string MakeRunID() { return "run"; }
void HistoryLogStart(const std::string&, const std::string&, const std::string&, const std::string&,
                     const std::string&) {}
int HistoryLogFinish(const std::string&) { return 0; }

}  // namespace quorvel
