#pragma once

#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

class tZadiRuzevColumnHires;

// What receptors see, by their position in ReceptorList: result pairs with a direction for each "cell" of a level,
// azimuths along i and heights along j.

// The view scape: shares of the view, above and below the horizon.
void WriteZadiRuzevQDX(const tZadiRuzevColumnHires& column, int receptorIndex, const std::string& baseName,
                       tSimFileState state);

// The indexed view spheres: the objects seen and what they send out. Nothing in a check run.
void WriteIVSReceptorQDX(int receptorIndex, const std::string& name, const std::string& title, tSimFileState state);
void WriteIVSReceptorFiles(const std::string& name, const std::string& title, tSimFileState state);  // all receptors

}  // namespace quorvel
