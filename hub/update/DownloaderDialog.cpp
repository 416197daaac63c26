#include "hub/update/DownloaderDialog.h"

#include "common/workspace/OnlineSettings.h"
#include "hub/update/Signature.h"
#include "windows/UserPort.h"

namespace quorvel {

TupdaterFrm::TupdaterFrm(const ClientOptions& options)
    : Dialog("TupdaterFrm", "Quorvel Downloader"), client_(HubVersion, options) {
  auto* progress = Named("smoothPg_esti", new QProgressBar);
  progress->setValue(100);
  SetContent({WithRole("percent", progress)}, {NoButton, NoButton}, {300, 49});
  setCursor(Qt::BusyCursor);
  worker_ = std::jthread([=, this](const std::stop_token& stop) {
    const bool verified = client_.getUpdate(stop) &&
                          IsSignedBy(client_.SetupFile(), LoadOnlineSettings().publisher, options.rootsFile, stop);
    QMetaObject::invokeMethod(this, [=, this] { Finish(verified); });
  });
  connect(this, &QDialog::rejected, [this] { worker_.request_stop(); });
}

void TupdaterFrm::Finish(bool verified) {
  if (worker_.get_stop_token().stop_requested()) return;
  unsetCursor();
  if (verified && User().Open(client_.SetupFile())) {
    client_.KeepSetupFile();
    return accept();
  }
  User().Tell(Severity::Information,
              "Automatic Update failed. Please download the updated version manually from our website.");
}

}  // namespace quorvel
