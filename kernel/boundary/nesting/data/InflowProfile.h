#pragma once

#include <optional>
#include <vector>

#include "common/keyedfile/Arrays.h"

namespace quorvel {

// clang-format off
enum tNestingProfileType : unsigned char {
  fObject, fWindU, fWindV, fWindW, fTa, fQspec, fTKE, fEps, fRi, fKm, fdivLW, fMixingLength, fKm_limit, fkmLimit,
  fTChange, fKH, fUser, fNO, fNO2, fO3, fPM10, fPM25, fC5H8, fRO2, fHO2, fHeight, fDEM, fTSurface, fQspecSurface,
  fdirRad, fdiffRad, flwRad
};
// clang-format on

using t3DArraySingle = Field3<float>;

// A cell of the host model that contributes to one level of a profile.
struct tInterpolCell {
  int I_Host = 0, J_Host = 0;
  int K_Host = 0;      // the level of the profile
  float inv_Dist = 0;  // 1/m
  float weight = 0;
};

// The vertical profile of one border column at the time of its step. Level 0 is the lowest; -999 is a missing value.
class tInflowProfile {
 public:
  // The rows of fProfileData, in the order of the text file.
  // clang-format off
  enum Row {
    Height,               // m
    T,                    // potential temperature, K
    WindU, WindV, WindW,  // along the axes of the grid, m/s
    Qspec,                // g/kg
    TKE,                  // m²/s²
    Object, Ri,
    Km,                   // m²/s
    Eps,                  // m²/s³
    TChange,              // by long-wave radiation, K/h
    KmLimit,              // m²/s
    MixLength,            // m
    Inflow,               // unused
    KH,                   // m²/s
    UserPollu, NO, NO2, O3, PM10, PM25, C5H8, RO2, HO2,  // species 1 to 9, µg/m³
    RowCount
  };
  // clang-format on
  static Row RowOfSpecies(int species) { return Row(UserPollu + species - 1); }

  tInflowProfile(int nmbrParams, int dimK) : fProfileData(nmbrParams, dimK) {}

  void setLengthProfileData(int nmbrParams, int dimK) { fProfileData.Resize(nmbrParams, dimK); }
  int getHeightLevelCount() const { return fProfileData.SizeI() > 0 ? fProfileData.SizeJ() : 0; }

  float ValueOrMissing(int row, int level) const;         // a file may give fewer rows and levels than others have
  float getPollutantValue(int level, int species) const;  // 0 for an unknown species

  float getHeight(int level) const { return fProfileData(Height, level); }
  float getTValue(int level) const { return fProfileData(T, level); }
  float getWindUValue(int level) const { return fProfileData(WindU, level); }
  float getWindVValue(int level) const { return fProfileData(WindV, level); }
  float getWindWValue(int level) const { return fProfileData(WindW, level); }
  float getQspecValue(int level) const { return fProfileData(Qspec, level); }
  float getTKEValue(int level) const { return fProfileData(TKE, level); }
  float getObjectValue(int level) const { return fProfileData(Object, level); }
  float getRiValue(int level) const { return fProfileData(Ri, level); }
  float getKmValue(int level) const { return fProfileData(Km, level); }
  float getEpsValue(int level) const { return fProfileData(Eps, level); }
  float getTChangeValue(int level) const { return fProfileData(TChange, level); }
  float getKmLimitValue(int level) const { return fProfileData(KmLimit, level); }
  float getMixLengthValue(int level) const { return fProfileData(MixLength, level); }
  float getInflowValue(int level) const { return fProfileData(Inflow, level); }
  float getKHValue(int level) const { return fProfileData(KH, level); }
  float getUserPolluValue(int level) const { return fProfileData(UserPollu, level); }
  float getNOValue(int level) const { return fProfileData(NO, level); }
  float getNO2Value(int level) const { return fProfileData(NO2, level); }
  float getO3Value(int level) const { return fProfileData(O3, level); }
  float getPM10Value(int level) const { return fProfileData(PM10, level); }
  float getPM25Value(int level) const { return fProfileData(PM25, level); }
  float getC5H8Value(int level) const { return fProfileData(C5H8, level); }
  float getRO2Value(int level) const { return fProfileData(RO2, level); }
  float getHO2Value(int level) const { return fProfileData(HO2, level); }

  void setHeightValue(int level, float value) { fProfileData(Height, level) = value; }
  void setTValue(int level, float value) { fProfileData(T, level) = value; }
  void setWindUValue(int level, float value) { fProfileData(WindU, level) = value; }
  void setWindVValue(int level, float value) { fProfileData(WindV, level) = value; }
  void setWindWValue(int level, float value) { fProfileData(WindW, level) = value; }
  void setQspecValue(int level, float value) { fProfileData(Qspec, level) = value; }
  void setTKEValue(int level, float value) { fProfileData(TKE, level) = value; }
  void setObjectValue(int level, float value) { fProfileData(Object, level) = value; }
  void setRiValue(int level, float value) { fProfileData(Ri, level) = value; }
  void setKmValue(int level, float value) { fProfileData(Km, level) = value; }
  void setEpsValue(int level, float value) { fProfileData(Eps, level) = value; }
  void setTChangeValue(int level, float value) { fProfileData(TChange, level) = value; }
  void setKmLimitValue(int level, float value) { fProfileData(KmLimit, level) = value; }
  void setMixLengthValue(int level, float value) { fProfileData(MixLength, level) = value; }
  void setInflowValue(int level, float value) { fProfileData(Inflow, level) = value; }
  void setKHValue(int level, float value) { fProfileData(KH, level) = value; }
  void setUserPolluValue(int level, float value) { fProfileData(UserPollu, level) = value; }
  void setNOValue(int level, float value) { fProfileData(NO, level) = value; }
  void setNO2Value(int level, float value) { fProfileData(NO2, level) = value; }
  void setO3Value(int level, float value) { fProfileData(O3, level) = value; }
  void setPM10Value(int level, float value) { fProfileData(PM10, level) = value; }
  void setPM25Value(int level, float value) { fProfileData(PM25, level) = value; }
  void setC5H8Value(int level, float value) { fProfileData(C5H8, level) = value; }
  void setRO2Value(int level, float value) { fProfileData(RO2, level) = value; }
  void setHO2Value(int level, float value) { fProfileData(HO2, level) = value; }

  // Adds the host's cell at the profile's position and the nearest one in each of the four directions, as far as they
  // are no obstacles (1) and have a height. False while the list is empty.
  bool fillInterpolList(int kLevel, float hostdx, float hostdy, const t3DArraySingle& obj_Ar,
                        const t3DArraySingle& height_Ar);
  bool calcWeights(int kLevel);  // by inverse distance. False when they don't add up to 1

  int fGridPositionI = 0, fGridPositionJ = 0;    // they order the profiles of a border
  float fHostPositionX = 0, fHostPositionY = 0;  // m from the host's origin
  float fZTopo = 0;                              // m
  TArray2DFloat fProfileData;                    // by Row and level
  std::vector<tInterpolCell> fInterpolList;
};

// The quantities that a host model hands to a run.
struct tNestedQuantity {
  enum Kind { Air, Turbulence, Pollutant };  // only this model gives turbulence

  tNestingProfileType type;
  tInflowProfile::Row row;
  Kind kind;
  const char* name;
  bool mayBeNegative = false;
};
inline constexpr tNestedQuantity NestedQuantities[] = {
    {fTa, tInflowProfile::T, tNestedQuantity::Air, "temperature"},
    {fWindU, tInflowProfile::WindU, tNestedQuantity::Air, "wind u", true},
    {fWindV, tInflowProfile::WindV, tNestedQuantity::Air, "wind v", true},
    {fWindW, tInflowProfile::WindW, tNestedQuantity::Air, "wind w", true},
    {fQspec, tInflowProfile::Qspec, tNestedQuantity::Air, "humidity"},
    {fTKE, tInflowProfile::TKE, tNestedQuantity::Turbulence, "TKE"},
    {fEps, tInflowProfile::Eps, tNestedQuantity::Turbulence, "dissipation"},
    {fRi, tInflowProfile::Ri, tNestedQuantity::Turbulence, "Richardson number", true},
    {fKm, tInflowProfile::Km, tNestedQuantity::Turbulence, "Km"},
    {fTChange, tInflowProfile::TChange, tNestedQuantity::Turbulence, "long-wave heating", true},
    {fKm_limit, tInflowProfile::KmLimit, tNestedQuantity::Turbulence, "limit of Km"},
    {fMixingLength, tInflowProfile::MixLength, tNestedQuantity::Turbulence, "mixing length"},
    {fKH, tInflowProfile::KH, tNestedQuantity::Turbulence, "Kh"},
    {fUser, tInflowProfile::UserPollu, tNestedQuantity::Pollutant, "user pollutant"},
    {fNO, tInflowProfile::NO, tNestedQuantity::Pollutant, "NO"},
    {fNO2, tInflowProfile::NO2, tNestedQuantity::Pollutant, "NO2"},
    {fO3, tInflowProfile::O3, tNestedQuantity::Pollutant, "ozone"},
    {fPM10, tInflowProfile::PM10, tNestedQuantity::Pollutant, "PM10"},
    {fPM25, tInflowProfile::PM25, tNestedQuantity::Pollutant, "PM2.5"},
    {fC5H8, tInflowProfile::C5H8, tNestedQuantity::Pollutant, "isoprene"},
    {fRO2, tInflowProfile::RO2, tNestedQuantity::Pollutant, "RO2"},
    {fHO2, tInflowProfile::HO2, tNestedQuantity::Pollutant, "HO2"}};

const tNestedQuantity* FindNestedQuantity(tNestingProfileType type);  // null for the other types

// Linear between the levels that have a height and a value. Below them the lowest one holds; above them the line
// through the highest two goes on, but a pollutant keeps its last value. Without any such level -999, for a pollutant
// 0. -1 for a type that is no nested quantity.
float GetProfileValueAtHeight(const tInflowProfile& profile, tNestingProfileType type, float height);

}  // namespace quorvel
