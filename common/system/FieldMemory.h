#pragma once

#include <cstddef>

namespace quorvel {

// Memory for the fields over the model grid: zeroed, on a cache line. It costs nothing before it is written to, so the
// fields of an area can be sized first and their sum be compared with the memory of the computer.
// Throws std::bad_alloc.
void* AllocateFieldMemory(std::size_t bytes);
void FreeFieldMemory(void* block);

std::size_t FieldMemoryInUse();  // bytes of all fields that exist

}  // namespace quorvel
