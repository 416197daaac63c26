#include "kernel/databases/Plant3DDatabase.h"

#include "kernel/databases/ItemReader.h"
#include "kernel/databases/Legend.h"
#include "kernel/databases/PlantTraits.h"

namespace quorvel {

namespace {

constexpr tDatabaseKind Plants3D{Plant3DProperties, 900, 9000, " 3D plants out of "};

// A plant that claims more is damaged: its leaves would take all memory, here or on the cells of the model.
constexpr double WidestCrown = 500;

bool HasLeafCells(const tPlant3DDataRec& plant, const std::vector<tPlant3DDataRec>& all) {
  double cells = 0;
  for (const tPlant3DDataRec& each : all) cells += MatrixCells(each.xyCells, each.zCells);
  return plant.Cellsize > 0 && double(plant.xyCells) * plant.Cellsize <= WidestCrown &&
         MatrixCells(plant.xyCells, plant.zCells) > 0 && cells <= MostMatrixCells;
}

}  // namespace

tPlant3DDB::tPlant3DDB(tPostMessageProc postMessage) : tDatabaseOf(Plants3D, std::move(postMessage)) {}

void tPlant3DDB::ReadRecord(const tItemReader& item, const tDBIndex& entry, tPlant3DDataRec& plant) const {
  plant.id = entry.ID;
  plant.Name = entry.name;
  item.Read("AlternativeName", plant.AlternativeName);
  item.Read("Planttype", plant.Co2type);
  item.Read("Leaftype", plant.leafgeometry);
  item.Read("Albedo", plant.Albedo);
  item.Read("Transmittance", plant.Transmittance);
  item.Read("isoprene", plant.IsopreneEmission);
  item.Read("leafweigth", plant.LeafWeightm2);
  item.Read("rs_min", plant.rs_min);
  item.Read("Height", plant.height);
  item.Read("Width", plant.width);
  item.Read("Depth", plant.rootdepth);
  item.Read("RootDiameter", plant.rootdiameter);
  item.Read("cellsize", plant.Cellsize);
  item.Read("xy_cells", plant.xyCells);
  item.Read("z_cells", plant.zCells);
  if (HasLeafCells(plant, Data)) {
    plant.LADMatrix.Resize(plant.xyCells, plant.xyCells, plant.zCells);
    item.Read("LAD-Profile", plant.LADMatrix);
  } else {
    plant.xyCells = plant.zCells = 0;
  }
  item.Read("RAD-Profile", plant.RADprofil);
  item.Read("Root-Range-Profile", plant.RADRangeprofil);
  item.Read("Season-Profile", plant.Seasonprofil);
  item.Read("PlantGroup", plant.plantgroup);
  item.Read("Color", plant.DisplayColor);
  item.Read("Group", plant.groupstring);
  item.Read("L-SystemBased", plant.LSystemBased);
  item.Read("LADMatrix_generated", plant.LADMatrixGenerated);
}

bool tPlant3DDB::CheckValidity() {
  bool valid = true;
  for (int p = 0; p < NumDBUsed; ++p) {
    tPlant3DDataRec& plant = Data[p];
    const auto report = [&](const std::string& problem) {
      Echo(ItemText(p, p) + ": This  plant has an invalid " + problem + " !!", "sterror");
    };
    valid &= CheckLeaves(plant.Albedo, plant.Transmittance, plant.Seasonprofil, 0.1, report);
    if (plant.zCells == 0) {
      report("size of its leaf cells. It stands without leaves");
      valid = false;
    }
  }
  return valid;
}

float tPlant3DDB::GetSeasonFactor(int idx, DateTime aDT, bool Southern) const {
  return SeasonFactor(Data[idx].Seasonprofil, aDT, Southern);
}

std::string tPlant3DDB::ListText(int position) const {
  const tPlant3DDataRec& plant = Data[position];
  return " Plant type: " + LeafGeometryText(plant.leafgeometry) + "  " + (plant.LSystemBased ? "L-System based" : "");
}

void tPlant3DDB::WriteDB2SLDFile(const std::string& filename) const {
  WriteLegend(filename, "Automatically generated from Plant3D Database", kind_.FirstNumber, NumDBUsed, [this](int p) {
    return tLegendItem{Data[p].Name, Data[p].DisplayColor, 0, Data[p].groupstring};
  });
}

}  // namespace quorvel
