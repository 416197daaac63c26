#pragma once

#include <optional>
#include <string>

#include "viewer/base/ViewerGlobals.h"
#include "windows/UserPort.h"

namespace quorvel {

inline std::optional<std::string> ChooseSheetFile(const std::string& filter, const std::string& extension,
                                                  const std::string& proposal) {
  return User().ChooseFile({.purpose = FilePrompt::Save,
                            .title = "Export Spread Sheet to File",
                            .filter = filter,
                            .extension = extension,
                            .start = MapsDir + "/" + proposal,
                            .button = "Export",
                            .nameLabel = "Export Filename:"});
}

}  // namespace quorvel
