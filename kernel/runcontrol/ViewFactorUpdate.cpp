#include "kernel/runcontrol/ViewFactorUpdate.h"

#include "kernel/radiation/ViewFactors.h"
#include "kernel/radiation/ViewScape.h"
#include "kernel/radiation/ViewSphere.h"
#include "kernel/runcontrol/state/Settings.h"

namespace quorvel {

void RenewViewFactors() {
  CalcViewFactors();
  if (IVSResolution.IVSOn()) CalcIndexedViewSphere();
  CalcViewFactorsReceptors();
}

}  // namespace quorvel
