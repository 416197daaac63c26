#include "hub/update/UpdateNotesDialog.h"

#include "common/text/Encoding.h"
#include "hub/update/UpdateClient.h"

namespace quorvel {
namespace {

// The page comes unprotected over the net: it may neither lead anywhere nor pull in files.
class SealedBrowser : public QTextBrowser {
 public:
  SealedBrowser() { setOpenLinks(false); }

 private:
  QVariant loadResource(int type, const QUrl&) override {  // never nothing, or Qt would look for the file itself
    if (type != QTextDocument::ImageResource) return QString(" ");
    QImage blank(1, 1, QImage::Format_ARGB32);
    blank.fill(Qt::transparent);
    return blank;
  }
};

}  // namespace

TupdateInfoFrm::TupdateInfoFrm(const ClientOptions& options) : Dialog("TupdateInfoFrm", "Quorvel update Info") {
  QTextBrowser* browser = Named("Notes", new SealedBrowser);
  browser->setPlaceholderText("Loading the update notes...");
  SetContent({browser}, {{"Button1", "Update"}, {"Button2", "Cancel"}, {Picture("cloud-arrow-down", 32)}}, {486, 697});
  fetching_ = std::jthread([=](const std::stop_token& stop) {
    const auto page = tQuorhttp(HubVersion, options).getNotes(stop);
    const QString text =
        page ? QString::fromStdString(DecodeText(*page).text) : "The update notes could not be loaded.";
    QMetaObject::invokeMethod(browser, [=] { browser->setHtml(text); });
  });
}

}  // namespace quorvel
