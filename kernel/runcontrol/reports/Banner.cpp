#include "kernel/runcontrol/reports/Banner.h"

#include "common/text/Numbers.h"
#include "common/workspace/Installation.h"
#include "common/workspace/Workspace.h"
#include "kernel/model/CpuSettings.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"

namespace quorvel {

void ShowTitle() {
  PostLogLine("", fStLogo);
  PostLogLine("*");
  PostLogLine(BannerTitle, fStHead);
  PostLogLine("         Simulation of the Urban Micro-Climate", fStHead);
  PostLogLine(" ", fStHead);
}

void ShowBanner() {
  BannerTitle = ProductBanner + " Build " + BuildVersionText;
  ShowTitle();
  PostLogLine("Wind, heat, humidity, radiation, soil, plants, walls and pollutants", fStHead2);
  PostLogLine("of streets, courtyards and parks", fStHead2);
  PostLogLine("I am: " + NodeName, fStHead2);
  PostLogLine("My workspace: " + GetWorkspace().Path(), fStHead2);
  PostLogLine(BuildNumberText, fStHead2);
  PostLogLine("*");

  PostLogLine("*");
  PostLogLine("Quorvel CPU Parallelization Settings:", fStHead2);
  PostLogLine("      Number Cores Installed: " + IntText(CPUSettings.NrCoresInstalled, 2), fStHead2);
  PostLogLine("      Number Cores/Threads Available: " + IntText(CPUSettings.NrCoresAvailable, 2) + "/" +
                  IntText(CPUSettings.NrThreadsAvailable, 2),
              fStHead2);
  PostLogLine("*");

  ShowHeader2(ProductBanner);
  ShowHeader3("Welcome to Quorvel...");
  ShowHeader1("");
}

}  // namespace quorvel
