#pragma once

#include <string>

#include "kernel/objects/InstallationTypes.h"
#include "kernel/objects/SimulationObjects.h"

namespace quorvel {

// A type of cooling device: a box with an absorber inside that is ventilated and may be watered.
struct tCoolingDev_DBItem {
  static constexpr const char* ElementName = "CoolingDevice";
  void Read(const TDataXStorage& file, int occurrence);

  tQuorDataID fID;
  std::string fName;
  float fztop = 0, fzbottom = 0;   // of the box, above the ground or roof that it stands on, m
  float fSurfaceCooler = 1;        // surface of the absorber that exchanges heat and moisture with the air, m²
  float fVentilationSpeed = 0.5F;  // at the absorber, m/s
  float fAlbedoBox = 0.3F;         // share of the light that the cover takes up
  float fEmisBox = 0.9F;           // of the cover
  float fRoughnessBox = 0.01F;     // of the cover, m
  float fEmisAbsorber = 0.9F;
  float fRoughnessAbsorber = 0.1F;   // m
  float fWateringAbsorber = 1;       // watered share of the absorber, 0 to 1
  float fSurfaceAbsorber = 2;        // m²; not used by the physics
  float fMinTempRequired = 294.15F;  // lowest air temperature at which the device works, K
  float fMaxRFAllowed = 85;          // highest relative humidity at which it works, %
};

class tCoolingDev_Armarium : public tInstallationTypes<tCoolingDev_DBItem> {
 public:
  // Columns of the area input whose plant is a type of cooling device get that device instead.
  void CoolingDev2ObjectGrid() const;
};
tCoolingDev_Armarium& GetCoolingDevDB();

// A cooling device. While the air beside it is warm and dry enough, it takes heat out of the air and gives moisture to
// it, spread evenly over its cells.
class tCoolingDevObject : public tQuorObject {
 public:
  tCoolingDevObject(const tObjectID& ID, int i, int j);
  void AddTo3DGrid() override;
  void UpdateObject() override;

  // Means of the neighbour cells
  float fAverageT = 0;                     // potential temperature, K
  float fAverageWindSpeed = 0;             // m/s
  float fAverageq = 0;                     // specific humidity, g/kg
  float fAveragerH = 0;                    // relative humidity of the two, %
  float fAverageQkw = 0, fAverageQlw = 0;  // shortwave and longwave radiation, W/m²

  float fHCBox = 0;         // heat transfer of the cover, W/(m² K)
  float fKHBox = 0;         // exchange coefficient of the cover, m²/s
  float fTBox = 293;        // K
  float fLWBox = 0;         // longwave radiation of the cover, W/m²
  float fHCAbsorber = 0;    // W/(m² K)
  float fKHAbsorber = 0;    // m²/s
  float fTAbsorber = 0;     // K
  float fqAbsorber = 0;     // specific humidity at its surface, g/kg
  float fWaterFluxact = 0;  // g/s; negative while the absorber evaporates
  bool fIsActive = false;

 private:
  const tCoolingDev_DBItem& getDBInfo() const { return GetCoolingDevDB().TypeOfObject(TypeID()); }
  void CalcAverages();
  void FindCoverTemperature();
  void FindAbsorberState();
  void CalcSources();

  std::string StatusHeader() const override;
  std::string StatusValues() override;
};

}  // namespace quorvel
