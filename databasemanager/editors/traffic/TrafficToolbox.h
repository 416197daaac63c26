#pragma once

#include <array>
#include <string>

#include "databasemanager/items/kinds/Sources.h"

namespace quorvel {

// Turns the traffic count of a street into the hourly emissions of a line source. It holds the texts of the toolbox's
// fields and tables, and lives as long as the program: the mix of vehicles and their factors stay from one source to
// the next. What is wrong with a field is told to the user.
class TrafficToolbox {
 public:
  enum Vehicle { PC, LDV, HDV, Bus, Coach, MC, Vehicles };
  enum Species { UserSpecies, PM10, PM25, NOx, NO, NO2, SpeciesCount };  // of the factors
  static constexpr int Hours = 24;
  static constexpr int Columns = 6;  // of the profile: the first slots of a source
  static constexpr std::array StreetTypes{"Inner-Urban Road", "Road at Urban Fringe", "Suburban Road"};
  static constexpr std::array ColumnHeads{"User", "NO", "NO2", "Ozone", "PM10 coarse", "PM2.5 fine"};

  TrafficToolbox();

  // What the user enters.
  int StreetType = 0;
  std::string DTV, Lanes;                                               // vehicles in 24 hours; lanes that share them
  std::array<std::string, Vehicles> Shares;                             // %; that of cars is derived
  std::array<std::array<std::string, Vehicles>, SpeciesCount> Factors;  // g/km for one vehicle
  std::array<std::array<std::string, Columns>, Hours> Profile;          // µg/(m s) for one lane
  std::array<bool, Columns> Calculated{};                               // the columns that a calculation fills
  std::string Remark;                                                   // lines with "\n" between them
  double NO2Fraction = 0.5, PM25Fraction = 0.5;

  // What follows from it.
  const std::array<int, Hours>& HourlyTraffic() const { return traffic_; }
  const std::array<float, Vehicles>& Mix() const { return mix_; }  // %
  bool MixIsValid() const { return Shares[PC] != "???"; }
  static std::string HourLabel(int hour);  // "0-1"

  void Open(const tSource& source);
  bool UpdateDistribution();
  bool UpdateComposition();
  void Calculate();  // after an error the profile stays as it was
  void GenerateNO();
  void GeneratePMFraction();
  void CopyTrafficToRemark();
  void Export(const tSource& source) const;
  // Profile and remark. Raises std::invalid_argument, and changes nothing, when a cell holds no number.
  void Store(tSource& source) const;

 private:
  void ReadTrafficFromRemark(const std::string& remark);
  float Factor(Species species, int vehicle) const;
  void Derive(Species species, double fraction, Species from);

  std::array<int, Hours> traffic_{};
  std::array<float, Vehicles> mix_{};
};

}  // namespace quorvel
