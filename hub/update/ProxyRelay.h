#pragma once

#include <QTcpServer>
#include <string>

#include "hub/proxy/ProxyFile.h"

namespace quorvel {

// A proxy on this computer that passes requests on to the real one and adds the password, for a program that can't send
// any itself. It serves only programs of this user, and only while its thread processes events.
class ProxyRelay {
 public:
  explicit ProxyRelay(const tPROXFile& proxy);
  std::string Address() const;

 private:
  void Serve(QTcpSocket& client) const;

  tPROXFile proxy_;
  QTcpServer server_;
};

}  // namespace quorvel
