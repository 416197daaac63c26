#include "kernel/runcontrol/state/ParallelFor.h"

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <thread>
#include <vector>

#include "kernel/runcontrol/state/CpuSettings.h"

namespace quorvel {

namespace {

inline void Pause() {
#if defined(__x86_64__)
  __builtin_ia32_pause();
#endif
}

// The threads that help the main thread with its loops. The main thread works, too, and waits only for those that have
// begun a part: a core that another program has taken never holds up a loop.
class Helpers {
 public:
  ~Helpers() {
    stop_ = true;
    Announce();
    for (std::thread& thread : threads_) thread.join();
  }

  void Run(int first, int last, int partSize, LoopPart run, const void* body, int threads) {
    while (static_cast<int>(threads_.size()) < threads - 1)
      threads_.emplace_back([this, number = static_cast<int>(threads_.size())] { Help(number); });
    next_ = first, last_ = last, partSize_ = partSize, run_ = run, body_ = body, helpersWanted_ = threads - 1;
    busy_.store(Open, std::memory_order_release);
    Announce();
    WorkOnParts();
    busy_.fetch_and(~Open, std::memory_order_acq_rel);
    for (int spin = 0; busy_.load(std::memory_order_acquire) != 0; ++spin)
      spin < 1000 ? Pause() : std::this_thread::yield();
  }

 private:
  static constexpr int Open = 1 << 30;  // in busy_: the loop still takes helpers; below it: their number

  void Announce() {
    loop_.fetch_add(1, std::memory_order_release);
    if (sleeping_.load() > 0) loop_.notify_all();
  }

  void WorkOnParts() {
    for (;;) {
      const int first = next_.fetch_add(partSize_, std::memory_order_relaxed);
      if (first > last_) return;
      run_(body_, first, std::min(first + partSize_ - 1, last_));
    }
  }

  void Help(int number);

  std::atomic<int> next_{0};
  std::atomic<int> busy_{0};
  std::atomic<unsigned> loop_{0};  // counts the loops
  std::atomic<int> sleeping_{0};
  std::atomic<bool> stop_{false};
  int last_ = 0, partSize_ = 1, helpersWanted_ = 0;
  LoopPart run_ = nullptr;
  const void* body_ = nullptr;
  std::vector<std::thread> threads_;
};

thread_local bool withinLoop = false;

void Helpers::Help(int number) {
  withinLoop = true;
  unsigned seen = 0;
  for (;;) {
    // Loops follow one another closely: look out for the next one for a moment before going to sleep.
    for (int spin = 0; spin < 2000 && loop_.load(std::memory_order_acquire) == seen; ++spin) Pause();
    if (loop_.load(std::memory_order_acquire) == seen) {
      ++sleeping_;
      loop_.wait(seen);
      --sleeping_;
    }
    seen = loop_.load(std::memory_order_acquire);
    if (stop_) return;

    int busy = busy_.load(std::memory_order_acquire);
    while ((busy & Open) && !busy_.compare_exchange_weak(busy, busy + 1, std::memory_order_acq_rel)) {
    }
    if (!(busy & Open)) continue;
    if (number < helpersWanted_) WorkOnParts();
    busy_.fetch_sub(1, std::memory_order_acq_rel);
  }
}

}  // namespace

void RunLoop(int first, int last, int partSize, LoopPart run, const void* body) {
  const int threads = withinLoop ? 1 : std::min(ActiveThreads(), last - first + 1);
  if (threads <= 1) {
    for (int n = first; n <= last; n += partSize) run(body, n, std::min(n + partSize - 1, last));
    return;
  }
  static Helpers helpers;
  withinLoop = true;
  helpers.Run(first, last, partSize, run, body, threads);
  withinLoop = false;
}

int ActiveThreads() { return CPUSettings.UseMultiCore ? CPUSettings.NrCoresActive : 1; }

}  // namespace quorvel
