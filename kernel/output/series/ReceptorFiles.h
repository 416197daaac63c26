#pragma once

#include <string>
#include <vector>

namespace quorvel {

struct tReceptor;

// Text tables of the receptors: a series for each topic, which grows during the run, and snapshots of the profiles of
// air and soil.

void CreateReceptorFiles();  // the series with their header lines, in place of those of an earlier run

// The state of all receptors at a model time in minutes.
void WriteAtmosphereReceptors(float minutes);
void WriteSoilReceptors(float minutes);
void WriteSurfaceReceptors(float minutes);

// What the three share

enum tReceptorTopic { AirOfReceptor, SoilOfReceptor, SurfaceOfReceptor };

std::string ReceptorFolder(const tReceptor& receptor);
// Date, time, model time and the first column of a row, each with a blank behind it.
std::string ReceptorRowStart(float minutes, const std::string& firstColumn);
// A value at least `width` characters wide, with a blank behind it.
std::string ReceptorColumn(double value, int width, int decimals);
// Appends the rows to the series and writes the snapshot, if the topic has one.
void WriteReceptorRows(tReceptorTopic topic, const tReceptor& receptor, const std::vector<std::string>& rows);

}  // namespace quorvel
