#pragma once

namespace quorvel {

// A copy of E, its dissipation and the vertical exchange, from which an unstable iteration starts again.
void AllocateTurbulenceBackup();  // from the allocation sizes
void BackUpTurbulence();
void RestoreTurbulence();

}  // namespace quorvel
