#pragma once

#include "windows/UserPort.h"

namespace quorvel {

// Where to save, under a name that ends in the prompt's extension. An existing file is never replaced unasked, nor one
// that differs only in letter case.
std::optional<std::string> ChooseFileToSave(const FilePrompt& prompt);

}  // namespace quorvel
