#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "viewer/document/ExtractConnection.h"
#include "viewer/results/files/QuorvelDatafile.h"

namespace quorvel {

// From result files into the layers of GlobalMap, which are named by their codes. Variables count from 1; with 0 the
// layer stays unchanged. What fails has been told to the user.
enum class Extracted { Nothing, Failed, Done };

// The numbers of the variables of a name, and of a unit unless it is null.
std::vector<int> VariablesNamed(const TQDXFile& header, std::string_view name, const std::string* unit = nullptr);

// Those that a legend's title names, also behind the words of a comparison. Letter case counts only between names that
// are alike but for it.
std::vector<int> VariablesInTitle(const TQDXFile& header, std::string_view title);

// Runs may list other variables. What a number of one list means in another: the variable of that name and unit, and of
// several the one at the same place among them; else the only one of that name, or what stands in its place with the
// same unit and a new name, such as a renamed pollutant; a number beyond the list when there is none.
int SameVariable(const TQDXFile& header, int v, const TQDXFile& other);

// What a run with these options shows of a variable of file A, with the name and unit that it gives to legends. Null
// when that can't be read. Files that are compared have equal grids.
const TDataSelection* ReadAsShown(TQuorvelDatafile& a, TQuorvelDatafile& b, int v, int code,
                                  const TExtractOptions& options);

// A variable that can't be read leaves the layer cleared.
Extracted ExtractVariable2Layer(TQuorvelDatafile& file, int v, int code, const TExtractOptions& options);

// The variable counts as in file A. Observation minus reference, or their difference in per cent, of two files of equal
// grids. The data layer keeps the two inputs in its helper grids, the reference in the first. A failure leaves the
// layer as it was.
Extracted CompareFileSets(TQuorvelDatafile& a, TQuorvelDatafile& b, int v, int code, const TExtractOptions& options);

// The 3D special layer from the object codes of a facade file.
Extracted ReadSpecial3DFromDatafile(TQuorvelDatafile& file);

}  // namespace quorvel
