#pragma once

namespace quorvel {

// Memory that programs can still get, in bytes: what is free, what the system can free, and the limit of a container.
double AvailableMemory();

}  // namespace quorvel
