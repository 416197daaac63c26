#pragma once

namespace quorvel {

// For work that may never end, to be asked now and then: lets the windows paint, and tells whether the user has pressed
// Esc. All else that he has done is dropped, for a click might change what the work stands on.
bool EscapeWasPressed();

}  // namespace quorvel
