#include "kernel/model/fields/CO2Fields.h"

#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field3<double> CO2Field, CO2SourceField;
double CO2Background = 0, MaxDeltaCO2 = 0;
bool CO2SourcesOn = false;

void AllocateCO2Arrays() {
  for (auto* field : {&CO2Field, &CO2SourceField}) field->Resize(NXAlloc + 1, NYAlloc + 1, NZAlloc + 1);
}

void ResetCO2Arrays() {
  CO2Field.Fill(0), CO2SourceField.Fill(0);
  MaxDeltaCO2 = 0;
}

}  // namespace quorvel
