#include "hub/update/HttpGet.h"

#include <QNetworkProxy>
#include <QSslConfiguration>
#include <QSslSocket>
#include <QtCore>
#include <optional>

namespace quorvel {
namespace {

constexpr int MaxRedirections = 5, MaxHeadSize = 65536;

bool IsSecure(const QUrl& address) { return address.scheme() == "https"; }

QByteArray RequestText(const QUrl& address, const tPROXFile& proxy) {
  const bool toProxy = proxy.useProxy && !IsSecure(address);  // which then needs the whole address
  const QByteArray host = address.adjusted(QUrl::RemoveUserInfo).authority(QUrl::FullyEncoded).toLatin1();
  QByteArray target = address.toEncoded(QUrl::RemoveScheme | QUrl::RemoveAuthority | QUrl::RemoveFragment);
  if (!target.startsWith('/')) target.prepend('/');
  if (toProxy) target.prepend("http://" + host);
  QByteArray text = "GET " + target + " HTTP/1.0\r\nHost: " + host + "\r\n";
  text +=
      "Accept: image/gif, image/x-xbitmap, image/jpeg, image/pjpeg, */*\r\n"
      "Accept-Language: en, fr\r\n"
      "Connection: Keep-Alive\r\n"
      "User-Agent: Mozilla/4.0\r\n";
  if (toProxy && proxy.basicAuth) text += "Proxy-Authorization: " + ProxyCredentials(proxy) + "\r\n";
  return text + "\r\n";
}

struct Head {
  int status = HttpNoAnswer;
  std::optional<qint64> length = {};  // without one, the body ends with the connection
  QString location = {};
};

Head ReadHead(const QString& text) {
  static const QRegularExpression statusLine(R"(^HTTP/\d\.\d +(\d{3})\b)");
  const auto field = [&](const QString& name) {
    const QRegularExpression line("\n" + name + ":([^\n]*)", QRegularExpression::CaseInsensitiveOption);
    return line.match(text).captured(1).trimmed();
  };
  const auto status = statusLine.match(text);
  if (!status.hasMatch() || field("Transfer-Encoding").contains("chunked", Qt::CaseInsensitive)) return {};
  Head head{.status = status.captured(1).toInt(), .location = field("Location")};
  if (const QString length = field("Content-Length"); !length.isEmpty()) {
    bool isNumber = false;
    head.length = length.toLongLong(&isNumber);
    if (!isNumber || *head.length < 0) return {};
  }
  return head;
}

// One request and its answer, over a connection of their own.
class Exchange {
 public:
  Exchange(const HttpRequest& request, const QUrl& address) : request_(request), address_(address) {}

  Head Run() {
    silence_.setInterval(request_.options.patience);
    QObject::connect(&silence_, &QTimer::timeout, &loop_, [this] { End({}); });
    QObject::connect(&socket_, &QSslSocket::readyRead, &loop_, [this] { Receive(); });
    QObject::connect(
        &socket_, &QSslSocket::errorOccurred, &loop_, [this] { ConnectionEnded(); }, Qt::QueuedConnection);
    const std::stop_callback onStop(request_.stop, [this] {
      QMetaObject::invokeMethod(
          &loop_, [this] { End({}); }, Qt::QueuedConnection);
    });
    if (request_.stop.stop_requested() || !Connect()) return {};
    socket_.write(RequestText(address_, request_.proxy));  // held back until the server has proved who it is
    silence_.start();
    loop_.exec();
    return result_.value_or(Head());
  }

 private:
  bool Connect() {
    const tPROXFile& proxy = request_.proxy;
    if (proxy.useProxy && (proxy.port < 1 || proxy.port > 65535)) return false;
    socket_.setProxy(QNetworkProxy::NoProxy);
    if (IsSecure(address_)) return ConnectSecurely();
    if (proxy.useProxy)
      socket_.connectToHost(proxy.ip.c_str(), proxy.port);
    else
      socket_.connectToHost(address_.host(), address_.port(80));
    return true;
  }

  bool ConnectSecurely() {
    QFile roots(request_.options.rootsFile.c_str());
    if (!QSslSocket::supportsSsl() || !roots.open(QFile::ReadOnly)) return false;
    QSslConfiguration tls = socket_.sslConfiguration();
    tls.setCaCertificates(QSslCertificate::fromDevice(&roots));
    tls.setProtocol(QSsl::TlsV1_2OrLater);
    tls.setPeerVerifyMode(QSslSocket::VerifyPeer);
    socket_.setSslConfiguration(tls);
    if (const tPROXFile& proxy = request_.proxy; proxy.useProxy) {
      QNetworkProxy tunnel(QNetworkProxy::HttpProxy, proxy.ip.c_str(), proxy.port);
      if (proxy.basicAuth) tunnel.setRawHeader("Proxy-Authorization", ProxyCredentials(proxy));
      socket_.setProxy(tunnel);
    }
    socket_.connectToHostEncrypted(address_.host(), address_.port(443));
    return true;
  }

  void Receive() {
    if (result_ || !socket_.isReadable()) return;
    silence_.start();
    pending_ += socket_.readAll();
    if (!head_ && !TakeHead()) return;
    if (head_->status != HttpOk) return End(*head_);
    if (head_->length) pending_.truncate(*head_->length - received_);
    received_ += pending_.size();
    if (!request_.onBody(std::exchange(pending_, {}).toStdString())) return End({});
    if (head_->length == received_) End(*head_);
  }

  bool TakeHead() {
    static const QRegularExpression emptyLine("\n\r?\n");
    const QString text = QString::fromLatin1(pending_.left(MaxHeadSize));
    const auto end = emptyLine.match(text);
    if (!end.hasMatch() && pending_.size() >= MaxHeadSize) End({});
    if (!end.hasMatch()) return false;
    head_ = ReadHead(text.left(end.capturedStart()));
    pending_.remove(0, end.capturedEnd());
    return true;
  }

  void ConnectionEnded() {
    Receive();
    const bool whole = head_ && !head_->length && socket_.error() == QSslSocket::RemoteHostClosedError;
    End(whole ? *head_ : Head());
  }

  void End(const Head& head) {
    if (!result_) result_ = head;
    loop_.quit();
  }

  const HttpRequest& request_;
  const QUrl address_;
  QByteArray pending_;
  std::optional<Head> head_, result_;
  qint64 received_ = 0;
  QSslSocket socket_;
  QTimer silence_;
  QEventLoop loop_;  // goes first, and all connections with it
};

}  // namespace

std::string SystemRootsFile() {
  return qEnvironmentVariable("SSL_CERT_FILE", "/etc/ssl/certs/ca-certificates.crt").toStdString();
}

QByteArray ProxyCredentials(const tPROXFile& proxy) {
  return "Basic " + QByteArray::fromStdString(proxy.userName + ":" + proxy.passWord).toBase64();
}

int HttpGet(const HttpRequest& request) {
  QUrl address = request.address;
  for (int redirections = 0;; ++redirections) {
    if (!address.isValid() || address.host().isEmpty()) return HttpNoAnswer;
    const Head head = Exchange(request, address).Run();
    if (head.status / 100 != 3 || head.location.isEmpty() || redirections == MaxRedirections) return head.status;
    const QUrl next = address.resolved(head.location);
    if (!IsSecure(next) && next.scheme() != address.scheme()) return head.status;
    address = next;
  }
}

}  // namespace quorvel
