#include "tests/kernel/HostFiles.h"

#include <chrono>
#include <cstdio>
#include <sstream>

namespace quorvel {

namespace {

// By row of a profile.
// clang-format off
constexpr const char* VariableNames[] = {
    nullptr, "T", "U", "V", "W", "SpecHum", "TKE", "Objects", "Ri", "VertExchCoefImp", "Dissipation", "DivRlwTempChange",
    "KMLim", "LocalMixLength", nullptr, "KH", "UserConc", "NOConc", "NO2Conc", "OzoneConc", "PMCoarseConc", "PM25Conc",
    "IsopreneConc", "C5H9O3Conc", "HO2Conc"};
// clang-format on

std::ostringstream WithAllDigits() {
  std::ostringstream text;
  text.precision(9);
  return text;
}

std::string TimeTags(DateTime t) { return "<date> " + DateText(t) + " </date>\n<time> " + TimeText(t) + " </time>\n"; }

void WriteProfile(std::ostream& text, const tInflowProfile& profile) {
  const TArray2DFloat& data = profile.fProfileData;
  text << "<gridPosI> " << profile.fGridPositionI << " </gridPosI>\n<gridPosJ> " << profile.fGridPositionJ
       << " </gridPosJ>\n<profileData type=\"matrix-data\" dataI=\"" << data.SizeI() << "\" dataJ=\"" << data.SizeJ()
       << "\">\n";
  for (int level = 0; level < data.SizeJ(); ++level)
    for (int row = 0; row < data.SizeI(); ++row) text << data(row, level) << (row + 1 < data.SizeI() ? "," : "\n");
  text << "</profileData>\n";
}

// Null inside the area.
const tInflowProfile* ProfileAt(const tNestTimeStep& step, std::size_t i, std::size_t j) {
  if (i == 0) return &step.fInflowLeft[j];
  if (i + 1 == step.fInflowFront.size()) return &step.fInflowRight[j];
  if (j == 0) return &step.fInflowFront[i];
  return j + 1 == step.fInflowLeft.size() ? &step.fInflowRear[i] : nullptr;
}

template <class Value>
void WriteVariable(std::ostream& text, const tNSTGuest& data, const char* name, int levels, const Value& valueOf) {
  const char* separator = " = ";
  text << name;
  for (const tNestTimeStep& step : data.fNestTimeStepList)
    for (int k = 0; k < levels; ++k)
      for (int j = 0; j < data.fGridsJJ; ++j)
        for (int i = 0; i < data.fGridsII; ++i) {
          const tInflowProfile* profile = ProfileAt(step, i, j);
          text << separator << (profile ? valueOf(*profile, k) : -999);
          separator = ",";
        }
  text << " ;\n";
}

template <class Value>
void WriteForEachStep(std::ostream& text, const tNSTGuest& data, const std::string& name, const Value& valueOf) {
  text << name;
  for (const tNestTimeStep& step : data.fNestTimeStepList)
    text << (&step == data.fNestTimeStepList.data() ? " = " : ",") << std::showpoint << valueOf(step);
  text << std::noshowpoint << " ;\n";
}

}  // namespace

std::string NestingText(const tNSTGuest& data) {
  std::ostringstream text = WithAllDigits();
  text << "<QUORVEL_Datafile>\n<Header>\n<version>1</version>\n</Header>\n<parameterinfo>\n<dataOrigin> "
       << int(data.fDataOrigin) << " </dataOrigin>\n</parameterinfo>\n";
  for (const tNestTimeStep& step : data.fNestTimeStepList)
    text << "<nestTimeStep>\n"
         << TimeTags(step.fDateTime) << "<dirRad> " << step.fdirRad << " </dirRad>\n<difRad> " << step.fdifRad
         << " </difRad>\n<lwRad> " << step.flwRad << " </lwRad>\n</nestTimeStep>\n";
  const char* const elements[] = {"inflowFront", "inflowRear", "inflowLeft", "inflowRight"};
  for (const tNestTimeStep& step : data.fNestTimeStepList)
    for (const tInflowBorder border : AllBorders)
      for (const tInflowProfile& profile : step.Profiles(border)) {
        text << "<" << elements[border] << ">\n" << TimeTags(step.fDateTime);
        WriteProfile(text, profile);
        text << "</" << elements[border] << ">\n";
      }
  return text.str() + "</QUORVEL_Datafile>\n";
}

std::string NestingCDL(const tNSTGuest& data) {
  const tInflowProfile& first = data.fNestTimeStepList[0].fInflowFront[0];
  const int levels = first.getHeightLevelCount();
  const DateTime start = data.getNestingStartDateTime();
  const std::string date = DateText(start);

  std::ostringstream text = WithAllDigits();
  text << "netcdf host {\ndimensions:\nGridsI = " << data.fGridsII << " ;\nGridsJ = " << data.fGridsJJ
       << " ;\nGridsK = " << levels << " ;\nTime = " << data.fNestTimeStepList.size() << " ;\n"
       << "variables:\nfloat GridsK(GridsK) ;\nfloat Time(Time) ;\nTime:units = \"Minutes since " << date.substr(6)
       << "-" << date.substr(3, 2) << "-" << date.substr(0, 2) << " " << TimeText(start) << "\" ;\n";
  const char* const skyNames[2][3] = {{"QSWDirHor", "QSWDiffHor", "QLWSky"},
                                      {"CloudsLow", "CloudsMedium", "CloudsHigh"}};
  for (int n = 0; n < 3; ++n)
    WriteForEachStep(text, data, std::string("Time:") + skyNames[data.fDataOrigin != fQuorvel][n],
                     [&](const tNestTimeStep& step) { return step.*data.GivenSkyValues()[n]; });
  text << "float ZTopo(Time, GridsJ, GridsI) ;\n";
  for (const char* name : VariableNames)
    if (name) text << "float " << name << "(Time, GridsK, GridsJ, GridsI) ;\n";
  text << ":NestingFileVersion = 1 ;\n:DataOrigin = " << int(data.fDataOrigin)
       << " ;\n:SizeDX = 3.f ;\n:SizeDY = 4.f ;\n";

  text << "data:\nGridsK";
  for (int k = 0; k < levels; ++k) text << (k == 0 ? " = " : ",") << first.getHeight(k);
  text << " ;\n";
  WriteForEachStep(text, data, "Time", [&](const tNestTimeStep& step) {
    return std::chrono::duration<double>(step.fDateTime - start).count() / 60;
  });
  WriteVariable(text, data, "ZTopo", 1, [](const tInflowProfile& profile, int) { return profile.fZTopo; });
  for (int row = 0; row < tInflowProfile::RowCount; ++row)
    if (VariableNames[row])
      WriteVariable(text, data, VariableNames[row], levels,
                    [row](const tInflowProfile& profile, int k) { return profile.fProfileData(row, k); });
  return text.str() + "}\n";
}

bool Ncgen(const std::string& cdl, const std::string& path, const std::string& kind) {
  FILE* pipe = popen(("ncgen -k " + kind + " -o '" + path + "'").c_str(), "w");
  if (!pipe) return false;
  std::fwrite(cdl.data(), 1, cdl.size(), pipe);
  return pclose(pipe) == 0;
}

}  // namespace quorvel
