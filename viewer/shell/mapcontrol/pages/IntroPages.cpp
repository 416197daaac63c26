#include "common/text/Strings.h"
#include "viewer/shell/mapcontrol/pages/Pages.h"

namespace quorvel {
namespace {

constexpr int MaxDescriptionLines = 100;
constexpr std::string_view NoDescription = "<No description given>";

constexpr struct {
  const char *name, *heading, *icon, *text;
} Introductions[] = {
    {"ts_DatalayerIntro", "Datalayer ", "layers",
     "Shows one quantity, such as the air temperature, by the colour of each cell. Its legend turns values into "
     "colours."},
    {"ts_SpeciallayerIntro", "Speciallayer", "buildings",
     "Shows what a cell is: a building, a plant, a kind of soil. Each code has a name, a colour and a style."},
    {"ts_VectorLayerIntro", "Vectors and Particles", "wind",
     "Shows a flow, such as the wind, as arrows. Particles drift with it and can leave their trajectories."},
    {"ts_ContourlayerIntro", "Contourlayer", "bullseye", "Shows a further quantity as lines of equal value."},
    {"ts_symbollayerIntro", "Symbollayer", "record-circle",
     "Shows a share as the filled sector of a circle in each cell."},
    {"Ts_datalayer3dIntro", "Datalayer3D", "layers",
     "Shows one quantity as coloured cubes. Filters by value and by location let you look inside the volume."},
    {"ts_vectorlayer3dIntro", "Vectorlayer3D", "wind",
     "Shows the flow through the scene as moving particles, or as tubes along their paths."},
    {"ts_isosurface3DIntro", "Isosurface3D", "cloud", "Shows the surfaces on which a quantity has a chosen value."},
    {"ts_Facadelayer3DIntro", "Facadelayer3D", "bricks",
     "Shows a quantity of walls and roofs, such as their temperature, by the colour of each element."}};

std::string DescriptionText(const TVistrelMap& map) {
  if (map.MapDescriptionLines == 0) return std::string(NoDescription);
  std::string text = map.MapDescription[0];
  for (int line = 1; line < map.MapDescriptionLines; ++line) text += "\n" + map.MapDescription[line];
  return text;
}

// An empty memo leaves the description as it is.
void SetDescription(TVistrelMap& map, std::string_view text) {
  if (text.empty() || Trim(text) == NoDescription) return;
  int lines = 0;
  while (!text.empty() && lines < MaxDescriptionLines) map.MapDescription[lines++] = TakeLine(text);
  map.MapDescriptionLines = lines;
  if (!text.empty())
    User().Tell(Severity::Warning,
                "There is a maximum of 100 lines in the map description text!\nText will be truncated!");
}

QWidget* WelcomePage() {
  return SettingsPage(
      "ts_welcome", "Welcome to VISTREL!",
      {Lines({{Note("Select a category from the list above to manage map layers and map properties.")}}),
       RollOut("From results to a map",
               {{"1. Open the DataNavigator at the right edge and select a result file."},
                {"2. On its page \"2D Map\" or \"3D Map\", choose the variables and extract them."},
                {"3. Tick the layers that you want to see in the list above, and size the page with the slider."}})});
}

QWidget* DescriptionPage(MapEditor& editor) {
  TVistrelMap& map = editor.Map;
  const Setting<std::string> description([&] { return DescriptionText(map); },
                                         [&](const std::string& text) { SetDescription(map, text); });
  auto* memo = editor.Settings2D.Memo("mn_mapDescription", description).As<QPlainTextEdit>();
  memo->setLineWrapMode(QPlainTextEdit::NoWrap);
  return SettingsPage("ts_MapDescription", "Map description", {RollOut("Enter map description", {{memo}})});
}

}  // namespace

Items IntroPages(MapEditor& editor) {
  Items pages{WelcomePage(), DescriptionPage(editor)};
  for (const auto& [name, heading, icon, text] : Introductions)
    pages.push_back(SettingsPage(name, heading, {Lines({{Picture(icon, 48)}, {Note(text)}})}));
  return pages;
}

}  // namespace quorvel
