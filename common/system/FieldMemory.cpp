#include "common/system/FieldMemory.h"

#include <sys/mman.h>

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

// Large fields lie in large pages: the first touch of an area's gigabytes takes seconds instead of half a minute, and
// the processor finds their addresses faster.
void UseLargePages(void* begin, std::size_t bytes) {
  constexpr std::uintptr_t largePage = 2 << 20;
  const auto first = (reinterpret_cast<std::uintptr_t>(begin) + largePage - 1) / largePage * largePage;
  const auto last = (reinterpret_cast<std::uintptr_t>(begin) + bytes) / largePage * largePage;
  if (first < last) madvise(reinterpret_cast<void*>(first), last - first, MADV_HUGEPAGE);
}

Header* HeaderOf(void* block) { return static_cast<Header*>(block) - 1; }

}  // namespace

void* AllocateFieldMemory(std::size_t bytes) {
  const std::size_t shift = bytes < 16 * Page ? 0 : nextShift.fetch_add(Shift) % Page;
  void* allocated = std::calloc(bytes + sizeof(Header) + CacheLine + shift, 1);
  if (!allocated) throw std::bad_alloc();
  UseLargePages(allocated, bytes);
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
