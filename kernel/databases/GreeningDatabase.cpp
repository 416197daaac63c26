#include "kernel/databases/GreeningDatabase.h"

namespace quorvel {

namespace {

const tDatabaseKind Greenings{"GREENING", "Name", 900, 11000, " Greenings out of "};

}  // namespace

tGreeningDB::tGreeningDB(tPostMessageProc postMessage) : tDatabaseOf(Greenings, std::move(postMessage)) {}

bool tGreeningDB::CheckValidity() { return true; }                            // PENDING
void tGreeningDB::CalcNonPersistentItems(const tPlantDB&, const tSoilDB&) {}  // PENDING
void tGreeningDB::WriteDB2SLDFile(const std::string&) const {}                // PENDING

}  // namespace quorvel
