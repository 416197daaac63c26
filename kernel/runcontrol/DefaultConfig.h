#pragma once

namespace quorvel {

// Names, folders and settings that hold before any simulation description is read.
void InitDefaultConfig();

}  // namespace quorvel
