#include <gtest/gtest.h>

#include <random>
#include <set>

#include "common/system/LittleEndian.h"
#include "tests/common/TemporaryFolder.h"
#include "tests/viewer/map2d/support/TestPage.h"
#include "viewer/map2d/layers/Overlays.h"
#include "viewer/map2d/metafile/MetafileDevice.h"
#include "viewer/map2d/metafile/MetafilePicture.h"
#include "viewer/map2d/metafile/MetafileRecords.h"

namespace quorvel {
namespace {

constexpr TColor Green = 0x00FF00, Blue = 0xFF0000;

class Metafile : public testing::TestWithParam<MetafileKind>, protected TestPage {
 protected:
  // Cells, a line, a letter with a hole, a picture and a clipped box; the page's margins stay empty.
  void DrawSample() {
    Canvas& canvas = *layout.mycanvas;
    SetRows(data.Data, {{1, -999, 3}, {0, 5}});
    data.DrawLayer();
    canvas.Pen = {clRed, 20};
    canvas.Line(300, 1500, 900, 1500);
    canvas.Font = {.Height = 400, .Color = Blue, .Bold = true, .Horizontal = AlignX::Centre};
    canvas.TextOut(2000, 300, "O");
    QImage halves(40, 40, QImage::Format_RGB32);
    halves.fill(ToQColor(Blue));
    QPainter(&halves).fillRect(0, 0, 40, 20, ToQColor(Green));
    canvas.StretchDraw({2000, 1200, 2400, 1600}, halves);
    canvas.Painter().setClipRect(300, 300, 100, 100);
    canvas.Mark({200, 200, 400, 400}, Green);
    canvas.Painter().setClipping(false);
    canvas.Mark({700, 300, 100, 100}, Green);
  }

  std::string Sample() {
    MetafileDevice device(GetParam());
    (PageCanvas(layout, device), DrawSample());
    return device.Finish();
  }

  TemporaryFolder folder;
};

TEST_P(Metafile, ShowsWhatWasDrawnInItsPlace) {
  std::vector<QPoint> probes{{600, 1500},  {600, 1530},  {2000, 500}, {1895, 500},
                             {2200, 1250}, {2200, 1550}, {350, 350},  {750, 350}};
  if (GetParam() == MetafileKind::Plain) probes.push_back({500, 500});  // Qt's SVG knows no clips
  for (int i = 0; i < 5; ++i)
    for (int j = 0; j < 3; ++j) probes.push_back(Cell(i, j).center());
  Draw([&] { DrawSample(); });
  const QImage direct = picture;
  ASSERT_EQ(std::tuple(At(1895, 500), At(2000, 500)), std::tuple(Blue, clWhite));

  const auto loaded = LoadMetafile(folder.Write("sample", Sample()));
  Draw([&] { loaded->Draw(layout.mycanvas->Painter(), picture.rect()); });
  for (const QPoint probe : probes)
    EXPECT_EQ(picture.pixel(probe), direct.pixel(probe)) << probe.x() << " " << probe.y();
  EXPECT_NEAR(double(loaded->Size().width()) / loaded->Size().height(), 29.0 / 21, 0.01);
}

TEST_P(Metafile, AsAnOverlayItIsStretchedShiftedAndCutToTheCore) {
  MetafileDevice device(GetParam());
  PageCanvas(layout, device)->Mark({0, 0, MapPageWidth / 2, MapPageHeight}, Green);
  TWMFlayer overlay(layout);
  overlay.AssignWMFFile(folder.Write("plan", device.Finish()));
  overlay.Visible = true;
  overlay.wmf_left = overlay.wmf_top = 300;  // the left half now ends behind column 0,
  overlay.wmf_orgx = 100;                    // and now behind column 1
  Draw([&] { overlay.DrawLayer(); });
  const QRect ink = Ink(picture.rect()), expected = (Cell(0, 0) | Cell(1, 2)).adjusted(2, 2, 0, -2);
  EXPECT_EQ(ink.topLeft(), expected.topLeft());
  EXPECT_NEAR(ink.right(), expected.right(), 1);
  EXPECT_EQ(ink.bottom(), expected.bottom());
}

// White covers it, half a shade lets half of it through, and the rest all.
TEST_P(Metafile, TheMapShowsThroughATransparentPicture) {
  QImage plan(100, 100, QImage::Format_ARGB32);
  plan.fill(Qt::transparent);
  QPainter pen(&plan);
  pen.fillRect(0, 0, 20, 100, Qt::white);
  pen.fillRect(20, 0, 20, 100, ToQColor(clRed));
  pen.fillRect(40, 0, 20, 100, QColor(0, 0, 0, 128));
  pen.end();
  plan.save((folder / "plan.png").c_str());
  TWMFlayer overlay(layout);
  overlay.AssignWMFFile(folder / "plan.png");
  overlay.Visible = true;
  const auto drawMap = [&] {
    layout.mycanvas->Mark({0, 0, MapPageWidth, MapPageHeight}, Green);
    overlay.DrawLayer();
  };
  MetafileDevice device(GetParam());
  (PageCanvas(layout, device), drawMap());
  const auto exported = LoadMetafile(folder.Write("map", device.Finish()));
  Draw([&] { exported->Draw(layout.mycanvas->Painter(), picture.rect()); });
  EXPECT_EQ(std::tuple(InCell(0, 1), InCell(1, 1), InCell(3, 1), InCell(4, 1)),
            std::tuple(clWhite, clRed, Green, Green));
  double shade = 0;
  for (int dy = 0; dy < 20; ++dy)
    for (int dx = 0; dx < 20; ++dx) shade += GreenOf(InCell(2, 1, dx, dy)) / 400.0;
  EXPECT_NEAR(shade, 127, 6);
}

TEST_P(Metafile, ADamagedFileIsRefusedOrShownAndLeavesTheOverlay) {
  const std::string whole = Sample();
  TWMFlayer overlay(layout);
  overlay.AssignWMFFile(folder.Write("good", whole));
  for (const std::size_t length : {std::size_t{0}, std::size_t{30}, whole.size() / 2, whole.size() - 4})
    EXPECT_THROW(overlay.AssignWMFFile(folder.Write("cut", whole.substr(0, length))), std::runtime_error) << length;
  EXPECT_EQ(overlay.WMFName, folder / "good");

  std::mt19937 random;
  QImage small(100, 100, QImage::Format_RGB32);
  QPainter painter(&small);
  for (int round = 0; round < (GetParam() == MetafileKind::Plain ? 500 : 10); ++round) {
    std::string bytes = whole;
    for (int n = 0; n < 3; ++n) bytes[random() % 1500] = static_cast<char>(random());
    try {
      LoadMetafile(folder.Write("scrambled", bytes))->Draw(painter, small.rect());
    } catch (const std::runtime_error& refusal) {
      EXPECT_TRUE(std::string_view(refusal.what()).starts_with("The metafile "));
    }
  }
}

// Drawing programs write lines as paths. An open one has two sides here, a closed one three, as has a polygon.
TEST(EnhancedMetafile, LinesOfPathsAreOpenOrClosedAsTheyWereDrawn) {
  std::string records;
  int count = 1;
  const auto add = [&](int type, std::initializer_list<std::int64_t> values) {
    records += Longs({type, 8 + 4 * std::ssize(values)}) + Longs(values);
    ++count;
  };
  add(38, {1, 0, 4, 0, 0x0000FF});
  add(37, {1});
  for (const int left : {0, 100}) {
    add(59, {});
    add(27, {left + 10, 10});
    add(54, {left + 90, 10});
    add(54, {left + 90, 90});
    if (left > 0) add(61, {});
    add(60, {});
    add(64, {0, 0, 199, 99});
  }
  add(59, {});
  add(3, {210, 10, 290, 90, 3, 210, 10, 290, 10, 290, 90});
  add(43, {310, 10, 390, 90});
  add(42, {320, 20, 380, 80});
  add(27, {405, 5});
  add(54, {405, 95});
  add(60, {});
  add(64, {0, 0, 409, 99});
  add(14, {0, 16, 20});
  const std::string header = Longs({1, 88, 0, 0, 409, 99, 0, 0, 4100, 1000, EnhancedKey, 0x10000}) +
                             Longs({88 + std::ssize(records), count}) + Words({2, 0}) +
                             Longs({0, 0, 0, 410, 100, 41, 10});
  const TemporaryFolder folder;
  const auto loaded = LoadMetafile(folder.Write("kerb.emf", header + records));
  QImage picture(410, 100, QImage::Format_RGB32);
  picture.fill(Qt::white);
  QPainter painter(&picture);
  loaded->Draw(painter, picture.rect());
  const auto at = [&](int x, int y) { return FromRgb(picture.pixel(x, y)); };
  EXPECT_EQ(std::tuple(at(50, 10), at(90, 50), at(50, 50)), std::tuple(clRed, clRed, clWhite));
  EXPECT_EQ(std::tuple(at(150, 10), at(190, 50), at(150, 50)), std::tuple(clRed, clRed, clRed));
  EXPECT_EQ(std::tuple(at(250, 10), at(290, 50), at(250, 50)), std::tuple(clRed, clRed, clRed));
  EXPECT_EQ(std::tuple(at(310, 50), at(320, 50), at(315, 50)), std::tuple(clRed, clRed, clWhite));
  EXPECT_EQ(std::tuple(at(350, 20), at(325, 25), at(405, 50)), std::tuple(clRed, clWhite, clRed));
}

// Records that other programs write and we don't.
TEST(PlainMetafile, PlaysPiesHatchesAndTexts) {
  std::vector<std::uint16_t> words{1, 9, 0x300, 0, 0, 3, 0, 0, 0};
  const auto add = [&](std::uint16_t type, std::initializer_list<std::uint16_t> values) {
    words.insert(words.end(), {static_cast<std::uint16_t>(3 + values.size()), 0, type});
    words.insert(words.end(), values);
  };
  add(0x020C, {100, 300});                         // the window is 300 wide
  add(0x02FC, {0, 0xFF, 0, 0});                    // a red brush
  add(0x02FC, {2, 0, 0xFF, 0});                    // level blue lines
  add(0x02FB, {80, 0, 0, 0, 700, 0, 0, 0, 0, 0});  // a bold font, 80 high
  add(0x012D, {0});
  add(0x081A, {0, 50, 50, 100, 100, 100, 0, 0});  // a pie from 3 o'clock back to 12
  add(0x012D, {1});
  add(0x041B, {100, 200, 0, 100});
  add(0x012D, {2});
  add(0x0209, {0xFF00, 0});  // green texts,
  add(0x012E, {6});          // centred below their point
  add(0x0521, {1, 'I', 10, 250});
  add(0, {});

  const TemporaryFolder folder;
  const auto loaded = LoadMetafile(folder.Write("a", {reinterpret_cast<const char*>(words.data()), 2 * words.size()}));
  QImage picture(300, 100, QImage::Format_RGB32);
  picture.fill(Qt::white);
  QPainter painter(&picture);
  loaded->Draw(painter, picture.rect());
  const auto at = [&](int x, int y) { return FromRgb(picture.pixel(x, y)); };
  EXPECT_EQ(std::tuple(at(70, 30), at(70, 70), at(30, 30)), std::tuple(clRed, clWhite, clWhite));
  EXPECT_EQ(std::tuple(at(250, 50), at(230, 50), at(250, 12)), std::tuple(Green, clWhite, clWhite));
  std::set<TColor> hatch;
  for (int y = 40; y < 56; ++y) hatch.insert(at(150, y));
  EXPECT_EQ(hatch, (std::set{Blue, clWhite}));
}

INSTANTIATE_TEST_SUITE_P(BothKinds, Metafile, testing::Values(MetafileKind::Plain, MetafileKind::Enhanced));

}  // namespace
}  // namespace quorvel
