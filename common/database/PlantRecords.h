#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "common/database/DataID.h"
#include "common/system/Field.h"

namespace quorvel {

enum tLeafGeometry : std::uint8_t { LT_GRASS, LT_DECIDUOUS, LT_CONIFER };
enum tLeafPosition : std::uint8_t { lpAlternate, lpOpposite, lpWhorled };

// Values at the tenths of the plant's height or of its root zone's depth, the lowest tenth of the height first.
using tLADProfile2D = std::array<float, 10>;

// A factor for each month, January first; for July first in the southern hemisphere.
using tSeasonProfile = std::array<float, 12>;

// A plant that fills a column of the model.
struct tPlantDataRec {
  tQuorDataID id;
  int CO2type = 0;  // 0 C3, 1 C4
  tLeafGeometry leafGeometry = LT_GRASS;
  float Albedo = 0, Transmittance = 0;  // of the leaves, shortwave
  float rs_min = 0;                     // minimum stomatal resistance of an older transpiration scheme
  float height = 0;                     // m
  float depth = 0;                      // of the root zone, m
  tLADProfile2D LADprofil{};            // leaf area density, m²/m³
  tLADProfile2D RADprofil{};            // root area density; its sum is 1 after loading
  tSeasonProfile Seasonprofil{};        // share of the leaves that the plant carries
  std::string name;
  std::string Alternativename;
  int plantgroup = 0;
  int color = 0;
  std::string groupstring;
};

// A replacement rule of an L-system.
struct tLRule {
  std::string Variable, Replacement;
  bool isConditional = false;
  std::string condition;
  std::string remark;
};

struct TPoint3D {
  float X = 0, Y = 0, Z = 0;
};

// Leaf area density of a plant's own cells, m²/m³, indexed (x, y, z) with the lowest cells first.
// Unlike the fields of the model it is small, and copied with its plant.
struct TLADMatrixDyn : Field3<float> {
  using Field3::Field3;
  TLADMatrixDyn() = default;
  TLADMatrixDyn(const TLADMatrixDyn& from);
  TLADMatrixDyn(TLADMatrixDyn&&) = default;
  TLADMatrixDyn& operator=(const TLADMatrixDyn& from) { return *this = TLADMatrixDyn(from); }
  TLADMatrixDyn& operator=(TLADMatrixDyn&&) = default;

  bool operator==(const TLADMatrixDyn& other) const;
};

// The numbers that such a matrix takes in memory; 0 for counts that no plant has. A few lines of a damaged file can
// claim any number of them, for one plant or for a thousand.
double MatrixCells(int xyCells, int zCells);
inline constexpr double MostMatrixCells = 1e8;  // of all plants in a database

// A plant with a crown of its own, mostly a tree. The kernel fills the fields up to LADMatrixGenerated; what follows
// describes the skeleton from which the plant editor grew the leaves.
struct tPlant3DDataRec {
  tQuorDataID id;
  std::string Name, AlternativeName;
  int plantgroup = 0;
  std::string groupstring;
  int Co2type = 0;  // 0 C3, 1 C4
  tLeafGeometry leafgeometry = LT_GRASS;
  float Albedo = 0, Transmittance = 0;  // of the leaves, shortwave
  float IsopreneEmission = 0;           // emission capacity, µg per g of leaf and hour
  float LeafWeightm2 = 0;               // g per m² of leaf
  int DisplayColor = 0;
  float rs_min = 0;                // minimum stomatal resistance of an older transpiration scheme
  float height = 0, width = 0;     // m
  float rootdepth = 0;             // m
  float rootdiameter = 0;          // m
  float Cellsize = 0;              // edge of the plant's own cells, m
  int xyCells = 0, zCells = 0;     // their number in x and in y, and in z
  TLADMatrixDyn LADMatrix;         // xyCells × xyCells × zCells
  tLADProfile2D RADprofil{};       // root area density, by depth
  tLADProfile2D RADRangeprofil{};  // horizontal reach of the roots, by depth, as a share of the root zone's radius
  tSeasonProfile Seasonprofil{};   // share of the leaves that the plant carries
  bool LSystemBased = false;
  bool LADMatrixGenerated = false;

  float DensityWood = 0;                                            // kg/m³
  float YoungsModulus = 0;                                          // Pa
  float YoungRatio_Er_El = 0;                                       // radial to longitudinal
  float ModulusRupture_Segment = 0, ModulusRupture_Connection = 0;  // MPa
  int ColorStem = 0, ColorBlossom = 0;
  std::string Axiom;
  int NrRules = 0;
  std::vector<tLRule> Rules;
  std::vector<int> Removallist;  // segments taken off after growing
  std::string TermLString;
  bool ApplyTermLAtEndNodes = false;
  int IterationDepth = 0;
  bool HasUserEdits = false;
  float InitialSegmentLength = 0, SmallSegmentLength = 0;  // m
  float ChangeLengthFactor = 0;
  float SegmentResolution = 0;  // m
  float TurtleAngle = 0;        // degrees
  float RadiusOuterBranch = 0;  // m
  float PipeFactor = 0;
  tLeafPosition LeafPosition = lpAlternate;
  int LeafsPerNode = 0;
  float LeafInterNodeLength = 0;  // m
  int MinSegmentOrderRequired = 0;
  float LeafWidth = 0, LeafLength = 0;  // m
  float LeafSurface = 0;                // m²
  float PetioleAngle = 0;               // degrees
  float PetioleLength = 0;              // m
  float RotationalAngle = 0;            // degrees
  float FactorHorizontal = 0;
  TPoint3D TropismVector;
  float TropismElasticity = 0;
};

// A plant given by an L-system of one rule, with the leaves that it grew. The database manager's alone.
struct tPlantLDataRec {
  tQuorDataID id;
  std::string Name;
  std::string groupstring;
  float Cellsize = 0;           // edge of the plant's own cells, m
  int xyCells = 0, zCells = 0;  // their number in x and in y, and in z
  TLADMatrixDyn LADMatrix;
  std::string Axiom, Rule;
  int Iteration = 0;  // number of replacement steps
};

}  // namespace quorvel
