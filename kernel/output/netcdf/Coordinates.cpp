#include "kernel/output/netcdf/Coordinates.h"

#include <vector>

#include "common/workspace/Location.h"
#include "kernel/model/Degrees.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/fields/SoilFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/netcdf/Projection.h"
#include "kernel/netcdf/Variables.h"
#include "kernel/setup/area/AreaInput.h"

namespace quorvel {

namespace {

constexpr struct {
  const char *name, *longName, *units;
} MapVariables[] = {{"UTM_X", "2D_projection_x_coordinates", "m"},
                    {"UTM_Y", "2D_projection_y_coordinates", "m"},
                    {"Lon", "Longitude", "degrees_east"},
                    {"Lat", "Latitude", "degrees_north"}};

bool SiteIsSouth() { return ModelLocation.latitude < 0; }

std::vector<float> Midpoints(const std::vector<double>& widths, int count) {
  std::vector<float> midpoints;
  double before = 0;
  for (int n = 1; n <= count; before += widths[n++]) midpoints.push_back(float(before + widths[n] / 2));
  return midpoints;
}

// Of a column so many nominal cells from the corner. A positive rotation turns the grid's y axis clockwise from north.
tUTMPoint PlaceOnMap(int columns, int rows) {
  const double x = columns * GridSpacingX, y = rows * GridSpacingY;
  const double cos = CosDeg(ModelRotation), sin = SinDeg(ModelRotation);
  return {float(GeorefLowerLeft[0] + x * cos + y * sin), float(GeorefLowerLeft[1] - x * sin + y * cos)};
}

void PutPlacesOnMap(NetCDFFile& file) {
  std::vector<float> eastings, northings, longitudes, latitudes;
  for (int j = 0; j < NY; ++j)
    for (int i = 0; i < NX; ++i) {
      const tUTMPoint point = PlaceOnMap(i, j);
      const tLonLat position = UTMXYToLatLon(point, UTMZoneOfSite(), SiteIsSouth());
      eastings.push_back(point.easting), northings.push_back(point.northing);
      longitudes.push_back(position.longitude), latitudes.push_back(position.latitude);
    }
  file.Write(file.VariableID("UTM_X"), eastings);
  file.Write(file.VariableID("UTM_Y"), northings);
  file.Write(file.VariableID("Lon"), longitudes);
  file.Write(file.VariableID("Lat"), latitudes);
}

}  // namespace

int UTMZoneOfSite() {
  return UTMZone >= 1 && UTMZone <= 60 ? UTMZone : UTMZoneOfLongitude(float(ModelLocation.longitude));
}

tSpaceDimensions DefineSpaceDimensions(NetCDFFile& file) {
  return {file.DefineDimension("GridsK", NZ), file.DefineDimension("GridsJ", NY), file.DefineDimension("GridsI", NX),
          file.DefineDimension("SoilLevels", SoilLayers)};
}

void defineDimVars(NetCDFFile& file, const tSpaceDimensions& dimensions) {
  DefineGridAxes(file, dimensions.i, dimensions.j, dimensions.k);
  DefineAxis(file, {"SoilLevels", "Meters below Ground at Cell Midpoint", "", "m", "Z"}, dimensions.soil);
  DefineGridMapping(
      file, {.zone = UTMZoneOfSite(), .south = SiteIsSouth(), .onTheMap = true, .eastToX = float(0 - ModelRotation)});
  for (const auto& [name, longName, units] : MapVariables) {
    const int variable =
        file.DefineVariable(name, NetCDFType::Float, {dimensions.j, dimensions.i}, {1, std::size_t(NX)});
    file.PutText(variable, "long_name", longName);
    file.PutText(variable, "units", units);
  }
}

void putDimVarDataWithoutTime(NetCDFFile& file) {
  file.Write(file.VariableID("GridsI"), Midpoints(DX, NX));
  file.Write(file.VariableID("GridsJ"), Midpoints(DY, NY));
  file.Write(file.VariableID("GridsK"), std::vector<float>(ZLevel.begin() + 1, ZLevel.begin() + 1 + NZ));
  file.Write(file.VariableID("SoilLevels"), std::vector<float>(SoilLayerDepth.begin() + 1, SoilLayerDepth.end()));
  PutPlacesOnMap(file);
}

}  // namespace quorvel
