#pragma once

#include <string>

namespace quorvel {

// How this computer reaches the internet: proxySettings.PROX in the base-data folder. All users of the installation
// share the file, but the password can be read only by him who saved it.
struct tPROXFile {
  bool LoadFromFile();      // false, and nothing changes, when there is no file
  bool SaveToFile() const;  // false when there is no base-data folder; other failures raise an exception

  std::string Filetype;  // the header of the file that was read
  int Version = 1;
  int EncryptionLevel = 1;

  bool useProxy = false;
  bool basicAuth = true;
  std::string userName, passWord;
  std::string ip;  // name or address of the proxy
  int port = 0;
};

}  // namespace quorvel
