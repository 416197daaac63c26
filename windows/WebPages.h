#pragma once

#include <string>

namespace quorvel {

// Shows scheme://host/path in the browser. When it can't, or the host is not set, the user reads `failure` and the
// advice to check the connection.
void OpenWebPage(const std::string& scheme, const std::string& host, const std::string& path,
                 const std::string& failure);

// A page of the help site, such as "help".
void OpenHelpPage(const std::string& path);

}  // namespace quorvel
