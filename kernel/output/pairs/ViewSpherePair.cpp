#include <algorithm>

#include "common/system/Files.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/ViewFiles.h"
#include "kernel/output/series/ReceptorFiles.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"

namespace quorvel {

namespace {

double AboveZero(double value) { return value > 0 ? value : Missing; }

double ObjectIndex(const tIdxVF& seen) {
  const int index = GetIVFObjectDBIndex(true, seen);
  return index < 0 ? Missing : index;
}
double ObjectType(const tIdxVF& seen) { return seen.objecttype_SoilWallSky; }
double Visibility(const tIdxVF& seen) { return seen.transfactor; }
double Temperature(const tIdxVF& seen) {
  const double temperature = GetIVFSurfaceTemp(seen);
  return temperature > 0 ? temperature - ZeroCelsius : temperature;
}
double Reflection(const tIdxVF& seen) { return AboveZero(GetIVFSWReflected(seen) + GetIVFVegSWReflected(seen)); }
double LongwaveEmission(const tIdxVF& seen) { return AboveZero(GetIVFLWEmitted(seen) + GetIVFVegLWEmitted(seen)); }
double Distance(const tIdxVF& seen) { return seen.ObjectDistance; }

constexpr struct {
  const char* text;
  double (*valueOf)(const tIdxVF& seen);
} ViewSphereQuantities[] = {
    {"ObjectIndex - View ()", ObjectIndex},          {"ObjectType - View ()", ObjectType},
    {"Object Visibility - View ()", Visibility},     {"Object Temperature - View (°C)", Temperature},
    {"Object Reflection - View (W/m2)", Reflection}, {"Object Q_Lw emission - View (W/m2)", LongwaveEmission},
    {"Object Distance- View (m)", Distance}};

// Spheres of the levels from 1 to NZ.
using tSphereColumn = std::vector<tIdxViewSphere>;

tSphereColumn SpheresOf(const tReceptor& receptor) {
  tSphereColumn spheres;
  for (int k = 1; k <= NZ; ++k) spheres.push_back(IdxViewSphereGrid(receptor.i, receptor.j, k));
  return spheres;
}

TQDXFile HeaderOf(const tSphereColumn& spheres, const std::string& title, tSimFileState state) {
  TQDXFile header = ResultHeader(fcZadiRuzev, "_VSI_", title, state);
  header.GridsI = header.GridsJ = 0;
  for (const tIdxViewSphere& sphere : spheres) {
    header.GridsJ = std::max<int>(header.GridsJ, sphere.fIdxVF_ar.size());
    for (const auto& ring : sphere.fIdxVF_ar) header.GridsI = std::max<int>(header.GridsI, ring.size());
  }
  header.sizedx.assign(header.GridsI, IVSResolution.fHeightAngle_HiRes);  // readers know the two steps exchanged
  header.sizedy.assign(header.GridsJ, IVSResolution.fAziAngle_HiRes);
  header.Sunposition = header.WindInflow = Missing;
  for (const auto& quantity : ViewSphereQuantities) header.nameVars.push_back(quantity.text);
  header.numberVars = static_cast<int>(header.nameVars.size());
  return header;
}

}  // namespace

void WriteIVSReceptorQDX(int receptorIndex, const std::string& name, const std::string& title, tSimFileState state) {
  if (state == fsCheck) return;
  const tReceptor& receptor = ReceptorList[receptorIndex];
  const tSphereColumn spheres = SpheresOf(receptor);
  const TQDXFile header = HeaderOf(spheres, title, state);
  WriteResultPair(ReceptorFolder(receptor), name + " Receptor " + receptor.name, header, [&](FileReplacement& file) {
    std::vector<float> values;
    for (const auto& quantity : ViewSphereQuantities) {
      values.assign(header.GetLayerSize(), Missing);
      float* line = values.data();
      for (const tIdxViewSphere& sphere : spheres)
        for (int ring = 0; ring < header.GridsJ; ++ring, line += header.GridsI) {
          if (ring >= static_cast<int>(sphere.fIdxVF_ar.size())) continue;
          const auto& directions = sphere.fIdxVF_ar[ring];  // in the middle of the line
          std::transform(directions.begin(), directions.end(), line + (header.GridsI - directions.size()) / 2,
                         [&](const tIdxVF& seen) { return static_cast<float>(quantity.valueOf(seen)); });
        }
      WriteFloats(file, values);
    }
  });
}

void WriteIVSReceptorFiles(const std::string& name, const std::string& title, tSimFileState state) {
  for (int r = 0; r < static_cast<int>(ReceptorList.size()); ++r) WriteIVSReceptorQDX(r, name, title, state);
}

}  // namespace quorvel
