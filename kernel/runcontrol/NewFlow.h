#pragma once

namespace quorvel {

// Renews the wind field: flow steps until the wind hardly changes, and a report of what remains of its divergence.
// An unstable wind ends it at once.
void CalcNewFlow();

}  // namespace quorvel
