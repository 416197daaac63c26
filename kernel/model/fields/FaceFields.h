#pragma once

#include <array>
#include <cstdint>

#include "common/system/Field.h"

namespace quorvel {

// What stands on the lower x, y and z face of a cell. Written by the area-input loader, the gridding of the buildings
// and the wall logic check.
extern Field3<std::int16_t> WallDBIndexX, WallDBIndexY, WallDBIndexZ;  // wall or single-wall database; -999 = none
extern Field3<std::uint8_t> SingleWallX, SingleWallY, SingleWallZ;     // 1 = the wall index is a single wall's
extern Field3<std::int16_t> GreeningDBIndexX, GreeningDBIndexY, GreeningDBIndexZ;  // -999 = none
extern Field3<int> WallElementIndexX, WallElementIndexY, WallElementIndexZ;  // position in WallElements; -999 = none
extern bool HasSingleWalls;

// The same fields by direction of the face: 0 = x, 1 = y, 2 = z.
struct tFaceFields {
  Field3<std::int16_t>& WallDBIndex;
  Field3<std::uint8_t>& SingleWall;
  Field3<std::int16_t>& GreeningDBIndex;
  Field3<int>& WallElementIndex;
};
extern const std::array<tFaceFields, 3> FaceFields;

// Sizes the fields from the allocation sizes; contents stay.
void AllocateFaceFields();

}  // namespace quorvel
