#include "common/system/Files.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/ViewFiles.h"
#include "kernel/radiation/ViewScape.h"

namespace quorvel {

namespace {

constexpr int RingsOfHalf = 90;
constexpr int FirstRingDown = 1, FirstRingUp = 91;

struct tViewScapeQuantity {
  const char* text;
  double tViewScapeRecord::*share;
  int firstRing;
};

constexpr tViewScapeQuantity ViewScapeQuantities[] = {
    {"ZadiRuzev Sky- Upward ()", &tViewScapeRecord::Sky, FirstRingUp},
    {"ZadiRuzev Sky only buildigs- Upward ()", &tViewScapeRecord::Sky_onlyBldg, FirstRingUp},
    {"ZadiRuzev Soil- Upward ()", &tViewScapeRecord::Soil, FirstRingUp},
    {"ZadiRuzev Vegetation- Upward ()", &tViewScapeRecord::Vegetation, FirstRingUp},
    {"ZadiRuzev Buildings- Upward ()", &tViewScapeRecord::Building, FirstRingUp},
    {"ZadiRuzev Sky- Downward ()", &tViewScapeRecord::Sky, FirstRingDown},
    {"ZadiRuzev Sky only buildigs- Downward ()", &tViewScapeRecord::Sky_onlyBldg, FirstRingDown},
    {"ZadiRuzev Soil- Downward ()", &tViewScapeRecord::Soil, FirstRingDown},
    {"ZadiRuzev Vegetation- Downward ()", &tViewScapeRecord::Vegetation, FirstRingDown},
    {"ZadiRuzev Buildings- Downward ()", &tViewScapeRecord::Building, FirstRingDown}};

TQDXFile HeaderOf(tSimFileState state) {
  TQDXFile header = ResultHeader(fcZadiRuzev, "_VS_", "ZadiRuzevs", state);
  header.GridsI = tZadiRuzevColumnHires::Slots, header.GridsJ = RingsOfHalf;
  header.sizedx.assign(header.GridsI, 1), header.sizedy.assign(header.GridsJ, 1);
  header.simdate.clear(), header.simtime.clear();
  header.Sunposition = header.WindInflow = Missing;
  for (const tViewScapeQuantity& quantity : ViewScapeQuantities) header.nameVars.push_back(quantity.text);
  header.numberVars = static_cast<int>(header.nameVars.size());
  return header;
}

}  // namespace

void WriteZadiRuzevQDX(const tZadiRuzevColumnHires& column, int receptorIndex, const std::string& baseName,
                       tSimFileState state) {
  const std::string name = baseName + "_VS_Receptor " + ReceptorList[receptorIndex].name;
  WriteResultPair(RadiationFolder, name, HeaderOf(state), [&](FileReplacement& file) {
    std::vector<float> values;
    for (const auto& [text, share, firstRing] : ViewScapeQuantities) {
      values.clear();
      for (int k = 1; k <= NZ; ++k)
        for (int ring = firstRing; ring < firstRing + RingsOfHalf; ++ring)
          for (int slot = 0; slot < tZadiRuzevColumnHires::Slots; ++slot) {
            const tViewScapeRecord& seen = column(ring, slot, k);
            values.push_back(static_cast<float>(seen.Sum == Missing ? Missing : seen.*share));
          }
      WriteFloats(file, values);
    }
  });
}

}  // namespace quorvel
