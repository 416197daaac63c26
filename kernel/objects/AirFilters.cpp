#include "kernel/objects/AirFilters.h"

#include <utility>

#include "common/text/Numbers.h"
#include "kernel/databases/DatabaseSetup.h"
#include "kernel/databases/ItemReader.h"
#include "kernel/model/Constants.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

// µg/m³; 0 when the run has no sources of that species.
double MeanConcentration(const std::vector<tGridCell>& cells, int species) {
  const Field3<double>& concentration = PollutantConc[species];
  if (!concentration.IsSized()) return 0;
  double sum = 0;
  for (const tGridCell& cell : cells) sum += concentration(cell.i, cell.j, cell.k);
  return sum / static_cast<double>(cells.size()) * AirDensity;
}

}  // namespace

// --- Types -----------------------------------------------------------------------------------------------------------

void tVLR_DBItem::Read(const TDataXStorage& file, int occurrence) {
  const tItemReader item(file, occurrence, PlantProperties);
  item.Read("ID", fID);
  fID = fPlantProperties.id = FullDataID(fID);
  item.Read("Description", fPlantProperties.name);
  ReadPlantProperties(item, fPlantProperties);

  const auto read = [&](const char* tag) { return file.GetTagValueAsFloat(occurrence, tag, 0); };
  fActiveVent = file.GetTagValueAsBool(occurrence, "ActiveVent", false);
  fDepositionV_Active = read("DepositionV_Active");
  fDepositionV_Passive = read("DepositionV_Passive");
  fActivationLevelPM10 = read("ActivationLvl_PM10");
  fActivationLevelPM25 = read("ActivationLvl_PM2.5");
  fActivationLevelNO2 = read("ActivationLvl_NO2");
}

tVLR_Armarium& GetVLRDB() {
  static tVLR_Armarium database;
  return database;
}

void tVLR_Armarium::OverrideSimplePlants() const {
  for (int p = 0; p < PlantDB.NumDBUsed; ++p) {
    tPlantDataRec& plant = PlantDB.Data[p];
    const int type = GetObjectDBIndex(plant.id);
    if (type == Missing) continue;
    const tPlantDataRec old = std::exchange(plant, fDBList[type].fPlantProperties);
    plant.id = old.id, plant.Transmittance = old.Transmittance, plant.color = old.color;
  }
  // The new properties have to be as sound as all others.
  PlantDB.CheckValidity();
  PlantDB.PostProcessDB();
}

void tVLR_Armarium::Vellomar2ObjectGrid() const {
  for (int i = 1; i <= NX; ++i)
    for (int j = 1; j <= NY; ++j)
      if (GetObjectDBIndex(SimplePlantID(i, j)) != Missing)
        GetObjectsManager().MarkColumn(i, j, "VLO" + SimplePlantID(i, j));
}

// --- Installations ---------------------------------------------------------------------------------------------------

tVLRObject::tVLRObject(const tObjectID& ID, int i, int j) : tQuorObject(ID, i, j) {
  static int created = 0;
  FName = "Vellomar " + std::to_string(created++) + " " + fID + " @" + ColumnText(i, j);
}

void tVLRObject::AddTo3DGrid() {
  const int position = PlantDB.GetDBIndexbyID(TypeID());
  if (position == Missing) return;
  const tPlantDataRec& plant = PlantDB.Data[position];
  for (int tenth = 0; tenth < 10; ++tenth)
    if (plant.LADprofil[tenth] > 0) OccupyCells(tenth / 10.0 * plant.height, (tenth + 1) / 10.0 * plant.height);
}

float tVLRObject::EvaluateActivation() {
  if (fNeighborCells.empty()) return 0;
  averagePM10 = static_cast<float>(MeanConcentration(fNeighborCells, SpPMCoarse));
  averagePM25 = static_cast<float>(MeanConcentration(fNeighborCells, SpPM25));
  averageNO2 = static_cast<float>(MeanConcentration(fNeighborCells, SpNO2));
  const tVLR_DBItem& type = getDBInfo();
  FVentilation = averagePM10 > type.fActivationLevelPM10 || averagePM25 > type.fActivationLevelPM25 ||
                 averageNO2 > type.fActivationLevelNO2;
  return FVentilation ? type.fDepositionV_Active : type.fDepositionV_Passive;
}

double tVLRObject::SumDeposedMass(int species) const {
  const Field3<double>& deposed = MassDeposed[species];
  if (!deposed.IsSized()) return 0;
  double sum = 0;
  for (int k = 1; k <= NZ; ++k)
    if (ObjectGrid(fposI, fposJ, k) == this)
      sum += deposed(fposI, fposJ, k) * LADField(fposI, fposJ, k) * DX[fposI] * DY[fposJ] * DZ[k];
  return sum;
}

std::string tVLRObject::StatusHeader() const {
  return "# simtime date time PM10averge_µg/m3 PM25Average_µg/m3 NO2Average_µg/m3 act_vd ventilation "
         "sumDeposed_PM10_mg sumDeposed_PM25_mg sumDeposed_NO2_mg ";
}

std::string tVLRObject::StatusValues() {
  const float deposition = EvaluateActivation();
  std::string values;
  for (const float value : {averagePM10, averagePM25, averageNO2, deposition}) values += FixedText(value, 5, 2) + " ";
  values += FVentilation ? "1 " : "0 ";
  for (const int species : {SpPMCoarse, SpPM25, SpNO2}) values += FixedText(SumDeposedMass(species) / 1000, 6, 2) + " ";
  return values;
}

}  // namespace quorvel
