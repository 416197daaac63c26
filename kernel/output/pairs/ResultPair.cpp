#include "kernel/output/pairs/ResultPair.h"

#include "common/system/Files.h"
#include "common/workspace/Installation.h"
#include "common/workspace/Workspace.h"
#include "kernel/model/Clock.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/SunPosition.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/LostFiles.h"
#include "kernel/output/ResultFile.h"
#include "kernel/setup/area/AreaInput.h"

namespace quorvel {

namespace {

std::vector<float> SizesInside(const std::vector<double>& sizes, int border, int count) {
  return {sizes.begin() + border + 1, sizes.begin() + border + 1 + count};
}

}  // namespace

int OutputBorder() { return IncludeNestingGrids ? 0 : NestingGrids; }

TQDXFile ResultHeader(tSimFileContent content, const std::string& tag, const std::string& title, tSimFileState state) {
  return ResultHeader(content, tag, title, state, {OutputBorder(), NZ});
}

TQDXFile SurfaceHeader(const std::string& tag, const std::string& title, tSimFileState state) {
  TQDXFile header = ResultHeader(fcSurface, tag, title, state);
  header.filetype = 1, header.SpatialDimensions = 2;
  header.GridsK = 1, header.sizedz = {0};
  return header;
}

TQDXFile ResultHeader(tSimFileContent content, const std::string& tag, const std::string& title, tSimFileState state,
                      const tResultCells& cells) {
  TQDXFile header;
  header.SimFileState = state;
  header.filetype = 2, header.fileContent = content;
  header.SpatialDimensions = 3, header.DataPerVariable = 1;
  header.Title = title, header.SimBaseID = OutputBaseName + tag;
  header.GridsI = cells.Columns(), header.GridsJ = cells.Rows(), header.GridsK = cells.levels;
  header.sizedx = SizesInside(DX, cells.border, header.GridsI);
  header.sizedy = SizesInside(DY, cells.border, header.GridsJ);
  header.sizedz = SizesInside(DZ, 0, cells.levels);
  header.simdate = ModelDateStr(), header.simtime = ModelTimeStr();
  const tSunVector sun = CalcSunPosition(ModelDateTime);  // there may have been no radiation update yet
  header.Sunposition = sun.height >= 0 ? static_cast<float>(sun.azimuth) : Missing;
  header.WindInflow = static_cast<float>(InflowDirectionOnGrid());
  FillQDXModelDescription(header);
  return header;
}

void FillQDXModelDescription(TQDXFile& header) {
  header.Georef_x = GeorefLowerLeft[0], header.Georef_y = GeorefLowerLeft[1];
  header.GeorefXY_UTMZone = UTMZone;
  header.Locationname = ModelLocation.Name;
  header.Georef_Lat = static_cast<float>(ModelLocation.latitude);
  header.Georef_Lon = static_cast<float>(ModelLocation.longitude);
  header.ModelRotation = static_cast<float>(ModelRotation);
  header.Modelversion = ProductBanner;
  header.SimGUID = RunID;
  header.projectname = CurrentProject ? CurrentProject->Name() : "";
}

void WriteResultPair(const std::string& folder, const std::string& name, TQDXFile header,
                     const std::vector<tQuantity>& quantities) {
  header.nameVars.clear();
  for (const tQuantity& quantity : quantities) header.nameVars.push_back(quantity.text);
  header.numberVars = static_cast<int>(quantities.size());
  const tResultCells cells{(NX - header.GridsI) / 2, header.GridsK};
  WriteResultPair(folder, name, header, [&](FileReplacement& file) {
    std::vector<float> values;
    for (const tQuantity& quantity : quantities) {
      CollectValues(quantity, cells, values);
      WriteFloats(file, values);
    }
  });
}

void WriteResultPair(const std::string& folder, const std::string& name, const TQDXFile& header,
                     const std::function<void(FileReplacement& file)>& writeValues) {
  const bool complete = WriteResultFile(folder, name + ".QDT", [&](const std::string& path) {
    FileReplacement file(path);
    writeValues(file);
    file.Finish();
  });
  if (complete)
    WriteResultFile(folder, name + ".QDX", [&](const std::string& path) { header.WriteFile(path); });
  else
    NoteLostFile(folder + "/" + name + ".QDX", "header of a data file that is lost");
}

void WriteFloats(FileReplacement& file, const std::vector<float>& values) {
  WatchValues(values, file.Path());
  file.Write({reinterpret_cast<const char*>(values.data()), values.size() * sizeof(float)});
}

}  // namespace quorvel
