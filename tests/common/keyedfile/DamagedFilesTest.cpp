#include <gtest/gtest.h>

#include <random>
#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "common/results/QDXFile.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

// An element with a tag of every kind, under the same name for each getter to find.
std::string SoundFile() {
  TArray2DFloat reals(3, 2);
  TArray2DInt numbers(3, 2);
  TArray2DString texts(3, 2);
  TArray3DFloat sparse(3, 2, 2);
  TArray3DString ids(3, 2, 2);
  sparse(1, 1, 1) = 2;
  ids.Set(2, 1, 0, "000AB1");
  texts.Fill("a, b");
  TDataXStorage file;
  TDataXInfo info;
  info.ContentInfo = "QDX";
  file.SetDataXFileMetadata(info);
  file.InitXFileWriter("");
  for (int element = 0; element < 2; ++element) {
    file.InitNewElement("E");
    file.AddTagAsString("text", "some text");
    file.AddTagAsFloatCollection("list", {1, 2, 3});
    file.AddTagAsFloatMatrix("reals", 3, 2, 1, reals);
    file.AddTagAsIntMatrix("numbers", 3, 2, 1, numbers);
    file.AddTagAsStringMatrix("texts", 3, 2, 1, texts);
    file.AddTagAsSpareMatrix("sparse", 3, 2, 2, 0, sparse);
    file.AddTagAsSpareMatrix3S("ids", 3, 2, 2, "", ids, ids, ids);
    file.AddTagAsBitmap("picture", true, {.Width = 2, .Height = 2, .Pixels = {1, 1, 2, 3}});
    file.AddTagAsBinary("bytes", "0123456789");
    file.FinalizeElement();
  }
  std::string text;
  for (const std::string& line : file.FinalizeXDataFile2List()) text += line + "\r\n";
  return text;
}

// Every getter on every tag. What comes out is of no interest, only that it ends well.
void ReadEverything(const std::string& name) {
  TDataXStorage file;
  file.GetDataXFileMetadata(name);
  file.InitXFileReader(name);
  file.SetDoubtReceiver([](const std::string&) {});
  file.IsCutOff();
  const int count = file.Collectelements("E");
  const auto orError = [](auto read) {
    try {
      read();
    } catch (const std::runtime_error&) {
    }
  };
  for (int n = 0; n < count; ++n)
    for (const char* tag : {"text", "list", "reals", "numbers", "texts", "sparse", "ids", "picture", "bytes"}) {
      TArray2DFloat reals(2, 2);
      TArray2DInt numbers(2, 2);
      TArray2DString texts(2, 2);
      TArray3DInt a(2, 2, 2), b(1, 2, 2);
      TArray3DString x(2, 2, 2), y(1, 1, 1), z(3, 3, 3);
      TBitmap picture;
      file.GetTagValueAsString(n, tag, "");
      file.GetTagValueAsFloatCollection(n, tag);
      file.GetTagValueAsFloatMatrix(n, tag, 0, reals);
      orError([&] { file.GetTagValueAsIntMatrix(n, tag, 0, numbers); });
      file.GetTagValueAsStringMatrix(n, tag, "", texts);
      file.GetTagValueAsSpareMatrix2I(n, tag, a, b);
      file.GetTagValueAsSpareMatrix3S(n, tag, "", x, y, z);
      orError([&] { file.GetTagValueAsBitmap(n, tag, picture); });
      file.GetTagValueAsBinary(tag);
      file.GetTagNumbers(n, tag);
    }
  if (file.InitXFileUpdater(name) == 1) {
    file.StripElements("E");
    file.FinalizeXDataFile2List();
  }
  TQDXFile().ReadFile(name);
}

TEST(DamagedFiles, CutAnywhere) {
  const TemporaryFolder folder;
  const std::string sound = SoundFile();
  for (std::size_t length = 0; length < sound.size(); length += 3)
    ReadEverything(folder.Write("a.QDX", sound.substr(0, length)));
}

TEST(DamagedFiles, Scrambled) {
  const TemporaryFolder folder;
  const std::string sound = SoundFile();
  const std::string pieces[] = {"<",  ">",         "</",   "\"",   "=", ",", "\n",
                                "-1", "999999999", "\xFF", "</E>", "|", "$", std::string(1, '\0'),
                                " ",  "1e99",      ""};
  std::mt19937 random(7);
  for (int round = 0; round < 1500; ++round) {
    std::string text = sound;
    for (int change = random() % 8; change >= 0; --change)
      text.replace(random() % text.size(), random() % 12, pieces[random() % std::size(pieces)]);
    ReadEverything(folder.Write("a.QDX", text));
  }
}

TEST(DamagedFiles, OldResultHeaders) {
  const TemporaryFolder folder;
  const std::string sound = "F_FAC1\nTitle\n2\n2\n2\n2\nA (m)\nB [s]\n\n1\n1\n1\n1\n1\n1\n%GEOREF\n1\n2\n";
  std::mt19937 random(7);
  for (int round = 0; round < 1500; ++round) {
    std::string text = sound;
    text.replace(random() % text.size(), random() % 9, std::to_string(static_cast<int>(random())));
    TQDXFile().ImportQDIFile(folder.Write("a.QDI", text));
  }
}

}  // namespace
}  // namespace quorvel
