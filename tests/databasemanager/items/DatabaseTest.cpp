#include <sys/resource.h>

#include <csignal>

#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "databasemanager/items/kinds/ListTexts.h"
#include "tests/databasemanager/support/Installed.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;
using testing::ThrowsMessage;
using DatabaseFiles = Installed;

// 189.26800 and 189.26801 are the same number of single precision.
bool HoldSameNumbers(const std::string& a, const std::string& b) {
  const std::size_t start = a.find('>') + 1;
  const auto numbers = [&](const std::string& line) { return ListEntries(line.substr(start)); };
  const bool onlyNumbers = a.find_first_not_of("0123456789., ", start) == a.rfind('<') && a.find('.') != a.npos;
  return onlyNumbers && a.compare(0, start, b, 0, start) == 0 &&
         std::ranges::equal(numbers(a), numbers(b), {}, ReadFloat, ReadFloat);
}

// The first pair of lines that differ and hold none of the tags; empty when there is none.
std::string FirstDifference(std::string_view a, std::string_view b, std::initializer_list<const char*> tags) {
  while (!a.empty() || !b.empty()) {
    const std::string lineA(TakeLine(a)), lineB(TakeLine(b));
    const auto isIn = [&](const char* tag) { return lineA.find(tag) != lineA.npos; };
    if (lineA != lineB && !HoldSameNumbers(lineA, lineB) && std::ranges::none_of(tags, isIn))
      return lineA + "\n" + lineB;
  }
  return "";
}

// A disk that is full after so many bytes of a file.
class SmallDisk {
 public:
  explicit SmallDisk(rlim_t bytes) : handler_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit limit{bytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~SmallDisk() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, handler_);
  }

 private:
  sighandler_t handler_;
  rlimit before_;
};

// Plants without rules lose the sample texts in their columns of rules, which nothing reads.
TEST_F(DatabaseFiles, TheShippedDatabaseIsSavedLineByLineAsItWas) {
  LoadShippedDatabase();
  const std::string shipped = root.Read(SystemFile);
  for (const tKind& kind : Kinds())
    for (const auto& item : Kind(kind.ID).SysItems().Items()) {
      EXPECT_EQ(item->State(), edis_OK) << item->Caption();
      item->Color();
    }
  EXPECT_FALSE(database.Changed());

  database.SaveSystemData();
  const std::string once = root.Read(SystemFile);
  EXPECT_EQ(FirstDifference(shipped, once, {"<revisiondate>", "<Rules_"}), "");
  database.LoadData();
  database.SaveSystemData();
  EXPECT_EQ(FirstDifference(once, root.Read(SystemFile), {"<revisiondate>"}), "");
}

TEST_F(DatabaseFiles, PicturesRulesMatricesAndUnknownElementsSurvive) {
  const auto picture = [](const std::string& pixels) {
    return "     <Photo type=\"bitmap\" width=\"2\" height=\"1\" rle_compression=\"0\">\r\n     " + pixels +
           "\r\n     </Photo>\r\n";
  };
  const std::string leaves =
      "     <LAD-Profile type=\"sparematrix-3D\" dataI=\"2\" dataJ=\"2\" zlayers=\"3\" defaultValue=\"0.00000\">\r\n"
      "     1,0,2,0.75000\r\n     </LAD-Profile>\r\n";
  const std::string cells = Tag("xy_cells", "2") + Tag("z_cells", "3") + leaves;
  const std::string rules = Tag("NrRules", "2") + Tag("Rules_Variable", "A,B") + Tag("Rules_Replacement", "F@A,F#B") +
                            Tag("Rules_isConditional", "0,1") + Tag("Rules_Condition", "(none),n#3") +
                            Tag("Rules_Remark", "the stem,a twig");
  const std::string huge = Tag("xy_cells", "2000000000") + Tag("z_cells", "9"), none = Tag("xy_cells", "-4");
  const std::string unknown = Element("LOCATION", "Essen");
  root.Write(UserFile, DataFile(Element("WALL", "1", picture("FF00XX00FF00") + Tag("AddValue1", "3.00000")) + unknown +
                                Element("WALL", "2", picture("FF000000FF00")) + Element("PLANT3D", "3", cells + rules) +
                                Element("PLANT3D", "4", huge + leaves + Tag("NrRules", "2000000000")) +
                                Element("PLANTL", "5", cells) + Element("PLANTL", "1234567", none)));
  database.LoadData();
  EXPECT_EQ(Kind(qvWalls).ItemOfID("1")->GetDataString(12), "False");
  EXPECT_EQ(Kind(qvPlants3D).ItemOfID("4")->GetDataString(17), "0x0x0 Float-Matrix");
  database.SaveCustomData();

  const std::string saved = root.Read(UserFile);
  for (const std::string& part : {picture("FF000000FF00"), Tag("AddValue1", "3.00000"), cells + "     <RAD", rules,
                                  huge, cells + "     <Axiom", none, unknown, Tag("ID", "000001"), Tag("ID", "123456")})
    EXPECT_THAT(saved, HasSubstr(part));
}

TEST_F(DatabaseFiles, WhatIsNoDatabaseIsNamedAndNeverSavedOver) {
  for (const std::string& foreign :
       {std::string("a\nletter\nof\nsome\nlines\n"), DataFile(Element("area", "1"), "INPX")}) {
    root.Write(UserFile, foreign);
    const auto namesIt = ThrowsMessage<std::runtime_error>(HasSubstr(UserFile));
    EXPECT_THAT([&] { database.LoadData(); }, namesIt);
    EXPECT_EQ(Kind(qvSoils).UserItems().ItemCount(), 0);
    Add(qvSoils, "1");
    EXPECT_THAT([&] { database.SaveData(); }, namesIt);
    EXPECT_THAT([&] { database.LoadData(qvUserNode, AllKinds(), true, root / UserFile); }, namesIt);
    EXPECT_THROW(database.SaveAsPackage(AllKinds(), root.Write("other.qdb", foreign)), std::runtime_error);
    EXPECT_EQ(root.Read(UserFile), foreign);
    EXPECT_EQ(root.Read("other.qdb"), foreign);
    EXPECT_EQ(Kind(qvSoils).UserItems().ItemCount(), 1);
  }

  root.Write(UserFile, DataFile(Element("SOIL", "7"), "OTHER"));  // mended, but its items are not in the nodes
  EXPECT_THROW(database.SaveCustomData(), std::runtime_error);
  database.LoadData();
  database.SaveCustomData();
  EXPECT_THAT(root.Read(UserFile), HasSubstr("000007"));
}

TEST_F(DatabaseFiles, WhatAnotherProgramWroteIsReplacedOnlyWhenTheUserAgrees) {
  const std::string tree = DataFile(Element("PLANT3D", "MAPLE"));
  ScriptedUser user({"No", "No", "Yes"});
  Add(qvSoils, "FIRST0");
  database.SaveData();  // the first file there is: nothing to ask
  Add(qvSoils, "SECOND");
  root.Write(UserFile, tree);
  database.SaveData();
  database.SaveData(qvUserNode, {qvSoils}, root / UserFile);  // leaves the tree, but still no one has read it
  Add(qvSoils, "THIRD0");
  EXPECT_FALSE(database.SaveCustomData());
  EXPECT_TRUE(database.DataChanged(qvUserNode));
  EXPECT_THAT(root.Read(UserFile), AllOf(HasSubstr("MAPLE"), Not(HasSubstr("THIRD0"))));
  EXPECT_TRUE(database.SaveCustomData());
  EXPECT_THAT(root.Read(UserFile), AllOf(HasSubstr("THIRD0"), Not(HasSubstr("MAPLE"))));
  Add(qvSoils, "FOURTH");
  EXPECT_TRUE(database.SaveCustomData());
  EXPECT_THAT(user.Seen[0], HasSubstr(root / UserFile));
}

TEST_F(DatabaseFiles, OnlyWhatHasChangedIsWritten) {
  root.Write(SystemFile, "no database: writing it would fail");
  EXPECT_THROW(database.LoadData(), std::runtime_error);
  Add(qvSoils, "000001");
  database.SaveData();
  EXPECT_THAT(root.Read(UserFile), HasSubstr("000001"));
}

TEST_F(DatabaseFiles, ListsHoldWhatARunReadsFromThem) {
  const auto numbers = [](int count, const char* behind = "") {
    std::string list = "1";
    for (int n = 2; n <= count; ++n) list += "," + IntText(n);
    return list + behind;
  };
  const struct {
    tQvCollectionID kind;
    const char* tag;
    std::string list, start, end;
  } cases[] = {{qvSources, "Emissionprofile_NO", numbers(24, ","), "1.00000,2", ",23.00000,24.00000"},
               {qvSources, "Emissionprofile_NO", numbers(25), "1.00000,2", ",23.00000,24.00000"},
               {qvSources, "Emissionprofile_NO", numbers(23), "1.00000,2", ",23.00000,0.00000"},
               {qvPlants3D, "Season-Profile", numbers(11), "1.00000,2", ",11.00000,1.00000"},
               {qvPlants, "LAD-Profile", numbers(10, ","), "1.00000,2", ",9.00000,10.00000"}};
  for (const auto& c : cases) {
    const std::string element(Kind(c.kind).Kind().Properties.ElementName);
    root.Write(UserFile, DataFile(Element(element, "1", Tag(c.tag, c.list))));
    database.LoadData();
    EXPECT_THAT(Text(*Kind(c.kind).ItemOfID("1"), c.tag), AllOf(StartsWith(c.start), EndsWith(c.end))) << c.list;
  }
}

TEST_F(DatabaseFiles, ADamagedOneIsRefusedUntilItIsTakenAway) {
  const std::string whole = DataFile(Element("SOIL", "1", Tag("b", "4")) + Element("SOIL", "2", Tag("b", "5")) +
                                     Element("WALL", "3", Tag("Group", "A")));
  const auto without = [&](std::string_view part) { return std::string(whole).erase(whole.find(part), part.size()); };
  std::string forest;  // of few lines and a billion leaves
  for (int tree = 0; tree < 200; ++tree)
    forest += Element("PLANT3D", IntText(tree), Tag("xy_cells", "200") + Tag("z_cells", "200"));
  const std::string photo =
      "     <Photo type=\"bitmap\" width=\"1000000000\" height=\"1\" rle_compression=\"1\">\r\n"
      "     1000000000 FF0000\r\n     </Photo>\r\n";
  for (const std::string& damaged : {whole.substr(0, whole.find("  <WALL>")), without("<SOIL>"), without("</SOIL>"),
                                     without("</b>"), without("</Group>"), without("</WALL>"), whole + whole,
                                     DataFile(forest), DataFile(Element("WALL", "1", photo))}) {
    root.Write(UserFile, damaged);
    EXPECT_THAT([&] { database.LoadData(); }, ThrowsMessage<std::runtime_error>(HasSubstr("is damaged"))) << damaged;
    EXPECT_THROW(database.SaveCustomData(), std::runtime_error);
    EXPECT_EQ(root.Read(UserFile), damaged);
  }

  std::filesystem::remove(root / UserFile);
  for (const char* id : {"FIRST0", "SECOND"}) {
    Add(qvSoils, id);
    database.SaveData();
    EXPECT_THAT(root.Read(UserFile), HasSubstr(id));
  }
}

TEST_F(DatabaseFiles, AFailedSaveKeepsFileAndChanges) {
  LoadShippedDatabase();
  const std::string before = root.Read(SystemFile);
  Kind(qvSoils).SysItems().GetItem(0).SetDescription("changed");
  Add(qvSoils, "MINE");
  {
    const SmallDisk disk(10000);
    EXPECT_THAT([&] { database.SaveData(); }, ThrowsMessage<std::runtime_error>(HasSubstr(SystemFile)));
  }
  EXPECT_TRUE(root.Read(SystemFile) == before);
  EXPECT_TRUE(database.DataChanged(qvSysNode));
  EXPECT_THAT(root.Read(UserFile), HasSubstr("MINE"));
  EXPECT_FALSE(database.DataChanged(qvUserNode));
}

TEST_F(DatabaseFiles, AnExportIsNoSave) {
  Add(qvSoils, "000001", qvSysNode).SetDescription("hidden");
  Add(qvSoils, "000001").SetDescription("mine");
  Add(qvWalls, "000002", qvExtraNode);
  root.Write("package.qdb", DataFile(Element("LOCATION", "Essen") + Element("SOURCE", "OLD")));
  database.SaveAsPackage(AllKinds(), root / "package.qdb");
  database.SaveData(qvUserNode, AllKinds(), root / "copy.qdb");
  for (const tQvCollectionNode node : AllNodes) EXPECT_TRUE(database.DataChanged(node));
  EXPECT_THAT(root.Read("package.qdb"), AllOf(HasSubstr("mine"), HasSubstr("<WALL>"), HasSubstr("Essen"),
                                              Not(HasSubstr("hidden")), Not(HasSubstr("OLD"))));

  database.SaveData(qvExtraNode, AllKinds(), root / "copy.qdb");
  database.SaveData(qvUserNode, {qvSoils}, root / "sys.userdata/../sys.userdata/userdatabase.qdb");
  EXPECT_FALSE(database.DataChanged(qvExtraNode));
  EXPECT_FALSE(database.DataChanged(qvUserNode));
}

TEST_F(DatabaseFiles, OldItemsStayUntilAllNewOnesAreRead) {
  const Handle old(&Add(qvSoils, "OLD"));
  root.Write("new.qdb", DataFile(Element("SOIL", "1") + Element("GREENING", "2")));
  int reports = 0, notices = 0;
  database.SplashScreenProgressProc = [&](int, int, const std::string&) { reports += old.Get() != nullptr; };
  const tQvDataUpdateNotifier client(database, [&] { notices += !old.Get() && Kind(qvGreenings).ItemOfID("2"); });
  database.LoadData(qvUserNode, AllKinds(), true, root / "new.qdb");
  EXPECT_EQ(reports, 2 * 10 + 2);
  EXPECT_EQ(notices, 1);
  EXPECT_TRUE(database.Changed());
  EXPECT_EQ(Kind(qvSoils).UserItems().LoadedFilename(), "");
}

TEST_F(DatabaseFiles, AProjectsDatabaseTakesThePlaceOfTheUsers) {
  root.Write(UserFile, DataFile(Element("SOIL", "USER")));
  const auto park = AddProject("Park", true);
  tQuorDataItems& custom = Kind(qvSoils).UserItems();
  database.SetCurrentProject(park);
  Add(qvSoils, "00PARK");
  database.SetCurrentProject(park);
  EXPECT_EQ(custom.Caption(), "Park Soils");

  park->ApplyChanges("Park", "Garden", "", true);
  EXPECT_TRUE(database.CustomDataReloadNeeded());
  database.SaveCustomData();
  EXPECT_THAT(root.Read("Workspace/Garden/projectdatabase.qdb"), HasSubstr("00PARK"));
  EXPECT_FALSE(database.Changed());

  database.SetCurrentProject(AddProject("Street", false));
  EXPECT_EQ(custom.Caption(), "User Soils");
  EXPECT_THAT(Content(custom), ElementsAre(":00USER"));
}

}  // namespace
}  // namespace quorvel
