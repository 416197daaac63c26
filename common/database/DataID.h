#pragma once

#include <string>

namespace quorvel {

// The identifier of a database item: at most 6 characters, compared without regard to letter case.
using tQuorDataID = std::string;

}  // namespace quorvel
