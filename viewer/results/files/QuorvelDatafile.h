#pragma once

#include <array>
#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"
#include "common/system/Field.h"
#include "viewer/base/MissingValue.h"

namespace quorvel {

// The values of one variable. Layer 0 is the lowest, whichever the file begins with.
struct TDataSelection {
  std::vector<float> Data;  // in the order of the files: the values of a cell, then i, j and k
  int SizeI = 0, SizeJ = 0, SizeK = 0, PerCell = 1;
  std::string VarName, VarUnit;
  std::string SourceFile;

  const float* Cell(int i, int j, int k) const { return &Data[PerCell * (i + SizeI * (j + std::size_t(SizeJ) * k))]; }
  float operator()(int i, int j, int k) const { return *Cell(i, j, k); }
};

struct TPointDataSelection {
  std::vector<float> Value;  // of every variable
};

// Reads the data file of a result. What fails is told to the user, and the reading routine returns false.
class TQuorvelDatafile {
 public:
  TQDXFile associatedQDXFile;
  bool optConvertTempToC = false;
  bool optConvertTempToF = false;
  bool failureTold = false;  // further ones are not, until the next piece of work resets this
  bool HasTerrain = false;
  Field2<int> DEMoffset;  // layers up to and including the highest cell of terrain, if there is any
  TDataSelection Dataselection;
  TPointDataSelection PointDataSelection;
  TDataSelection ObjectData;  // object codes, in the layer order of the file

  bool IsLoaded() const { return !associatedQDXFile.DataFilename.empty(); }
  // The pair has been written anew since GetDEMDelta, so that the header must be read again.
  bool HasChanged() const;
  // The data file is there, holds a variable and is no larger than its header says.
  bool FitsItsHeader();

  // Variable v, counted from 1, into Dataselection. Below 1 nothing happens.
  bool GetDataValues(int v);
  // The object codes that stand at the start of a facade file, into ObjectData.
  bool GetFacadeObjects();

  // Every variable at one cell of the file. What can't be read, and a cell outside the grid, is MissingValue.
  bool GetDataPointValues(int i, int j, int k);
  bool GetDataPointValuesFacades(int i, int j, int k, int direction);  // 0 x wall, 1 y wall, 2 roof

  // Fills ObjectData, DEMoffset and HasTerrain. Without readable object codes the ground is flat, and nothing is told.
  void GetDEMDelta();
  // The level of a column at which a cut that follows the terrain shows it: above the terrain, and nearest to the
  // height that the cut's own level has over level ground. GridsK where that is above the grid.
  int LevelOverTerrain(int i, int j, int cutLevel) const;

 private:
  bool ReadPoint(int i, int j, int k, int component);
  bool Fail(const std::string& message);
  bool ReportUnreadable();
  bool ReportForeign();

  std::array<std::filesystem::file_time_type, 2> written_;  // header and data file, when GetDEMDelta read them
};

// The name of variable v, counted from 1, with its unit in brackets, as a header writes it.
std::string NameWithUnit(const TQDXFile& header, int v);
// The number of the last variable in which that holds one of the words in any letter case; 0 without one.
int LastVariableNamed(const TQDXFile& header, const std::vector<std::string>& words);

}  // namespace quorvel
