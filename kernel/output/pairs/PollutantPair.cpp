#include "common/text/Strings.h"
#include "kernel/model/Clock.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/PollutantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"

namespace quorvel {

namespace {

// One property of some species, added up and scaled.
tCellValue SumOf(const PerSpecies<Field3<double>>& fields, const std::vector<int>& species, double factor) {
  return [=, &fields](int i, int j, int k) {
    double sum = 0;
    for (const int s : species) sum += ValueIfSized(fields[s], i, j, k);
    return sum * factor;
  };
}

// µg/s of a whole cell
tCellValue SourceOf(const std::vector<int>& species) {
  return [perMass = SumOf(EmissionRate, species, AirDensity)](int i, int j, int k) {
    return perMass(i, j, k) * static_cast<float>(DX[i] * DY[j] * DZ[k]);
  };
}

}  // namespace

std::vector<tQuantity> PollutantFlowQuantities() {
  std::vector<tQuantity> quantities{{"%z cart", [](int, int, int k) { return ZLevel[k]; }},
                                    {"Objects", PollutantFileObjectCode}};
  Append(quantities, WindQuantities());
  Append(quantities, {
                         {"Pot. Temperature (K)", ValueOf(PotTemp)},
                         {"Spec. Humidity (g/kg)", ValueOf(SpecHumField)},
                         {"Relative Humidity (%)", RelativeHumidityAtCell, InAir, 0},
                         {"Vertical Exchange Coef. Impuls (m²/s)", ValueOf(KmVert)},
                         {"Horizontal Exchange Coef. Impuls (m²/s)", ValueOf(KmHor)},
                     });
  return quantities;
}

std::vector<tQuantity> SpeciesQuantities(int s) {
  const std::string name = ReplaceAll(PollutantName[s], ",", ";");  // headers separate the variables by commas
  return {
      {name + " Concentration (µg/m3)", ConcentrationOf(s)},
      {name + " Source (µg/s)", SourceOf({s})},
      {name + " Deposition velocity  (mm/s)", SumOf(DepositionSpeed, {s}, 1000)},
      {name + " Total Deposed Mass (µg/m2)", SumOf(MassDeposed, {s}, 1)},
      {name + " Reaction Term ()", SumOf(ReactionRate, {s}, 1)},
  };
}

std::vector<tQuantity> NitrogenOxideQuantities() {
  const double perSecond = TotalSimTime > 0 ? 1 / TotalSimTime : 0;
  return {
      {"NOx Concentration (µg/m3)", SumOf(PollutantConc, {SpNO, SpNO2}, AirDensity)},
      {"NOx Source (µg/s)", SourceOf({SpNO, SpNO2})},
      {"NOx Deposition velocity (mm/s)", SumOf(DepositionSpeed, {SpNO}, 1000)},
      {"NOx Total Deposed Mass (µg/m2)", SumOf(MassDeposed, {SpNO, SpNO2}, 1)},
      {"NOx Depos. Conc. Rel. to Time (µg/m2*s)", SumOf(MassDeposed, {SpNO, SpNO2}, perSecond)},
  };
}

void WritePollutantQDX(const std::string& name, const std::string& title, tSimFileState state) {
  std::vector<tQuantity> quantities = PollutantFlowQuantities();
  for (int s = 1; s <= NrPollutants; ++s) Append(quantities, SpeciesQuantities(s));
  if (NrPollutants > 1) Append(quantities, NitrogenOxideQuantities());
  WriteResultPair(PollutantsFolder, name, ResultHeader(fcPollutants, "_POLU_", title, state), quantities);
}

}  // namespace quorvel
