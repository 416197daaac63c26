#pragma once

#include <QTemporaryDir>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>

#include "hub/Version.h"
#include "hub/update/HttpGet.h"

namespace quorvel {

struct tSrvResponse {
  bool connected = false;  // the update server has answered this very request
  bool updateAvail = false;
  std::string srvMsg = {};
  bool operator==(const tSrvResponse&) const = default;
};

// What the update server must send back for the random number of a request. It applies the same formula.
int CheckValue(int seed);

// The answer is "anything~true~check value~message"; another word than "true" means that there is no update.
tSrvResponse ReadCheckAnswer(const std::string& bytes, int seed);

// The hub's requests to the maker's servers. Each reads hosts and proxy anew and asks nothing of a host that is not
// set.
class tQuorhttp {
 public:
  explicit tQuorhttp(Version version, ClientOptions options = {})
      : fVersion(std::move(version)), options_(std::move(options)) {}

  tSrvResponse checkUpdate(const std::stop_token& stop = {}) const;
  std::optional<std::string> getNotes(const std::stop_token& stop = {}) const;  // the bytes of a web page

  // Downloads the setup program into a new folder that only this user can enter. True when all of it is there.
  bool getUpdate(const std::stop_token& stop = {});
  std::string SetupFile() const;
  void KeepSetupFile() { folder_->setAutoRemove(false); }  // else it goes with the client

 private:
  bool Get(const std::string& scheme, const std::string& host, const std::string& path, const std::stop_token& stop,
           const std::function<bool(std::string_view)>& onBody) const;
  std::optional<std::string> GetText(const std::string& scheme, const std::string& host, const std::string& path,
                                     const std::stop_token& stop) const;

  Version fVersion;
  ClientOptions options_;
  std::unique_ptr<QTemporaryDir> folder_;
};

}  // namespace quorvel
