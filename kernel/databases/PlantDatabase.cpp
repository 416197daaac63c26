#include "kernel/databases/PlantDatabase.h"

namespace quorvel {

namespace {

const tDatabaseKind Plants{"PLANT", "Description", 999, 8000, " simple plants out of "};

}  // namespace

tPlantDB::tPlantDB(tPostMessageProc postMessage) : tDatabaseOf(Plants, std::move(postMessage)) {}

bool tPlantDB::CheckValidity() { return true; }                           // PENDING
void tPlantDB::PostProcessDB() {}                                         // PENDING
float tPlantDB::GetSeasonFactor(int, DateTime, bool) const { return 1; }  // PENDING

}  // namespace quorvel
