#include "kernel/model/fields/SprayFields.h"

#include "kernel/model/grid/OptionalField.h"

namespace quorvel {

bool SprayActive = false;
Field3<double> SprayConc, SpraySource, SprayEvaporation, SprayCooling;
double MaxDeltaSpray = 0;

void AllocateWaterSprayArrays() {
  for (auto* field : {&SprayConc, &SpraySource, &SprayEvaporation, &SprayCooling}) SizeIf(SprayActive, *field);
}

void ResetWaterSprayFields() { SprayConc.Fill(0); }

}  // namespace quorvel
