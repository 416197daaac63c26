#include "viewer/base/PleaseWait.h"

namespace quorvel {

// Above the program only: on top of all windows it would hide the messages of the work.
TfrmPleaseWait::TfrmPleaseWait() : ToolWindow("TfrmPleaseWait", "Please wait....") {
  SetContent({Row({Picture("hourglass-split", 40),
                   Stack({WithRole("heading", l_text), l_task1, l_task2,
                          WithRole("note", "You see this dialog because the \nprogram is processing data")})})});
}

void TfrmPleaseWait::Execute(const std::string& aTitle, const std::string& adescr1, const std::string& adescr2) {
  l_text->setText(aTitle.c_str());
  l_task1->setText(adescr1.c_str());
  l_task2->setText(adescr2.c_str());
  Show();
  QApplication::processEvents(QEventLoop::ExcludeUserInputEvents);  // the work begins as soon as this returns
}

}  // namespace quorvel
