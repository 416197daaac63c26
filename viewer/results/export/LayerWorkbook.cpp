#include "viewer/results/export/LayerWorkbook.h"

#include <map>

#include "common/system/Paths.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "viewer/base/BusyStatus.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/results/export/SheetPrompt.h"
#include "windows/tables/Export.h"

namespace quorvel {

void LayerWorkbook::AddSheet() {
  sheets.push_back({ReplaceAll(GlobalMap->Maplayout.Maintitle.caption, "%N: ", ""), {}});
  FillLayerSheet();
}

void LayerWorkbook::FillLayerSheet() {
  TVistrelMap& map = *GlobalMap;
  TMapLayout& layout = map.Maplayout;
  layout.SetMapHelperGeometry();
  layout.SetupDimensions();  // the distances of the cells
  active = static_cast<int>(sheets.size()) - 1;
  auto& rows = sheets.back().rows;
  rows = {{"X,Y", "X (Grid)", "Y (Grid)", "X (m)", "Y (m)"}};
  for (std::size_t n = 0; n < layers.size(); ++n)
    if (layers[n]) rows.front().emplace_back(ExportedLayerNames[n]);

  for (int r = 0; r < layout.y_grids; ++r)
    for (int x = 0; x < layout.x_grids; ++x) {
      const int y = layout.FlipRow(r);
      rows.push_back({IntText(x) + "," + IntText(y), x, y,
                      Cell(double(layout.XAxisStyle.Origin) + layout.DistOrigin_xm[x], 2),
                      Cell(double(layout.YAxisStyle.Origin) + layout.DistOrigin_ym[r], 2)});
      for (std::size_t n = 0; n < layers.size(); ++n)
        if (layers[n]) rows.back().emplace_back((*map.Grid2D(lcData + n))(x, r));
    }
}

void LayerWorkbook::DeleteSheet() {
  if (sheets.size() < 2) return;
  sheets.erase(sheets.begin() + active);
  active = static_cast<int>(sheets.size()) - 1;
}

void LayerWorkbook::Export() const {
  const auto path = ChooseSheetFile(
      "Comma Seperated Values (*.CSV);;Excel DataSheet(s) (Up to around 250x250 grids) (*.XLS);;"
      "MS Word Document (*.DOC);;Simple ASCII Text (*.TXT);;HTML File (*.HTML)",
      "CSV", SafeFileName(sheets.back().name) + ".csv");
  if (!path) return;
  const std::map<std::string, std::string> formats{
      {".XLS", "Excel"}, {".CSV", "CSV"}, {".DOC", "MS Word DOC"}, {".TXT", "plain text"}, {".HTML", "HTML"}};
  const auto format = formats.find(ToUpper(ExtensionOf(*path)));
  if (format == formats.end())
    return User().Tell(Severity::Warning,
                       "Nothing was exported: the name must end in .CSV, .XLS, .DOC, .TXT or .HTML.");

  const BusyStatus busy("Exporting data to " + format->second + "...");
  if (format->first == ".XLS" && !activeSheetOnly)
    ExportWorkbook(sheets, *path);
  else
    ExportSheet(sheets[active], *path);
}

}  // namespace quorvel
