#pragma once

#include "viewer/document/VistrelMap.h"
#include "viewer/document/files/RecordStream.h"

namespace quorvel {

// All that stands between the head of a VSM file and its cells. The stream learns the file's grid counts, and a full
// load sizes the 2D layers to them. Returns whether the file is a 3D map.
bool ReadOldSettings(TVistrelMap& map, TReader& reader, RecordStream& in, int version);

// What the legends of data and facades both begin with.
void ReadOldColorSteps(RecordStream& in, TDatalayerLegend& legend);

}  // namespace quorvel
