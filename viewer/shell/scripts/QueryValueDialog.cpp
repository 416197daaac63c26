#include "viewer/shell/scripts/QueryValueDialog.h"

#include "common/text/Numbers.h"
#include "common/text/StrictNumbers.h"
#include "common/text/Strings.h"
#include "windows/Dialog.h"

namespace quorvel {
namespace {

struct ValuePrompt : Dialog {
  using Dialog::Dialog;

  void keyPressEvent(QKeyEvent* event) override {
    escaped = event->key() == Qt::Key_Escape;
    Dialog::keyPressEvent(event);
  }

  bool escaped = false;
};

}  // namespace

std::optional<float> TdlgQueryValue::Execute(const std::string& title, const std::string& description, float proposal) {
  auto* edit = Named("value", new QLineEdit(FixedText(proposal, 4, 2).c_str()));
  ValuePrompt dialog("TdlgQueryValue", "Enter value....");
  dialog.SetContent({Row({Picture("calculator", 32), Stack({WithRole("strong", Paragraph(title.c_str())),
                                                            Paragraph(description.c_str()), edit})})},
                    {.cancel = NoButton, .left = {WithRole("note", "Esc stops the script.")}});
  edit->selectAll();
  dialog.Run();
  if (dialog.escaped) return std::nullopt;

  const std::string text = ReplaceAll(edit->text().toStdString(), ",", ".");
  return StrictReal(Trim(text)) ? ReadFloat(text) : proposal;
}

}  // namespace quorvel
