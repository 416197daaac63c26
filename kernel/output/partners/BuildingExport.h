#pragma once

namespace quorvel {

// For building simulation: adds a row to the table of every building in BPSBuildingNumbers, with the climate in front
// of its faces by the direction that they look in. The tables of an earlier run go on.
void ExportBuildingCSV();

}  // namespace quorvel
