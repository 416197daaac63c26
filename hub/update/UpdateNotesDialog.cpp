#include "hub/update/UpdateNotesDialog.h"

#include "common/text/Encoding.h"
#include "hub/update/UpdateClient.h"
#include "hub/update/UpdateNotes.h"

namespace quorvel {

TupdateInfoFrm::TupdateInfoFrm(const ClientOptions& options) : Dialog("TupdateInfoFrm", "Quorvel update Info") {
  auto* browser = Named("Notes", new QTextBrowser);
  browser->setPlaceholderText("Loading the update notes...");
  SetContent({browser}, {{"Button1", "Update"}, {"Button2", "Cancel"}, {Picture("cloud-arrow-down", 32)}}, {486, 697});
  fetching_ = std::jthread([=](const std::stop_token& stop) {
    const auto page = tQuorhttp(HubVersion, options).getNotes(stop);
    // It comes unprotected over the net: Qt would load the files that it names.
    const QString text =
        page ? SimplifiedPage(DecodeText(*page).text).c_str() : "The update notes could not be loaded.";
    QMetaObject::invokeMethod(browser, [=] { browser->setHtml(text); });
  });
}

}  // namespace quorvel
