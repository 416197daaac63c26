#pragma once

#include <string>

#include "common/system/DateTime.h"

namespace quorvel {

// What the editor of simulation descriptions keeps in a file for itself: the pages and controls that its user left.
struct tGuideState {
  int fMainPurpose = -999;
  DateTime fLastEdited = LocalNow();
  int fLastActivePage = 10;
  std::string fOrdamoFileName = "NoValue";
  std::string fEPWFile;
  int fLevel = 0;
  int frg_easyTemp = 1, ftrack_tempDay = 28, ftrack_tempNight = 16, frg_easyWindSpeed = 1, frg_easyWindDir = 2;
  float fEasyWindSpdValue = 2.5, fEasyWindDirValue = 90;
  int frg_easyCPUCores = 0, frg_measuredData = 1, frg_SimpleorFo = 0, frg_Facades = 0;

  bool fBuildingIndoorTempChecked = false, fLBCChecked = false, fPollutantsChecked = false, fSolarAdjustChecked = false,
       fCloudsChecked = false, fSoilChecked = false, fAvgInflowChecked = false, fBackgroundConcChecked = false,
       fSORChecked = false, fTurbulenceModelChecked = false, fThreadingChecked = false, fFlowStepsChecked = false,
       fOutputTimingChecked = false, fTimestepsChecked = false, fTimingChecked = false, fPlantSectionsChecked = false,
       fFacadeChecked = false, fBeginnerTempChecked = false, fBeginnerWindChecked = false,
       fBeginnerWinddirChecked = false;
  bool fBuildingIndoorTempEdited = false, fLBCEdited = false, fPollutantsEdited = false, fSolarAdjustEdited = false,
       fCloudsEdited = false, fSoilEdited = false, fAvgInflowEdited = false, fBackgroundConcEdited = false,
       fSOREdited = false, fTurbulenceModelEdited = false, fOutputTimingEdited = false, fFlowStepsEdited = false,
       fTimestepsEdited = false, fTimingEdited = false, fPlantSectionsEdited = false, fFacadeEdited = false;
};

// Its keys, as in SectionFields.h.
template <class Access>
void Fields(tGuideState& s, const Access& field) {
  field("mainPurpose", s.fMainPurpose, -999);
  field("lastActivePage", s.fLastActivePage, 0);
  field("EPWFile", s.fEPWFile);
  field("Level", s.fLevel, 0);
  field("rg_easyTemp", s.frg_easyTemp, 1);
  field("track_tempDay", s.ftrack_tempDay, 28);
  field("track_tempNight", s.ftrack_tempNight, 16);
  field("rg_easyWindSpeed", s.frg_easyWindSpeed, 1);
  field("rg_easyWindDir", s.frg_easyWindDir, 0);
  field("EasyWindSpdValue", s.fEasyWindSpdValue, 2.5f);
  field("EasyWindDirValue", s.fEasyWindDirValue, 0);
  field("rg_easyCPUCores", s.frg_easyCPUCores, 1);
  field("ordamoFileName", s.fOrdamoFileName);
  field("rg_SimpleorFo", s.frg_SimpleorFo, 0);
  field("rg_measuredData", s.frg_measuredData, 1);
  field("rg_Facades", s.frg_Facades, 0);

  field("buildingIndoorTempEdited", s.fBuildingIndoorTempEdited, false);
  field("LBCEdited", s.fLBCEdited, false);
  field("pollutantsEdited", s.fPollutantsEdited, false);
  field("solarAdjustEdited", s.fSolarAdjustEdited, false);
  field("cloudsEdited", s.fCloudsEdited, false);
  field("soilEdited", s.fSoilEdited, false);
  field("avgInflowEdited", s.fAvgInflowEdited, false);
  field("backgroundConcEdited", s.fBackgroundConcEdited, false);
  field("SOREdited", s.fSOREdited, false);
  field("turbulenceModelEdited", s.fTurbulenceModelEdited, false);
  field("outputTimingEdited", s.fOutputTimingEdited, false);
  field("flowStepsEdited", s.fFlowStepsEdited, false);
  field("timestepsEdited", s.fTimestepsEdited, false);
  field("timingEdited", s.fTimingEdited, false);
  field("plantsEdited", s.fPlantSectionsEdited, false);
  field.EitherKey("facadesEdited", "facadeEdited", s.fFacadeEdited, false);

  field("buildingIndoorTempChecked", s.fBuildingIndoorTempChecked, false);
  field("LBCChecked", s.fLBCChecked, false);
  field("pollutantsChecked", s.fPollutantsChecked, false);
  field("solarAdjustChecked", s.fSolarAdjustChecked, false);
  field("cloudsChecked", s.fCloudsChecked, false);
  field("soilChecked", s.fSoilChecked, false);
  field("avgInflowChecked", s.fAvgInflowChecked, false);
  field("backgroundConcChecked", s.fBackgroundConcChecked, false);
  field("SORChecked", s.fSORChecked, false);
  field("turbulenceModelChecked", s.fTurbulenceModelChecked, false);
  field("threadingChecked", s.fThreadingChecked, false);
  field("flowStepsChecked", s.fFlowStepsChecked, false);
  field("outputTimingChecked", s.fOutputTimingChecked, false);
  field("timestepsChecked", s.fTimestepsChecked, false);
  field("timingChecked", s.fTimingChecked, false);
  field("plantsChecked", s.fPlantSectionsChecked, false);
  field("facadeChecked", s.fFacadeChecked, false);
  field("beginnerTempChecked", s.fBeginnerTempChecked, false);
  field("beginnerWindChecked", s.fBeginnerWindChecked, false);
  field("beginnerWinddirChecked", s.fBeginnerWinddirChecked, false);
}

}  // namespace quorvel
