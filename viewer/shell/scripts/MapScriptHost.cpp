#include "viewer/shell/scripts/MapScriptHost.h"

#include <algorithm>
#include <optional>

#include "common/text/Strings.h"
#include "viewer/base/MainWindowPort.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/shell/scripts/MapReports.h"
#include "viewer/shell/scripts/language/Evaluator.h"

namespace quorvel {
namespace {

using namespace script;

constexpr const char* MapDataOutside = "set value by mapData call: grid coordinate out of map bounds";

struct MapCell {
  int i, j;
};

std::optional<MapCell> CellAt(Arguments coordinates) {
  const Whole i = AsWhole(coordinates[0]), j = AsWhole(coordinates[1]);
  if (i < 0 || j < 0 || i >= GlobalMap->Maplayout.x_grids || j >= GlobalMap->Maplayout.y_grids) return std::nullopt;
  return MapCell{static_cast<int>(i), static_cast<int>(j)};
}

Field2<float>* LayerNamed(const std::string& name) {
  TVistrelMap& map = *GlobalMap;
  const std::pair<std::string_view, Field2<float>*> layers[] = {
      {"data2d", &map.Datalayer.Data},     {"special2d", &map.Speciallayer.Data}, {"vectorx", &map.Vectorlayer.Data},
      {"vectory", &map.Vectorlayer.Data2}, {"contour2d", &map.Contourlayer.Data}, {"symbol2d", &map.Symbollayer.Data},
      {"temp2d", &map.Templayer}};
  for (const auto& [known, cells] : layers)
    if (EqualsIgnoringCase(name, known)) {
      cells->Resize(std::max(cells->SizeI(), map.Maplayout.x_grids), std::max(cells->SizeJ(), map.Maplayout.y_grids));
      return cells;  // the memory may have been smaller
    }
  return nullptr;
}

// The cell that mapdata(layer, i, j) means, if there is one.
float* MapData(ScriptTerminal& terminal, Arguments arguments) {
  const auto cell = CellAt(arguments.subspan(1));
  if (!cell) terminal.WriteLine(MapDataOutside);
  Field2<float>* layer = cell ? LayerNamed(AsText(arguments[0])) : nullptr;
  return layer ? &(*layer)(cell->i, cell->j) : nullptr;
}

Value ReadMapData(ScriptTerminal& terminal, Arguments arguments) {
  const float* cell = MapData(terminal, arguments);
  return cell ? Value(double{*cell}) : NoValue{};
}

Value HasMask(ScriptTerminal& terminal, Arguments arguments) {
  if (const auto cell = CellAt(arguments)) return GlobalMap->Speciallayer.Mask(cell->i, cell->j) != 0;
  terminal.WriteLine("hasmask call: coordinate out of map bounds");
  return {};
}

void Mark(Arguments arguments, bool marked) {
  const auto cell = CellAt(arguments);
  if (!cell) return;
  GlobalMap->Speciallayer.Mask(cell->i, cell->j) = marked;
  MapChanged = true;
}

void ClearMask(ScriptTerminal&, Arguments) {
  GlobalMap->Speciallayer.ClearMask();
  MapChanged = true;
}

void WriteLn(ScriptTerminal& terminal, Arguments arguments) {
  std::string line;
  for (const Value& value : arguments) line += AsText(value);
  terminal.WriteLine(line);
}

Value QueryValue(ScriptTerminal& terminal, Arguments arguments) {
  return double{terminal.QueryValue(AsText(arguments[0]), AsText(arguments[1]), AsSingle(arguments[2]))};
}

struct MapCommand {
  const char* name;
  std::optional<std::size_t> arguments;  // none: any number
  void (*procedure)(ScriptTerminal&, Arguments);
  Value (*function)(ScriptTerminal&, Arguments) = nullptr;
};

constexpr MapCommand MapCommands[] = {
    {"writeln", {}, WriteLn},
    {"clrscr", 0, [](ScriptTerminal& terminal, Arguments) { terminal.Clear(); }},
    {"analysemap", 0, [](ScriptTerminal& terminal, Arguments) { AnalyseMap(terminal); }},
    {"analysemask", 1, [](ScriptTerminal& terminal, Arguments a) { AnalyseMask(terminal, AsBoolean(a[0])); }},
    {"listspecials", 0, [](ScriptTerminal& terminal, Arguments) { ListSpecials(terminal); }},
    {"redraw", 0, [](ScriptTerminal&, Arguments) { MainWindow().Redrawmap(); }},
    {"setmask", 2, [](ScriptTerminal&, Arguments a) { Mark(a, true); }},
    {"unsetmask", 2, [](ScriptTerminal&, Arguments a) { Mark(a, false); }},
    {"clearmask", 0, ClearMask},
    {"map_xgrids", 0, nullptr, [](ScriptTerminal&, Arguments) -> Value { return Whole{GlobalMap->Maplayout.x_grids}; }},
    {"map_ygrids", 0, nullptr, [](ScriptTerminal&, Arguments) -> Value { return Whole{GlobalMap->Maplayout.y_grids}; }},
    {"mapdata", 3, nullptr, ReadMapData},
    {"hasmask", 2, nullptr, HasMask},
    {"queryvalue", 3, nullptr, QueryValue},
};

class MapScriptHost : public Host {
 public:
  explicit MapScriptHost(ScriptTerminal& terminal) : terminal_(terminal) {}

  Getter jvInterpretGetValue(const std::string& identifier) override {
    for (const MapCommand& command : MapCommands) {
      if (!EqualsIgnoringCase(identifier, command.name)) continue;
      return [=, this](Arguments arguments) {
        if (command.arguments) ExpectArguments(identifier, arguments.size(), *command.arguments);
        if (command.function) return command.function(terminal_, arguments);
        command.procedure(terminal_, arguments);
        return Value{};
      };
    }
    return [=, this](Arguments) {
      terminal_.WriteLine("?? Unknown command: " + identifier);
      return Value{};
    };
  }

  Setter jvInterpretSetValue(const std::string& identifier) override {
    if (!EqualsIgnoringCase(identifier, "mapdata")) return {};
    return [=, this](Arguments arguments, const Value& value) {
      ExpectArguments(identifier, arguments.size(), 3);
      float* cell = MapData(terminal_, arguments);
      if (!cell) return;
      *cell = AsSingle(value);
      MapChanged = true;
    };
  }

  bool StopRequested() override { return terminal_.StopRequested(); }

 private:
  ScriptTerminal& terminal_;
};

}  // namespace

void RunMapScript(std::string_view source, ScriptTerminal& terminal) {
  MapScriptHost host(terminal);
  RunScript(source, host);
}

}  // namespace quorvel
