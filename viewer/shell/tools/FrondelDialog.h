#pragma once

namespace quorvel {

struct TfrmFrondel {
  // The comfort classes of the PET values in the data layer, or in the two inputs of a comparison.
  static void Execute();
};

}  // namespace quorvel
