#pragma once

namespace quorvel {

// Everything that depends on what cells and receptors see: at the start of a run, and when the leaves have changed.
void RenewViewFactors();

}  // namespace quorvel
