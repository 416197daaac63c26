#include "windows/Form.h"

#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

// "OK" stores what was edited and leaves the digits that the dialog doesn't show; "Cancel" stores nothing.
TEST(Form, StoresOnlyWhatTheUserChanged) {
  for (const bool ok : {true, false}) {
    ScriptedUser user({"0x0080FF"});
    float level = 0.0004f;
    std::string name = "old";
    int colour = 0;
    Form form;
    const Items content{RollOut(
        "Level", {{form.Real("level", level, 3)}, {form.Text("name", name, 40)}, {form.Colour("colour", colour)}})};
    const auto edit = [] {
      EXPECT_EQ(Control<QLineEdit>("level").text(), "0.000");
      Control<QLineEdit>("name").setText(QString(50, 'x'));
      Control<QToolButton>("colour").click();
    };
    InNextDialog(edit, ok ? QDialogButtonBox::Ok : QDialogButtonBox::Cancel);

    EXPECT_EQ(form.RunDialog("Dialog", "Level", content), ok);
    EXPECT_EQ(level, 0.0004f);
    EXPECT_EQ(name, ok ? std::string(40, 'x') : "old");
    EXPECT_EQ(colour, ok ? 0x0080FF : 0);
  }
}

}  // namespace
}  // namespace quorvel
