#pragma once

#include <array>
#include <memory>
#include <string>

#include "common/database/DataID.h"

namespace quorvel {

struct TBitmap;

struct tMaterialDataRec {
  tQuorDataID ID;
  float defaultthickness = 0;  // m; the database manager's alone
  float absorption = 0;        // fractions of the shortwave radiation
  float transmission = 0;
  float reflection = 0;
  float emissivity = 0;
  float specificHeat = 0;      // J/(kg K)
  float heattransmission = 0;  // thermal conductivity, W/(m K)
  float Density = 0;           // kg/m³
  int extraID = 0;             // 33 = ruzazedualytic material
  int color = 0;
  std::string name;
  std::string groupstring;
};

// A wall or roof of three layers: outer, centre, inner.
struct tWallDataRec {
  static constexpr int Layers = 3;

  tQuorDataID Code;
  std::array<tQuorDataID, Layers> materialID;
  std::array<int, Layers> materialIndex{};     // positions in the material database (derived)
  std::array<float, Layers> thicknessLayer{};  // m
  float thicknessSum = 0;                      // m (derived)
  float transmissionWall = 0;                  // share of the shortwave radiation that passes (derived)
  int typeID = 0;                              // 0 wall or roof, 1 roof only, 2 wall only
  std::string typeName;
  float roughnessLength = 0;  // of the outer layer, m
  bool CanBeGreened = false;
  int color = 0;
  std::string groupstring;
  std::shared_ptr<const TBitmap> photoptr;  // the wall's picture, if it has one; the database manager's alone
  float addValue1 = 0, addValue2 = 0;
};

// A free-standing thin wall of one material: a fence, a screen, a noise barrier.
struct tSingleWallDataRec {
  tQuorDataID ID;
  std::string Name;
  tQuorDataID MaterialID;
  int MaterialIndex = 0;      // position in the material database (derived)
  float Thickness = 0;        // m
  float Roughnesslength = 0;  // m
  std::string groupstring;
  int color = 0;
  float transmissionWall = 0;  // the material's (derived)
};

}  // namespace quorvel
