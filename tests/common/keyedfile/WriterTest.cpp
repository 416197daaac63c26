#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <system_error>

#include "common/keyedfile/DataXStorage.h"
#include "common/system/Host.h"
#include "common/text/Strings.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::Not;

class KeyedFileWriter : public testing::Test {
 protected:
  KeyedFileWriter() {
    SetMessageReceiver([this](const std::string& text) { messages.push_back(text); });
  }
  ~KeyedFileWriter() override { SetMessageReceiver({}); }

  void Start(const std::string& name) {
    TDataXInfo info;
    info.ContentInfo = "DATA";
    info.Version = 2;
    info.Remark = "made here";
    info.CheckSum = 5;
    file.SetDataXFileMetadata(info);
    ASSERT_EQ(file.InitXFileWriter(folder / name), 1);
  }

  // The elements of a file as it stands on the disk.
  std::string ElementsOf(const std::string& name) {
    const std::string text = folder.Read(name);
    const std::size_t start = text.find("</Header>\r\n") + 11;
    return text.substr(start, text.rfind("</QUORVEL_Datafile>\r\n") - start);
  }

  TemporaryFolder folder;
  TDataXStorage file;
  std::vector<std::string> messages;
};

TEST_F(KeyedFileWriter, WholeFileToTheByte) {
  Start("x.infx");
  file.InitNewElement("E");
  EXPECT_EQ(file.AddTagAsString("Name", "x<y>"), 1);
  EXPECT_EQ(file.AddTagAsString("empty", ""), 2);
  EXPECT_EQ(file.AddTagAsInt("n", -12), 3);
  EXPECT_EQ(file.AddTagAsFloat("r", 0.1f), 4);
  EXPECT_EQ(file.AddTagAsBool("b", true), 5);
  EXPECT_EQ(file.AddTagAsFloatCollection("rs", {0.5f, -999}), 6);
  EXPECT_EQ(file.AddTagAsStringCollection("ts", {"a b", "c"}), 7);
  EXPECT_EQ(file.FinalizeElement(), 0);
  file.FinalizeXDataFile();
  EXPECT_THAT(ReplaceAll(folder.Read("x.infx"), "\r\n", "|"),
              MatchesRegex("<QUORVEL_Datafile>\\|<Header>\\|<filetype>DATA</filetype>\\|<version>2</version>\\|"
                           "<revisiondate>[0-9][0-9]\\.[0-9][0-9]\\.20[0-9][0-9]( [0-9:]+)?</revisiondate>\\|"
                           "<remark>made here</remark>\\|<checksum>5</checksum>\\|"
                           "<encryptionlevel>0</encryptionlevel>\\|</Header>\\|"
                           "  <E>\\|     <Name> x\\[y\\] </Name>\\|     <empty>  </empty>\\|     <n> -12 </n>\\|"
                           "     <r> 0.10000 </r>\\|     <b> 1 </b>\\|     <rs> 0.50000,-999.00000 </rs>\\|"
                           "     <ts> a b,c </ts>\\|  </E>\\|</QUORVEL_Datafile>\\|"));
}

TEST_F(KeyedFileWriter, Matrices) {
  TArray2DFloat reals(3, 2);
  TArray2DInt numbers(2, 2);
  TArray2DString texts(2, 1);
  TArray3DFloat sparse(3, 2, 2);
  TArray3DString x(2, 1, 1), y(2, 1, 1), z(2, 1, 1);
  reals(0, 0) = 1.5f, reals(2, 1) = -1000;
  numbers(0, 0) = 1, numbers(1, 1) = 4;
  texts(0, 0) = "a \"b\"", texts(1, 0) = "c";
  sparse(2, 1, 0) = 0.5f, sparse(0, 0, 1) = 7;
  x.Set(1, 0, 0, "A"), z.Set(1, 0, 0, "C");
  Start("x");
  file.InitNewElement("E");
  file.AddTagAsFloatMatrix("r", 3, 2, 2, reals);
  file.AddTagAsIntMatrix("n", 2, 2, 1, numbers);
  file.AddTagAsStringMatrix("t", 2, 1, 1, texts);
  file.AddTagAsSpareMatrix("s", 3, 2, 2, 0, sparse);
  file.AddTagAsSpareMatrix3S("i", 2, 1, 1, "", x, y, z);
  file.FinalizeElement();
  file.FinalizeXDataFile();
  EXPECT_EQ(ReplaceAll(ElementsOf("x"), "\r\n     ", "\n"),
            "  <E>\n"
            "<r type=\"matrix-data\" dataI=\"3\" dataJ=\"2\" signcount=\"2\">\n"
            "    1.5000,    0.0000,    0.0000\n    0.0000,    0.0000,-1000.0000\n</r>\n"
            "<n type=\"matrix-data\" dataI=\"2\" dataJ=\"2\">\n0,4\n1,0\n</n>\n"
            "<t type=\"matrix-data\" dataI=\"2\" dataJ=\"1\">\n\"a \"\"b\"\"\",c\n</t>\n"
            "<s type=\"sparematrix-3D\" dataI=\"3\" dataJ=\"2\" zlayers=\"2\" defaultValue=\"0.00000\">\n"
            "2,1,0,0.50000\n0,0,1,7.00000\n</s>\n"
            "<i type=\"sparematrix-3D\" dataI=\"2\" dataJ=\"1\" zlayers=\"1\" defaultValue=\"\">\n1,0,0,A,,C\n</i>"
            "\r\n  </E>\r\n");
}

TEST_F(KeyedFileWriter, EveryValueComesBack) {
  TBitmap picture{.Width = 2, .Height = 2, .Pixels = {0xFF, 0xFF, 0, 0x123456}};
  std::string bytes(200, '\0');
  for (std::size_t n = 0; n < bytes.size(); ++n) bytes[n] = static_cast<char>(n * 7);
  TArray2DBool flags(2, 1);
  flags(1, 0) = 1;
  TArray3DFloat a(2, 1, 1), b(2, 1, 1);
  a(0, 0, 0) = 1, b(0, 0, 0) = 2;
  Start("x");
  file.InitNewElement("E");
  file.AddTagAsBitmap("coded", true, picture);
  file.AddTagAsBitmap("plain", false, picture);
  file.AddTagAsBinary("bytes", bytes);
  file.AddTagAsBoolMatrix("flags", 2, 1, 1, flags);
  file.AddTagAsSpareMatrix2F("two", 2, 1, 1, 0, a, b);
  file.AddTagAsString("latin", "Köln");
  file.AddTagAsString("pasted", "Oak\nold\r\nround\rred");
  file.AddTagAsStringCollection("names", {"Oak\nold", "Elm"});
  file.FinalizeElement();
  file.FinalizeXDataFile();
  EXPECT_THAT(folder.Read("x"), HasSubstr("K\xF6ln"));

  TDataXStorage reader;
  reader.InitXFileReader(folder / "x");
  ASSERT_EQ(reader.Collectelements("E"), 1);
  for (const auto* tag : {"coded", "plain"}) {
    TBitmap read;
    EXPECT_EQ(reader.GetTagValueAsBitmap(0, tag, read), 0);
    EXPECT_EQ(read.Pixels, picture.Pixels);
  }
  EXPECT_EQ(reader.GetTagValueAsBinary("bytes"), bytes);
  TArray2DBool readFlags(2, 1);
  EXPECT_EQ(reader.GetTagValueAsBoolMatrix(0, "flags", readFlags), 0);
  EXPECT_EQ(readFlags(0, 0), 0);
  EXPECT_EQ(readFlags(1, 0), 1);
  TArray3DFloat readA(2, 1, 1), readB(2, 1, 1);
  EXPECT_EQ(reader.GetTagValueAsSpareMatrix2F(0, "two", readA, readB), 1);
  EXPECT_EQ(readA(0, 0, 0) + 10 * readB(0, 0, 0), 21);
  EXPECT_EQ(reader.GetTagValueAsString(0, "latin", ""), "Köln");
  EXPECT_EQ(reader.GetTagValueAsString(0, "pasted", ""), "Oak old round red");
  EXPECT_EQ(reader.GetTagValueAsString(0, "names", ""), "Oak old,Elm");
}

TEST_F(KeyedFileWriter, RefusesWhatIsNotOpen) {
  EXPECT_EQ(file.InitXFileWriter(folder / "x"), -1);
  EXPECT_EQ(file.AddTagAsInt("n", 1), -1);
  EXPECT_EQ(file.FinalizeElement(), -1);
  file.InitNewElement("E");
  EXPECT_EQ(file.AddTagAsInt("n", 1), 1);
  EXPECT_EQ(file.FinalizeElement(), -2);
  Start("x");
  file.InitNewElement("E");
  EXPECT_EQ(file.FinalizeElement(), -3);
  EXPECT_EQ(file.AddTagAsFloatMatrix("m", 1, 0, 1, {}), -2);
  EXPECT_EQ(file.AddTagAsStringMatrix("m", 1, 1, 6, {}), -2);
  EXPECT_EQ(file.AddTagAsBitmap("p", true, {}), -2);
  for (int n = 1; n <= 100; ++n) EXPECT_EQ(file.AddTagAsInt("n" + std::to_string(n), n), n);
  EXPECT_EQ(file.AddTagAsInt("last", 101), 100);
  EXPECT_EQ(file.FinalizeElement(), 0);
  file.FinalizeXDataFile();
  EXPECT_THAT(ElementsOf("x"), HasSubstr("<n99> 99 </n99>\r\n     <last> 101 </last>"));
  EXPECT_THAT(messages,
              ElementsAre("XFILE: You have not specified metadata for the file. Use SetDataXFileMetadata()",
                          "XFile: No open element to write to file", "XFILE: Element E has no attribute tags"));
}

TEST_F(KeyedFileWriter, UpdateReplacesElementsAndKeepsTheOthers) {
  const std::string header =
      "<QUORVEL_Datafile>\n<Header>\n<filetype>DATA</filetype>\n<version>7</version>\n"
      "<remark>r</remark>\n<checksum>9</checksum>\n</Header>\n";
  const std::string a = "  <A>\n<n>1</n>\n  </A>\n", b = "  <B>\n<n>2</n>\n  </B>\n", open = "  <A>\n<n>3</n>\n";
  for (const std::string end : {"</QUORVEL_Datafile>\n", "</QUORVEL_Datafile>\n\n \n", ""}) {  // the last lacks it
    folder.Write("db", header + a + b + a + b + open + end);
    ASSERT_EQ(file.InitXFileUpdater(folder / "db"), 1);
    EXPECT_EQ(file.StripElements("none"), 0);
    EXPECT_EQ(file.StripElements("A"), 3);
    EXPECT_EQ(file.StripElements("A"), 0);
    file.InitNewElement("A");
    file.AddTagAsInt("n", 4);
    file.FinalizeElement();
    file.FinalizeXDataFile();
    EXPECT_EQ(ElementsOf("db"), ReplaceAll(b + b + "  <A>\n     <n> 4 </n>\n  </A>\n", "\n", "\r\n"));
    const TDataXInfo info = file.GetDataXFileMetadata(folder / "db");
    EXPECT_EQ(info.Version, 7);
    EXPECT_EQ(info.CheckSum, 0);
  }
  EXPECT_EQ(file.InitXFileUpdater(folder / "missing"), -1);
  file.FinalizeXDataFile();
  EXPECT_FALSE(std::filesystem::exists(folder / "missing"));
}

TEST_F(KeyedFileWriter, LinesAsTheyStand) {
  Start("x");
  file.Add2Stream("<A>");
  file.Add2Stream("<n> 5 </n>");
  file.Add2Stream("</A>");
  file.FinalizeXDataFile();
  ASSERT_EQ(file.InitXFileReader(folder / "x"), 1);
  EXPECT_EQ(file.ReadFromStream(), "<QUORVEL_Datafile>");
  EXPECT_EQ(file.ReadFromStream(), "<Header>");
  EXPECT_EQ(file.Collectelements("A"), 1);
  EXPECT_EQ(file.GetTagValueAsInt(0, "n", 0), 5);
  std::string last;
  for (std::string line = file.ReadFromStream(); !line.empty(); line = file.ReadFromStream()) last = line;
  EXPECT_EQ(last, "</QUORVEL_Datafile>");
  EXPECT_EQ(file.ReadFromStream(), "");
}

// What a failed save leaves is the old file, and what was written can still be saved elsewhere.
TEST_F(KeyedFileWriter, FailedSaveLosesNothing) {
  std::filesystem::create_directory(folder / "x");  // a folder in the way
  Start("x");
  EXPECT_THROW(file.FinalizeXDataFile(), std::system_error);
  std::filesystem::remove(folder / "x");
  file.FinalizeXDataFile();
  EXPECT_THAT(folder.Read("x"), HasSubstr("</QUORVEL_Datafile>"));
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);  // no temporary file is left
}

}  // namespace
}  // namespace quorvel
