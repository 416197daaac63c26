#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "common/results/QDXFile.h"
#include "common/text/Strings.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {
namespace {

using testing::ElementsAre;

TEST(QDXFile, WrittenHeaderComesBack) {
  const TemporaryFolder folder;
  TQDXFile written;
  written.filetype = 3;
  written.fileContent = fcFacade;
  written.SimFileState = fsPanicDump;
  written.SpatialDimensions = 3;
  written.GridsI = 2, written.GridsJ = 1, written.GridsK = 3;
  written.sizedx = {1, 2.5f}, written.sizedy = {4}, written.sizedz = {1, 1, 2};
  written.numberVars = 3;
  written.DataPerVariable = 3;
  written.nameVars = {"Objects ( )", "Soot, fine (µg/(m²*s))", "Flags"};
  written.zZeroAtTop = true;
  written.Title = "A title";
  written.simdate = "31.12.2023", written.simtime = "23.59.59";
  written.Georef_x = 350000.5f;
  written.GeorefXY_UTMZone = 32;
  written.WriteFile(folder / "a.QDX");

  TQDXFile read;
  ASSERT_EQ(read.ReadFile(folder / "a.QDX"), 0);
  EXPECT_EQ(read.DataFilename, folder / "a.QDT");
  EXPECT_EQ(read.filetype, 3);
  EXPECT_EQ(read.fileContent, fcFacade);
  EXPECT_EQ(read.SimFileState, fsPanicDump);
  EXPECT_TRUE(read.canBuiltTimeSeries);
  EXPECT_TRUE(read.zZeroAtTop);
  EXPECT_THAT(read.sizedx, ElementsAre(1, 2.5f));
  EXPECT_THAT(read.nameVars, ElementsAre("Objects ", "Soot; fine ", "Flags"));
  EXPECT_THAT(read.UnitVars, ElementsAre(" ", "µg/(m²*s)", ""));
  EXPECT_EQ(read.Title, "A title");
  EXPECT_EQ(read.projectname, "UNKNOWN_PROJECT");
  EXPECT_EQ(read.Georef_x, 350000.5f);
  EXPECT_EQ(read.GeorefXY_UTMZone, 32);
  EXPECT_EQ(read.Sunposition, -999);
  EXPECT_EQ(read.GetVariableStart(2), 6 + 3 * 6);
  EXPECT_EQ(read.GetLayerSize(), 3 * 6);

  // The year counts only in the calendar.
  TQDXFile later = read;
  later.simdate = "01.01.2024", later.simtime = "00:00:00";
  EXPECT_EQ(later.CalendarSeconds() - read.CalendarSeconds(), 1);
  EXPECT_EQ(read.TimeInfo.timevalue, 12 * 2678400 + 31 * 86400 + 86399);
  later.simdate = "UNKNOWN_DATE";
  EXPECT_EQ(later.CalendarSeconds(), std::numeric_limits<std::int64_t>::min());
}

TEST(QDXFile, HeadersWithGaps) {
  const TemporaryFolder folder;
  const auto file = [&](const std::string& type, const std::string& elements) {
    return folder.Write("a.QDX", "<QUORVEL_Datafile>\n<Header>\n<filetype>" + type +
                                     "</filetype>\n<version>101</version>\n</Header>\n" + elements +
                                     "</QUORVEL_Datafile>\n");
  };
  TQDXFile header;
  EXPECT_EQ(header.ReadFile(folder / "a.QDX"), -1);
  EXPECT_EQ(header.ReadFile(file("DATA", "")), -1);
  EXPECT_EQ(header.ReadFile(file("qdx",
                                 "<datadescription>\n<nr_xdata>3</nr_xdata>\n<nr_ydata>1</nr_ydata>\n"
                                 "<spacing_x>1,2</spacing_x>\n<spacing_y>1,2</spacing_y>\n</datadescription>\n"
                                 "<variables>\n<nr_variables>2</nr_variables>\n</variables>\n")),
            0);
  EXPECT_EQ(header.GridsI, 2);
  EXPECT_THAT(header.sizedy, ElementsAre(1));
  EXPECT_THAT(header.nameVars, ElementsAre("VAR"));
  EXPECT_EQ(header.simdate, "UNKNOWN_DATE");
  EXPECT_EQ(header.GeorefXY_UTMZone, -1);
}

TEST(QDXFile, OldTextHeader) {
  const TemporaryFolder folder;
  const std::string text =
      "F_3D+2\nA title\n2\n3\n1\n2\nObjects ( )\nWind Speed (m/s)\nskipped\n1\n2\n30\n20\n10\n5\n"
      "%georef\n100.5\n200\n%LOCATION\nKöln\n%ROTATION\n12\n%SUNPOSITION\n90\n%WINDINFLOW\n270\n";
  TQDXFile header;
  EXPECT_EQ(header.ImportQDIFile(""), -1);
  EXPECT_EQ(header.ImportQDIFile(folder / "missing.QDI"), -2);
  ASSERT_EQ(header.ImportQDIFile(folder.Write("Park_AT_12.30.05_09.07.2014.QDI", text)), 0);
  EXPECT_EQ(header.filetype, 2);
  EXPECT_EQ(header.fileversion, 2);
  EXPECT_EQ(header.fileContent, fcAtmosphere);
  EXPECT_EQ(header.Title, "A title");
  EXPECT_EQ(header.SimBaseID, "Park_AT_");
  EXPECT_EQ(header.simdate + " " + header.simtime, "09.07.2014 12:30:05");
  EXPECT_EQ(header.TimeInfo.timevalue, 7 * 2592000 + 9 * 86400 + 12 * 3600 + 30 * 60 + 5);
  EXPECT_THAT(header.nameVars, ElementsAre("Objects ", "Wind Speed "));
  EXPECT_THAT(header.sizedx, ElementsAre(1, 2));
  EXPECT_THAT(header.sizedy, ElementsAre(10, 20, 30));
  EXPECT_THAT(header.sizedz, ElementsAre(5));
  EXPECT_EQ(header.Georef_x, 100.5f);
  EXPECT_EQ(header.Locationname, "Köln");
  EXPECT_EQ(header.WindInflow, 270);

  // Without a valid date; without the first section the marker of the second is taken for it.
  const std::string cut = ReplaceAll(text, "%georef\n100.5\n200\n", "");
  ASSERT_EQ(header.ImportQDIFile(folder.Write("x_BLDG_StaticData_12.30.00_31.02.2014.QDI", cut)), 0);
  EXPECT_EQ(header.simdate + " " + header.simtime, "23.06.2015 23:00:00");
  EXPECT_EQ(header.fileContent, fcFacadeStatic);
  EXPECT_EQ(header.Locationname, "");
}

}  // namespace
}  // namespace quorvel
