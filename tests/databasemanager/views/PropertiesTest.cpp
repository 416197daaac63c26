#include <QTest>

#include "databasemanager/views/EditPropertyDialog.h"
#include "databasemanager/views/PropertyList.h"
#include "tests/databasemanager/support/Installed.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using Properties = Installed;

const tQuorPropertyDescriptor &ID = MaterialProperties[0], &Name = WallProperties[1],
                              &Reflection = MaterialProperties[5], &Density = MaterialProperties[9],
                              &ExtraID = MaterialProperties[10], &Thicknesses = WallProperties[4],
                              &Photo = WallProperties[12];

TEST_F(Properties, TheListPicksChoicesAndHandsOverTheRest) {
  tQuorDataItem& soil = Add(qvSoils, "1");
  TQvItemPropertyList list(database);
  int edited = -1;
  list.OnEditButtonClick = [&](tQuorDataItem&, int pix) { edited = pix; };
  list.SetDataItem(&soil);
  list.show();
  ASSERT_EQ(list.rowCount(), 11);
  EXPECT_EQ(list.item(0, 1)->text(), "Natural soil");

  QTest::mouseClick(list.viewport(), Qt::LeftButton, {},
                    {list.viewport()->width() - 5, list.rowViewportPosition(2) + 5});
  EXPECT_EQ(edited, soil.Kind().Properties.IndexOf("nfc"));

  list.setCurrentCell(0, 1);
  QTest::keyClick(&list, Qt::Key_Return);
  QAbstractItemView* pickList = list.findChild<QComboBox*>()->view();
  QTest::keyClick(pickList, Qt::Key_Down);
  QTest::keyClick(pickList, Qt::Key_Return);
  EXPECT_TRUE(QTest::qWaitFor([&] { return Text(soil, "versiegelung") == "1"; }));
  EXPECT_EQ(list.currentRow(), 0);

  Kind(qvSoils).UserItems().KillItem(0);
  database.NotifyClients();
  EXPECT_EQ(list.rowCount(), 0);
}

TEST_F(Properties, ADoubleClickLeavesThePickListOpen) {
  TQvItemPropertyList list(database);
  list.SetDataItem(&Add(qvSoils, "1"));
  list.show();
  ASSERT_TRUE(QTest::qWaitForWindowExposed(&list));
  const QPoint name = list.viewport()->mapTo(&list, QPoint(20, 10));
  QTest::mouseDClick(list.windowHandle(), Qt::LeftButton, {}, name);
  EXPECT_NE(QApplication::activePopupWidget(), nullptr);
}

TEST_F(Properties, ReadOnlyItemsTakeNothing) {
  tQuorDataItem& soil = Add(qvSoils, "1", qvSysNode);
  EXPECT_TRUE(PropertyRows(database, &soil)[0].pickList.empty());
  ChangeProperty(database, &soil, 2, 1);
  EXPECT_EQ(Text(soil, "versiegelung"), "0");
  DeveloperMode = true;
  EXPECT_EQ(PropertyRows(database, &soil)[0].pickList.size(), 3u);
  database.ReadOnly = true;
  EXPECT_TRUE(IsReadOnly(database, &Add(qvSoils, "2")));
}

TEST(PropertyDialog, FiltersKeysAndRefusesWhatIsNoValue) {
  const struct {
    const tQuorPropertyDescriptor& property;
    const char* keys;
    std::optional<tPropertyValue> result;
    const char* message = nullptr;
  } cases[] = {{ID, "a1-b 2c3d", "A1B2C3"},
               {ID, "a1b2c", {}},
               {Name, "Type \"A\" wall", "Type \"A\" wall"},
               {Name, "Type \"A\"", "Type 'A'"},
               {Name, "A name that is longer than a wall's may be", "A name that is longer than a wall's may "},
               {Density, "-1x2,5.0", -12.5f},
               {Density, "1-2", {}, "\"1-2\" is not a number."},
               {ExtraID, "-3.3", 33},
               {ExtraID, "99999999999", {}, "\"99999999999\" is too large."},
               {Reflection, "1", 1.0f},
               {Reflection, "1.5", {}, "Error: Value must be between 0 and 1. Setting it to 0.5"}};
  for (const auto& c : cases) {
    ScriptedUser user;
    QTimer::singleShot(0, [&] {
      QWidget* dialog = QApplication::activeModalWidget();
      QTest::keyClicks(&Control<QLineEdit>("MaskEdit1"), c.keys);
      QTest::keyClick(&Control<QLineEdit>("MaskEdit1"), Qt::Key_Return);
      if (dialog->isVisible()) dialog->close();
    });
    EXPECT_TRUE(TEditPropertyDialog::Execute(c.property, GetDescriptorDefault(c.property), false) == c.result)
        << c.keys;
    EXPECT_EQ(user.Seen, c.message ? std::vector<std::string>{c.message} : std::vector<std::string>{});
  }
}

TEST(PropertyDialog, APastedTextIsOneLineAndANumberMayHaveAComma) {
  const struct {
    const tQuorPropertyDescriptor& property;
    const char* pasted;
    tPropertyValue result;
  } cases[] = {{Name, "Brick,\nold", "Brick, old"}, {Density, "-12,5", -12.5f}};
  for (const auto& [property, pasted, result] : cases) {
    InNextDialog([pasted = pasted] { Type(Control<QLineEdit>("MaskEdit1"), pasted); }, QDialogButtonBox::Ok);
    EXPECT_TRUE(TEditPropertyDialog::Execute(property, GetDescriptorDefault(property), false) == result) << pasted;
  }
}

TEST(PropertyDialog, AValueThatWasOnlyShownKeepsItsDigits) {
  PropertyEdit edit(Density, 1e-7f, false);
  EXPECT_TRUE(edit.Confirm());
  EXPECT_EQ(AsFloat(edit.PropertyValue), 1e-7f);
  EXPECT_FALSE(PropertyEdit(Density, 1.0f, true).Confirm());
  EXPECT_THROW(PropertyEdit(Thicknesses, "1,2", false).Confirm(), std::invalid_argument);
}

TEST(PropertyDialog, TakesTheCellThatIsStillBeingTypedInto) {
  InNextDialog(
      [] {
        auto& table = Control<QTableWidget>("VLE");
        QTest::keyClick(&table, Qt::Key_Return);
        table.editItem(table.currentItem());
        QTest::keyClicks(table.cellWidget(1, 1), "-0,25");
      },
      QDialogButtonBox::Ok);
  EXPECT_TRUE(TEditPropertyDialog::Execute(Thicknesses, "1,2,3", false) == tPropertyValue("1,0.25,3"));
}

TEST(PropertyDialog, LoadsAndClearsAPicture) {
  const TemporaryFolder folder;
  QImage image(2, 1, QImage::Format_RGB32);
  image.fill(QColor(0x11, 0x22, 0x33));
  image.save((folder / "wall.png").c_str());
  ScriptedUser user({folder.Write("letter.png", "no picture"), folder / "wall.png"});
  InNextDialog(
      [] {
        for (int n = 0; n < 2; ++n) Click("btLoad");
      },
      QDialogButtonBox::Ok);
  const auto loaded = TEditPropertyDialog::Execute(Photo, tPicture(), false);
  EXPECT_THAT(std::get<tPicture>(loaded.value())->Pixels, testing::ElementsAre(0x332211, 0x332211));
  EXPECT_THAT(user.Seen[1], testing::HasSubstr("is not a picture"));

  InNextDialog([] { Click("btClear"); }, QDialogButtonBox::Ok);
  EXPECT_EQ(std::get<tPicture>(TEditPropertyDialog::Execute(Photo, *loaded, false).value()), nullptr);
}

}  // namespace
}  // namespace quorvel
