#include "kernel/output/netcdf/Catalogue.h"

#include "kernel/model/Settings.h"
#include "kernel/model/fields/SprayFields.h"

namespace quorvel {

tCatalogue setupFullOutputVarList() {
  tCatalogue list;
  Append(list, SurfaceVariables());
  Append(list, AirVariables());
  Append(list, FacadeVariables());
  Append(list, SoilVariables());
  Append(list, RadiationVariables());
  if (SprayActive) Append(list, SprayVariables());
  if (SourcesActive) Append(list, PollutantVariables(list));
  return list;
}

}  // namespace quorvel
