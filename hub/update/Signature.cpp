#include "hub/update/Signature.h"

#include <openssl/asn1.h>

#include <QCoreApplication>
#include <QFile>
#include <QtEndian>
#include <optional>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "hub/proxy/ProxyFile.h"
#include "hub/update/ProxyRelay.h"
#include "windows/process/Launcher.h"

namespace quorvel {
namespace {

// Places in a program file: from its start, and from the start of its header.
constexpr qint64 HeaderAddressAt = 60;
constexpr qint64 KindAt = 24, SignatureTableAt32 = 152, SignatureTableAt64 = 168;
constexpr qint64 Kind64 = 0x20B, EntryHeadSize = 8, Alignment = 8, MaxTableSize = 1 << 20;

QByteArray BytesAt(QFile& file, qint64 position, qint64 count) {
  return file.seek(position) ? file.read(count) : QByteArray();
}

template <class Number>
qint64 NumberAt(QFile& file, qint64 position) {
  const QByteArray bytes = BytesAt(file, position, sizeof(Number));
  return bytes.size() == sizeof(Number) ? qFromLittleEndian<Number>(bytes.constData()) : 0;
}

// One ASN.1 object, and no more behind it than fills up the last word.
bool IsOneObject(const QByteArray& bytes) {
  const auto* content = reinterpret_cast<const unsigned char*>(bytes.constData());
  const auto* end = content + bytes.size();
  long length = 0;
  int tag = 0, tagClass = 0;
  return ASN1_get_object(&content, &length, &tag, &tagClass, bytes.size()) == V_ASN1_CONSTRUCTED &&
         end - content - length < Alignment;
}

// osslsigncode also passes a signature that was cut out of a program, with anything behind it, and doesn't look at what
// follows the first signature in a program's table.
bool IsProgramThatEndsWithItsSignature(const std::string& path) {
  QFile file(path.c_str());
  if (!file.open(QFile::ReadOnly) || file.read(2) != "MZ") return false;
  const qint64 header = NumberAt<quint32>(file, HeaderAddressAt);
  if (BytesAt(file, header, 4) != QByteArray("PE\0\0", 4)) return false;
  const bool is64 = NumberAt<quint16>(file, header + KindAt) == Kind64;
  const qint64 table = header + (is64 ? SignatureTableAt64 : SignatureTableAt32);
  const qint64 start = NumberAt<quint32>(file, table), size = NumberAt<quint32>(file, table + 4);
  return start + size == file.size() && size > EntryHeadSize && size <= MaxTableSize &&
         IsOneObject(BytesAt(file, start + EntryHeadSize, size - EntryHeadSize));
}

}  // namespace

bool IsSignedBy(const std::string& file, const std::string& publisher, const std::string& rootsFile,
                const std::stop_token& stop) {
  const std::string hash = ToUpper(ReplaceAll(publisher, ":", ""));
  if (hash.size() != 64 || hash.find_first_not_of("0123456789ABCDEF") != std::string::npos) return false;
  if (!IsProgramThatEndsWithItsSignature(file)) return false;

  std::vector<std::string> arguments{"osslsigncode",       "verify",         "-CAfile", rootsFile,
                                     "-require-leaf-hash", "sha256:" + hash, "-in",     file};
  // For the lists of revoked certificates; not every version has an option for it, and none sends a password.
  std::optional<ProxyRelay> relay;
  if (tPROXFile proxy; proxy.LoadFromFile() && proxy.useProxy) {
    const std::string address = "http://" + proxy.ip + ":" + IntText(proxy.port);
    arguments.insert(arguments.begin(), "http_proxy=" + (proxy.basicAuth ? relay.emplace(proxy).Address() : address));
  }
  const auto onWait = [&](bool& abort) {
    QCoreApplication::processEvents();  // the relay's
    abort = stop.stop_requested();
  };
  // Only the exit code counts: the output quotes the signer, who can make it say anything.
  return LaunchProcess("env", arguments, "", Launch::Wait, onWait).Succeeded();
}

}  // namespace quorvel
