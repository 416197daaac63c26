#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "common/system/DateTime.h"

namespace quorvel {

// The borders of the model area: the rows j = 1 and j = NY, the columns i = 1 and i = NX.
enum tInflowBorder { fFront, fRear, fLeft, fRight };

// The model that the nesting data come from: this one, or a weather model.
enum tDataOrigin { fQuorvel, fWRF, fCosmo };

enum tNestingProfileType {
  fObject,
  fWindU,
  fWindV,
  fWindW,
  fTa,
  fQspec,
  fTKE,
  fEps,
  fRi,
  fKm,
  fdivLW,
  fMixingLength,
  fKm_limit,
  fkmLimit,
  fTChange,
  fKH,
  fUser,
  fNO,
  fNO2,
  fO3,
  fPM10,
  fPM25,
  fC5H8,
  fRO2,
  fHO2,
  fHeight,
  fDEM,
  fTSurface,
  fQspecSurface,
  fdirRad,
  fdiffRad,
  flwRad
};

// The vertical profile of one border column.
class tInflowProfile {
 public:
  float getWindUValue(int level) const { return fProfileData[fWindU][level]; }  // m/s
  float getWindVValue(int level) const { return fProfileData[fWindV][level]; }  // m/s
  float getWindWValue(int level) const { return fProfileData[fWindW][level]; }  // m/s
  float getTValue(int level) const { return fProfileData[fTa][level]; }         // K
  float getQspecValue(int level) const { return fProfileData[fQspec][level]; }  // g/kg
  float getTKEValue(int level) const { return fProfileData[fTKE][level]; }      // m²/s²
  float getEpsValue(int level) const { return fProfileData[fEps][level]; }      // m²/s³
  float getPollutantValue(int species, int level) const { return fProfileData[fUser + species - 1][level]; }

  std::array<std::vector<float>, 25> fProfileData;  // by tNestingProfileType, then level
};

// The borders at one time.
class tNestTimeStep {
 public:
  using Border = std::vector<tInflowProfile>;

  tInflowBorder getInflowBorder(double windDir, double modelRotation) const;
  float getTa2500m(tInflowBorder border) const;
  float getQspec2500m(tInflowBorder border) const;
  float getWind10m(tInflowBorder border) const;
  float getMeanProfileValue(tInflowBorder border, tNestingProfileType quantity, int level) const;

  DateTime fDateTime;
  float fWindInflow = 0;                           // degrees
  float fdirRad = 0, fdifRad = 0, flwRad = 0;      // W/m², data of this model
  float flClouds = 0, fmClouds = 0, fhClouds = 0;  // oktas, data of a weather model
  Border fInflowFront, fInflowRear;                // index i - 1
  Border fInflowLeft, fInflowRight;                // index j - 1
};

// Nesting data of a whole period.
class tNSTGuest {
 public:
  bool LoadFromFile(const std::string& path);
  bool LoadFromNetCDFFile(const std::string& path);
  bool checkIfValidStartEndDate(DateTime start, DateTime end) const;

  tDataOrigin fDataOrigin = fQuorvel;
  std::vector<std::unique_ptr<tNestTimeStep>> fNestTimeStepList;
};

tNSTGuest& GetNSTGuest();  // as loaded

extern tNSTGuest RegriddedNesting;  // on the levels of the model
extern tNestTimeStep NestStepNow;   // interpolated to the model time

// Written by the application of the simulation description.
extern bool NestRadiation, NestClouds;      // what the host model gives
extern bool NestPollutants;                 // any species is nested
extern std::array<bool, 10> NestedSpecies;  // by species 1..9

void SetupNestingBoundary();
void UpdateNestingForcing();  // the column, the wind at the top, clouds and border profiles
void UpdateNestingInflow();   // the border profiles only

}  // namespace quorvel
