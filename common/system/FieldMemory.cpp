#include "common/system/FieldMemory.h"

#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <new>

namespace quorvel {

namespace {

constexpr std::size_t CacheLine = 64;

// A loop over many fields reads the same cell of each. If all fields began at the same place in a page, these cells
// would push one another out of the processor's first cache; so each one begins some lines behind the one before.
constexpr std::size_t Page = 4096, Shift = 9 * CacheLine;

struct Header {  // lies right before the block
  void* allocated;
  std::size_t bytes;
};

std::atomic<std::size_t> bytesInUse{0}, nextShift{0};

Header* HeaderOf(void* block) { return static_cast<Header*>(block) - 1; }

}  // namespace

void* AllocateFieldMemory(std::size_t bytes) {
  const std::size_t shift = bytes < 16 * Page ? 0 : nextShift.fetch_add(Shift) % Page;
  void* allocated = std::calloc(bytes + sizeof(Header) + CacheLine + shift, 1);
  if (!allocated) throw std::bad_alloc();
  const auto first = reinterpret_cast<std::uintptr_t>(allocated) + sizeof(Header) + shift;
  void* block = reinterpret_cast<void*>((first + CacheLine - 1) / CacheLine * CacheLine);
  *HeaderOf(block) = {allocated, bytes};
  bytesInUse += bytes;
  return block;
}

void FreeFieldMemory(void* block) {
  if (!block) return;
  bytesInUse -= HeaderOf(block)->bytes;
  std::free(HeaderOf(block)->allocated);
}

std::size_t FieldMemoryInUse() { return bytesInUse; }

}  // namespace quorvel
