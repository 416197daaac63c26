#include "hub/proxy/ProtectedText.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <QtCore>
#include <memory>
#include <stdexcept>

namespace quorvel {
namespace {

constexpr int KeySize = 32, NonceSize = 12, TagSize = 16;

unsigned char* Bytes(QByteArray& array) { return reinterpret_cast<unsigned char*>(array.data()); }

QByteArray RandomBytes(int count) {
  QByteArray bytes(count, 0);
  if (RAND_bytes(Bytes(bytes), count) != 1) throw std::runtime_error("The system gives no random numbers.");
  return bytes;
}

QString KeyFile() {
  return QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation) + "/Quorvel/proxy.key";
}

QByteArray ReadKey() {
  QFile file(KeyFile());
  return file.open(QFile::ReadOnly) && file.size() == KeySize ? file.readAll() : QByteArray();
}

QByteArray MakeKey() {
  const QByteArray key = RandomBytes(KeySize);
  QDir().mkpath(QFileInfo(KeyFile()).path());
  QFile::remove(KeyFile());  // a damaged one
  QFile file(KeyFile());
  const bool written = file.open(QFile::WriteOnly | QFile::NewOnly, QFile::ReadOwner | QFile::WriteOwner) &&
                       file.write(key) == KeySize && file.flush();
  if (!written) throw std::runtime_error("The key for the password can't be written to " + KeyFile().toStdString());
  return key;
}

// Turns the text in place. Encrypting fills the tag; decrypting is false unless the tag fits.
bool Cipher(bool encrypt, QByteArray key, QByteArray nonce, QByteArray& text, QByteArray& tag) {
  const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> owner(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  EVP_CIPHER_CTX* context = owner.get();
  int length = 0;
  return context && EVP_CipherInit_ex(context, EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce), encrypt) == 1 &&
         EVP_CipherUpdate(context, Bytes(text), &length, Bytes(text), text.size()) == 1 &&
         (encrypt || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_SET_TAG, TagSize, Bytes(tag)) == 1) &&
         EVP_CipherFinal_ex(context, Bytes(text) + length, &length) == 1 &&
         (!encrypt || EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_GET_TAG, TagSize, Bytes(tag)) == 1);
}

}  // namespace

std::string ProtectText(const std::string& secret) {
  if (secret.empty()) return {};
  const QByteArray key = ReadKey(), nonce = RandomBytes(NonceSize);
  QByteArray text = QByteArray::fromStdString(secret), tag(TagSize, 0);
  if (!Cipher(true, key.isEmpty() ? MakeKey() : key, nonce, text, tag))
    throw std::runtime_error("The password can't be encrypted.");
  return (nonce + text + tag).toBase64().toStdString();
}

std::string UnprotectText(const std::string& text) {
  const QByteArray key = ReadKey(), bytes = QByteArray::fromBase64(text.c_str());
  if (key.isEmpty() || bytes.size() <= NonceSize + TagSize) return {};
  QByteArray secret = bytes.sliced(NonceSize).chopped(TagSize), tag = bytes.last(TagSize);
  return Cipher(false, key, bytes.first(NonceSize), secret, tag) ? secret.toStdString() : "";
}

}  // namespace quorvel
