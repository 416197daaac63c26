#pragma once

#include "viewer/document/ExtractConnection.h"
#include "viewer/document/VistrelMap.h"
#include "viewer/document/files/RecordStream.h"

namespace quorvel {

// What is taken from a file at most.
inline constexpr int MaxRandomVectors = 2'000'000, MaxParticleSteps = 20'000'000, MaxParticles3D = 1'000'000;

// The records of a map file, each described once for storing and for reading. A record begins with its version; that
// of a derived class follows that of its base. A layer's legend is a record of its own.

// A full load sizes the layouts' own arrays and sets the map's grid counts. The layers must then be sized before their
// records are read.
void Transfer(RecordStream& stream, TMapLayout& layout);
void Transfer(RecordStream& stream, TMapLayout3D& layout);

void Transfer(RecordStream& stream, TDatalayerLegend& legend);
void Transfer2DLayers(RecordStream& stream, TMap2D& map);
void Transfer3DLayers(RecordStream& stream, TScene3D& scene, bool withTubes);
void Transfer(RecordStream& stream, tExtractConnection& link);

// What the records of the 2D and the 3D legends begin with.
void TransferBase(RecordStream& stream, TBaseLayerLegend& legend);

}  // namespace quorvel
