#include "windows/WebPages.h"

#include "common/workspace/OnlineSettings.h"
#include "windows/UserPort.h"

namespace quorvel {

void OpenWebPage(const std::string& scheme, const std::string& host, const std::string& path,
                 const std::string& failure) {
  if (!host.empty() && User().Open(scheme + "://" + host + (path.empty() ? "" : "/" + path))) return;
  const std::string reason = host.empty() ? "\n\nNo address for it is set in sys.basedata/online.infox." : "";
  User().Tell(Severity::Information, failure + ". Please check your Internet connection or come back later!" + reason);
}

void OpenHelpPage(const std::string& path) {
  const std::string host = LoadOnlineSettings().helpHost;
  OpenWebPage("http", host, path, "Could not open online help at " + host);
}

}  // namespace quorvel
