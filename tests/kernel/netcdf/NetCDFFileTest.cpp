#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <csignal>

#include "kernel/netcdf/NetCDFFile.h"
#include "kernel/netcdf/Variables.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/kernel/HostFiles.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

class NetCDFBinding : public testing::Test {
 protected:
  // Two rows of three values, of which only the second row is written.
  void SetUp() override {
    NetCDFFile file(path, NetCDFFile::Create);
    const int rows = file.DefineDimension("Rows", 2), columns = file.DefineDimension("Columns", 3);
    tVariable variable{VAR_FIXED_INDEX_T, "T", "Temperature", {"K", 0, 400}};
    variable.Define(file, {rows, columns}, {1, 3});
    file.PutInt(NetCDFFile::Global, "Version", 2);
    file.PutFloats(NetCDFFile::Global, "Sizes", std::vector<float>{1, 2});
    file.EndDefinitions();
    file.Write(variable.fID, {{1, 0}, {1, 3}}, std::vector<float>{1, 2, 3});
    file.Close();
  }

  TemporaryFolder folder;
  const std::string path = folder / "Größe.nc";
};

TEST_F(NetCDFBinding, ReadsWhatItWrote) {
  const NetCDFFile file(path, NetCDFFile::ReadOnly);
  const int T = file.VariableID("T");
  EXPECT_EQ(file.DimensionLength("Columns"), 3u);
  EXPECT_THAT(file.Read(T), ElementsAre(-999, -999, -999, 1, 2, 3));
  EXPECT_THAT(file.Read(T, {{0, 2}, {2, 1}}), ElementsAre(-999, 3));
  EXPECT_EQ(file.GetText(T, "units"), "K");
  EXPECT_EQ(file.GetFloat(T, "valid_max"), 400);
  EXPECT_EQ(file.GetInt(NetCDFFile::Global, "Version"), 2);
}

TEST_F(NetCDFBinding, WhatDoesNotFitIsAnErrorAndNoOverrun) {
  EXPECT_THROW(NetCDFFile(folder.Write("text.nc", "no NetCDF"), NetCDFFile::ReadOnly), NetCDFError);
  EXPECT_THROW(NetCDFFile(folder / "no folder/new.nc", NetCDFFile::Create), NetCDFError);
  ASSERT_EQ(mkfifo((folder / "pipe.nc").c_str(), 0600), 0);
  EXPECT_THROW(NetCDFFile(folder / "pipe.nc", NetCDFFile::ReadOnly), NetCDFError);

  NetCDFFile file(path, NetCDFFile::Update);
  const int T = file.VariableID("T");
  EXPECT_NO_THROW(file.EndDefinitions());
  EXPECT_THROW(file.VariableID("U"), NetCDFError);
  EXPECT_THROW(file.GetInt(NetCDFFile::Global, "Sizes"), NetCDFError);
  EXPECT_THROW(file.GetText(NetCDFFile::Global, "Sizes"), NetCDFError);
  EXPECT_THROW(file.Read(T, {{0}, {2}}), NetCDFError);
  EXPECT_THROW(file.Read(T, {{0, 0}, {3, 3}}), NetCDFError);
  EXPECT_THROW(file.Write(T, std::vector<float>(5)), NetCDFError);
}

// The library fills up what such a file lacks with zeros.
TEST_F(NetCDFBinding, ClassicFileThatIsCutOff) {
  const std::string fixed = "netcdf a { dimensions: x = 3 ; variables: short s(x) ; s:unit = \"m\" ; float f(x) ;\n",
                    ends = "data: s = 1, 2, 3 ; f = 4, 5, 6 ; }",
                    grown =
                        "netcdf a { dimensions: t = UNLIMITED ; x = 3 ; variables: float f(t, x) ; short s(t) ;\n"
                        ":title = \"grown\" ; data: f = 1, 2, 3, 4, 5, 6 ; s = 7, 8 ; }";
  for (const std::string kind : {"classic", "64-bit-offset", "64-bit-data"})
    for (const std::string& cdl : {fixed + ends, grown}) {
      ASSERT_TRUE(Ncgen(cdl, folder / "whole.nc", kind));
      const std::string bytes = folder.Read("whole.nc");
      const NetCDFFile whole(folder / "whole.nc", NetCDFFile::ReadOnly);
      EXPECT_EQ(whole.Read(whole.VariableID("f")).back(), 6);
      for (const std::size_t lost : {4, 12, 40, 100})
        EXPECT_THROW(NetCDFFile(folder.Write("cut.nc", bytes.substr(0, bytes.size() - lost)), NetCDFFile::ReadOnly),
                     NetCDFError)
            << kind << " without its last " << lost << " bytes";
    }
}

TEST_F(NetCDFBinding, AProgramEndsWellAfterAFileThatCouldNotGrow) {
  const auto writeBeyondTheLimit = [this] {
    std::signal(SIGXFSZ, SIG_IGN);
    const rlimit limit{2000, 2000};
    setrlimit(RLIMIT_FSIZE, &limit);
    try {
      NetCDFFile file(folder / "large.nc", NetCDFFile::Create);
      file.PutFloats(NetCDFFile::Global, "Many", std::vector<float>(5000));
      file.Close();
    } catch (const NetCDFError&) {
      std::exit(0);
    }
  };
  EXPECT_EXIT(writeBeyondTheLimit(), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace quorvel
