#include "kernel/atmosphere/flow/WindBorders.h"

#include <algorithm>
#include <cstdint>
#include <vector>

#include "kernel/boundary/nesting/Nesting.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/Settings.h"
#include "kernel/model/fields/Column1D.h"
#include "kernel/model/fields/FlowFields.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

namespace {

struct Levels {
  int first, last;
};

// The columns of a field from side to side along one axis: line counts across it, n along it.
struct Sides {
  Field3<double>& wind;
  bool alongX;
  int last;       // index of the far border
  int lines;      // number of lines
  int first = 1;  // index of the near border

  double* Column(int n, int line) const { return alongX ? wind.Column(n, line) : wind.Column(line, n); }
};

void Follow(const Sides& sides, int border, int inner, Levels k) {
  for (int line = 1; line <= sides.lines; ++line)
    std::copy(sides.Column(inner, line) + k.first, sides.Column(inner, line) + k.last + 1,
              sides.Column(border, line) + k.first);
}

void SetValues(const Sides& sides, int border, const std::vector<double>& values, Levels k) {
  for (int line = 1; line <= sides.lines; ++line)
    std::copy(values.begin() + k.first, values.begin() + k.last + 1, sides.Column(border, line) + k.first);
}

// The border where the wind comes in takes the values; the others follow the cells beside them.
void SetSides(const Sides& sides, int inflow, const std::vector<double>& values, Levels k) {
  if (inflow <= 1) Follow(sides, sides.last, sides.last - 1, k);
  if (inflow != 1) Follow(sides, sides.first, sides.first + 1, k);
  if (inflow != 0) SetValues(sides, inflow == 1 ? sides.first : sides.last, values, k);
}

// Whatever comes in at the border: no wind passes the walls of buildings that stand there.
void KeepWallsClosed(const Sides& sides, const Field3<std::uint8_t>& open) {
  for (int line = 1; line <= sides.lines; ++line)
    for (const int border : {sides.first, sides.last}) {
      const std::uint8_t* isOpen = sides.alongX ? open.Column(border, line) : open.Column(line, border);
      double* wind = sides.Column(border, line);
      for (int k = 1; k < NZ; ++k)
        if (!isOpen[k]) wind[k] = 0;
    }
}

void KeepWallsClosed(Field3<double>& wind, const Field3<std::uint8_t>& open, int lastI, int lastJ) {
  KeepWallsClosed({wind, true, lastI, lastJ}, open);
  KeepWallsClosed({wind, false, lastJ, lastI}, open);
}

void SetLevel(Field3<double>& wind, int k, double value, int lastI = NX, int lastJ = NY) {
  ParallelFor(1, lastI, [&](int i) {
    for (int j = 1; j <= lastJ; ++j) wind(i, j, k) = value;
  });
}

// The borders of the predicted wind across an axis with that many cells. A component has one face more along its own
// axis. The wind comes in through the outermost face; where it leaves, the pressure still moves the face before that.
Sides PredictedSides(Field3<double>& wind, bool alongX, int cells, int lines, int inflow) {
  const bool ownAxis = alongX == (&wind == &UWind);
  return {wind, alongX, cells + (ownAxis && inflow > 1), lines, 1 + (ownAxis && inflow != 1)};
}

// u and v of the predicted wind: own borders by inflow and outflow, and the other component where the wind comes in.
void SetPredictedSides(Field3<double>& own, const std::vector<double>& column, Field3<double>& other,
                       const std::vector<double>& otherColumn) {
  SetLevel(own, NZ, column[NZ]);
  SetLevel(own, 0, 0);
  const Levels k{1, NZ - 1};
  const auto set = [&](bool alongX, int cells, int lines, int inflow) {
    const Sides sides = PredictedSides(own, alongX, cells, lines, inflow);
    const Sides others = PredictedSides(other, alongX, cells, lines, inflow);
    SetSides(sides, inflow, column, k);
    if (inflow != 0) SetValues(others, inflow == 1 ? 1 : others.last, otherColumn, k);
    KeepWallsClosed(sides, &own == &UWind ? FaceOpenX : FaceOpenY);
    KeepWallsClosed(others, &own == &UWind ? FaceOpenY : FaceOpenX);
  };
  set(true, NX, NY, InflowI);
  set(false, NY, NX, InflowJ);
}

struct WindFields {
  Field3<double>&u, &v, &w;
};

void SetNestedTopAndBottom(const WindFields& wind, bool vertical, int lastI, int lastJ) {
  SetLevel(wind.u, NZ, U1D[NZ], lastI, lastJ);
  SetLevel(wind.v, NZ, V1D[NZ], lastI, lastJ);
  for (auto* component : {&wind.u, &wind.v}) SetLevel(*component, 0, 0, lastI, lastJ);
  if (!vertical) return;
  SetLevel(wind.w, NZ, NestStepNow.getMeanProfileValue(fFront, fWindW, NZ), lastI, lastJ);
  for (const int k : {0, 1, NZ + 1}) SetLevel(wind.w, k, 0, lastI, lastJ);
}

void SetNestedSides(const WindFields& wind, bool vertical) {
  const auto set = [&](int i, int j, const tInflowProfile& profile) {
    for (int k = 1; k < NZ; ++k) {
      wind.u(i, j, k) = profile.getWindUValue(k);
      wind.v(i, j, k) = profile.getWindVValue(k);
      if (vertical && k > 1) wind.w(i, j, k) = profile.getWindWValue(k);  // none through the ground
    }
  };
  for (int i = 1; i <= NX; ++i) {
    set(i, 1, NestStepNow.fInflowFront[i - 1]);
    set(i, NY, NestStepNow.fInflowRear[i - 1]);
  }
  for (int j = 1; j <= NY; ++j) {
    set(1, j, NestStepNow.fInflowLeft[j - 1]);
    set(NX, j, NestStepNow.fInflowRight[j - 1]);
  }
}

void SetNestedPrediction(bool vertical) {
  UpdateNestingForcing();
  const WindFields predicted{UWind, VWind, WWind};
  SetNestedTopAndBottom(predicted, vertical, NX, NY);
  SetNestedSides(predicted, vertical);
  // The pressure moves the faces from 2 to NX or NY: the first of them starts from the host's wind like the last.
  const Sides u{UWind, true, NX, NY, 2}, v{VWind, false, NY, NX, 2};
  for (const Sides& sides : {u, v}) Follow(sides, 2, 1, {1, NZ - 1});
  KeepWallsClosed(u, FaceOpenX);
  KeepWallsClosed(v, FaceOpenY);
  KeepWallsClosed(UWind, FaceOpenX, NX, NY);
  KeepWallsClosed(VWind, FaceOpenY, NX, NY);
  if (vertical) KeepWallsClosed(WWind, FaceOpenZ, NX, NY);
}

// Nothing passes the ground and the top, and the wind that comes in is level.
void SetBordersOfW(Field3<double>& w) {
  const std::vector<double> calm(NZ + 1);
  SetLevel(w, 1, 0);
  SetLevel(w, NZ + 1, 0);
  SetSides({w, true, NX, NY}, InflowI, calm, {2, NZ});
  SetSides({w, false, NY, NX}, InflowJ, calm, {2, NZ});
}

}  // namespace

void SetLateralBoundaryU() {
  if (NestingActive) return SetNestedPrediction(false);
  SetPredictedSides(UWind, U1D, VWind, V1D);
}

void SetLateralBoundaryV() {
  if (NestingActive) return SetNestedPrediction(false);
  SetPredictedSides(VWind, V1D, UWind, U1D);
}

void SetLateralBoundaryW() {
  if (NestingActive) return SetNestedPrediction(true);
  SetBordersOfW(WWind);
}

void SetNestedBoundaryUVW() {
  UpdateNestingForcing();
  const WindFields corrected{UFace, VFace, WFace};
  SetNestedTopAndBottom(corrected, true, NX + 1, NY + 1);
  SetNestedSides(corrected, true);
  for (int j = 1; j <= NY; ++j)
    for (int k = 1; k < NZ; ++k) UFace(NX + 1, j, k) = NestStepNow.fInflowRight[j - 1].getWindUValue(k);
  for (int i = 1; i <= NX; ++i)
    for (int k = 1; k < NZ; ++k) VFace(i, NY + 1, k) = NestStepNow.fInflowRear[i - 1].getWindVValue(k);
  // The host knows nothing of the terrain and the buildings on the border.
  for (const int lastI : {NX, NX + 1}) KeepWallsClosed(UFace, FaceOpenX, lastI, NY);
  for (const int lastJ : {NY, NY + 1}) KeepWallsClosed(VFace, FaceOpenY, NX, lastJ);
  KeepWallsClosed(WFace, FaceOpenZ, NX, NY);
}

void SetOutflowBoundaryU() {
  SetLevel(UFace, NZ, U1D[NZ], NX + 1, NY);
  SetLevel(UFace, 0, 0, NX + 1, NY);
  SetSides({UFace, true, NX + 1, NY}, InflowI, U1D, {1, NZ - 1});
  SetSides({UFace, false, NY, NX + 1}, InflowJ, U1D, {1, NZ - 1});
  KeepWallsClosed(UFace, FaceOpenX, NX + 1, NY);
}

void SetOutflowBoundaryV() {
  SetLevel(VFace, NZ, V1D[NZ], NX, NY + 1);
  SetLevel(VFace, 0, 0, NX, NY + 1);
  SetSides({VFace, true, NX, NY + 1}, InflowI, V1D, {1, NZ - 1});
  SetSides({VFace, false, NY + 1, NX}, InflowJ, V1D, {1, NZ - 1});
  KeepWallsClosed(VFace, FaceOpenY, NX, NY + 1);
}

void SetOutflowBoundaryW() { SetBordersOfW(WFace); }

}  // namespace quorvel
