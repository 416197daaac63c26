#include "tests/kernel/AreaFile.h"

#include "common/keyedfile/DataXStorage.h"
#include "tests/common/TemporaryFolder.h"

namespace quorvel {

std::string BeginAreaFile(TDataXStorage& file, const std::string& name, const AreaFrame& frame) {
  const std::string path = ScratchPath(name);
  TDataXInfo info;
  info.ContentInfo = "INPX", info.Version = 4;
  file.SetDataXFileMetadata(info);
  file.InitXFileWriter(path);
  for (const char* element : {"baseData", "locationData"}) {
    file.InitNewElement(element);
    file.AddTagAsString("modelDescription", name);
    file.FinalizeElement();
  }
  file.InitNewElement("modelGeometry");
  file.AddTagAsInt("grids-I", frame.columns), file.AddTagAsInt("grids-J", frame.columns);
  file.AddTagAsInt("grids-Z", frame.levels);
  for (const char* spacing : {"dx", "dy", "dz-base"}) file.AddTagAsFloat(spacing, 2);
  file.AddTagAsBool("isFull3DDesign", frame.threeDimensional);
  file.FinalizeElement();
  file.InitNewElement("nestingArea");
  file.AddTagAsInt("numberNestinggrids", frame.border);
  file.FinalizeElement();
  file.InitNewElement("defaultSettings");
  file.AddTagAsString("commonWallMaterial", frame.wall), file.AddTagAsString("commonRoofMaterial", frame.wall);
  file.FinalizeElement();
  return path;
}

void WriteColumns(TDataXStorage& file, const TArray2DInt& tops, const TArray2DInt& numbers,
                  const TArray2DString& soils) {
  const int columns = tops.SizeI(), rows = tops.SizeJ();
  const TArray2DInt zeros(columns, rows);
  file.InitNewElement("buildings2D");
  file.AddTagAsIntMatrix("zTop", columns, rows, 1, tops);
  file.AddTagAsIntMatrix("zBottom", columns, rows, 1, zeros);
  file.AddTagAsIntMatrix("buildingNr", columns, rows, 1, numbers);
  file.AddTagAsIntMatrix("fixedheight", columns, rows, 1, zeros);
  file.FinalizeElement();
  file.InitNewElement("soils2D");
  file.AddTagAsStringMatrix("ID_soilprofile", columns, rows, 1, soils);
  file.FinalizeElement();
}

}  // namespace quorvel
