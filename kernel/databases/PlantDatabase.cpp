#include "kernel/databases/PlantDatabase.h"

#include <numeric>

#include "kernel/databases/ItemReader.h"
#include "kernel/databases/PlantTraits.h"

namespace quorvel {

namespace {

constexpr tDatabaseKind Plants{PlantProperties, 999, 8000, " simple plants out of "};

}  // namespace

tPlantDB::tPlantDB(tPostMessageProc postMessage) : tDatabaseOf(Plants, std::move(postMessage)) {}

void ReadPlantProperties(const tItemReader& item, tPlantDataRec& plant) {
  item.Read("AlternativeName", plant.Alternativename);
  item.Read("Planttype", plant.CO2type);
  item.Read("Leaftype", plant.leafGeometry);
  item.Read("Albedo", plant.Albedo);
  item.Read("Transmittance", plant.Transmittance);
  item.Read("rs_min", plant.rs_min);
  item.Read("Height", plant.height);
  item.Read("Depth", plant.depth);
  item.Read("LAD-Profile", plant.LADprofil);
  item.Read("RAD-Profile", plant.RADprofil);
  item.Read("Season-Profile", plant.Seasonprofil);
  item.Read("Group", plant.groupstring);
  item.Read("Color", plant.color);
}

void tPlantDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tPlantDataRec& plant) const {
  plant.id = entry.ID;
  plant.name = entry.name;
  ReadPlantProperties(item, plant);
}

void tPlantDB::PostProcessDB() {
  for (int p = 0; p < NumDBUsed; ++p) {
    tLADProfile2D& roots = Data[p].RADprofil;
    const float sum = std::accumulate(roots.begin(), roots.end(), 0.0f);
    if (sum > 0)
      for (float& density : roots) density /= sum;
  }
}

bool tPlantDB::CheckValidity() {
  bool valid = true;
  for (int p = 0; p < NumDBUsed; ++p)
    valid &= CheckLeaves(Data[p].Albedo, Data[p].Transmittance, Data[p].Seasonprofil, 0, [&](const auto& problem) {
      Echo(ItemText(p, p) + ": This  plant has an invalid " + problem + " !!", "sterror");
    });
  return valid;
}

float tPlantDB::GetSeasonFactor(int idx, DateTime aDT, bool Southern) const {
  return SeasonFactor(Data[idx].Seasonprofil, aDT, Southern);
}

std::string tPlantDB::ListText(int position) const {
  return " Plant type: " + LeafGeometryText(Data[position].leafGeometry);
}

}  // namespace quorvel
