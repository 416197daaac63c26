#pragma once

#include <optional>
#include <string>

#include "kernel/setup/description/GuideState.h"
#include "kernel/setup/description/Sections.h"

namespace quorvel {

// A simulation description: the file (.VOZO) in a project folder that says what to simulate. The values are as the file
// gives them, but for a run those that cannot be take their default; ApplyVOZOFile corrects the others.
class tVOZOFile {
 public:
  // False, with the reason in the log, when the file is missing or lacks what every description has. The element of
  // the guide is only mandatory for the guide itself.
  bool LoadFromFile(const std::string& aFilename, bool asQuorGuide);
  // Writes the element of the guide only for the guide itself.
  bool SaveToFile(const std::string& aFilename, bool asQuorGuide) const;

  std::string fFileName = "VOZOFile";
  std::string fFiletype = "VOZO";
  int fVersion = 2;
  std::string fRemark;

  std::string fSimName = "NewSimulation";
  std::string fINXFileName;  // the area input
  std::string fFilebaseName = "NewSimulation";
  std::string fOutDir;
  std::string fStartDate = "23.06.2018";
  std::string fStartTime = "07:00:00";
  int fSimDuration = 24;    // h
  double fWindSpeed = 2.5;  // at 10 m, m/s
  double fWindDir = 90;     // degrees
  double fz0 = 0.01;        // m
  double fT_H = 294.15;     // at 2500 m, K
  double fQ_H = 7;          // at 2500 m, g/kg
  double fQ_2m = 50;        // %

  // Each is there only when the file has its element.
  std::optional<tVellomarisSection> fVellomarisSection;
  std::optional<tCoolingDevSection> fCoolingDevSection;
  std::optional<tTThread_CallMain> fTThreadSection;
  std::optional<tInflowAvgSection> fInflowAvgSection;
  std::optional<tSORSection> fSORSection;
  std::optional<tParallelSection> fParallelSection;
  std::optional<tRadiationSchemeSection> fRadSchemeSection;
  std::optional<tRuzazEduSection> fRuzazEduSection;
  std::optional<tBuildingSection> fBuildingSection;
  std::optional<tSolarAdjustSection> fSolarAdjustSection;
  std::optional<tBackgroundSection> fBackgroundSection;
  std::optional<tCloudSection> fCloudSection;
  std::optional<tOutputSection> fOutputSection;
  std::optional<tNestingSection> fNestingSection;
  std::optional<tFullFoSection> fFullFoSection;
  std::optional<tSimpleFoSection> fSimpleFoSection;
  std::optional<tTimeStepsSection> fTimeStepsSection;
  std::optional<tLBCSection> fLBCSection;
  std::optional<tTurbulenceSection> fTurbulenceSection;
  std::optional<tSourcesSection> fSourcesSection;
  std::optional<tSoilSection> fSoilSection;
  std::optional<tTimingSection> fTimingSection;
  std::optional<tPlantModelSection> fPlantModelSection;
  std::optional<tFacadeSection> fFacadeSection;
  std::optional<tBoughwaySection> fBoughwaySection;

  tGuideState fGuide;
};

}  // namespace quorvel
