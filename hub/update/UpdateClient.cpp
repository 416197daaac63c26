#include "hub/update/UpdateClient.h"

#include <QtCore>

#include "common/text/Encoding.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "common/workspace/OnlineSettings.h"

namespace quorvel {
namespace {

const std::string SetupName = "QuorvelV4_recent_setup.exe";
constexpr int LowestSeed = 50000, HighestSeed = 499999;
constexpr std::size_t MaxTextSize = 4 << 20;
constexpr qint64 MaxSetupSize = 1LL << 32;  // no signed program is larger; an endless answer must not fill the disk

}  // namespace

int CheckValue(int seed) { return static_cast<int>((seed * 7919LL + 104729) % 1000003); }

tSrvResponse ReadCheckAnswer(const std::string& bytes, int seed) {
  QString text = QString::fromStdString(DecodeText(bytes).text);
  if (text.endsWith('\n')) text.chop(1);
  const QStringList fields = text.replace('\n', ',').split('~');
  bool isNumber = false;
  if (fields.size() < 4 || fields[2].toInt(&isNumber) != CheckValue(seed) || !isNumber) return {};
  return {true, fields[1] == "true", fields[3].toStdString()};
}

tSrvResponse tQuorhttp::checkUpdate(const std::stop_token& stop) const {
  const int seed = QRandomGenerator::system()->bounded(LowestSeed, HighestSeed + 1);
  const std::string query = "?usrVersionStr=" + fVersion.text + "&usrVersionMain=" + IntText(fVersion.main) +
                            "&usrVersionSub=" + IntText(fVersion.sub) +
                            "&usrVersionSubSub=" + IntText(fVersion.subSub) + "&seed=" + IntText(seed);
  const auto answer =
      GetText("https", LoadOnlineSettings().updateHost, "/update/checkVersion" + ReplaceAll(query, " ", "%20"), stop);
  return answer ? ReadCheckAnswer(*answer, seed) : tSrvResponse();
}

std::optional<std::string> tQuorhttp::getNotes(const std::stop_token& stop) const {
  return GetText("http", LoadOnlineSettings().helpHost, "/help/updates", stop);
}

bool tQuorhttp::getUpdate(const std::stop_token& stop) {
  folder_ = std::make_unique<QTemporaryDir>(QDir::tempPath() + "/quorvel-update-XXXXXX");
  if (!folder_->isValid()) return false;
  QFile file(SetupFile().c_str());
  const auto write = [&](std::string_view piece) {
    return file.write(piece.data(), piece.size()) == std::ssize(piece) && file.pos() <= MaxSetupSize;
  };
  return file.open(QFile::WriteOnly | QFile::NewOnly) &&
         Get("http", LoadOnlineSettings().helpHost, "/public/files/stable/" + SetupName, stop, write) && file.flush();
}

std::string tQuorhttp::SetupFile() const { return folder_ ? folder_->filePath(SetupName.c_str()).toStdString() : ""; }

bool tQuorhttp::Get(const std::string& scheme, const std::string& host, const std::string& path,
                    const std::stop_token& stop, const std::function<bool(std::string_view)>& onBody) const {
  if (host.empty()) return false;
  tPROXFile proxy;
  proxy.LoadFromFile();
  return HttpGet({QUrl((scheme + "://" + host + path).c_str()), proxy, options_, stop, onBody}) == HttpOk;
}

std::optional<std::string> tQuorhttp::GetText(const std::string& scheme, const std::string& host,
                                              const std::string& path, const std::stop_token& stop) const {
  std::string text;
  const auto append = [&](std::string_view piece) { return text.append(piece).size() <= MaxTextSize; };
  return Get(scheme, host, path, stop, append) ? std::optional(text) : std::nullopt;
}

}  // namespace quorvel
