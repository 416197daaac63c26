#include <QTest>
#include <numeric>

#include "databasemanager/editors/ItemEditors.h"
#include "tests/databasemanager/support/Installed.h"
#include "tests/windows/support/Controls.h"
#include "tests/windows/support/ScriptedUser.h"

namespace quorvel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using enum TrafficToolbox::Vehicle;

class Traffic : public Installed {
 protected:
  Traffic() { toolbox.Open(road); }

  tSource& road = Add<tSource>(qvSources, "0ROAD1");
  TrafficToolbox toolbox;
};

TEST_F(Traffic, TheDayIsSpreadOverItsHours) {
  EXPECT_EQ(toolbox.HourlyTraffic()[0], 33);
  EXPECT_EQ(toolbox.HourlyTraffic()[16], 569);
  for (const auto& [street, daily, hour, vehicles] :
       {std::tuple{1, "200", 2, 0}, {1, "600", 2, 2}, {2, "1000.9", 0, 5}}) {
    toolbox.StreetType = street;
    toolbox.DTV = daily;
    toolbox.UpdateDistribution();
    EXPECT_EQ(toolbox.HourlyTraffic()[hour], vehicles);
  }
  toolbox.DTV = "10000";
  for (toolbox.StreetType = 0; toolbox.StreetType < 3; ++toolbox.StreetType) {
    toolbox.UpdateDistribution();
    EXPECT_EQ(std::accumulate(toolbox.HourlyTraffic().begin(), toolbox.HourlyTraffic().end(), 0), 10000);
  }
}

TEST_F(Traffic, TheLanesTogetherEmitWhatTheVehiclesDo) {
  toolbox.DTV = "10000";
  toolbox.NO2Fraction = 0.2;
  toolbox.GenerateNO();
  toolbox.GeneratePMFraction();
  toolbox.Profile[5][0] = toolbox.Profile[5][3] = "7";
  toolbox.Calculate();
  toolbox.Store(road);
  std::array<double, 6> gramsPerKm{};  // in a day
  for (const auto& hour : road.DataRec().emission)
    for (int slot = 0; slot < 6; ++slot) gramsPerKm[slot] += hour[slot] * 3600 * 2 * 1e-3;
  const double nox = 10000 * (0.88 * 0.352 + 0.05 * 0.608 + 0.025 * 0.719 + 0.03 * 2.73 + 0.01 * 2.862 + 0.005 * 0.162);
  const double pm10 = 10000 * (0.88 * 0.004 + 0.05 * 0.021 + 0.025 * 0.01 + 0.03 * 0.018 + 0.01 * 0.052);
  EXPECT_THAT(gramsPerKm,
              testing::Pointwise(testing::DoubleNear(0.01), {7 * 7.2, 0.8 * nox, 0.2 * nox, 0.0, pm10, pm10 / 2}));
}

TEST_F(Traffic, AnErrorStopsTheCalculation) {
  const struct {
    std::string TrafficToolbox::*field;
    const char *text, *bus, *message;
  } cases[] = {
      {&TrafficToolbox::DTV, "0.9", "3", "Invalid traffic value DTV!"},
      {&TrafficToolbox::DTV, "12,000", "3", "Invalid traffic value DTV!"},
      {&TrafficToolbox::DTV, "12.000", "3", "Invalid traffic value DTV!"},
      {&TrafficToolbox::Lanes, "0", "3", "The number of lanes must be larger than 0!"},
      {&TrafficToolbox::Lanes, "1", "91.1", "The traffic composition adds up to more than 100% in Vehicle Categories"},
      {&TrafficToolbox::Lanes, "1", "91", nullptr}};
  for (const auto& c : cases) {
    ScriptedUser user;
    TrafficToolbox fresh;
    fresh.Open(road);
    const auto before = fresh.Profile;
    fresh.*c.field = c.text;
    fresh.Shares[Bus] = c.bus;
    fresh.Calculate();
    EXPECT_EQ(fresh.Profile == before, c.message != nullptr);
    EXPECT_EQ(user.Seen, c.message ? std::vector<std::string>{c.message} : std::vector<std::string>{});
  }
}

TEST_F(Traffic, AShareMayHaveADecimalComma) {
  toolbox.Shares[HDV] = "2,75";
  toolbox.CopyTrafficToRemark();
  EXPECT_THAT(toolbox.Remark, HasSubstr("@CARS=87.75 @LDV=5 @HDV=2.75 "));
}

TEST_F(Traffic, TheRemarkBringsBackTheLatestTraffic) {
  toolbox.Remark = "North, by day\n\"quoted, too\"";
  toolbox.CopyTrafficToRemark();
  toolbox.DTV = " 900 ";
  toolbox.Lanes = "4";
  toolbox.Shares = {"", "0", "0", "100", "0", "0"};
  toolbox.CopyTrafficToRemark();
  toolbox.Store(road);
  database.SaveData();
  database.LoadData();

  TrafficToolbox later;
  later.Open(static_cast<tSource&>(*Kind(qvSources).ItemOfID("0ROAD1")));
  EXPECT_EQ(later.DTV + " " + later.Lanes, "900 4");
  EXPECT_THAT(later.Shares, ElementsAre("0.00", "0.000", "0.000", "100.000", "0.000", "0.000"));
  EXPECT_EQ(later.Remark,
            "North\n by day\n\"quoted, too\"\n"
            "@DTV=8000 @LANES=2 @CARS=88.00 @LDV=5 @HDV=2.5 @MC=0.5 @BUS=3 @COACH=1 \n"
            "@DTV=900 @LANES=4 @CARS=0.00 @LDV=0 @HDV=0 @MC=0 @BUS=100 @COACH=0");
}

TEST_F(Traffic, TheProfileIsExportedByExtension) {
  road.SetDescription("Main St. 2");
  ScriptedUser user({root / "road.csv", root / "road.pdf"});
  toolbox.Export(road);
  toolbox.Export(road);
  EXPECT_EQ(user.LastPrompt.start, "Emission Main St.xls");
  EXPECT_THAT(root.Read("road.csv"), HasSubstr("23-24,0.000000"));
  EXPECT_THAT(user.Seen.back(), HasSubstr("Nothing was written"));
}

TEST_F(Traffic, OnlyOKChangesTheSourceButTheFactorsStay) {
  road.Color();
  road.Changed = false;
  InNextDialog(
      [] {
        Click("btCalculate");
        Control<QTableWidget>("gridFactors").item(1, 1)->setText("3.6");  // PM10 of cars
      },
      QDialogButtonBox::Cancel);
  EditTraffic(database, road, toolbox);
  EXPECT_FALSE(road.Changed);
  EXPECT_EQ(road.DataRec().emission[0][4], 0);

  InNextDialog(
      [] {
        Type(Control<QLineEdit>("edLanes"), "1");
        QTest::keyClick(&Control<QLineEdit>("edLanes"), Qt::Key_Return);
        EXPECT_FALSE(Control<QLineEdit>("edLanes").window()->isHidden());
        for (const char* share : {"edLDV", "edHDV", "edBus", "edCoach", "edMC"}) Type(Control<QLineEdit>(share), "0");
        Click("btCalculate");
      },
      QDialogButtonBox::Ok);
  EditTraffic(database, road, toolbox);
  EXPECT_TRUE(road.Changed);
  EXPECT_FLOAT_EQ(road.DataRec().emission[0][4], 33);
}

}  // namespace
}  // namespace quorvel
