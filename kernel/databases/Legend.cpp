#include "kernel/databases/Legend.h"

#include "common/keyedfile/DataXStorage.h"

namespace quorvel {

void WriteLegend(const std::string& filename, const std::string& remark, int firstNumber, int count,
                 const std::function<tLegendItem(int)>& itemAt) {
  TDataXStorage file;
  file.SetDataXFileMetadata(
      {.ContentInfo = "SLDX VISTREL Speciallayer Definition file", .Version = 1, .Remark = remark});
  file.InitXFileWriter(filename);
  for (int n = 0; n < count; ++n) {
    const tLegendItem item = itemAt(n);
    file.InitNewElement("SLD_element");
    file.AddTagAsInt("ID", firstNumber + n);
    file.AddTagAsString("title", item.title);
    file.AddTagAsInt("color2D", item.color);
    file.AddTagAsInt("color3D", item.color);
    file.AddTagAsInt("style2D", 0);
    file.AddTagAsInt("style3D", 0);
    file.AddTagAsInt("outlinecolor", 0);
    file.AddTagAsInt("outlinecolor3D", 0);
    file.AddTagAsInt("outlinewidth", 1);
    file.AddTagAsInt("outlinewidth3D", 1);
    file.AddTagAsBool("drawoutline", true);
    file.AddTagAsBool("drawoutline3D", false);
    file.AddTagAsInt("outlinestyle", 0);
    file.AddTagAsFloat("transparency3D", item.transparency);
    file.AddTagAsBool("default_visible", true);
    file.AddTagAsString("group", item.group);
    file.FinalizeElement();
  }
  file.FinalizeXDataFile();
}

}  // namespace quorvel
