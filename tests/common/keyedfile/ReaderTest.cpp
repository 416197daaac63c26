#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "common/keyedfile/DataXStorage.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const std::string Head =
    "<QUORVEL_Datafile>\r\n<Header>\r\n<filetype>DATA</filetype>\r\n<version>3</version>\r\n"
    "<revisiondate>01.02.2020 10:11:12</revisiondate>\r\n<remark>a remark</remark>\r\n<checksum>17</checksum>\r\n"
    "<encryptionlevel>1</encryptionlevel>\r\n</Header>\r\n";

// A file that holds the given elements, opened, with the element "E" selected.
class KeyedFileReader : public testing::Test {
 protected:
  int Open(const std::string& elements) {
    EXPECT_EQ(file.InitXFileReader(folder.Write("test.infx", Head + elements + "</QUORVEL_Datafile>\r\n")), 1);
    return file.Collectelements("E");
  }

  TemporaryFolder folder;
  TDataXStorage file;
};

TEST_F(KeyedFileReader, HeaderAlone) {
  const TDataXInfo info = file.GetDataXFileMetadata(folder.Write("a", Head + "</QUORVEL_Datafile>"));
  EXPECT_EQ(info.ContentInfo, "DATA");
  EXPECT_EQ(info.Version, 3);
  EXPECT_EQ(info.RevisionDate, "01.02.2020 10:11:12");
  EXPECT_EQ(info.Remark, "a remark");
  EXPECT_EQ(info.CheckSum, 17);
  EXPECT_EQ(info.EncryptionLevel, 1);

  const std::string rest = Head.substr(Head.find('\n') + 1);
  const auto contentOf = [&](const std::string& text) {
    return file.GetDataXFileMetadata(folder.Write("b", text)).ContentInfo;
  };
  EXPECT_EQ(contentOf("<quorvel_datafile> x\n" + rest), "DATA");
  EXPECT_EQ(contentOf("<QRML QUORVEL_Datafile>\n" + rest), "DATA");
  EXPECT_EQ(contentOf("<QUORVEL_Data\n" + rest), "");  // only the beginning of a root line
  EXPECT_EQ(contentOf("<QUORVEL_Datafile>\n<Header>\n<filetype>DATA</filetype>\n"), "");
  EXPECT_EQ(contentOf(Head + rest), "");  // two headers
  EXPECT_EQ(file.GetDataXFileMetadata(folder / "missing").ContentInfo, "");
}

TEST_F(KeyedFileReader, HeaderOfOldFiles) {
  const std::string tags = "<filetype>DATA</filetype>\n<version>1</version>\n<revisiondate>x</revisiondate>\n";
  for (const std::string last :
       {"<remark>r</remark>\n<encryptionlevel>2</encryptionlevel>\n", "<remark>r</remark>\n"}) {
    const std::string name =
        folder.Write("old", "<QUORVEL_Datafile>\n" + tags + last + "<E>\n<n>5</n>\n</E>\n</QUORVEL_Datafile>\n");
    EXPECT_EQ(file.GetDataXFileMetadata(name).Remark, "r");
    file.InitXFileReader(name);
    ASSERT_EQ(file.Collectelements("E"), 1);
    EXPECT_EQ(file.GetTagValueAsInt(0, "n", 0), 5);
  }
}

TEST_F(KeyedFileReader, ScalarValues) {
  ASSERT_EQ(Open("  <E>\r\n     <Name>   \"\"a b\"   </Name>\r\n"
                 "     <plain>x<y</plain>\r\n<empty>  </empty>\r\n"
                 "     <long> one \r\n two\r\nthree </long>\r\n"
                 "     <twice> 1 </twice>\r\n     <twice> 2 </twice>\r\n"
                 "     <real> -999.00000 </real>\r\n     <yes> 1.0 </yes>\r\n     <word> true </word>\r\n  </E>\r\n"),
            1);
  EXPECT_EQ(file.GetTagValueAsString(0, "NAME", "-"), "a b");
  EXPECT_EQ(file.GetTagValueAsString(0, "plain", "-"), "x<y");
  EXPECT_EQ(file.GetTagValueAsString(0, "long", "-"), "one  twothree");
  EXPECT_EQ(file.GetTagValueAsString(0, "empty", "-"), "-");
  EXPECT_EQ(file.GetTagValueAsInt(0, "empty", 7), 0);
  EXPECT_EQ(file.GetTagValueAsInt(0, "twice", 7), 1);
  EXPECT_EQ(file.GetTagValueAsInt(0, "Twice", 7), 7);  // numbers ask for the exact name
  EXPECT_EQ(file.GetTagValueAsInt(0, "real", 7), -999);
  EXPECT_EQ(file.GetTagValueAsFloat(0, "real", 7), -999);
  EXPECT_TRUE(file.GetTagValueAsBool(0, "yes", false));
  EXPECT_FALSE(file.GetTagValueAsBool(0, "word", true));
  EXPECT_TRUE(file.GetTagValueAsBool(0, "none", true));
  EXPECT_EQ(file.GetTagValueAsInt(1, "twice", 7), 7);
  EXPECT_EQ(file.GetTagValueAsInt(-1, "twice", 7), 7);
}

TEST_F(KeyedFileReader, Lists) {
  Open("<E>\n<n> 1,x,-3 </n>\n<r> 0.5,2e1, </r>\n<t> a,\"b,\"\"c\"\"\",, d </t>\n</E>\n");
  EXPECT_THAT(file.GetTagValueAsIntCollection(0, "N"), ElementsAre(1, 0, -3));
  EXPECT_THAT(file.GetTagValueAsFloatCollection(0, "r"), ElementsAre(0.5f, 20, 0));
  EXPECT_THAT(file.GetTagValueAsStringCollection(0, "t", ""), ElementsAre("a", "b,\"c\"", "", " d"));
  EXPECT_THAT(file.GetTagValueAsFloatCollection(0, "none"), IsEmpty());
  EXPECT_THAT(file.GetTagValueAsStringCollection(0, "none", "a,b"), ElementsAre("a", "b"));
}

TEST_F(KeyedFileReader, SelectsByExactNameAndReadsDamagedElements) {
  ASSERT_EQ(Open("<E>\n<a>1</a>\n</E>\nno tag here\n</stray>\n<e>\n<a>2</a>\n</e>\n<E>\n<a>3</a>\n</wrong>\n</E>\n"
                 "<open>\n<a>4</a>\n"),
            2);
  EXPECT_EQ(file.GetTagValueAsInt(1, "a", 0), 3);
  EXPECT_EQ(file.Collectelements("Header"), 1);
  EXPECT_EQ(file.Collectelements("open"), 1);
  EXPECT_EQ(file.GetTagValueAsInt(0, "a", 0), 4);
  EXPECT_EQ(file.Collectelements("none"), 0);
  EXPECT_EQ(file.GetTagValueAsInt(0, "a", 9), 9);
  file.SetElementMandatory(true);
  EXPECT_THROW(file.Collectelements("none"), std::runtime_error);
}

TEST_F(KeyedFileReader, MissingFile) {
  Open("<E>\n<a>1</a>\n</E>\n");
  EXPECT_EQ(file.InitXFileReader(folder / "missing"), -1);
  EXPECT_EQ(file.Collectelements("E"), -1);
  EXPECT_EQ(file.GetTagValueAsInt(0, "a", 9), 9);  // nothing is left of the file before
}

TEST_F(KeyedFileReader, KeepsTheFirst99TagsAndTheLast) {
  std::string element = "<E>\n";
  for (int n = 1; n <= 102; ++n) {
    const std::string name = std::to_string(n).insert(0, 1, 't');
    element += "<" + name + ">1</" + name + ">\n";
  }
  Open(element + "</E>\n");
  EXPECT_EQ(file.GetTagValueAsInt(0, "t99", 0), 1);
  EXPECT_EQ(file.GetTagValueAsInt(0, "t100", 0), 0);
  EXPECT_EQ(file.GetTagValueAsInt(0, "t102", 0), 1);
}

TEST_F(KeyedFileReader, Matrices) {
  ASSERT_EQ(Open("<E>\n<m type=\"matrix-data\" dataI=\"3\" dataJ=\"2\">\n 1,2,3\n4,5\n</m>\n"
                 "<old type=\"matrix-data\" rows=\"2\" columns=\"1\">\n7,8\n</old>\n"
                 "<t type=\"matrix-data\" dataI=\"2\" dataJ=\"2\">\n  a,\"b c\" \n d,\n</t>\n"
                 "<none type=\"matrix-data\">\n</none>\n<after>1</after>\n</E>\n"),
            1);
  TArray2DFloat reals;
  EXPECT_EQ(file.GetTagValueAsFloatMatrix(0, "m", -1, reals), 0);
  ASSERT_EQ(reals.SizeI(), 3);
  ASSERT_EQ(reals.SizeJ(), 2);
  EXPECT_EQ(reals(2, 0), 3);  // the first line is j = 0
  EXPECT_EQ(reals(0, 1), 4);
  EXPECT_EQ(reals(2, 1), 0);  // a short line
  EXPECT_EQ(file.GetTagValueAsFloatMatrix(0, "old", -1, reals), 0);
  EXPECT_EQ(reals(1, 0), 8);
  EXPECT_EQ(file.GetTagValueAsFloatMatrix(0, "absent", -1, reals), -1);
  EXPECT_EQ(reals(1, 0), -1);

  TArray2DInt numbers(2, 3);
  EXPECT_EQ(file.GetTagValueAsIntMatrix(0, "m", -1, numbers), 0);
  EXPECT_EQ(numbers(0, 1), 1);  // the first line is the last j
  EXPECT_EQ(numbers(1, 0), 5);
  EXPECT_EQ(numbers(0, 2), -1);  // beyond the file's size
  EXPECT_EQ(file.GetTagValueAsIntMatrix(0, "after", -1, numbers), -1);
  EXPECT_THROW(file.GetTagValueAsIntMatrix(0, "absent", -1, numbers), std::runtime_error);
  EXPECT_EQ(file.GetTagValueAsIntMatrix(1, "m", -1, numbers), -1);  // no such occurrence

  TArray2DBool flags(3, 2);
  EXPECT_EQ(file.GetTagValueAsBoolMatrix(0, "m", flags), 0);
  EXPECT_TRUE(flags(0, 1));
  EXPECT_FALSE(flags(1, 1));

  TArray2DString texts(2, 2);
  EXPECT_EQ(file.GetTagValueAsStringMatrix(0, "t", "-", texts), 0);
  EXPECT_EQ(texts(1, 1), "b c");
  EXPECT_EQ(texts(0, 0), "d");
  EXPECT_EQ(file.GetTagValueAsInt(0, "after", 0), 1);
}

TEST_F(KeyedFileReader, RowsOfAnyLength) {
  std::string row = "0";
  for (int i = 1; i < 2500; ++i) row += "," + std::to_string(i);
  Open("<E>\n<m type=\"matrix-data\" dataI=\"2500\" dataJ=\"1\">\n" + row + "\n</m>\n</E>\n");
  TArray2DInt numbers(2500, 1);
  file.GetTagValueAsIntMatrix(0, "m", -1, numbers);
  EXPECT_EQ(numbers(2499, 0), 2499);
  TArray2DString texts(2500, 1);
  file.GetTagValueAsStringMatrix(0, "m", "", texts);
  EXPECT_EQ(texts(2499, 0), "2499");
}

TEST_F(KeyedFileReader, SparseArrays) {
  Open(
      "<E>\n<s type=\"sparematrix-3D\" dataI=\"3\" dataJ=\"2\" zlayers=\"1\" defaultValue=\"-999.00000\">\n"
      "2,1,0,0.5\n5,1,0,1.0\n1,1,0,1.0x\n1,-1,0,1\n1,1\n</s>\n"
      "<two type=\"sparematrix-3D\" defaultValue=\"0\">\n0,0,0,1,2.5\n1,0,0,4\n</two>\n"
      "<ids type=\"sparematrix-3D\" defaultValue=\"\">\n0,0,0,A,,B\n1,0,0, C, ,\tD\n</ids>\n"
      "<open type=\"sparematrix-3D\" defaultValue=\"0\">\n0,0,0,1\n");
  TArray3DFloat reals(3, 2, 1);
  EXPECT_EQ(file.GetTagValueAsSpareMatrix(0, "s", reals), 1);
  EXPECT_EQ(reals(2, 1, 0), 0.5f);
  EXPECT_EQ(reals(1, 1, 0), -999);
  EXPECT_EQ(file.GetTagValueAsSpareMatrix(0, "open", reals), 1);
  EXPECT_EQ(reals(0, 0, 0), 1);
  EXPECT_EQ(file.GetTagValueAsSpareMatrix(0, "absent", reals), -1);

  TArray3DInt a(2, 1, 1), b(2, 1, 1);
  EXPECT_EQ(file.GetTagValueAsSpareMatrix2I(0, "two", a, b), 1);
  EXPECT_EQ(a(0, 0, 0), 1);
  EXPECT_EQ(b(0, 0, 0), 2);  // a half to the even neighbour
  EXPECT_EQ(a(1, 0, 0), 0);  // the second value is missing

  TArray3DString x(3, 1, 1), y(3, 1, 1), z(3, 1, 1);
  EXPECT_EQ(file.GetTagValueAsSpareMatrix3S(0, "ids", "-", x, y, z), 1);
  const auto cell = [&](int i) { return x(i, 0, 0) + "/" + y(i, 0, 0) + "/" + z(i, 0, 0); };
  EXPECT_EQ(cell(0), "A//B");
  EXPECT_EQ(cell(1), "C//D");
  EXPECT_EQ(cell(2), "-/-/-");
}

TEST_F(KeyedFileReader, Bitmap) {
  Open(
      "<E>\n<p type=\"bitmap\" width=\"3\" height=\"2\" rle_compression=\"1\">\n 2 0000FF 1 FF0000\n 3 FFFFFF\n</p>\n"
      "<bad type=\"bitmap\" width=\"1\" height=\"1\" rle_compression=\"0\">\nxyz\n</bad>\n</E>\n");
  TBitmap picture;
  ASSERT_EQ(file.GetTagValueAsBitmap(0, "p", picture), 0);
  EXPECT_THAT(picture.Pixels, ElementsAre(0xFF, 0xFF, 0xFF0000, 0xFFFFFF, 0xFFFFFF, 0xFFFFFF));
  EXPECT_THROW(file.GetTagValueAsBitmap(0, "bad", picture), std::runtime_error);
  EXPECT_EQ(picture.Width, 3);
}

// An ordinary nesting file has more than 20000 elements.
TEST_F(KeyedFileReader, FindsEveryElement) {
  std::string elements;
  for (int n = 0; n < 30000; ++n) elements += "<E>\n<n>" + std::to_string(n) + "</n>\n</E>\n";
  ASSERT_EQ(Open(elements), 30000);
  EXPECT_EQ(file.GetTagValueAsInt(29999, "n", 0), 29999);
}

}  // namespace
}  // namespace quorvel
