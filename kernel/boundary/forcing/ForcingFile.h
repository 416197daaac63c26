#pragma once

#include <string>
#include <vector>

#include "kernel/boundary/forcing/ForcingStep.h"

namespace quorvel {

class tMetDataSource;
class tNSTGuest;

// The steps that cover a period, as indices.
struct tStartEndIdx {
  bool allValid = false;
  int startIdx = -1, endIdx = -1;
};

// A series of meteorological states. Its steps have ascending times, each one once, in the year of the model clock;
// the year that a file gives doesn't count.
class tFOFile {
 public:
  // Adds the steps of a file. False when it is missing, unreadable or without a valid check digit.
  bool LoadFromFile(const std::string& path);
  void SaveToFile(const std::string& path) const;

  // From and to a series of values near the ground; see weather/ForcingConversion.cpp. The first adds to the steps:
  // where two have the same time the better source wins, and of equals the new one. The second takes those with data.
  void LoadFromMetDataSource(const tMetDataSource& aMetDataSource);
  tMetDataSource ExportToMetDataSource() const;

  // An empty year with the means of all borders of nesting data, half-hourly and on their own dates; see
  // nesting/ForcingFromNesting.cpp. False, and nothing changes, unless they begin with a profile of three levels.
  bool LoadFromNesting(const tNSTGuest& aNSTGuest);

  // The steps at the start and at the end of a period. An end without data takes those of the step before it.
  tStartEndIdx checkIfValidData(DateTime start, DateTime end);
  DateTime getForcingStartDateTime() const;  // DateTime{} without steps
  DateTime getForcingEndDateTime() const;    // the same
  int getTimeStepLength(int step) const;     // whole minutes from a step to the next one

  // Lowers winds at the top that exceed the maximum, and the levels below with the log law. True when any step changed.
  bool LimitWindSpeed2500(double z_0, double maxWind);
  void reCalcUV_Model(double rotation);  // turns the wind into the frame of a grid that is rotated by some degrees
  void add2ndYear();                     // repeats all steps one year later, for a run across New Year
  void FillYearNoData();                 // adds every half hour of the clock's year, without data, behind the others
  void ClearFOFile();

  static constexpr const char* CurrentFiletype = "FULL FORCING FOR QUORVEL V3";
  std::string fFiletype = CurrentFiletype;
  int fEncryptionLevel = 0;
  SkyValues fForceRadOrClouds = SkyValues::Radiation;  // what an export carries
  std::vector<tImpulse> fTimesteps;

 private:
  int CalcCheckSum() const;
  void sortYear();
  void MergeSteps(std::vector<tImpulse> steps);
};

}  // namespace quorvel
