#pragma once

#include <QKeyEvent>

namespace quorvel {

// The key of either block.
inline bool IsEnter(const QKeyEvent& event) { return event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter; }

// For work that may never end, to be asked now and then: lets the windows paint, and tells whether the user has pressed
// Esc. All else that he has done is dropped, for a click might change what the work stands on.
bool EscapeWasPressed();

}  // namespace quorvel
