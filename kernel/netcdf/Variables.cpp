#include "kernel/netcdf/Variables.h"

#include "kernel/model/Constants.h"
#include "kernel/netcdf/Projection.h"

namespace quorvel {

void tVariable::Define(NetCDFFile& file, const std::vector<int>& dimensions, const std::vector<std::size_t>& chunks) {
  fID = file.DefineVariable(fName, fNC_Type, dimensions, chunks);
  if (fNC_Type == NetCDFType::Int) {
    file.PutInt(fID, "valid_min", 0);
    file.PutInt(fID, "valid_max", 15000);
    file.PutInt(fID, "_FillValue", Missing);
  } else {
    file.PutFloat(fID, "valid_min", fUnits.validMin);
    file.PutFloat(fID, "valid_max", fUnits.validMax);
    file.PutFloat(fID, "_FillValue", Missing);
  }
  file.PutText(fID, "long_name", fLongName);
  file.PutText(fID, "units", fUnits.text);
}

int DefineAxis(NetCDFFile& file, const tAxis& axis, int dimension) {
  const int variable = file.DefineVariable(axis.name, NetCDFType::Float, {dimension}, {1});
  file.PutText(variable, "long_name", axis.longName);
  if (!axis.standardName.empty()) file.PutText(variable, "standard_name", axis.standardName);
  file.PutText(variable, "units", axis.units);
  file.PutText(variable, "axis", axis.axis);
  return variable;
}

void DefineGridAxes(NetCDFFile& file, int i, int j, int k) {
  const char* const fromCorner = "Meters from Lower Left Corner at Cell Midpoint";
  DefineAxis(file, {"GridsI", fromCorner, "projection_x_coordinate", "m", "X"}, i);
  DefineAxis(file, {"GridsJ", fromCorner, "projection_y_coordinate", "m", "Y"}, j);
  DefineAxis(file, {"GridsK", "Meters above Ground at Cell Midpoint", "", "m", "Z"}, k);
}

void DefineGridMapping(NetCDFFile& file, const tGridMapping& mapping) {
  const int variable = file.DefineVariable(GridMappingName, NetCDFType::Int, {}, {});
  file.PutText(variable, "grid_mapping_name", GridMappingName);
  file.PutFloat(variable, "scale_factor_at_central_meridian", 0.9996f);
  file.PutFloat(variable, "longitude_of_central_meridian", float(UTMCentralMeridian(mapping.zone)));
  file.PutFloat(variable, "latitude_of_projection_origin", 0);
  file.PutFloat(variable, "false_easting", 500000);
  file.PutFloat(variable, "false_northing", mapping.south ? 10000000 : 0);
  file.PutFloat(variable, "semi_major_axis", 6378137);
  file.PutFloat(variable, "semi_minor_axis", 6356752.314f);
  if (mapping.onTheMap) file.PutFloat(variable, "angle_of_rotation_from_east_to_x", mapping.eastToX);
  file.PutText(variable, "_CoordinateTransformType", "Projection");
  file.PutText(variable, "_CoordinateAxisTypes", "GridsI GridsJ");
  const int code = (mapping.south ? 32700 : 32600) + mapping.zone;
  if (mapping.onTheMap) file.PutText(variable, "epsg_code", "EPSG:" + std::to_string(code));
}

}  // namespace quorvel
