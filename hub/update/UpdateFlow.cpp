#include "hub/update/UpdateFlow.h"

#include <QScopedValueRollback>

#include "hub/update/DownloaderDialog.h"
#include "hub/update/UpdateClient.h"
#include "hub/update/UpdateNotesDialog.h"
#include "windows/UserPort.h"

namespace quorvel {

bool UpdateFlow::CheckForUpdate(bool silent) {
  if (busy_) return false;
  const QScopedValueRollback guard(busy_, true);
  stop_ = {};
  const tSrvResponse response = tQuorhttp(HubVersion, options_).checkUpdate(stop_.get_token());
  if (stop_.stop_requested()) return false;
  if (!response.updateAvail) {
    if (!silent) User().Tell(Severity::Information, response.connected ? response.srvMsg : "You seem to be offline");
    return false;
  }
  if (!TupdateInfoFrm(options_).Run()) return false;
  return TupdaterFrm(options_).Run();
}

}  // namespace quorvel
