#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "common/system/Field.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/numerics/LargestChange.h"
#include "kernel/numerics/transport/RowField.h"

namespace quorvel {

// Transport of a quantity of the air by the wind and by turbulence: air temperature, humidity, turbulence, pollutants,
// CO2 and water spray all take this one step. Three implicit sweeps along the grid lines advance the field; what
// differs between the quantities stands in Transport and in the functions handed to AdvanceTransport.
//
//   const Transport heat{.exchangeFactor = KhPerKm, .ends = EndsByType(LBCTypeTQ, T1D), .top = T1D[NZ]};
//   const LargestChange largest = AdvanceTransport(PotTemp, heat, dt, [](int i, int j, double* source) {
//     for (int k = 1; k < NZ; ++k) source[k] += LeafHeatFlux(i, j, k);
//   });
//
// The sweeps run in single precision and are solved for the change of the field, so that what is at rest stays at rest
// to the last digit. They take wind and Km as of the last WindRevision and ExchangeRevision.

// Ends of the horizontal lines. The border where the wind comes in takes `inflow`; the others, and all without an
// inflow value, keep the value that the field has there.
struct LateralEnds {
  const double* inflow = nullptr;  // values by level
  bool zeroGradient = false;       // the other borders follow the cell beside them instead
  int inflowI = InflowI, inflowJ = InflowJ;
};

// The ends of air temperature, humidity and turbulence by their lateral boundary type: the column flows in with
// type 2 (forced). With type 3 (cyclic) the inflow border already holds what has left, from SetBordersByType.
LateralEnds EndsByType(int boundaryType, const std::vector<double>& column);

enum class SweepOrder { ZXY, XYZ };

struct Transport {
  double exchangeFactor = 1;        // the quantity's exchange coefficient as a multiple of Km
  bool singleWallsSeparate = true;  // no exchange through a single wall
  SweepOrder order = SweepOrder::ZXY;
  LateralEnds ends = {};
  std::optional<double> bottom = std::nullopt;  // value at level 0; without one the field keeps its own there
  double top = 0;                               // value at level NZ
  bool watchSolidCells = false;                 // the largest change is sought in solid cells too
};

void AllocateTransport();  // sizes the work fields from the size of the grid

// --- A field of the model --------------------------------------------------------------------------------------------
// It stays in double precision: only its distance from the top value and its change pass through the rows.

// Adds the sources of the column (i, j), per second, by level 1..NZ-1; all 0 when handed over. Solid cells count too.
using AddSources = std::function<void(int i, int j, double* source)>;
// Corrects the new values of the column (i, j) in the field, levels 0 to NZ.
using ClipColumn = std::function<void(int i, int j)>;

// Advances the field by dt seconds in the cells within the borders and sets their levels 0 and NZ to the end values.
// Both functions are called from all threads. Returns the largest change, found before clipping.
LargestChange AdvanceTransport(Field3<double>& field, const Transport& transport, double dt,
                               const AddSources& addSources, const ClipColumn& clip = nullptr);

// --- A field that stays in rows for many steps -----------------------------------------------------------------------

// What a slice adds to the transport, laid out as the slices of a RowField; all 0 when handed over.
struct SliceTerms {
  float* source;  // per second
  float* rate;    // proportional to the quantity, 1/s; a loss is negative
};

struct RowQuantity {
  RowField& field;
  const RowField& limit;  // that takeRow reads too, so that it is fetched in time; the field itself if there is none
  std::function<void(int i, const SliceTerms& terms)> addTerms;
  // Adds the changes of a row to the field and clips it. May set changes to 0 that shall not count as the largest.
  std::function<void(int i, int k, float* changes)> takeRow;
  // Follows when all rows of the level 1..NZ-1 are taken, for its borders.
  std::function<void(int k)> finishLevel;
};

// As AdvanceTransport, in the order ZXY and with solid cells watched. The whole level NZ takes the top
// value; level 0 stays as it is.
LargestChange AdvanceInRows(const RowQuantity& quantity, const Transport& transport, double dt);

}  // namespace quorvel
