#include "kernel/model/grid/GridDefinition.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "common/text/Numbers.h"
#include "kernel/model/Log.h"
#include "kernel/model/Rounded.h"
#include "kernel/model/Settings.h"
#include "kernel/model/grid/Grid.h"

namespace quorvel {

double BaseSpacingZ = 0;
bool UseSplitting = false, UseTelescoping = false;
double TelescopingFactor = 1, TelescopingStart = 0;

bool GridValid = true;
double ModelTop3D = 0;

namespace {

constexpr int ExtraLevels = 15;  // from the three-dimensional model up to the top of the column

std::string Metres(double value) { return FixedText(value, 2, 2); }

double LowestCell() { return UseSplitting ? BaseSpacingZ / 5 : BaseSpacingZ; }

bool CanBeUsed() {
  const bool horizontal = GridSpacingX > 0 && GridSpacingY > 0;
  if (!horizontal || Rounded(LowestCell()) <= 0) {
    PostLogLine("!! Fatal Error: Grid spacing invalid!!", fStError);
    PostLogLine(horizontal ? "!! The dz size is zero or below !" : "!! Either the dx or the dy size is zero or below !",
                fStError);
    PostLogLine("!! I cannot run with this......", fStError);
    return false;
  }
  if (NXAlloc < NX + 1 || NYAlloc < NY + 1 || NZAlloc < NZ + 1) {
    const auto sizes = [](int x, int y, int z) {
      return std::to_string(x) + " x " + std::to_string(y) + " x " + std::to_string(z);
    };
    PostLogLine("!! Fatal Error: Input Grid too large !!", fStError);
    PostLogLine("!! Trying to allocate " + sizes(NX + 1, NY + 1, NZ + 1) +
                    " grids, Grids available are: " + sizes(NXAlloc, NYAlloc, NZAlloc) + " ",
                fStError);
    PostLogLine(">> Hint: Nesting cells are added on EACH x-y border ! <<", fStError);
    PostLogLine(">> Hint: Each direction needs one extra grid xx,yy,zz becomes xx+1,yy+1,zz+1 ! <<", fStError);
    PostLogLine("I cannot go on with this. Program terminated. Sorry.", fStError);
    return false;
  }
  return true;
}

// Equal cells, and a border whose cells widen outwards: 2, 3, ... times as wide.
void DefineHorizontal(std::vector<double>& sizes, int cells, double spacing) {
  for (int n = 1; n <= cells; ++n) {
    const int intoBorder = std::max({0, NestingGrids + 1 - n, n - (cells - NestingGrids)});
    sizes[n] = Rounded(spacing * (1 + intoBorder));
  }
}

void SumUpFaces() {
  for (int k = 1; k <= NZ; ++k) ZFace[k] = ZFace[k - 1] + DZ[k];
}

void DefineVertical() {
  DZ[0] = ZLevel[0] = ZFace[0] = 0;
  for (int k = 1; k <= NZ; ++k) DZ[k] = k <= 5 ? LowestCell() : BaseSpacingZ;
  SumUpFaces();
  if (UseTelescoping) {
    // The faces are still those of the equal cells: they decide from which level on the cells grow.
    for (int k = 1; k <= NZ; ++k)
      if (ZFace[k] >= TelescopingStart) DZ[k + 1] = DZ[k] * TelescopingFactor;
    SumUpFaces();
  }
  for (int k = 1; k <= NZ; ++k) ZLevel[k] = Rounded(ZFace[k - 1] + DZ[k] / 2);
  for (int k = 1; k <= NZ; ++k) DZ[k] = Rounded(DZ[k]), ZFace[k] = Rounded(ZFace[k]);
  ZFace[NZ + 1] = ZFace[NZ] + DZ[NZ];
  ModelTop3D = ZLevel[NZ];
}

void LimitRoughness() {
  if (RoughnessLength < DZ[1] / 2) return;
  PostLogLine("Roughness legth z0: Maximum z0 is half the grid size dz of the lowest box", fStError);
  PostLogLine("I have set it to the maximum possible value", fStError);
  RoughnessLength = 0.45 * DZ[1];
}

// By how much the centre of the highest extra level misses the model top when each level is `growth` times as high as
// the one below, m.
double MissedTop(double growth) {
  double sum = 0, power = growth;
  for (int n = 2; n <= ExtraLevels + 1; ++n) sum += power *= growth;
  return (sum - power / 2) * DZ[NZ] - (ColumnTop - (ZLevel[NZ] + DZ[NZ] / 2));
}

struct tGrowth {
  double factor;
  bool found;
};

// The growth that puts the highest extra level on the model top, to half a metre.
tGrowth FindGrowth() {
  constexpr double tolerance = 0.5;
  constexpr int maxSteps = 500;
  double low = 1, fLow = MissedTop(low);
  if (fLow > -tolerance) return {low, fLow < tolerance};  // the three-dimensional model itself reaches up there
  double high = 1.5, fHigh = MissedTop(high);
  while (fHigh < 0) high += 0.5, fHigh = MissedTop(high);

  // False position; where the curve is too steep for it, bisection ends the search.
  for (int step = 0; step < 2 * maxSteps; ++step) {
    const double s = step < maxSteps ? low + (high - low) * fLow / (fLow - fHigh) : (low + high) / 2;
    const double f = MissedTop(s);
    if (std::abs(f) < tolerance) return {s, true};
    if (f < 0)
      low = s, fLow = f;
    else
      high = s, fHigh = f;
  }
  return {low, false};
}

void TelescopeToModelTop() {
  const tGrowth growth = FindGrowth();
  if (!growth.found) {
    PostLogLine("!! Warning:  Problems in finding a good vertical spacing between", fStWarning);
    PostLogLine("             3D domain top and 2500 m occured: Can´t find a 100% match", fStWarning);
    PostLogLine("             Resulting model top is now not exactly in 2500 m.", fStWarning);
    PostLogLine("   Hint:     This should normally be no problem. Keep it as it is !", fStWarning);
    PostLogLine("             I just wanted to tell you what´s been going on.", fStWarning);
    PostLogLine("             -->See also: Knowledgebase 3 of the Quorvel manual", fStWarning);
  }
  for (int n = 1; n <= ExtraLevels; ++n) {
    const int k = NZ + n;
    DZ[k] = Rounded(std::pow(growth.factor, n + 1) * DZ[NZ]);
    ZLevel[k] = Rounded(ZLevel[k - 1] + (DZ[k - 1] + DZ[k]) / 2);
  }
  NZ1D = NZ + ExtraLevels;
}

void DefineReciprocals() {
  for (int i = 1; i <= NX; ++i) RDX[i] = Rounded(1 / DX[i]);
  for (int j = 1; j <= NY; ++j) RDY[j] = Rounded(1 / DY[j]);
  for (int k = 1; k <= NZ1D; ++k) RDZ[k] = Rounded(1 / DZ[k]);
}

void LogGrid() {
  PostLogLine("*");
  PostLogLine("$$ Grid Information:");
  std::string line =
      "$$    dxy(Main)=" + Metres(GridSpacingX) + " m  Nesting:" + std::to_string(NestingGrids) + " grids. dxy(Nest)=";
  for (int i = 1; i <= NestingGrids; ++i) line += Metres(DX[i]) + ",";
  line.pop_back();
  PostLogLine(line + " m");
  if (UseTelescoping) {
    PostLogLine("$$    dz=" + Metres(BaseSpacingZ) +
                " (non-equidistant with telecoping factor= " + FixedText(TelescopingFactor * 100 - 100, 0) + "%)");
    if (TelescopingStart > 0) PostLogLine("$$    (Telecoping starts after z=" + Metres(TelescopingStart) + "m)");
  } else {
    PostLogLine("$$    dz=" + Metres(BaseSpacingZ) + " (equidistant)");
  }
  PostLogLine("$$ Top of 3D Model is at " + Metres(ModelTop3D) + " m height");
  PostLogLine("$$ Highest object in model area is " + Metres(HighestObjectTop) + " m high");
  if (ModelTop3D < 2 * HighestObjectTop) {
    PostLogLine("Warning: Model top is very close to top of highest building ", fStWarning);
    PostLogLine("         This warning is based on the rule that the total height should be twice", fStWarning);
    PostLogLine("         the height of the highest building.", fStWarning);
    PostLogLine("Hint:    If problems occure, increase number of z-Grids  or the z-spacing", fStWarning);
    PostLogLine("         or crop the maximum building height (->Advanced Settings).", fStWarning);
  }
  PostLogLine("*");
}

}  // namespace

void DefineModelGrid() {
  GridValid = CanBeUsed();
  if (!GridValid) return;
  DefineHorizontal(DX, NX, GridSpacingX);
  DefineHorizontal(DY, NY, GridSpacingY);
  DefineVertical();
  LimitRoughness();
  TelescopeToModelTop();
  DefineReciprocals();
  LogGrid();
}

int LevelAt2m(int ground) {
  int level = std::min(ground + 1, NZ);
  while (level < NZ && Rounded(ZLevel[level + 1] - ZFace[ground]) <= 2) ++level;
  return level;
}

void Find2mLevel() { Level2m = LevelAt2m(0); }

}  // namespace quorvel
