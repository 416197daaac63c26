#include "kernel/model/fields/FaceFields.h"

#include "kernel/model/grid/Grid.h"

namespace quorvel {

Field3<std::int16_t> WallDBIndexX, WallDBIndexY, WallDBIndexZ;
Field3<std::uint8_t> SingleWallX, SingleWallY, SingleWallZ;
Field3<std::int16_t> GreeningDBIndexX, GreeningDBIndexY, GreeningDBIndexZ;
Field3<int> WallElementIndexX, WallElementIndexY, WallElementIndexZ;
bool HasSingleWalls = false;

constinit const std::array<tFaceFields, 3> FaceFields{{
    {WallDBIndexX, SingleWallX, GreeningDBIndexX, WallElementIndexX},
    {WallDBIndexY, SingleWallY, GreeningDBIndexY, WallElementIndexY},
    {WallDBIndexZ, SingleWallZ, GreeningDBIndexZ, WallElementIndexZ},
}};

void AllocateFaceFields() {
  const int ni = NXAlloc + 1, nj = NYAlloc + 1, nk = NZAlloc + 2;
  for (const tFaceFields& face : FaceFields) {
    face.WallDBIndex.Resize(ni, nj, nk);
    face.SingleWall.Resize(ni, nj, nk);
    face.GreeningDBIndex.Resize(ni, nj, nk);
    face.WallElementIndex.Resize(ni, nj, nk);
  }
}

}  // namespace quorvel
