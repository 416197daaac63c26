#pragma once

#include <string>

#include "common/database/PlantRecords.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/objects/InstallationTypes.h"
#include "kernel/objects/SimulationObjects.h"

namespace quorvel {

// A type of air-filter installation: a simple plant whose leaves are ventilated when the air is dirty.
struct tVLR_DBItem {
  static constexpr const char* ElementName = "Vellomar";
  void Read(const TDataXStorage& file, int occurrence);

  tQuorDataID fID;
  bool fActiveVent = false;                                  // not used
  float fDepositionV_Active = 0, fDepositionV_Passive = 0;   // deposition velocity with and without ventilation, m/s
  float fActivationLevelPM10 = 0, fActivationLevelPM25 = 0;  // ventilated above one of these, µg/m³
  float fActivationLevelNO2 = 0;
  tPlantDataRec fPlantProperties;
};

class tVLR_Armarium : public tInstallationTypes<tVLR_DBItem> {
 public:
  // Simple plants with the identifier of a type take its properties.
  void OverrideSimplePlants() const;
  // Columns with such a plant get an installation, too.
  void Vellomar2ObjectGrid() const;
};
tVLR_Armarium& GetVLRDB();

// An air-filter installation. In its cells, those of the plant that have leaves, it sets the deposition velocity of
// nitrogen oxides and particles.
class tVLRObject : public tQuorObject {
 public:
  tVLRObject(const tObjectID& ID, int i, int j);
  void AddTo3DGrid() override;
  void UpdateObject() override { fActDepostion = EvaluateActivation(); }

  float fActDepostion = 0;                                 // current deposition velocity, m/s
  float averagePM10 = 0, averagePM25 = 0, averageNO2 = 0;  // means of the neighbour cells, µg/m³
  bool FVentilation = false;                               // ventilated

 private:
  const tVLR_DBItem& getDBInfo() const { return GetVLRDB().TypeOfObject(TypeID()); }
  // Renews the means and the ventilation, and returns the deposition velocity that they ask for.
  float EvaluateActivation();
  // What its cells have caught of a species since the start of the run, µg.
  double SumDeposedMass(int species) const;

  std::string StatusHeader() const override;
  std::string StatusValues() override;
};

}  // namespace quorvel
