#pragma once

#include <QSslKey>
#include <QSslServer>
#include <QSslSocket>
#include <QtCore>
#include <functional>

namespace quorvel {

// Web servers on the loopback address. They work in the test's thread, while the client processes events.

inline QByteArray Answer200(const QByteArray& body) {
  return "HTTP/1.0 200 OK\r\nContent-Length: " + QByteArray::number(body.size()) + "\r\n\r\n" + body;
}

template <class Server>
class Listening : public Server {
 public:
  Listening() {
    this->listen(QHostAddress::LocalHost);
    QObject::connect(this, &QTcpServer::pendingConnectionAvailable, [this] { Serve(this->nextPendingConnection()); });
  }

  std::string Host() const { return "localhost:" + std::to_string(this->serverPort()); }

  QList<QByteArray> requests;  // their heads
  std::function<void(QTcpSocket& client, const QByteArray& head)> respond;

 private:
  void Serve(QTcpSocket* client) {
    QObject::connect(client, &QTcpSocket::readyRead, this, [=, this] {
      if (!client->peek(8192).contains("\r\n\r\n")) return;
      QObject::disconnect(client, &QTcpSocket::readyRead, this, nullptr);
      requests << client->readAll();
      respond(*client, requests.last());
    });
  }
};

using WebServer = Listening<QTcpServer>;

class SecureServer : public Listening<QSslServer> {
 public:
  // The files NAME.pem and NAME.key.
  void Present(const std::string& name) {
    QFile key((name + ".key").c_str());
    key.open(QFile::ReadOnly);
    QSslConfiguration tls = QSslConfiguration::defaultConfiguration();
    tls.setLocalCertificateChain(QSslCertificate::fromPath((name + ".pem").c_str()));
    tls.setPrivateKey(QSslKey(&key, QSsl::Ec));
    tls.setPeerVerifyMode(QSslSocket::VerifyNone);
    setSslConfiguration(tls);
  }
};

// Passes on tunnels and requests with a whole address, for the user "me" with the password "secret".
class ProxyServer : public WebServer {
 public:
  ProxyServer() { respond = Forward; }

 private:
  static void Forward(QTcpSocket& client, const QByteArray& head) {
    if (!head.contains("\r\nProxy-Authorization: Basic bWU6c2VjcmV0\r\n")) {
      client.write("HTTP/1.0 407 Who?\r\nProxy-Authenticate: Basic realm=\"x\"\r\nContent-Length: 0\r\n\r\n");
      return;
    }
    const bool tunnel = head.startsWith("CONNECT");
    const QUrl target((tunnel ? "//" : "") + head.split(' ')[1]);
    auto* server = new QTcpSocket(&client);
    server->connectToHost(QHostAddress::LocalHost, target.port());
    connect(server, &QTcpSocket::readyRead, &client, [&client, server] { client.write(server->readAll()); });
    connect(&client, &QTcpSocket::readyRead, server, [&client, server] { server->write(client.readAll()); });
    tunnel ? client.write("HTTP/1.0 200 Connected\r\n\r\n") : server->write(head);
  }
};

}  // namespace quorvel
