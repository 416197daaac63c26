#include "common/workspace/OnlineSettings.h"

#include "common/keyedfile/DataXStorage.h"
#include "common/workspace/Installation.h"

namespace quorvel {

OnlineSettings LoadOnlineSettings() {
  TDataXStorage file;
  if (file.InitXFileReader(GetSysBasedataFolder() + "/online.infox") != 1) return {};
  file.Collectelements("online");
  const auto text = [&](const char* tag) { return file.GetTagValueAsString(0, tag, ""); };
  return {text("helpHost"),     text("forumHost"),      text("updateHost"),
          text("facebookPage"), text("youtubeChannel"), text("publisher")};
}

}  // namespace quorvel
