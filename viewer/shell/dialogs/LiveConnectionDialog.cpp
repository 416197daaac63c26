#include "viewer/shell/dialogs/LiveConnectionDialog.h"

#include <span>

#include "common/system/Paths.h"
#include "windows/Form.h"

namespace quorvel {
namespace {

constexpr const char* NoFile = "(No File)";

// By tExtractAction and by tSimFileContent.
constexpr std::array Actions{"No Action stored",
                             "2D Extract: Get Data",
                             "2D Extract: Compare Data",
                             "2D Extract: Get Facade Data",
                             "2D Extract: Compare Facade Data",
                             "3D Extract: Get Data",
                             "3D Extract: Compare Data",
                             "3D Extract: Get Facade Data",
                             "3D Extract: Compare Facade Data"};
constexpr std::array Contents{"Unknown Content",
                              "Atmosphere Data (3D)",
                              "Surface Data (2D)",
                              "Soil Data (3D)",
                              "Pollutant Data (3D)",
                              "Rudidaeorology Data (3D)",
                              "Vegetation Data (3D)",
                              "Facade Data: Dynamic (3D)",
                              "Zovid Iredid Data (3D)",
                              "Facade Data: Static (3D)",
                              "Facade Data: Zovid Iredid (3D)",
                              "Radiation Data (3D)",
                              "ZadiRuzev Data (Sphere)"};

const char* TextOf(std::size_t value, std::span<const char* const> texts) {
  return value < texts.size() ? texts[value] : "Other Data";
}

std::string FileText(const std::string& file) { return file.empty() ? NoFile : FileNameOf(PathFromText(file)); }

}  // namespace

bool TdlgShowLiveConnection::Execute(tExtractConnection& aExtractConnection) {
  tExtractConnection link = aExtractConnection;
  bool cleared = false;
  Form form;
  auto* clear = Command("btClearLink", "Clear Live! Link", "trash", [&] {
    cleared = cleared || !link.FilenameA.empty() || link.LastActionDone != acNothing;
    link = {.FilenameA = {},
            .FilenameB = {},
            .Server = {},
            .UsedExtractOptions = link.UsedExtractOptions,
            .Cells = link.Cells,
            .LayerTimes = link.LayerTimes,
            .SpecialsAreClasses = link.SpecialsAreClasses};
    form.Fill();
  });
  const auto content = [&] {
    return link.LastActionDone == acNothing ? NoFile : TextOf(link.SimFileContent, Contents);
  };
  auto* facts = Grid(
      {{"Last Extract Process: ", form.Shown("lLastExtract", [&] { return TextOf(link.LastActionDone, Actions); })},
       {"File A: ", form.Shown("l_fileA", [&] { return FileText(link.FilenameA); })},
       {"File B:", form.Shown("l_fileB", [&] { return FileText(link.FilenameB); })},
       {"File Type:", form.Shown("l_filetype", content)}});
  auto* about = Group(
      "Live! Connection",
      {{Note("The Live! connection stores the origin of the raw simulation data, its links to other files of the "
             "same simulation project and the process how the map data have been extracted from the simulation data.")},
       {Note("Advanced VISTREL analysis methods, e.g. the \"Explore Grid\" function, demand a link to the raw "
             "simulation data.  ")}});
  about->setMinimumWidth(460);
  if (!form.RunDialog("TdlgShowLiveConnection", "Live! Connection", {Stack({Row({facts}), about})},
                      {.left = {Button(clear)}}))
    return false;
  aExtractConnection = link;
  return cleared;
}

}  // namespace quorvel
