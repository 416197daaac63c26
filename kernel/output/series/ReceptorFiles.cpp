#include "kernel/output/series/ReceptorFiles.h"

#include "common/system/Paths.h"
#include "common/workspace/Installation.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/FiniteValues.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/ResultFile.h"

namespace quorvel {

namespace {

struct tReceptorTexts {
  std::string fileStart;
  std::string seriesTitle, snapshotTitle;  // behind the receptor's name and before the version; empty = no snapshots
  std::string columns;
};

// By tReceptorTopic
const tReceptorTexts ReceptorTexts[] = {
    {"ATM ", " Time series Atmosphere created with ", " Atmosphere, created with",
     "# Date Time modtime(min) z(m) u  v w wSpeed wDir T dT/dt q q.rel Km.vert Km.vert.rel Km.hor E Eps Tmrt LAD Tleaf "
     "Hleaf LEleaf Rs CO2 CO2.flx SW.dir SW.dif Press.p Mass E.mech Rlw.warming SVF.bldg SVF.bldg+veg "
     "dT_CoolingSetpoint CoolingHours dt_HeatingSetpoint HeatingHours"},
    {"SOI ", " Time series Soil created with ", " Soil, created with ",
     "# Date Time modtime(min) -z(cm) T(°C) Vol_WaterContent(m3/m-3) Temperature_Diffusifity *10e6"},
    {"FLX ", " Time series Surface/Fluxes created with ", "",
     "# Date Time modtime(min) z T0 dT0/dt q0 uv1 w1 T1 H LE G Km0 Kh0 Qsw.dir Qsw.dif Qsw.refl_in Qlw.Budg "
     "Qlw.upperHemisphere"}};

std::string SeriesName(const tReceptorTexts& texts, const tReceptor& receptor) {
  return texts.fileStart + OutputBaseName + " " + receptor.name + ".1DT";
}

void WriteTable(const tReceptor& receptor, const std::string& name, const std::string& title,
                const std::string& columns, const std::vector<std::string>& rows) {
  std::vector<std::string> lines{"# Receptor: " + receptor.name + title + ProductBanner, columns};
  lines.insert(lines.end(), rows.begin(), rows.end());
  WriteResultLines(ReceptorFolder(receptor), name, lines);
}

}  // namespace

std::string ReceptorFolder(const tReceptor& receptor) { return ReceptorsFolder + "/" + SafeFileName(receptor.name); }

void CreateReceptorFiles() {
  for (const tReceptor& receptor : ReceptorList) {
    const std::string folder = ReceptorFolder(receptor);
    if (!FolderExists(folder)) PostLogLine("  ... Creating " + folder);
    for (const tReceptorTexts& texts : ReceptorTexts)
      WriteTable(receptor, SeriesName(texts, receptor), texts.seriesTitle, texts.columns, {});
  }
}

std::string ReceptorRowStart(float minutes, const std::string& firstColumn) {
  return ModelDateStr() + " " + ModelTimeStr() + " " + ReceptorColumn(minutes, 4, 0) + firstColumn + " ";
}

std::string ReceptorColumn(double value, int width, int decimals) { return ResultText(value, decimals, width) + " "; }

void WriteReceptorRows(tReceptorTopic topic, const tReceptor& receptor, const std::vector<std::string>& rows) {
  const tReceptorTexts& texts = ReceptorTexts[topic];
  if (!texts.snapshotTitle.empty())
    WriteTable(
        receptor,
        texts.fileStart + ModelDateStr() + " " + ModelTimeStr() + " " + OutputBaseName + " " + receptor.name + ".1DR",
        texts.snapshotTitle, texts.columns, rows);
  AppendToSeries(ReceptorFolder(receptor), SeriesName(texts, receptor), rows);
}

}  // namespace quorvel
