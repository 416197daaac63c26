#include "hub/update/ProxyRelay.h"

#include <unistd.h>

#include <QFile>
#include <QNetworkProxy>
#include <QTcpSocket>
#include <QtEndian>

#include "hub/update/HttpGet.h"

namespace quorvel {
namespace {

// The system's table of connections tells whose they are.
bool IsOfThisUser(const QTcpSocket& client) {
  constexpr int UserColumn = 7;
  const auto end = [](const QHostAddress& address, int port) {
    const quint32 bytes = qToBigEndian(address.toIPv4Address());
    return QString(" %1:%2").arg(bytes, 8, 16, QChar('0')).arg(port, 4, 16, QChar('0')).toUpper();
  };
  const QString ends =
      end(client.peerAddress(), client.peerPort()) + end(client.localAddress(), client.localPort()) + " ";
  QFile table("/proc/net/tcp");
  if (!table.open(QFile::ReadOnly)) return false;
  for (const QString& line : QString(table.readAll()).split('\n'))
    if (line.contains(ends)) return line.simplified().split(' ').value(UserColumn) == QString::number(getuid());
  return false;
}

}  // namespace

ProxyRelay::ProxyRelay(const tPROXFile& proxy) : proxy_(proxy) {
  server_.setProxy(QNetworkProxy::NoProxy);
  server_.listen(QHostAddress::LocalHost);
  QObject::connect(&server_, &QTcpServer::newConnection, &server_, [this] {
    while (QTcpSocket* client = server_.nextPendingConnection()) Serve(*client);
  });
}

std::string ProxyRelay::Address() const { return "http://127.0.0.1:" + std::to_string(server_.serverPort()); }

void ProxyRelay::Serve(QTcpSocket& client) const {
  if (!IsOfThisUser(client)) return client.abort();
  auto* server = new QTcpSocket(&client);
  server->setProxy(QNetworkProxy::NoProxy);
  server->connectToHost(proxy_.ip.c_str(), proxy_.port);
  QObject::connect(&client, &QTcpSocket::readyRead, server, [this, &client, server] {
    const QByteArray endOfLine = "\r\n";
    if (!client.peek(client.bytesAvailable()).contains(endOfLine + endOfLine)) return;
    QByteArray request = client.readAll();
    request.insert(request.indexOf(endOfLine), endOfLine + "Proxy-Authorization: " + ProxyCredentials(proxy_));
    server->write(request);
  });
  QObject::connect(server, &QTcpSocket::readyRead, &client, [&client, server] { client.write(server->readAll()); });
  QObject::connect(server, &QTcpSocket::disconnected, &client, &QTcpSocket::disconnectFromHost);
  QObject::connect(server, &QTcpSocket::errorOccurred, &client, &QTcpSocket::disconnectFromHost);
}

}  // namespace quorvel
