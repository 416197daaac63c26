#pragma once

namespace quorvel {

// Gives every column the soils and surface properties of its profile; unknown identifiers become the first record.
// False when a database is empty.
bool LinkSoilDatabases();

}  // namespace quorvel
