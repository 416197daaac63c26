#pragma once

namespace quorvel {

// The shared state of the whole kernel: the fields of the model and the work fields of the solvers.

// Sizes all fields from the allocation sizes; contents stay, new elements are 0. False when the area does not fit into
// the memory of the computer; the log then says how much it needs.
[[nodiscard]] bool AllocateModelArrays();

// Puts the fields back to their start, before a run builds its model world.
void ResetModelArrays();

}  // namespace quorvel
