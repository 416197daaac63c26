#include "kernel/databases/SourceDatabase.h"

namespace quorvel {

namespace {

const tDatabaseKind Sources{"SOURCE", "Description", 999, 6000, " sources out of ", " used."};

}  // namespace

tSourceDB::tSourceDB(tPostMessageProc postMessage) : tDatabaseOf(Sources, std::move(postMessage)) {}

}  // namespace quorvel
