#include "kernel/output/netcdf/Catalogue.h"

#include "kernel/model/Settings.h"
#include "kernel/model/fields/SprayFields.h"

namespace quorvel {

tCatalogue setupFullOutputVarList() {
  tCatalogue list;
  const auto add = [&list](const tCatalogue& group) { list.insert(list.end(), group.begin(), group.end()); };
  add(SurfaceVariables());
  add(AirVariables());
  add(FacadeVariables());
  add(SoilVariables());
  add(RadiationVariables());
  if (SprayActive) add(SprayVariables());
  if (SourcesActive) add(PollutantVariables(list));
  return list;
}

}  // namespace quorvel
