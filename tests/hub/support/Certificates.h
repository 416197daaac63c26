#pragma once

#include <gtest/gtest.h>

#include <QSslCertificate>
#include <QtCore>

#include "tests/common/TemporaryFolder.h"
#include "windows/process/Launcher.h"

namespace quorvel {

// Two roots and what they have issued, as NAME.pem and NAME.key. Only "root" is to be trusted.
class Certificates : public TemporaryFolder {
 public:
  Certificates() {
    Issue("root", "", "basicConstraints=critical,CA:true");
    Issue("otherRoot", "", "basicConstraints=critical,CA:true");
    Issue("server", "root", "subjectAltName=DNS:localhost");
    Issue("serverOfOtherName", "root", "subjectAltName=DNS:other.invalid");
    Issue("serverOfOtherRoot", "otherRoot", "subjectAltName=DNS:localhost");
    Issue("publisher", "root", "extendedKeyUsage=codeSigning");
    Issue("otherPublisher", "root", "extendedKeyUsage=codeSigning");
    Issue("publisherOfOtherRoot", "otherRoot", "extendedKeyUsage=codeSigning");
    Issue("notForCode", "root", "extendedKeyUsage=serverAuth");
    Issue("publisherWithList", "root", "extendedKeyUsage=codeSigning",
          {"crlDistributionPoints=URI:http://lists.invalid/"});
  }

  // The root's list of revoked certificates, which holds none.
  QByteArray RevocationList() const {
    Write("index", "");
    Write("ca.cnf", "[ca]\ndefault_ca=root\n[root]\ndatabase=index\ndefault_md=sha256\ndefault_crl_days=9\n");
    Run("openssl", {"ca", "-gencrl", "-config", "ca.cnf", "-keyfile", "root.key", "-cert", "root.pem", "-out", "list"});
    Run("openssl", {"crl", "-in", "list", "-outform", "DER", "-out", "list.crl"});
    return QByteArray::fromStdString(Read("list.crl"));
  }

  std::string Hash(const std::string& name) const {
    return QSslCertificate(Read(name + ".pem").c_str()).digest(QCryptographicHash::Sha256).toHex().toStdString();
  }

  // A program of 1024 bytes that is nothing but its headers.
  static QByteArray UnsignedProgram() {
    QByteArray bytes(1024, 0);
    const auto put = [&](int at, quint32 value) { qToLittleEndian(value, bytes.data() + at); };
    constexpr int Header = 128;
    put(0, 'M' | 'Z' << 8), put(60, Header), put(Header, 'P' | 'E' << 8), put(Header + 4, 0x14C);
    put(Header + 20, 224), put(Header + 24, 0x10B), put(Header + 84, 512), put(Header + 116, 16);
    return bytes;
  }

  QByteArray SignedProgram(const std::string& signer) const {
    const std::string file = signer + ".exe";
    Write("plain.exe", UnsignedProgram().toStdString());
    if (Read(file).empty())
      Run("osslsigncode",
          {"sign", "-certs", signer + ".pem", "-key", signer + ".key", "-in", "plain.exe", "-out", file});
    return QByteArray::fromStdString(Read(file));
  }

  // Where a program tells the place and then the size of its signatures.
  static constexpr int SignatureTableAt = 280;

  static QByteArray SignatureOf(const QByteArray& program) {
    return program.mid(qFromLittleEndian<quint32>(program.data() + SignatureTableAt) + 8);
  }

  static QByteArray WithBytesInItsTable(QByteArray program, const QByteArray& bytes) {
    char* size = program.data() + SignatureTableAt + 4;
    qToLittleEndian<quint32>(qFromLittleEndian<quint32>(size) + bytes.size(), size);
    return program + bytes;
  }

 private:
  void Issue(const std::string& name, const std::string& issuer, const std::string& extension,
             const std::vector<std::string>& more = {}) const {
    std::vector<std::string> arguments{
        "req",    "-x509", "-config",     "/dev/null", "-newkey",     "ec",   "-pkeyopt",    "ec_paramgen_curve:P-256",
        "-nodes", "-subj", "/CN=" + name, "-keyout",   name + ".key", "-out", name + ".pem", "-addext",
        extension};
    for (const std::string& another : more) arguments.insert(arguments.end(), {"-addext", another});
    if (!issuer.empty()) arguments.insert(arguments.end(), {"-CA", issuer + ".pem", "-CAkey", issuer + ".key"});
    Run("openssl", arguments);
  }

  void Run(const std::string& program, const std::vector<std::string>& arguments) const {
    std::string output;
    const ProcessResult result =
        RunWithOutput(program, arguments, Path(), [&](const std::string& text) { output += text; });
    EXPECT_TRUE(result.Succeeded()) << result.failure << output;
  }
};

}  // namespace quorvel
