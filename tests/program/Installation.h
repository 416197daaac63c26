#pragma once

#include <gtest/gtest.h>

#include <string>

#include "tests/common/TemporaryFolder.h"

namespace quorvel {

// The program in an installation of its own, with a workspace that holds one project, "House", in the folder ws/house.
class Kernel : public testing::Test {
 protected:
  void SetUp() override;

  // Runs it with what a user types and returns its exit code.
  int Run(const std::string& arguments, const std::string& input = "");
  int RunFile(const std::string& file) { return Run("'" + (root / "ws") + "' HOUSE " + file); }

  TemporaryFolder root;
  std::string log;
};

}  // namespace quorvel
