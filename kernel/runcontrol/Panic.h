#pragma once

namespace quorvel {

struct FailedSearch;

// What a run says and leaves behind when its state has become impossible.

// An invalid surface temperature writes one panic dump in a run. Also by the main loop, which clears the mark at its
// start and sets it with its own dump.
extern bool PanicWritten;

void ReportAndResetSurface(const FailedSearch& search);  // the run goes on

void DumpUnstableWind();

}  // namespace quorvel
