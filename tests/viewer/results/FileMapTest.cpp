#include <QtTest/QTest>

#include "tests/viewer/results/support/ViewerTest.h"
#include "tests/windows/support/Controls.h"
#include "viewer/results/filemap/DatafilemapGraphics.h"

namespace quorvel {
namespace {

// Files that are named by their times, "dd.mm.yyyy hh.mm".
Tdatafilemap MapOf(const std::vector<std::string>& times) {
  TQDXFileSeries series;
  series.Valid = true;
  for (const std::string& time : times) {
    TQDXFile& header = series.QDXFiles.emplace_back();
    header.InfoFilename = time;
    header.simdate = time.substr(0, 10);
    header.simtime = time.substr(11) + ".00";
  }
  Tdatafilemap map;
  map.InterpretQDXFileSeries(series);
  return map;
}

using FileMap = ViewerTest;

TEST_F(FileMap, PutsEveryFileIntoItsNearestSlot) {
  const struct {
    std::vector<std::string> times;
    int days;
    TtimeSlice slice;
    int file;
  } cases[] = {{{"01.07.2025 10.58"}, 1, {0, 11, 0}, 0},
               {{"28.02.2024 10.00", "29.02.2024 10.00", "01.03.2024 10.00"}, 3, {2, 10, 0}, 2},
               {{"31.12.2025 23.59", "01.01.2026 01.00"}, 2, {1, 0, 0}, 0},
               {{"31.12.2025 23.59"}, 1, {0, 23, 5}, 0},
               {{"31.12.2025 23.50", "31.12.2025 23.59"}, 1, {0, 23, 5}, 0},
               {{"01.07.2025 10.00", "31.07.2025 10.00", "01.08.2025 10.00"}, 31, {30, 10, 0}, 1},
               {{"no date at all", "01.07.2025 10.00"}, 1, {0, 10, 0}, 1},
               {{}, -1, {0, 0, 0}, -1}};
  for (const auto& [times, days, slice, file] : cases) {
    const Tdatafilemap map = MapOf(times);
    EXPECT_EQ(map.nrDays, days) << testing::PrintToString(times);
    EXPECT_EQ(map.GetBacklinkbyTimeID(slice), file) << testing::PrintToString(times);
  }
}

TEST_F(FileMap, DrawsAndOffersFilesBesideTheRaster) {
  Tdatafilemap map = MapOf({"01.07.2025 07.00", "01.07.2025 09.00"});
  TDatafilemapGraphics graphics(map);
  QLabel label;
  graphics.Selectionlabel = &label;
  const QPoint seven = graphics.BoxOf({0, 7, 0}, 120).center();
  EXPECT_EQ(graphics.grab().toImage().pixelColor(seven), QColor(128, 128, 255));
  QTest::mouseClick(&graphics, Qt::LeftButton, {}, seven);
  EXPECT_EQ(label.text(), "01.07.2025 07.00");

  map = MapOf({});
  EXPECT_FALSE(graphics.SliceAt(seven).Exists());
}

TEST_F(FileMap, SetsATimeSeriesByItsMenu) {
  Tdatafilemap map = MapOf({"01.07.2025 10.00", "01.07.2025 11.00", "01.07.2025 12.00"});
  map.AllowSelectTimeSeries = true;
  TDatafilemapGraphics graphics(map);
  const auto click = [&](Qt::MouseButton button, int hour) {
    QTest::mouseClick(&graphics, button, {}, graphics.BoxOf({0, hour, 0}, 60).center());
    Control<QMenu>(graphics, "mnPopUp").close();
  };
  QAction &start = Control<QAction>(graphics, "mn_SetSeriesStart"),
          &end = Control<QAction>(graphics, "mn_SetSeriesEnd");

  click(Qt::RightButton, 3);
  EXPECT_FALSE(start.isEnabled());
  click(Qt::RightButton, 11);
  EXPECT_EQ(start.text(), "Set Time Series Start to 11:00 - 01.07.2025");
  start.trigger();
  click(Qt::RightButton, 10);
  EXPECT_FALSE(end.isEnabled()) << "before the start";
  click(Qt::RightButton, 12);
  end.trigger();
  EXPECT_EQ(map.GetIndexEndSelection() - map.GetIndexStartSelection(), 60);
  Control<QAction>(graphics, "mn_SetSeriesMax").trigger();
  EXPECT_EQ(map.GetFilenameStartSelection(), "01.07.2025 10.00");
  click(Qt::LeftButton, 11);
  EXPECT_FALSE(map.hasTimeFrame());
  EXPECT_EQ(map.CountSelections(), 1);
}

}  // namespace
}  // namespace quorvel
