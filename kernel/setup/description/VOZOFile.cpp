#include "kernel/setup/description/VOZOFile.h"

#include <stdexcept>

#include "common/keyedfile/DataXStorage.h"
#include "kernel/model/Log.h"
#include "kernel/model/input/InputCheck.h"
#include "kernel/setup/description/FieldAccess.h"
#include "kernel/setup/description/SectionFields.h"

namespace quorvel {

namespace {

template <class Access>
void MainFields(tVOZOFile& s, const Access& field) {
  field("simName", s.fSimName, "NewSimulation");
  field("INXFile", s.fINXFileName);
  field("filebaseName", s.fFilebaseName, "NewSimulation");
  field("outDir", s.fOutDir);
  field("startDate", s.fStartDate, "23.06.2018");
  field("startTime", s.fStartTime, "07:00:00");
  field("simDuration", s.fSimDuration, 24);
  field("windSpeed", s.fWindSpeed, 2.5f);
  field("windDir", s.fWindDir, 90);
  field("z0", s.fz0, 0.01f);
  field("T_H", s.fT_H, 294.15f);
  field("Q_H", s.fQ_H, 7);
  field("Q_2m", s.fQ_2m, 50);
}

// The optional elements in the order in which they are written.
template <class Body>
void ForEachSection(tVOZOFile& s, const Body& body) {
  body("TThread", s.fTThreadSection);
  body("ModelTiming", s.fTimingSection);
  body("Soil", s.fSoilSection);
  body("Sources", s.fSourcesSection);
  body("Turbulence", s.fTurbulenceSection);
  body("LBC", s.fLBCSection);
  body("SimpleForcing", s.fSimpleFoSection);
  body("FullForcing", s.fFullFoSection);
  body("Nesting", s.fNestingSection);
  body("TimeSteps", s.fTimeStepsSection);
  body("OutputSettings", s.fOutputSection);
  body("Clouds", s.fCloudSection);
  body("Background", s.fBackgroundSection);
  body("SolarAdjust", s.fSolarAdjustSection);
  body("Building", s.fBuildingSection);
  body("RuzazEdu", s.fRuzazEduSection);
  body("RadScheme", s.fRadSchemeSection);
  body("Parallel", s.fParallelSection);
  body("SOR", s.fSORSection);
  body("InflowAvg", s.fInflowAvgSection);
  body("Vellomaris", s.fVellomarisSection);
  body("CoolingDevice", s.fCoolingDevSection);
  body("PlantModel", s.fPlantModelSection);
  body("Facades", s.fFacadeSection);
  body("Boughway", s.fBoughwaySection);
}

void ReadHeader(TDataXStorage& file, tVOZOFile& description) {
  file.Collectelements("Header");
  const FieldReader field(file);
  field("filetype", description.fFiletype, "VOZO");
  field("version", description.fVersion, 1);
  field("remark", description.fRemark);
}

void ReadSections(TDataXStorage& file, tVOZOFile& description) {
  const FieldReader field(file, description.fVersion);
  if (file.Collectelements("OutputTiming") > 0) TimingFields(description.fOutputSection.emplace(), field);
  ForEachSection(description, [&](const char* element, auto& section) {
    if (file.Collectelements(element) > 0) Fields(section.emplace(), field);
  });
}

void ReadGuideState(TDataXStorage& file, tGuideState& guide) {
  file.Collectelements("QuorGuide");
  const FieldReader field(file);
  Fields(guide, field);
  std::string edited;
  field("LastEdited", edited, "01.01.1970 12:00:00");
  if (edited.size() < 19) return;
  guide.fLastEdited = ReadDateTime(edited.substr(0, 10), edited.substr(11, 8)).value_or(guide.fLastEdited);
}

}  // namespace

bool tVOZOFile::LoadFromFile(const std::string& aFilename, bool asQuorGuide) try {
  *this = {};
  fFileName = aFilename;
  TDataXStorage file;
  if (file.InitXFileReader(aFilename) < 0 || file.Collectelements("Header") < 0) {
    PostLogLine("!! The simulation file " + aFilename + " is missing or empty.", fStError);
    return false;
  }
  InputCheck check(file, aFilename);
  if (!asQuorGuide && !check.CheckAll()) return false;
  file.SetElementMandatory(true);
  ReadHeader(file, *this);
  file.Collectelements("mainData");
  MainFields(*this, FieldReader(file));
  file.SetElementMandatory(false);
  ReadSections(file, *this);
  file.SetElementMandatory(asQuorGuide);
  ReadGuideState(file, fGuide);
  return true;
} catch (const std::exception& error) {
  PostLogLine(std::string("!! ") + error.what(), fStError);
  return false;
}

bool tVOZOFile::SaveToFile(const std::string& aFilename, bool asQuorGuide) const try {
  tVOZOFile copy = *this;  // the tables of keys serve both ways and need a value that they could fill
  TDataXStorage file;
  file.SetDataXFileMetadata({.ContentInfo = fFiletype, .Version = fVersion, .Remark = fRemark});
  file.InitXFileWriter(aFilename);
  const FieldWriter field(file);

  file.InitNewElement("mainData");
  MainFields(copy, field);
  file.FinalizeElement();
  ForEachSection(copy, [&](const char* element, auto& section) {
    if (!section) return;
    file.InitNewElement(element);
    Fields(*section, field);
    file.FinalizeElement();
  });
  if (asQuorGuide) {
    file.InitNewElement("QuorGuide");
    Fields(copy.fGuide, field);
    field("LastEdited", DateText(fGuide.fLastEdited) + " " + TimeText(fGuide.fLastEdited));
    file.FinalizeElement();
  }
  file.FinalizeXDataFile();
  return true;
} catch (const std::exception& error) {
  PostLogLine(std::string("!! ") + error.what(), fStError);
  return false;
}

}  // namespace quorvel
