#include "kernel/model/fields/RadiationFields.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/output/CellValues.h"
#include "kernel/output/ObjectCode.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/radiation/ViewFactors.h"

namespace quorvel {

namespace {

double RelativeDirectSW(int i, int j, int k) { return DirectSWTop > 0 ? DirectSW(i, j, k) / DirectSWTop : 0; }

double DiffuseFromSky(int i, int j, int k) { return DiffuseSWFactor(i, j, k) * DiffuseSWTop; }

double TotalSW(int i, int j, int k) {
  return DirectSWTop > 0 ? DirectSW(i, j, k) + DiffuseSWAtCell(i, j, k) + ReflectedSWAtCell(i, j, k) : 0;
}

// A share of the view, from the upper or the lower half of the sphere.
template <class Viewshed>
tCellValue ViewOf(const Field3<Viewshed>& half, double tViewshed::*share) {
  return [&half, share](int i, int j, int k) { return half(i, j, k).*share; };
}

}  // namespace

std::vector<tQuantity> RadiationQuantities() {
  return {
      {"Objects ( )", RadiationFileObjectCode},
      {"Q_sw Direct (W/m²)", ValueOf(DirectSW)},
      {"Q_sw Direct Relative ()", RelativeDirectSW},
      {"Q_sw Diffuse (W/m²)", DiffuseSWAtCell},
      {"Q_sw Reflected Upper Hemisphere (W/m²)", ValueOf(RadiationFields[ViewUp]), InAir},
      {"Q_lw  Upper Hemisphere (W/m²)", ValueOf(LWFluxes[ViewUp]), InAir},
      {"Q_sw Reflected Lower Hemisphere (W/m²)", ValueOf(RadiationFields[ViewDown]), InAir},
      {"Q_lw  Lower Hemisphere (W/m²)", ValueOf(LWFluxes[ViewDown]), InAir},
      {"ViewFactor Up Sky ( )", ViewOf(ViewShedGrid, &tViewshed::Sky), InAir},
      {"ViewFactor Up Buildings ( )", ViewOf(ViewShedGrid, &tViewshed::Building), InAir},
      {"ViewFactor Up Vegetation ( )", ViewOf(ViewShedGrid, &tViewshed::Vegetation), InAir},
      {"ViewFactor Up Soil ( )", ViewOf(ViewShedGrid, &tViewshed::Soil), InAir},
      {"ViewFactor Down Sky ( )", ViewOf(ViewShedGridDown, &tViewshed::Sky), InAir},
      {"ViewFactor Down Buildings ( )", ViewOf(ViewShedGridDown, &tViewshed::Building), InAir},
      {"ViewFactor Down Vegetation ( )", ViewOf(ViewShedGridDown, &tViewshed::Vegetation), InAir},
      {"ViewFactor Down Soil ( )", ViewOf(ViewShedGridDown, &tViewshed::Soil), InAir},
      {"Q_sw Diffuse without Sec Source (W/m²)", DiffuseFromSky, InAir},
      {"Q_sw Diffuse Sec Source (W/m²)", ValueOf(ScatteredSW), InAir},
      {"Q_sw Sum dir+dif+refl (W/m²)", TotalSW},
  };
}

void WriteRadiationQDX(const std::string& name, const std::string& title, tSimFileState state) {
  WriteResultPair(RadiationFolder, name, ResultHeader(fcRadiation, "_RD_", title, state), RadiationQuantities());
}

}  // namespace quorvel
