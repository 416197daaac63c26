#include "databasemanager/shell/SingleInstance.h"

#include <QCryptographicHash>
#include <QLocalSocket>
#include <QStandardPaths>

#include "common/workspace/Installation.h"

namespace quorvel {

namespace {

QString PlaceOfInstallation() {
  const QByteArray key =
      QCryptographicHash::hash(GetInstallRoot().c_str(), QCryptographicHash::Sha256).toHex().left(16);
  return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation) + "/Armarium-" + key;
}

}  // namespace

SingleInstance::SingleInstance() : place_(PlaceOfInstallation()), lock_(place_ + ".lock") {
  lock_.setStaleLockTime(0);  // a lock is stale when its process is gone, not when it is old
  first_ = lock_.tryLock() || lock_.error() != QLockFile::LockFailedError;
  if (!first_) {
    QLocalSocket socket;
    socket.connectToServer(place_);
    socket.waitForConnected(1000);
    return;
  }
  QLocalServer::removeServer(place_);  // left by one that crashed
  server_.listen(place_);
  QObject::connect(&server_, &QLocalServer::newConnection, [this] {
    delete server_.nextPendingConnection();
    OnSecondStart();
  });
}

}  // namespace quorvel
