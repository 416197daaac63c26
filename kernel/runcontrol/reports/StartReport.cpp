#include "kernel/runcontrol/reports/StartReport.h"

#include <array>
#include <string>

#include "common/system/DateTime.h"
#include "common/text/Numbers.h"
#include "common/text/Strings.h"
#include "common/workspace/Installation.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Log.h"
#include "kernel/model/RunInfo.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

void LogTitle() {
  const std::string stars = "$$ *******************************************************************";
  PostLogLine("*");
  PostLogLine(stars);
  PostLogLine(ProductBanner);
  PostLogLine("$$    Simulation of the Urban Micro-Climate     ");
  PostLogLine(stars);
}

void LogPeriod() {
  const DateTime end = AddSeconds(ModelDateTime, TotalSimTime);
  const std::string startText = ModelDateStr() + " " + ModelTimeStr();
  const std::string endText = DateToModelYearStr(end) + " " + ColonToDot(TimeToHMSStr(end));
  ShowHeader2("");
  ShowHeader3("Quorvel main loop: " + startText + " to " + endText);
  PostLogLine("$$    Start: " + startText + " End: " + endText + " = " + FixedText(TotalSimTime, 1, 3) + " sec");
}

void LogTimeSteps() {
  PostLogLine("$$    Dynamical time steps:");
  PostLogLine("$$    Sun height <" + FixedText(SunHeightLimit1, 2) + "° : dt=" + FixedText(DtClass0, 2) + " s");
  PostLogLine("$$         " + FixedText(SunHeightLimit1, 2) + "-" + FixedText(SunHeightLimit2, 2) +
              "° : dt=" + FixedText(DtClass1, 2) + " s");
  PostLogLine("$$               >" + FixedText(SunHeightLimit2, 2) + "° : dt=" + FixedText(DtClass2, 2) + " s");
  PostLogLine("*");
}

void LogPollutants() {
  PostLogLine("$$ Passive Particle/Gas Concentration:");
  if (!SourcesActive) {
    PostLogLine("       Not used");
    return;
  }
  PostLogLine("       Prognostic Model used.");
  PostLogLine("       Update Interval for emission rate: " + FixedText(SourcesInterval, 2) + " s");
  for (int s = 1; s <= NrPollutants; ++s) {
    PostLogLine("       Analysed component:" + PollutantName[s]);
    PostLogLine("          Type of analysed component: Inert, " +
                (SettlingVelocity[s] > 0 ? "Sedimentation speed: " + FixedText(SettlingVelocity[s] * 100, 3) + " cm/s"
                                         : std::string("Gas")));
  }
}

void LogTurbulence() {
  if (TurbClosure == 0) {
    PostLogLine("$$ Turbulence Closure 3D Mainmodel: ", fStWarning);
    PostLogLine("$$ !! You have selected Turbulence Closure=0 = Diagnostic Model", fStWarning);
    PostLogLine("$$ !! this is possible, but for normal model simulations we URGENTLY suggest", fStWarning);
    PostLogLine("$$ !! ** NOT ** to use this model !", fStWarning);
    PostLogLine("$$ !! Use the option \"1\" (prognostic model) instead", fStWarning);
    return;
  }
  static constexpr std::array versions{"Standard (Mellor and Yamada 1982)", "Kato & Launder 1993",
                                       "Lopez et al. 2005 Modification", "QUORVEL/ Sorvane 2018 Modification"};
  static constexpr std::array boundaries{"Open Boundary", "Forced (Closed) Boundary", "Cyclic Boundary",
                                         "Forced (Nested) Boundary"};
  PostLogLine("$$ Turbulence Closure 3D Mainmodel: TKE");
  PostLogLine(std::string("$$ Turbulence Model Version: ") + versions.at(TurbModelVersion));
  PostLogLine(std::string("$$ Turbulence Model LBC: ") + boundaries.at(LBCTypeTKE - 1));
}

}  // namespace

void ReportStart() {
  LogTitle();
  LogPeriod();
  LogTimeSteps();

  if (SWAdjustFactor != 1) {
    PostLogLine("$$    You are using the option of adjusting the solar radiation !!");
    PostLogLine("$$    The selected adjustment factor is " + FixedText(SWAdjustFactor, 2) + " !");
  }
  if (ReceptorsActive) {
    PostLogLine("$$ Receptor Output  enabled for " + IntText(ReceptorList.size()) + " Receptors");
    PostLogLine("*");
  }
  LogPollutants();
  LogTurbulence();
  PostLogLine("*");
  PostLogLine("$$ Starting Quorvel Mainmodule on " + WallClockText());
}

}  // namespace quorvel
