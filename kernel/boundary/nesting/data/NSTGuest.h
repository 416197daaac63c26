#pragma once

#include <string>
#include <vector>

#include "kernel/boundary/nesting/data/NestTimeStep.h"

namespace quorvel {

// The model that the nesting data come from: this one, or a weather model. Files hold the numbers.
enum tDataOrigin : unsigned char { fQuorvel, fWRF, fCosmo };

// Nesting data of a whole period.
class tNSTGuest {
 public:
  // The two kinds of file, see files/. A load adds steps and leaves all in order, each time once; it returns false with
  // the reason in the log. A save puts the data in order, too; it raises std::runtime_error and leaves an older file.
  bool LoadFromFile(const std::string& aFileName);
  void SaveToFile(const std::string& aFileName);
  bool LoadFromNetCDFFile(const std::string& aFileName);
  void SaveToNetCDFFile(const std::string& aFileName);

  DateTime getNestingStartDateTime() const;  // DateTime{} without steps
  DateTime getNestingEndDateTime() const;    // the same
  bool checkIfValidStartEndDate(DateTime simStart, DateTime simEnd) const;

  // By calendar years. Like the model clock the data lose a 29 February, unless they begin on it: then it is the 28th.
  void MoveByYears(int years);

  // Marks the step that begins the interval of that time; before and behind the data, of the nearest interval. True
  // when that is another step than before.
  bool updateActiveNesting(DateTime aDateTime);
  const tNestTimeStep* getCurrentBaseNestTimeStep(DateTime aDateTime);  // marks it; both are null without steps
  const tNestTimeStep* getNextNestTimeStep() const;

  const tSkyValues& GivenSkyValues() const { return fDataOrigin == fQuorvel ? RadiationOfStep : CloudsOfStep; }

  static constexpr const char* CurrentFiletype = "%------------QUORVEL Nesting";
  std::string fFiletype;
  int fVersion = 0, fEncryptionLevel = 0;
  tDataOrigin fDataOrigin = fQuorvel;
  float fdX = 0, fdY = 0;  // m
  int fGridsII = 0, fGridsJJ = 0;
  std::vector<tNestTimeStep> fNestTimeStepList;

 private:
  void TakeDataOrigin(int number);  // an unknown one changes nothing
  void Sort();                      // steps by time, profiles along their borders
  void DropRepeatedSteps();         // of sorted steps; the first one of a time stays
  int LastMarkedStep() const;       // -1: none
};

tNSTGuest& GetNSTGuest();  // as loaded

// A line of the log about nesting data.
void PostNestingError(const std::string& text);
void PostNestingNotice(const std::string& text);

}  // namespace quorvel
