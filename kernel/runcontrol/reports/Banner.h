#pragma once

namespace quorvel {

// What the kernel says of itself at its start and at the start of every run.
void ShowBanner();

void ShowTitle();  // its first lines alone

}  // namespace quorvel
