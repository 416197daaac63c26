#pragma once

namespace quorvel {

// The shared state of the whole kernel. The fields themselves belong to the folders that own them.

// Sizes all fields from the allocation sizes; contents stay, new elements are 0. False when the area does not fit into
// the memory of the computer; the log then says how much it needs.
[[nodiscard]] bool AllocateModelArrays();

// Memory that programs can still get, in bytes: what is free, what the system can free, and the limit of a container.
double AvailableMemory();

// Puts the fields back to their start, before a run builds its model world.
void ResetModelArrays();

}  // namespace quorvel
