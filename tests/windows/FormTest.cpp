#include <QTest>

#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"
#include "windows/Form.h"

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
      Click("colour");
    };
    InNextDialog(edit, ok ? QDialogButtonBox::Ok : QDialogButtonBox::Cancel);

    EXPECT_EQ(form.RunDialog("Dialog", "Level", content), ok);
    EXPECT_EQ(level, 0.0004f);
    EXPECT_EQ(name, ok ? std::string(40, 'x') : "old");
    EXPECT_EQ(colour, ok ? 0x0080FF : 0);
  }
}

TEST(Form, GroupsAndSpinEditsFollowTheirSettingsBothWays) {
  int style = 1, count = 3, updates = 0;
  Form form;
  form.OnUpdate = [&] { form.Store(), form.Fill(), ++updates; };
  const std::unique_ptr<QWidget> page(
      Stack({form.Radios("style", {{"lines", "Lines"}, {"dots", "Dots"}}, style).Updates(),
             form.Toggles("same", {{"first", "1"}, {"second", "2"}}, style),
             form.Spin("count", count, 0, 9).Updates().EnabledIf([&] { return style == 0; }),
             form.Shown("twice", [&] { return std::to_string(2 * count); })}));
  form.Fill();
  EXPECT_TRUE(Control<QRadioButton>(*page, "dots").isChecked());
  EXPECT_FALSE(Control<QSpinBox>(*page, "count").isEnabled());

  Control<QRadioButton>(*page, "lines").click();
  Control<QSpinBox>(*page, "count").stepUp();
  EXPECT_EQ(updates, 2);
  EXPECT_EQ(style, 0);
  EXPECT_TRUE(Control<QToolButton>(*page, "first").isChecked());
  EXPECT_EQ(Control<QLabel>(*page, "twice").text(), "8");

  style = -1;
  form.Fill();
  EXPECT_FALSE(Control<QRadioButton>(*page, "lines").isChecked());
}

TEST(Form, ARefusedTextKeepsTheDialogOpen) {
  ScriptedUser user;
  int count = 1;
  Form form;
  const auto edit = [] {
    Type(Control<QLineEdit>("count"), "2x");
    Click("btCreate");
    Type(Control<QLineEdit>("count"), "2");
  };
  InNextDialog(edit, QDialogButtonBox::Ok);
  EXPECT_TRUE(
      form.RunDialog("Dialog", "New", {form.Whole("count", count, Form::Strict)}, {.ok = {"btCreate", "Create"}}));
  EXPECT_EQ(count, 2);
  EXPECT_EQ(user.Seen, std::vector<std::string>{"\"2x\" is not a whole number."});
}

TEST(Form, ACommaIsADecimalPoint) {
  for (const auto& [typed, value] : {std::pair("0,25", 0.25), {"0.3", 0.3}, {",5", 0.5}}) {
    double fraction = 0.1, size = 9;
    Form form;
    const auto type = [typed = typed] {
      auto& box = Control<QDoubleSpinBox>("fraction");
      box.selectAll();
      QTest::keyClicks(&box, typed);
      Type(Control<QLineEdit>("size"), QString(typed) + "e1");
    };
    InNextDialog(type, QDialogButtonBox::Ok);
    form.RunDialog("Dialog", "Numbers",
                   {form.RealSpin("fraction", fraction, 0, 1, 2, 0.05), form.Real("size", size, 4)});
    EXPECT_DOUBLE_EQ(fraction, value) << typed;
    EXPECT_DOUBLE_EQ(size, 10 * value) << typed;
  }
}

}  // namespace
}  // namespace quorvel
