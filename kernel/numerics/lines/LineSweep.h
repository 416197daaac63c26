#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "common/system/Field.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/numerics/LargestChange.h"

namespace quorvel {

// Transport of a quantity of the air by the wind and by turbulence: air temperature, humidity, turbulence, pollutants,
// CO2 and water spray all take this one step. Three implicit sweeps along the grid lines advance the field; what
// differs between the quantities stands in Transport and in the functions handed to AdvanceTransport.
//
//   const Transport heat{.field = PotTemp, .exchangeHor = KhHor, .exchangeVert = KhVert,
//                        .ends = EndsByType(LBCTypeTQ, T1D), .top = T1D[NZ]};
//   const LargestChange largest = AdvanceTransport(heat, dt, [](int i, int j, const TransportTerms& terms) {
//     for (int k = 1; k < NZ; ++k) terms.source[k] += LeafHeatFlux(i, j, k);
//   });

// Ends of the horizontal lines. The border where the wind comes in takes `inflow`; the others, and all without an
// inflow value, keep the value that the field has there.
struct LateralEnds {
  const double* inflow = nullptr;  // values by level
  bool cyclic = false;             // the inflow border takes the old value of the outflow border instead
  bool zeroGradient = false;       // the other borders follow the cell beside them instead
  int inflowI = InflowI, inflowJ = InflowJ;
};

// The ends of air temperature, humidity and turbulence by their lateral boundary type: the column flows in with
// type 2 (forced), what leaves comes in again with type 3 (cyclic).
LateralEnds EndsByType(int boundaryType, const std::vector<double>& column);

enum class SweepOrder { ZXY, XYZ };

inline constexpr double DistanceFromCeiling = 0.001;  // at which clipping holds a value

struct Transport {
  Field3<double>& field;              // advanced in place, borders excepted
  const Field3<double>& exchangeHor;  // exchange coefficients, m²/s
  const Field3<double>& exchangeVert;
  double exchangeFactor = 1;        // on both of them
  bool singleWallsSeparate = true;  // no exchange through a single wall
  bool exactSizes = false;          // reciprocal cell sizes as they are, not rounded to six decimals
  SweepOrder order = SweepOrder::ZXY;
  LateralEnds ends = {};
  std::optional<double> bottom = std::nullopt;  // value at level 0; without one the field keeps its own there
  double top = 0;                               // value at level NZ
  bool watchSolidCells = false;                 // the largest change is sought in solid cells too
  bool mixingPrepared = false;                  // PrepareMixing has been called since the last flow step
  const Field3<double>* ceiling = nullptr;      // clipping holds what comes near it: such cells count as at rest
  int (*heldLevels)(int i, int j) = nullptr;    // and so do that many lowest levels, which clipping holds too
};

// What a column adds to the transport, by level 1..NZ-1; all 0 when handed over. Solid cells count too.
struct TransportTerms {
  double* source;  // per second
  double* rate;    // proportional to the quantity, 1/s; a loss is negative
};
using AddTerms = std::function<void(int i, int j, const TransportTerms& terms)>;

// Corrects the new values of the column (i, j) in the field, levels 0 to NZ.
using ClipColumn = std::function<void(int i, int j)>;

// Advances the field by dt seconds in the cells within the borders and sets their levels 0 and NZ to the end values.
// Both functions are called from all threads. Returns the largest change, found before clipping.
LargestChange AdvanceTransport(const Transport& transport, double dt, const AddTerms& addTerms,
                               const ClipColumn& clip = nullptr);

// Works out the exchange between all cells once for several transports that share it, whatever their exchangeFactor. It
// is lost with the next step of the flow.
void PrepareMixing(const Transport& transport);

}  // namespace quorvel
