#include <fcntl.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <unistd.h>

#include <system_error>

#include "common/system/FileSearch.h"
#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "tests/common/FullDisk.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

TEST(Paths, ReadAsWrittenOnWindows) {
  setenv("HOME", "/home/me", 1);
  EXPECT_EQ(PathFromText("a\\b/c\\"), "a/b/c");
  EXPECT_EQ(PathFromText("C:\\Quorvel Results"), "/home/me/Quorvel Results");
  EXPECT_EQ(PathFromText("d:"), "/home/me");
  EXPECT_EQ(PathInFolder("/x/y", "..\\z\\.\\f.inx"), "/x/z/f.inx");
  EXPECT_EQ(PathInFolder("/x/y", "/abs\\"), "/abs");
  EXPECT_EQ(WithExtension("/a.b/c.QDX", ".QDT"), "/a.b/c.QDT");
  for (const auto& [text, name] :
       {std::pair{"north/2", "north_2"}, {"..", "_"}, {"", "_"}, {"a:\\\n", "a___"}, {".x", ".x"}})
    EXPECT_EQ(SafeFileName(text), name);
}

TEST(Paths, ExistingFilesInAnyLetterCase) {
  const TemporaryFolder folder;
  CreateFolder(folder / "Sub/Deeper");
  folder.Write("Sub/Deeper/Area.INX", "x");
  EXPECT_EQ(ExistingPath(folder / "sub/DEEPER/area.inx"), folder / "Sub/Deeper/Area.INX");
  EXPECT_EQ(ExistingPath(folder / "sub/none"), folder / "sub/none");
  EXPECT_TRUE(FileExists(folder / "SUB/deeper/area.inx"));
  EXPECT_FALSE(FileExists(folder / "SUB"));
  EXPECT_TRUE(IsRegularFile(folder / "SUB/deeper/area.inx"));
  EXPECT_TRUE(FileExists("/dev/zero") && !IsRegularFile("/dev/zero"));
  EXPECT_TRUE(FolderExists(folder / "SUB"));
  EXPECT_EQ(ReadFileBytes(folder / "SUB/deeper/area.inx"), "x");
  EXPECT_FALSE(ReadFileBytes(folder / "Sub"));

  const struct {
    const char *name, *other;
    bool same;
  } names[] = {{"Übersicht.INX", "übersicht.inx", true},
               {"ОБЗОР.inx", "обзор.INX", true},
               {"ΟΔΟΣ", "Οδος", true},
               {"Straße", "STRAßE", true},
               {"Übersicht", "Ubersicht", false},
               {"übersicht", "übersicht.inx", false},
               {"\xDC"
                "bersicht.INX",
                "\xDC"
                "BERSICHT.inx",
                true},  // as unpacked from an old archive
               {"\xDC"
                "bersicht",
                "\xFC"
                "bersicht",
                false},
               {"\xC3", "\xC3\x9C", false}};
  for (const auto& [name, other, same] : names) {
    const std::string file = folder.Write(name, "");
    EXPECT_EQ(ExistingPath(folder / other), same ? file : folder / other);
    EXPECT_EQ(IsSameName(other, name), same);
    std::filesystem::remove(file);
  }
}

TEST(Files, OnlyRegularFilesAreRead) {
  const TemporaryFolder folder;
  ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
  std::filesystem::create_symlink("pipe", folder / "link to pipe");
  std::filesystem::create_symlink(folder.Write("a", "x"), folder / "link");
  for (const char* name : {"pipe", "link to pipe", ""}) EXPECT_FALSE(ReadFileBytes(folder / name)) << name;
  EXPECT_EQ(ReadFileBytes(folder / "LINK"), "x");
}

TEST(Files, FailedWriteLeavesTheOldFile) {
  const TemporaryFolder folder;
  const std::string file = folder.Write("a", "old");
  {
    const FullDisk disk(1000);
    EXPECT_THROW(WriteFileBytes(file, std::string(5000, 'x')), std::system_error);
  }
  OutputFolder(file).File();  // nor does one that is given up
  EXPECT_EQ(folder.Read("a"), "old");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 1);
}

TEST(Files, AWriteProtectedFileIsNotReplaced) {
  const TemporaryFolder folder;
  const std::string file = folder.Write("a", "old");
  std::filesystem::permissions(file, std::filesystem::perms::owner_read);
  const uid_t user = geteuid(), nobody = 65534;
  if (user == 0) {  // who may write anything
    for (const std::string& path : {folder.Path(), file}) ASSERT_EQ(chown(path.c_str(), nobody, -1), 0);
    ASSERT_EQ(seteuid(nobody), 0);
  }
  EXPECT_THROW(WriteFileBytes(file, "new"), std::system_error);
  EXPECT_NO_THROW(WriteFileBytes(folder / "b", "new"));
  ASSERT_EQ(seteuid(user), 0);
  EXPECT_EQ(folder.Read("a"), "old");
}

TEST(Files, WritingKeepsRightsAndLinks) {
  namespace fs = std::filesystem;
  const TemporaryFolder folder;
  fs::permissions(folder.Write("real", "old"), fs::perms::owner_read | fs::perms::owner_write);
  fs::create_symlink("real", folder / "link");
  WriteFileBytes(folder / "link", "new");
  EXPECT_EQ(folder.Read("real"), "new");
  EXPECT_TRUE(fs::is_symlink(folder / "link"));
  OutputFolder output(folder / "link");
  WriteFileBytes(output.File(), "newer");
  WriteFileBytes(output.Path() + "/beside", "it");
  output.Finish();
  EXPECT_EQ(folder.Read("real") + folder.Read("beside"), "newerit");
  EXPECT_TRUE(fs::is_symlink(folder / "link"));
  EXPECT_EQ(fs::status(folder / "real").permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST(Files, WhatIsNoFileIsWrittenToAndStays) {
  namespace fs = std::filesystem;
  const TemporaryFolder folder;
  const std::string pipe = folder / "pipe", link = folder / "link";
  ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
  fs::create_symlink(pipe, link);
  const int reader = open(pipe.c_str(), O_RDWR | O_NONBLOCK);
  const auto read = [&] {
    char bytes[9] = "";
    return std::string(bytes, std::max<ssize_t>(::read(reader, bytes, sizeof bytes), 0));
  };
  for (const std::string& target : {pipe, link}) {
    WriteFileBytes(target, "new");
    EXPECT_EQ(read(), "new");
    OutputFolder output(target);
    WriteFileBytes(output.File(), "newer");
    output.Finish();
    EXPECT_EQ(read(), "newer");
  }
  close(reader);
  EXPECT_TRUE(fs::is_fifo(pipe) && fs::is_symlink(link));
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.Path()), {}), 2);
  EXPECT_THROW(WriteFileBytes(folder.Path(), "new"), std::system_error);

  const int nameless = open(folder.Write("gone", "long and old").c_str(), O_RDWR);
  fs::remove(folder / "gone");
  WriteFileBytes("/proc/self/fd/" + std::to_string(nameless), "new");
  EXPECT_EQ(lseek(nameless, 0, SEEK_END), 3);
  close(nameless);

  const std::string full = folder / "full";  // a device of our own: root could lose that of the system
  if (mknod(full.c_str(), S_IFCHR | 0600, makedev(1, 7)) == 0) {
    EXPECT_THROW(WriteFileBytes(full, "new"), std::system_error);
  }
}

TEST(Files, SeriesGrowInTheirEncoding) {
  const TemporaryFolder folder;
  AppendTextLine(folder / "a", "Köln");
  AppendTextLine(folder / "a", "b");
  EXPECT_EQ(folder.Read("a"), "K\xF6ln\r\nb\r\n");
  AppendTextLine(folder / "a", "Łódź");  // the file takes the encoding that it needs now
  AppendTextLine(folder / "a", "ö");
  EXPECT_EQ(folder.Read("a"), "\xEF\xBB\xBFKöln\r\nb\r\nŁódź\r\nö\r\n");
  EXPECT_THAT(*ReadTextLines(folder / "a"), ElementsAre("Köln", "b", "Łódź", "ö"));
}

TEST(FileSearch, KnowsFilesInAnyLetterCaseAndThroughLinks) {
  const TemporaryFolder folder;
  for (const char* name : {"b.colx", "a.COLX", "c.COL", "colx"}) folder.Write(name, "");
  EXPECT_THAT(FilesWithExtension(folder.Path(), ".COLX"), testing::ElementsAre(folder / "a.COLX", folder / "b.colx"));
  EXPECT_THAT(FilesWithExtension(folder / "missing", ".COLX"), testing::IsEmpty());

  std::filesystem::create_symlink(folder / "a.COLX", folder / "link");
  EXPECT_TRUE(IsSameFile(folder / "link", folder / "A.colx"));
  EXPECT_FALSE(IsSameFile(folder / "link", folder / "b.colx"));
  EXPECT_FALSE(IsSameFile(folder / "missing", folder / "missing too"));
}

}  // namespace
}  // namespace quorvel
