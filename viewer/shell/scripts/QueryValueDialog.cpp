#include "viewer/shell/scripts/QueryValueDialog.h"

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "windows/Form.h"

namespace quorvel {

float TdlgQueryValue::Execute(const std::string& title, const std::string& description, float proposal) {
  std::string text = FixedText(proposal, 4, 2);
  Form form;
  auto* edit = form.Text("value", text).As<QLineEdit>();
  Dialog dialog("TdlgQueryValue", "Enter value....");
  dialog.SetContent({Row({Picture("calculator", 32), Stack({WithRole("strong", Paragraph(title.c_str())),
                                                            Paragraph(description.c_str()), edit})})},
                    {.cancel = NoButton});
  form.Fill();
  edit->selectAll();
  dialog.Run();
  form.Store();

  bool isNumber = false;
  ReadReal(Trim(text), &isNumber);
  return isNumber ? ReadFloat(text) : proposal;
}

}  // namespace quorvel
