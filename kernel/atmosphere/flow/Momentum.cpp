#include "kernel/atmosphere/flow/Momentum.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "common/system/Hypot.h"
#include "kernel/atmosphere/flow/WindBorders.h"
#include "kernel/model/Constants.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/AirFields.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/fields/PlantFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridAxes.h"
#include "kernel/numerics/SurfaceLayer.h"
#include "kernel/numerics/lines/GridLines.h"

namespace quorvel {

namespace {

// Each component lives on the faces across its own axis. Its control volume reaches from the centre of the cell before
// the face to that of the cell behind it; across the other two axes it is as wide as the cells. One text serves all
// three components: `Own` is the component's axis, `Axis` the one of a flux.
constexpr const Field3<double>* Faces[] = {&UFace, &VFace, &WFace};
constexpr const Field3<std::uint8_t>* FaceOpen[] = {&FaceOpenX, &FaceOpenY, &FaceOpenZ};
constexpr const Field3<double>* Exchange[] = {&KmHor, &KmHor, &KmVert};

struct Component {
  Range i, j, k;                      // the faces that the predictor advances
  const std::vector<double>* column;  // what flows in at the borders and at the top, by level
};

// What one axis contributes to the change of a component, by level, 1/s.
struct AxisWeights {
  double *before, *here, *behind;
};

// Exchange coefficient between a face and the wall, roof or ground at `distance` that closes the next face along Axis,
// on its lower or upper side.
template <GridAxis Axis>
double WallExchange(bool upperSide, int i, int j, int k, double distance) {
  const double u = UFace(i, j, k), v = VFace(i, j, k), w = WFace(i, j, k);
  if constexpr (Axis == X) return CalcKmNeutralUV(distance, v, w, WallZ0);
  if constexpr (Axis == Y) return CalcKmNeutralUV(distance, u, w, WallZ0);
  if (upperSide) return CalcKmNeutralUV(distance, u, v, RoofZ0);
  const double T = PotTemp(i, j, k);
  const bool onGround = k == TerrainLevel(i, j) + 1;
  return onGround ? CalcKmStabUV(distance, u, v, Z0Grid(i, j), T, PotTemp(i, j, 0))
                  : CalcKmStabUV(distance, u, v, RoofZ0, T, T);
}

// Mixing with the next face along Axis, on the lower or upper side: the exchange coefficient on the edge between the
// four cells around it, over the distance.
template <GridAxis Own, GridAxis Axis>
void SetMixing(const Component& component, bool upperSide, int i, int j, double* mixing) {
  const Range k = component.k;
  const Field3<double>& K = *Exchange[Axis];
  const Shift own = -Along[Own], lower = upperSide ? Here : -Along[Axis], upper = upperSide ? Along[Axis] : Here;
  const double *ownLower = At(K, i, j, own + lower), *ownUpper = At(K, i, j, own + upper);
  const double *hereLower = At(K, i, j, lower), *hereUpper = At(K, i, j, upper);
  const auto lowerOwn = ByLevel<Own>(GridSizes[Own].lower, i, j), upperOwn = ByLevel<Own>(GridSizes[Own].upper, i, j);
  const auto lowerAxis = ByLevel<Axis>(GridSizes[Axis].lower, i, j, upperSide);
  const auto upperAxis = ByLevel<Axis>(GridSizes[Axis].upper, i, j, upperSide);
  const auto perDistance = ByLevel<Axis>(GridSizes[Axis].perCentres, i, j, upperSide);
#pragma omp simd
  for (int n = k.first; n <= k.last; ++n)
    mixing[n] = (lowerOwn[n] * (lowerAxis[n] * ownLower[n] + upperAxis[n] * ownUpper[n]) +
                 upperOwn[n] * (lowerAxis[n] * hereLower[n] + upperAxis[n] * hereUpper[n])) *
                perDistance[n];

  const std::uint8_t* open = At(*FaceOpen[Own], i, j, Here);
  const std::uint8_t* nextOpen = At(*FaceOpen[Own], i, j, upperSide ? Along[Axis] : -Along[Axis]);
  const auto size = ByLevel<Axis>(GridSizes[Axis].size, i, j);
  for (int n = k.first; n <= k.last; ++n)
    if (open[n] && !nextOpen[n]) mixing[n] = WallExchange<Axis>(upperSide, i, j, n, size[n] / 2) / (size[n] / 2);
}

// Weights of one axis from the wind and the mixing through the two faces of the control volume. Adds to the divergence.
template <GridAxis Own, GridAxis Axis>
void SetWeights(const Component& component, int i, int j, const double* open, const AxisWeights& weights,
                double* divergence) {
  const Range k = component.k;
  const auto set = [=](int n, double perWidth, double wind, double windBehind, double mixing, double mixingBehind) {
    perWidth *= open[n];
    weights.before[n] = perWidth * (std::max(wind, 0.0) + mixing);
    weights.here[n] = perWidth * (std::min(wind, 0.0) - std::max(windBehind, 0.0) - mixing - mixingBehind);
    weights.behind[n] = perWidth * (mixingBehind - std::min(windBehind, 0.0));
    divergence[n] += perWidth * (windBehind - wind);
  };

  const Field3<double>& wind = *Faces[Axis];
  if constexpr (Own == Axis) {
    const double *before = At(wind, i, j, -Along[Own]), *here = At(wind, i, j, Here),
                 *behind = At(wind, i, j, Along[Own]);
    const double *K = At(*Exchange[Own], i, j, -Along[Own]), *KBehind = At(*Exchange[Own], i, j, Here);
    const auto perSize = ByLevel<Own>(GridSizes[Own].perSize, i, j, -1);
    const auto perSizeBehind = ByLevel<Own>(GridSizes[Own].perSize, i, j);
    const auto perWidth = ByLevel<Own>(GridSizes[Own].perCentres, i, j);
#pragma omp simd
    for (int n = k.first; n <= k.last; ++n)
      set(n, perWidth[n], (before[n] + here[n]) / 2, (here[n] + behind[n]) / 2, K[n] * perSize[n],
          KBehind[n] * perSizeBehind[n]);
  } else {
    double *mixing = GridLines::OfThisThread().WorkRow(0), *mixingBehind = GridLines::OfThisThread().WorkRow(1);
    SetMixing<Own, Axis>(component, false, i, j, mixing);
    SetMixing<Own, Axis>(component, true, i, j, mixingBehind);
    const double *lower = At(wind, i, j, -Along[Own]), *upper = At(wind, i, j, Here);
    const double *lowerBehind = At(wind, i, j, Along[Axis] + -Along[Own]), *upperBehind = At(wind, i, j, Along[Axis]);
    const auto toLower = ByLevel<Own>(GridSizes[Own].lower, i, j), toUpper = ByLevel<Own>(GridSizes[Own].upper, i, j);
    const auto perWidth = ByLevel<Axis>(GridSizes[Axis].perSize, i, j);
#pragma omp simd
    for (int n = k.first; n <= k.last; ++n)
      set(n, perWidth[n], toLower[n] * lower[n] + toUpper[n] * upper[n],
          toLower[n] * lowerBehind[n] + toUpper[n] * upperBehind[n], mixing[n], mixingBehind[n]);
  }
}

// Drag of the leaves in the denser of the two cells beside the face, 1/s; negative.
template <GridAxis Own>
void SetDrag(const Component& component, int i, int j, const double* open, double* drag) {
  constexpr int A = (Own + 1) % 3, B = (Own + 2) % 3;
  const double *leaves = At(LADField, i, j, Here), *leavesBefore = At(LADField, i, j, -Along[Own]);
  const double* own = At(*Faces[Own], i, j, Here);
  const double *a = At(*Faces[A], i, j, Here), *aBehind = At(*Faces[A], i, j, Along[A]);
  const double *b = At(*Faces[B], i, j, Here), *bBehind = At(*Faces[B], i, j, Along[B]);
#pragma omp simd
  for (int n = component.k.first; n <= component.k.last; ++n) {
    const double density = static_cast<float>(std::max(leaves[n], leavesBefore[n]));
    const double acrossA = (a[n] + aBehind[n]) / 2, acrossB = (b[n] + bBehind[n]) / 2;
    drag[n] = -PlantDragCoef * open[n] * density * Hypot3D(own[n], acrossA, acrossB);
  }
}

// What warm air rises with: its temperature on the face against the reference, m/s².
void SetBuoyancy(int i, int j, double* source) {
  const double* T = PotTemp.Column(i, j);
  const std::uint8_t *air = AirCell.Column(i, j), *open = FaceOpenZ.Column(i, j);
  const std::vector<double>&lower = GridSizes[Z].lower, &upper = GridSizes[Z].upper;
  for (int k = 2; k <= NZ; ++k) {
    const double below = air[k - 1] ? T[k - 1] : T[k];
    const double reference = lower[k] * TRefProfile[k - 1] + upper[k] * TRefProfile[k];
    source[k] = open[k] ? Gravity * ((lower[k] * below + upper[k] * T[k]) / reference - 1) : 0;
  }
}

AxisWeights StoredWeights(int axis, int i, int j) {
  if (axis == Y) return {AdiCoefSouth.Column(i, j), AdiCoefCentreY.Column(i, j), AdiCoefNorth.Column(i, j)};
  return {AdiCoefBelow.Column(i, j), AdiCoefCentreZ.Column(i, j), AdiCoefAbove.Column(i, j)};
}

// The first sweep: implicit along x, the other axes with the old wind. Keeps the weights of these for their own sweeps.
template <GridAxis Own>
void FirstEquations(const Component& component, double perStep, int i, int j, const ColumnEquations& equations) {
  GridLines& lines = GridLines::OfThisThread();
  const Range k = component.k;
  double *drag = lines.WorkRow(2), *source = lines.WorkRow(3), *divergence = AdiRateA.Column(i, j);
  double* open = lines.WorkRow(4);  // 1 or 0; a closed face has no weights and so keeps its wind
  std::copy(FaceOpen[Own]->Column(i, j) + k.first, FaceOpen[Own]->Column(i, j) + k.last + 1, open + k.first);
  const AxisWeights x{equations.lower, equations.diagonal, equations.upper};
  const AxisWeights y = StoredWeights(Y, i, j), z = StoredWeights(Z, i, j);
  std::fill(divergence + k.first, divergence + k.last + 1, 0);
  SetWeights<Own, X>(component, i, j, open, x, divergence);
  SetWeights<Own, Y>(component, i, j, open, y, divergence);
  SetWeights<Own, Z>(component, i, j, open, z, divergence);
  SetDrag<Own>(component, i, j, open, drag);
  if (Own == Z)
    SetBuoyancy(i, j, source);
  else
    std::fill(source + k.first, source + k.last + 1, 0);

  const Field3<double>& wind = *Faces[Own];
  const double *here = At(wind, i, j, Here), *south = At(wind, i, j, -Along[Y]), *north = At(wind, i, j, Along[Y]);
#pragma omp simd
  for (int n = k.first; n <= k.last; ++n) {
    equations.rhs[n] = here[n] * perStep + y.before[n] * south[n] + y.here[n] * here[n] + y.behind[n] * north[n] +
                       z.before[n] * here[n - 1] + z.here[n] * here[n] + z.behind[n] * here[n + 1] + source[n];
    equations.lower[n] = -x.before[n];
    equations.diagonal[n] = perStep - x.here[n] - divergence[n] - drag[n];
    equations.upper[n] = -x.behind[n];
  }
}

// The later sweeps correct the result so far by the difference that the implicit treatment of their axis makes.
template <GridAxis Own, GridAxis Axis>
void CorrectionEquations(const Component& component, double perStep, int i, int j, const ColumnEquations& equations) {
  const AxisWeights weights = StoredWeights(Axis, i, j);
  const Field3<double>& wind = *Faces[Own];
  const double *before = At(wind, i, j, -Along[Axis]), *here = At(wind, i, j, Here),
               *behind = At(wind, i, j, Along[Axis]);
  const double *soFar = AdiNew.Column(i, j), *divergence = AdiRateA.Column(i, j);
#pragma omp simd
  for (int n = component.k.first; n <= component.k.last; ++n) {
    equations.lower[n] = -weights.before[n];
    equations.diagonal[n] = perStep - weights.here[n] - divergence[n];
    equations.upper[n] = -weights.behind[n];
    equations.rhs[n] = (perStep - divergence[n]) * soFar[n] -
                       (weights.before[n] * before[n] + weights.here[n] * here[n] + weights.behind[n] * behind[n]);
  }
}

// The wind of the column comes in at the inflow border; the other end follows the face beside it.
LineEnds EndsOf(int inflow, const std::vector<double>& column) {
  const auto end = [&](bool isInflow) { return LineEnd{isInflow ? column.data() : nullptr, !isInflow}; };
  return {end(inflow == 1), end(inflow > 1)};
}

// No sweep reaches all borders of the prediction: they start from the old wind.
void KeepBorders(const Component& component, const Field3<double>& face, Field3<double>& predicted) {
  const auto keep = [&](int i, int j) { std::copy_n(face.Column(i, j), NZ + 2, predicted.Column(i, j)); };
  const Range i{component.i.first - 1, component.i.last + 1}, j{component.j.first - 1, component.j.last + 1};
  for (int row = j.first; row <= j.last; ++row) keep(i.first, row), keep(i.last, row);
  for (int row = i.first; row <= i.last; ++row) keep(row, j.first), keep(row, j.last);
}

// The borders of the result are set afterwards, by inflow and outflow.
template <GridAxis Own>
void Predict(const Component& component, Field3<double>& predicted, double dt) {
  SetGridSizes();
  KeepBorders(component, *Faces[Own], predicted);
  const double perStep = 1 / dt;
  const Range i = component.i, j = component.j, k = component.k;
  ParallelForRows(j, [&](Range rows) {
    GridLines::OfThisThread().SolveRows(
        rows, {i.first - 1, i.last + 1}, k, [&](int) { return EndsOf(InflowI, *component.column); },
        [&](int row, int n, const ColumnEquations& equations) {
          FirstEquations<Own>(component, perStep, n, row, equations);
        },
        [&](int row, int n) { return AdiNew.Column(n, row); });
  });
  ParallelFor(i.first, i.last, [&](int row) {
    GridLines& lines = GridLines::OfThisThread();
    lines.SolveRows(
        {row, row}, {j.first - 1, j.last + 1}, k, [&](int) { return EndsOf(InflowJ, *component.column); },
        [&](int row, int n, const ColumnEquations& equations) {
          CorrectionEquations<Own, Y>(component, perStep, row, n, equations);
        },
        [&](int row, int n) { return AdiNew.Column(row, n); });
    lines.SolveColumns(
        j, {k.first - 1, k.last + 1},
        [&](int n, const ColumnEquations& equations) {
          CorrectionEquations<Own, Z>(component, perStep, row, n, equations);
          equations.SetEnd(k.first - 1, 0);
          equations.SetEnd(k.last + 1, Own == Z ? 0 : (*component.column)[NZ]);
        },
        [&](int n, const double* solution) {
          std::copy(solution + k.first - 1, solution + k.last + 2, predicted.Column(row, n) + k.first - 1);
        });
  });
}

}  // namespace

void ADI_U(double dt) {
  Predict<X>({.i = {2, NX}, .j = {2, NY - 1}, .k = {1, NZ - 1}, .column = &U1D}, UWind, dt);
  SetLateralBoundaryU();
}

void ADI_V(double dt) {
  Predict<Y>({.i = {2, NX - 1}, .j = {2, NY}, .k = {1, NZ - 1}, .column = &V1D}, VWind, dt);
  SetLateralBoundaryV();
}

void ADI_W(double dt) {
  const std::vector<double> calm(NZ + 2);
  Predict<Z>({.i = {2, NX - 1}, .j = {2, NY - 1}, .k = {2, NZ}, .column = &calm}, WWind, dt);
  SetLateralBoundaryW();
}

}  // namespace quorvel
