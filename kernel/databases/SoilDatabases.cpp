#include "kernel/databases/SoilDatabases.h"

namespace quorvel {

namespace {

const tDatabaseKind Soils{"SOIL", "Description", 999, 5000, " soils out of "};
const tDatabaseKind Profiles{"PROFILE", "Description", 999, 2000, " soil profiles out of "};

}  // namespace

tSoilDB::tSoilDB(tPostMessageProc postMessage) : tDatabaseOf(Soils, std::move(postMessage)) {}

bool tSoilDB::CheckValidity() { return true; }  // PENDING

tProfileDB::tProfileDB(tPostMessageProc postMessage) : tDatabaseOf(Profiles, std::move(postMessage)) {}

void tProfileDB::WriteDB2SLDFile(const std::string&) const {}  // PENDING

}  // namespace quorvel
