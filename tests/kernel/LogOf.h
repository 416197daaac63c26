#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>

namespace quorvel {

// What the kernel logs during some work, which the console doesn't get then.
inline std::string LogOf(const std::function<void()>& work) {
  testing::internal::CaptureStdout();
  work();
  return testing::internal::GetCapturedStdout();
}

// The same for work that returns something.
template <class Work>
auto WithLog(std::string& log, const Work& work) {
  decltype(work()) result{};
  log = LogOf([&] { result = work(); });
  return result;
}

}  // namespace quorvel
