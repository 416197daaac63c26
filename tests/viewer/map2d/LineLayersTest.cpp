#include <gmock/gmock.h>

#include "tests/viewer/map2d/support/TestPage.h"
#include "viewer/map2d/layers/ContourLayer.h"
#include "viewer/map2d/layers/Isolines.h"
#include "viewer/map2d/layers/ParticleLayer.h"
#include "viewer/map2d/layers/SymbolLayer.h"

namespace quorvel {
namespace {

class Layers : public testing::Test, protected TestPage {
 protected:
  Layers() {
    vectors.Visible = symbols.Visible = true;
    vectors.AssignedDatalayer = particles.assignedDatalayer = &data;
    contours.assignedSpeciallayer = particles.assignedSpeciallayer = &special;
    contours.labels.show = false;
    particles.assignedVectorlayer = &vectors;
    particles.NrParticles = 1;
    particles.particleRandomRange = 0;
  }

  // Around the centre of a cell.
  QRect InkAround(int i, int j) const { return Ink(Cell(i, j)).translated(-layout._xc[i], -layout._yc[j]); }
  QRect Core() const { return Cell(0, 0) | Cell(4, 2); }

  TVectorlayer vectors{layout};
  TContourLayer contours{layout};
  TSymbollayer symbols{layout};
  TParticlelayer particles{layout};
};

TEST_F(Layers, ArrowsPointUpForPositiveVAndCarryTheirHeadsBehindTheTip) {
  vectors.Legend.scaling = 0;  // the default: 5 units for each 1
  vectors.Data(0, 0) = 6;
  vectors.Data2(3, 1) = 8;
  for (const bool originAtTop : {false, true}) {
    layout.OriginAtTop = originAtTop;
    Draw([&] { vectors.DrawLayer(); });
    EXPECT_NEAR(InkAround(0, 0).right(), 30, 1);
    EXPECT_NEAR(InkAround(3, 1).top(), -40, 2);
    EXPECT_NEAR(InkAround(3, 1).width(), 9, 2);
    EXPECT_TRUE(Ink(Cell(1, 1)).isEmpty());
  }
}

TEST_F(Layers, RandomArrowsStayInThePlotAreaAndTakeTheDatasColours) {
  vectors.Data.Fill(1);
  vectors.Legend.useRandomVectors = vectors.Legend.UseDatacolors = vectors.Legend.FillVectorHeads = true;
  vectors.Legend.NrRandomVectors = 60'000;
  data.Data(3, 1) = 5;
  layout.SetDisplayArea(3, 1, 3, 1);
  Draw([&] { vectors.DrawLayer(); });
  EXPECT_TRUE(Cell(3, 1).adjusted(-6, -6, 7, 6).contains(Ink(Core())));
  EXPECT_EQ(InCell(3, 1), Entry(19));
}

TEST_F(Layers, LevelsEndAboveTheRangeAndHitZero) {
  TContourLayerLegend& legend = contours.legend;
  EXPECT_EQ(legend.Levels().size(), 12u);
  legend.DisplayMinValue = -1;
  EXPECT_EQ(legend.Levels()[10], 0);
  legend.DisplayMaxValue = 1e30f;
  EXPECT_EQ(legend.Levels().size(), 249u);
  legend.DisplayMaxValue = -5;
  EXPECT_TRUE(legend.Levels().empty());
}

TEST(Isolines, OfAConeAreClosedCircles) {
  NodeGrid grid{{41, 31}, {}, {}};
  for (int i = 0; i < 41; ++i) grid.x.push_back(1000 * i);
  for (int j = 0; j < 31; ++j) grid.y.push_back(1000 * j);
  for (int i = 0; i < 41; ++i)
    for (int j = 0; j < 31; ++j) grid.values(i, j) = std::hypot(i - 22, j - 14);
  for (const std::vector<double>& levels : {std::vector{5.0, 9.5}, {9.5, 5.0}}) {
    std::vector<QLineF> pieces;
    TraceIsolines(grid, levels, [&](const IsolinePiece& piece) {
      EXPECT_NEAR(QLineF(piece.line.p1(), {22'000, 14'000}).length() / 1000, levels[piece.level], 0.05);
      pieces.push_back(piece.line.toLine());
    });
    const auto lines = JoinPieces(pieces);
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_TRUE(lines[0].isClosed() && lines[1].isClosed());
  }
}

TEST_F(Layers, IsolinesReachTheBorderAndNegativeOnesAreDashed) {
  SetRows(contours.Data, {{-2, -1, 0, 1, 2}, {-2, -1, 0, 1, 2}, {-2, -1, 0, 1, 2}});
  contours.legend.DisplayMinValue = -1.5;
  contours.legend.LineInterval = 3;
  contours.labels.labelfreq = 0;
  Draw([&] { contours.DrawLayer(); });
  const auto inkAlong = [&](int x) {
    int rows = 0;
    for (int y = Core().top(); y <= Core().bottom(); ++y) rows += !Ink({x - 1, y, 3, 1}).isEmpty();
    return rows;
  };
  EXPECT_EQ(inkAlong(layout._xup[4]), 300);
  EXPECT_NEAR(inkAlong(layout._xup[1]), 210, 25);
  EXPECT_EQ(inkAlong(layout._xup[2]), 0);

  contours.labels.show = true;
  Draw([&] { contours.DrawLayer(); });
  EXPECT_GT(inkAlong(layout._xup[4] - 8), 30) << "a label along the line";
}

TEST_F(Layers, IgnoredCellsBringNoLinesAlsoInTheFirstColumn) {
  contours.Data.Fill(0.55f);
  for (const auto& [i, j] : {std::pair{0, 1}, {1, 1}, {3, 0}}) {
    contours.Data(i, j) = 0;
    special.Data(i, j) = 1;
  }
  Draw([&] { contours.DrawLayer(); });
  EXPECT_TRUE(Ink(Core()).isEmpty());
  contours.IgnoreSpecials = false;
  Draw([&] { contours.DrawLayer(); });
  EXPECT_FALSE(Ink(Core()).isEmpty());
}

TEST_F(Layers, NoIsolineIsCarriedThroughABuilding) {
  SetRows(contours.Data, {{0.95, 0, 0, 0.05, 0.05}, {0.95, 0, 0, 0.05, 0.05}, {0.95, 0, 0, 0.05, 0.05}});
  SetRows(special.Data, {{0, 1, 1}, {0, 1, 1}, {0, 1, 1}});
  Draw([&] { contours.DrawLayer(); });
  EXPECT_TRUE(Ink(Core()).isEmpty());
}

TEST_F(Layers, CellsWithoutAValueGetNeitherIsolinesNorArrows) {
  contours.Data.Fill(0.55f);
  contours.Data(2, 1) = vectors.Data(2, 1) = vectors.Data2(3, 1) = -999;
  vectors.Visible = true;
  Draw([&] { contours.DrawLayer(), vectors.DrawLayer(); });
  EXPECT_TRUE(Ink(Core()).isEmpty());
  contours.FindMinMax();
  EXPECT_EQ(contours.MinValue, 0.55f);
}

TEST_F(Layers, SymbolsFillClockwiseFromTwelve) {
  SetRows(symbols.Data, {{25, 0.5, 150, -999}});
  for (const auto& [option, exceeding] : {std::pair{1, clBlack}, {2, clRed}, {3, clWhite}}) {
    symbols.legend.drawoptionexceeing = option;
    Draw([&] { symbols.DrawLayer(); });
    EXPECT_EQ(InCell(2, 0, -20, -5), exceeding);
  }
  EXPECT_EQ(std::tuple(InCell(0, 0, 15, -15), InCell(0, 0, 15, 15), InCell(0, 0, -15, -15)),
            std::tuple(clBlack, clWhite, clWhite));
  EXPECT_TRUE(Ink(Cell(1, 0).adjusted(30, 30, -30, -30)).isEmpty());
  EXPECT_NEAR(InkAround(1, 0).width(), 82, 2);
  EXPECT_TRUE(Ink(Cell(3, 0)).isEmpty());

  symbols.legend.Visible = true;
  symbols.legend.numbersymbols = 1;
  Draw([&] { symbols.legend.Plot(false); });
  EXPECT_EQ(At(45, 100), clBlack) << "the only symbol of a legend is full";
}

TEST_F(Layers, AParticleDriftsUpForPositiveVAndRestartsOrDiesOutside) {
  vectors.Data.Fill(1);
  vectors.Data2.Fill(-1);
  TParticle2D& particle = particles.Particle[1] = {0.5, 0.5, 0, 0, true};
  layout.OriginAtTop = true;
  particles.particlesize = 3;
  Draw([&] { particles.AnimateParticles(); });
  EXPECT_EQ(InCell(1, 1), clRed) << "a flow of (1, -1) is not calm";

  particles.ParticleInlet = TParticlelayer::FromSpecialCells;
  special.Data(2, 0) = 8;
  particle.x = 9;
  Draw([&] { particles.AnimateParticles(); });
  EXPECT_EQ(std::tuple(particle.gridX, particle.gridY, particle.x, particle.y), std::tuple(2, 0, 4, 2));

  particles.ParticleReplaceFinished = false;
  particle.y = -1;
  Draw([&] { particles.AnimateParticles(); });
  EXPECT_FALSE(particle.alive);
}

TEST_F(Layers, TrajectoriesCrossTheMapFromTheirInlet) {
  vectors.Data.Fill(0.1f);
  particles.ShowTrajectory = true;
  particles.ParticleInlet = TParticlelayer::FromLeft;
  particles.NrParticles = 1'000'000;
  particles.ParticleAnimationLoops = 20;
  particles.particleRandomRange = 40;
  Draw([&] { particles.DrawTrajectoryLayer(); });
  EXPECT_NEAR(Ink(Core()).left() - Core().left(), 6, 2);
  EXPECT_THAT(Ink(Core()).right() - Core().left(), testing::AllOf(testing::Gt(215), testing::Lt(280)));
}

TEST_F(Layers, TrajectoriesEndAtTheEdgeOfTheMap) {
  vectors.Data.Fill(0.9f);
  particles.ShowTrajectory = true;
  particles.NrParticles = 20;
  Draw([&] { particles.DrawTrajectoryLayer(); });
  EXPECT_FALSE(Ink(Core()).isEmpty());
  EXPECT_LE(Ink(picture.rect()).right(), Core().right() + 3);
}

// Each of these would take minutes as it stands.
TEST_F(Layers, ExcessiveWidthsAndSizesAreBounded) {
  Draw([&] {
    layout.mycanvas->Pen = {clRed, 100'000, LineStyle::Dash};
    layout.mycanvas->Line(500, 1000, 2500, 1000);
  });
  EXPECT_NEAR(Ink(picture.rect()).height(), 200, 2);

  vectors.Data.Fill(0.001f);
  particles.ShowTrajectory = true;
  particles.NrParticles = 1000;
  particles.particlesize = 2000;
  particles.ParticleAnimationLoops = 10'000;
  Draw([&] { particles.DrawTrajectoryLayer(); });
  EXPECT_FALSE(Ink(Core()).isEmpty());
}

}  // namespace
}  // namespace quorvel
