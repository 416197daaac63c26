#pragma once

namespace quorvel {

struct FailedSearch;

// What a run says and leaves behind when its state has become impossible.

// An invalid surface temperature writes one panic dump in a run. Also by the main loop, which clears the mark at its
// start and sets it with its own dump.
extern bool PanicWritten;

void ReportAndResetSurface(const FailedSearch& search);  // the run goes on

// The wind became unstable before the main loop.
void DumpUnstableWind();

// In the main loop: true, after a dump and a message, when a field has become unstable or a result was not finite.
[[nodiscard]] bool StopsInPanic();

}  // namespace quorvel
