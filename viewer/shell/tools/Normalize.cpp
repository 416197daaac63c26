#include "viewer/shell/tools/Normalize.h"

#include <cmath>
#include <optional>

#include "common/text/Numbers.h"
#include "viewer/base/ViewerGlobals.h"
#include "viewer/document/VistrelMap.h"
#include "windows/Form.h"

namespace quorvel {

namespace {

using N = Normalization;

// Nothing for a cell without data.
std::optional<double> SourceValue(const N& how, int x, int y) {
  const TDatalayer& data = GlobalMap->Datalayer;
  const TVectorlayer& vectors = GlobalMap->Vectorlayer;
  if (how.source == N::DataValues)
    return data.Data(x, y) == data.Legend.NoDataID ? std::nullopt : std::optional<double>(data.Data(x, y));
  const double u = vectors.Data(x, y), v = vectors.Data2(x, y);
  return u == vectors.Legend.NoDataID || v == vectors.Legend.NoDataID ? std::nullopt : std::optional(std::hypot(u, v));
}

std::optional<double> Reference(const N& how, int x, int y) {
  if (how.mode == N::GivenValue) return how.source == N::DataValues ? how.x : std::hypot(how.x, how.y);
  const double column = how.mode == N::ReferenceRow ? x : RoundToWhole(how.x);
  const double row = how.mode == N::ReferenceColumn ? y : RoundToWhole(how.y);
  const TMapLayout& layout = GlobalMap->Maplayout;
  if (!(column >= 0 && column < layout.x_grids && row >= 0 && row < layout.y_grids)) return std::nullopt;
  return SourceValue(how, static_cast<int>(column), static_cast<int>(row));
}

}  // namespace

bool NormalizeLayer(const Normalization& how) {
  TDatalayer& layer = GlobalMap->Datalayer;
  Field2<float> result = layer.Data;
  for (int x = 0; x < GlobalMap->Maplayout.x_grids; ++x)
    for (int y = 0; y < GlobalMap->Maplayout.y_grids; ++y) {
      const auto reference = Reference(how, x, y), value = SourceValue(how, x, y);
      if (!reference || (how.kind == N::Percent && *reference == 0)) return false;
      if (value)
        result(x, y) = static_cast<float>(how.kind == N::Percent ? *value / *reference * 100 : *value - *reference);
      else
        result(x, y) = layer.Legend.NoDataID;
    }
  layer.Data = std::move(result);
  if (how.source == N::VectorMagnitudes) {
    layer.Legend.Title = GlobalMap->Vectorlayer.Legend.Title;
    layer.Legend.nameDataUnit = GlobalMap->Vectorlayer.Legend.nameDataUnit;
  }
  if (how.kind == N::Percent) layer.Legend.nameDataUnit = '%';
  layer.FindMinMax();
  MapChanged = true;
  return true;
}

bool Tnorm2ddlg::Execute() {
  static Normalization chosen;  // layer and kind stay from one time to the next
  chosen = {.source = chosen.source, .kind = chosen.kind};
  const auto needsX = [] { return chosen.mode != N::ReferenceRow; };
  const auto needsY = [] {
    return chosen.mode == N::GivenValue ? chosen.source == N::VectorMagnitudes : chosen.mode != N::ReferenceColumn;
  };

  Form form;
  const Items content{
      Lines({{"Layer to normalise:",
              form.Choice("Cb_layerselect", {"Datalayer", "Vectorlayer (x- and y)"}, chosen.source).Updates()}}),
      Group("Reference type", {{form.Radios("rg_mode",
                                            {"Single Point (x,y)", "Along x-Axis (y=const)", "Along y-Axis (x=const)",
                                             "Single Value as given"},
                                            chosen.mode)
                                    .Updates()}}),
      Group("Reference value (grid point)", {{Row({"x=", form.Real("E_xref", chosen.x, 0).EnabledIf(needsX),
                                                   "y=", form.Real("E_yref", chosen.y, 0).EnabledIf(needsY)})}}),
      Group("Reference value is...", {{form.Radios("rg_bezugsmode", {"=100 %", "= 0"}, chosen.kind, Qt::Horizontal)}})};
  if (!form.RunDialog("Tnorm2ddlg", "Normalise Data", content,
                      DialogButtons{{"Button1", "Calculate"}, {"Button2", "Cancel"}}))
    return false;

  Normalization how = chosen;
  if (how.mode != N::GivenValue) how.y = GlobalMap->Maplayout.FlipRow(how.y);
  if (NormalizeLayer(how)) return true;
  User().Tell(Severity::Error, "Could not normalize data");
  return false;
}

}  // namespace quorvel
