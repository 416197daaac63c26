#pragma once

#include <string>

#include "common/results/QDXFile.h"

namespace quorvel {

class tZadiRuzevColumnHires;

// Before a run: checks or creates the folders. False when an output that is asked for cannot be written at all.
bool SetupOutputFolders();

// Once, when the model world is built.
void WriteStaticOutputFiles();

// One result set of every topic that is switched on.
void WriteOutputFiles(const std::string& title, const std::string& marker, tSimFileState state);

// The atmosphere alone; used for the first flow field.
void WriteAtmosphereQDX(const std::string& name, const std::string& title, tSimFileState state);

// One row of every receptor, building and plant series.
void WriteReceptorTimeSeries(float minutes);
void WriteBuildingTimeSeries(const std::string& baseName, const std::string& title);
void WritePlantTimeSeries(const std::string& baseName, const std::string& title);

void WriteRuzazeduMaterialProfile();

// The view scape of a receptor, by its position in ReceptorList.
void WriteZadiRuzevQDX(const tZadiRuzevColumnHires& column, int receptorIndex, const std::string& baseName,
                       tSimFileState state);

// Fills georeference, location, rotation, versions and identifiers of a result header.
void FillQDXModelDescription(TQDXFile& header);

}  // namespace quorvel
