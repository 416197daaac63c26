#include "kernel/setup/area/FaceMaterials.h"

#include <algorithm>

#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/Log.h"
#include "kernel/model/LogTexts.h"
#include "kernel/model/fields/FaceFields.h"

namespace quorvel {

namespace {

constexpr const char* FaceName[] = {" (X Wall)", " (Y Wall)", " (Z Wall)"};

// Record of a wall; of the default item when there is no such wall.
int WallIndexOrDefault(const std::string& id, int direction, bool isSingleWall) {
  const tQuorvelDB& database = isSingleWall ? static_cast<tQuorvelDB&>(SingleWallDB) : WallDB;
  const int index = database.GetDBIndexbyID(id);
  if (index != Missing) return index;
  PostLogLine((isSingleWall ? " Undefined SingleWall material " : " Undefined Wall material ") + Quoted(id) +
                  FaceName[direction] + ". Replacing with -00 Default Item",
              fStError);
  return std::max(0, database.GetDBIndexbyID("000000"));  // without a default item the first record stands in
}

}  // namespace

void AssignWallMaterials(int i, int j, int k, const std::string& idX, const std::string& idY, const std::string& idZ,
                         bool isSingleWall) {
  const std::string* const ids[] = {&idX, &idY, &idZ};
  for (int direction = 0; direction < 3; ++direction) {
    const auto& face = FaceFields[direction];
    if (!ids[direction]->empty()) {
      face.WallDBIndex(i, j, k) =
          static_cast<std::int16_t>(WallIndexOrDefault(*ids[direction], direction, isSingleWall));
      face.SingleWall(i, j, k) = isSingleWall;
    }
    HasSingleWalls = HasSingleWalls || face.SingleWall(i, j, k);
  }
}

void AssignGreeningMaterials(int i, int j, int k, const std::string& idX, const std::string& idY,
                             const std::string& idZ) {
  const std::string* const ids[] = {&idX, &idY, &idZ};
  for (int direction = 0; direction < 3; ++direction) {
    const std::string& id = *ids[direction];
    if (id.empty()) continue;
    const auto& face = FaceFields[direction];
    const auto deleteGreening = [&](const char* reason) {
      PostLogLine(reason + Quoted(id) + (direction == 2 ? " (Z Roof)" : FaceName[direction]) + ". Deleting Greening",
                  fStError);
      return Missing;
    };
    int greening = GreeningDB.GetDBIndexbyID(id);
    if (greening == Missing) greening = deleteGreening(" Undefined Greening material ");
    if (face.WallDBIndex(i, j, k) == Missing) greening = deleteGreening(" Greening defined without wall ID ");
    face.GreeningDBIndex(i, j, k) = static_cast<std::int16_t>(greening);
  }
}

}  // namespace quorvel
