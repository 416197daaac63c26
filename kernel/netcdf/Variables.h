#pragma once

#include <string>
#include <vector>

#include "kernel/netcdf/NetCDFFile.h"
#include "kernel/netcdf/VariableIndex.h"

namespace quorvel {

// The variables that result files and nesting files describe in the same way.

// A unit with the range that is valid for it.
struct tUnit {
  const char* text;
  float validMin, validMax;
};

// A variable of data. -999 marks its missing values.
struct tVariable {
  // With range, fill value, long name and unit. The range of integers is 0 to 15000, whatever their unit.
  void Define(NetCDFFile& file, const std::vector<int>& dimensions, const std::vector<std::size_t>& chunks);

  tVarIdx fVarIdx;
  std::string fName, fLongName;
  tUnit fUnits;
  NetCDFType fNC_Type = NetCDFType::Float;
  int fID = -1;  // in the file; set by Define
};

// A coordinate variable, which has the name of its dimension.
struct tAxis {
  std::string name, longName, standardName, units, axis;  // an empty standard name is left out
};
int DefineAxis(NetCDFFile& file, const tAxis& axis, int dimension);

void DefineGridAxes(NetCDFFile& file, int i, int j, int k);  // those of the cells, by the IDs of their dimensions

// The scalar that describes a zone of UTM. A grid that lies on the map also tells its rotation and the zone's code.
inline constexpr const char* GridMappingName = "transverse_mercator";
struct tGridMapping {
  int zone;
  bool south = false;
  bool onTheMap = false;
  float eastToX = 0;  // degrees, counter-clockwise
};
void DefineGridMapping(NetCDFFile& file, const tGridMapping& mapping);

}  // namespace quorvel
