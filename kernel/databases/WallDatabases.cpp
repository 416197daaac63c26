#include "kernel/databases/WallDatabases.h"

namespace quorvel {

namespace {

const tDatabaseKind Materials{"MATERIAL", "Description", 999, 1000, " Materials out of "};
const tDatabaseKind Walls{"WALL", "Description", 999, 7000, " Walls out of "};
const tDatabaseKind SingleWalls{"SINGLEWALL", "Name", 999, 4000, " single walls out of "};

}  // namespace

tMaterialDB::tMaterialDB(tPostMessageProc postMessage) : tDatabaseOf(Materials, std::move(postMessage)) {}

bool tMaterialDB::CheckValidity() { return true; }  // PENDING

tWallDB::tWallDB(tPostMessageProc postMessage) : tDatabaseOf(Walls, std::move(postMessage)) {}

bool tWallDB::CheckValidity() { return true; }               // PENDING
void tWallDB::CalcNonPersistentItems(const tMaterialDB&) {}  // PENDING
void tWallDB::WriteDB2SLDFile(const std::string&) const {}   // PENDING

tSingleWallDB::tSingleWallDB(tPostMessageProc postMessage) : tDatabaseOf(SingleWalls, std::move(postMessage)) {}

bool tSingleWallDB::CheckValidity() { return true; }               // PENDING
void tSingleWallDB::CalcNonPersistentItems(const tMaterialDB&) {}  // PENDING
void tSingleWallDB::WriteDB2SLDFile(const std::string&) const {}   // PENDING

}  // namespace quorvel
