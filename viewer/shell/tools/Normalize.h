#pragma once

namespace quorvel {

struct Normalization {
  enum Source { DataValues, VectorMagnitudes } source = DataValues;
  enum Mode { OneCell, ReferenceRow, ReferenceColumn, GivenValue } mode = OneCell;
  enum Kind { Percent, Difference } kind = Percent;
  double x = 0, y = 0;  // the reference's column and row from the top; or its value, or its two components
};

// Replaces the data layer by the source's values relative to the reference. Cells without data stay so. False, and
// nothing changes, when a reference lies outside the map or has no data, or is 0 for per cent.
bool NormalizeLayer(const Normalization& how);

struct Tnorm2ddlg {
  static bool Execute();  // whether the map was changed
};

}  // namespace quorvel
