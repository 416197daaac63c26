#include "kernel/databases/Plant3DDatabase.h"

namespace quorvel {

namespace {

const tDatabaseKind Plants3D{"PLANT3D", "Description", 900, 9000, " 3D plants out of "};

}  // namespace

float TCustom3DPlantGeometry::GetLAD(int i, int j, int k) const {
  const bool inside = i >= 0 && i < xyCells && j >= 0 && j < xyCells && k >= 0 && k < zCells;
  return inside ? LADMatrix(i, j, k) : 0;
}

tPlant3DDB::tPlant3DDB(tPostMessageProc postMessage) : tDatabaseOf(Plants3D, std::move(postMessage)) {}

bool tPlant3DDB::CheckValidity() { return true; }                           // PENDING
float tPlant3DDB::GetSeasonFactor(int, DateTime, bool) const { return 1; }  // PENDING
TCustom3DPlantGeometry tPlant3DDB::ProjectToCustomGeometry(int, float, const std::vector<float>&) const {
  return {};  // PENDING
}
void tPlant3DDB::WriteDB2SLDFile(const std::string&) const {}  // PENDING

}  // namespace quorvel
