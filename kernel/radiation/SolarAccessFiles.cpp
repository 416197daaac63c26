#include "kernel/radiation/SolarAccessFiles.h"

#include <exception>
#include <string_view>

#include "common/system/Files.h"
#include "common/system/Paths.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultPair.h"
#include "kernel/runcontrol/state/Constants.h"
#include "kernel/runcontrol/state/Grid.h"
#include "kernel/runcontrol/state/RunInfo.h"
#include "kernel/runcontrol/state/Settings.h"

namespace quorvel {

tSunPeriod SunDay(DateTime dayStart) { return {dayStart, 144, 10, DateToModelYearStr(dayStart)}; }

// The last step begins one hour before the end of the year.
tSunPeriod SunYear() { return {MakeDateTime(ClockYear, 1, 1), 365 * 48 - 1, 30, std::to_string(ModelYear)}; }

TQDXFile SolarAccessHeader(const std::string& tag, int border) {
  TQDXFile header;
  header.Title = SimName;
  header.SimBaseID = OutputBaseName + tag;
  header.GridsI = NX - 2 * border, header.GridsJ = NY - 2 * border;
  header.sizedx.assign(&DX[border + 1], &DX[border + 1] + header.GridsI);
  header.sizedy.assign(&DY[border + 1], &DY[border + 1] + header.GridsJ);
  header.simdate = ModelDateStr(), header.simtime = ModelTimeStr();
  const tSunVector sun = CalcSunPosition(ModelDateTime);  // there has been no radiation update yet
  header.Sunposition = sun.height < 0 ? Missing : float(sun.azimuth);
  header.WindInflow = float(WindDir - ModelRotation);
  if (header.WindInflow < 0) header.WindInflow += 360;
  FillQDXModelDescription(header);
  return header;
}

void WriteSolarAccessPair(const TQDXFile& header, const std::string& label, const std::vector<float>& data) {
  const std::string name = header.SimBaseID + label;
  WriteSolarAccessFile(name + ".QDX", [&](const std::string& path) { header.WriteFile(path); });
  WriteSolarAccessFile(name + ".QDT", [&](const std::string& path) {
    WriteFileBytes(path, {reinterpret_cast<const char*>(data.data()), data.size() * sizeof(float)});
  });
}

void WriteSolarAccessFile(const std::string& name, const std::function<void(const std::string& path)>& write) {
  const std::string path = SolarAccessFolder + "/" + SafeFileName(name);
  try {
    CreateFolder(SolarAccessFolder);
    write(path);
  } catch (const std::exception&) {
    PostLogLine("!! Error: Could not write output file " + path, fStError);
  }
}

}  // namespace quorvel
