#include "kernel/setup/SoilLinking.h"

namespace quorvel {

// PENDING
int GetSoilDB(const std::string&, const std::string&) { return 0; }
bool LinkSoilDatabases() { return true; }

}  // namespace quorvel
