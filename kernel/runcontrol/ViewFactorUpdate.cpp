#include "kernel/runcontrol/ViewFactorUpdate.h"

#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/output/pairs/ViewFiles.h"
#include "kernel/radiation/RayGrid.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/ViewScape.h"
#include "kernel/radiation/viewsphere/ViewSphere.h"

namespace quorvel {

namespace {

// Computes the view scape of every receptor and writes its result files.
void CalcViewFactorsReceptors() {
  if (ReceptorList.empty()) return;
  ShowHeader2("Calculating hires 3D View factors for receptors...");
  RayGrid.Update();
  for (int r = 0; r < static_cast<int>(ReceptorList.size()); ++r) {
    const tZadiRuzevColumnHires column = CalcViewScape(ReceptorList[r]);
    ShowHeader3("Working on Receptor  " + ReceptorList[r].name + ": 100%. Writing QDX/QDT files...");
    WriteZadiRuzevQDX(column, r, OutputBaseName, fsNormal);
  }
}

}  // namespace

void RenewViewFactors() {
  CalcViewFactors();
  if (IVSResolution.IVSOn()) CalcIndexedViewSphere();
  CalcViewFactorsReceptors();
}

}  // namespace quorvel
