#pragma once

#include <QUrl>
#include <chrono>
#include <functional>
#include <stop_token>
#include <string>
#include <string_view>

#include "hub/proxy/ProxyFile.h"

namespace quorvel {

std::string SystemRootsFile();

struct ClientOptions {
  std::string rootsFile = SystemRootsFile();  // the trusted certificates, for servers and for signed programs
  std::chrono::milliseconds patience{30000};  // with a request that makes no progress
};

QByteArray ProxyCredentials(const tPROXFile& proxy);  // what follows "Proxy-Authorization: "

inline constexpr int HttpOk = 200, HttpNoAnswer = 404;

struct HttpRequest {
  QUrl address;  // http or https
  tPROXFile proxy;
  ClientOptions options;
  std::stop_token stop;
  std::function<bool(std::string_view piece)> onBody;  // of an answer with status 200 only; false gives up
};

// One GET of HTTP 1.0 with up to five redirections, none of them from https to http. The calling thread goes on
// processing its events. The result is the status; that of a failed connection, a silent server, a body that was cut
// off and a stopped request is HttpNoAnswer.
int HttpGet(const HttpRequest& request);

}  // namespace quorvel
