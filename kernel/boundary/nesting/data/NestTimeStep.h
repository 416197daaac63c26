#pragma once

#include <array>
#include <vector>

#include "common/system/DateTime.h"
#include "kernel/boundary/nesting/data/InflowProfile.h"

namespace quorvel {

// The borders of the model area: the rows j = 1 and j = NY, the columns i = 1 and i = NX.
enum tInflowBorder : unsigned char { fFront, fRear, fLeft, fRight };
inline constexpr std::array AllBorders{fFront, fRear, fLeft, fRight};
inline bool RunsAlongI(tInflowBorder border) { return border == fFront || border == fRear; }

// The borders at one time.
class tNestTimeStep {
 public:
  using Border = std::vector<tInflowProfile>;
  Border& Profiles(tInflowBorder border);
  const Border& Profiles(tInflowBorder border) const;

  // Where a wind from that direction enters a grid that is turned against north; both in degrees.
  static tInflowBorder getInflowBorder(float windDirection, float modelrotation);

  // Of air and turbulence; 0 for all other types, -999 without profiles, -1 for an unknown border.
  float getMeanProfileValue(tInflowBorder inflowBorder, tNestingProfileType profileType, int heightLevel) const;
  // Over all four borders, without the missing values; -999 when nothing is left.
  float MeanOfAllBorders(int row, int level) const;

  // These need a front profile, and as many levels in all others.
  float getTa2500m(tInflowBorder border) const { return getMeanProfileValue(border, fTa, TopLevel()); }
  float getQspec2500m(tInflowBorder border) const { return getMeanProfileValue(border, fQspec, TopLevel()); }
  float getGeostrophicWind_U(tInflowBorder border) const { return getMeanProfileValue(border, fWindU, TopLevel()); }
  float getGeostrophicWind_V(tInflowBorder border) const { return getMeanProfileValue(border, fWindV, TopLevel()); }
  float getWind10m(tInflowBorder) const;  // always that of the front border

  void setdirRad(float dirRadiation) { fdirRad = dirRadiation; }
  void setdifRad(float difRadiation) { fdifRad = difRadiation; }
  void setlwRad(float lwRadiation) { flwRad = lwRadiation; }

  bool fIsCurrent = false;  // its interval holds the model time
  DateTime fDateTime;
  float fWindInflow = 0;                           // where the wind comes from, degrees
  float fdirRad = 0, fdifRad = 0, flwRad = 0;      // W/m², data of this model
  float flClouds = 0, fmClouds = 0, fhClouds = 0;  // oktas, data of a weather model
  Border fInflowFront, fInflowRear;                // index i - 1
  Border fInflowLeft, fInflowRight;                // index j - 1

 private:
  int TopLevel() const { return fInflowFront.front().getHeightLevelCount() - 1; }
};

// What a host tells of the sky.
using tSkyValues = std::array<float tNestTimeStep::*, 3>;
inline constexpr tSkyValues RadiationOfStep{&tNestTimeStep::fdirRad, &tNestTimeStep::fdifRad, &tNestTimeStep::flwRad};
inline constexpr tSkyValues CloudsOfStep{&tNestTimeStep::flClouds, &tNestTimeStep::fmClouds, &tNestTimeStep::fhClouds};

}  // namespace quorvel
