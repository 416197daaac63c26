#pragma once

namespace quorvel {

// Gives every column the soils and surface properties of its profile; unknown identifiers become the first record.
// False when a database is empty.
bool LinkSoilDatabases();

// When the walls stand: false, with a message, when the ground or a greening has a soil with a value that cannot be.
// Only soils have such values without a default.
bool CheckUsedSoils();

}  // namespace quorvel
