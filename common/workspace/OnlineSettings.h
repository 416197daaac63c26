#pragma once

#include <string>

namespace quorvel {

// Where the suite finds its maker on the internet: online.infox in the base-data folder, which is shipped empty. A host
// may carry a port. An empty one means "offline": nothing is asked of it.
struct OnlineSettings {
  std::string helpHost, forumHost, updateHost;
  std::string facebookPage, youtubeChannel;  // host and path
  std::string publisher;                     // SHA-256, in hexadecimal, of the certificate that signs the setup
};

OnlineSettings LoadOnlineSettings();

}  // namespace quorvel
