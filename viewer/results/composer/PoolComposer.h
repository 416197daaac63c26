#pragma once

#include <array>
#include <string>
#include <vector>

#include "common/results/QDXFile.h"

namespace quorvel {

// Composes the map from old data pools (.QDI, .QDT). Unlike the navigator it neither sizes nor clears the map: each
// pool is written at an offset into what is there. TMapComposer shows it.
class PoolComposer {
 public:
  enum Slot { Data, Special, VectorX, VectorY, VectorZ, Contour, Symbol, SlotCount };
  enum Plane { XY, XZ, YZ };

  TQDXFile quorheader;                       // the current pool
  std::array<int, SlotCount> assigned = {};  // variables, from 1; 0 leaves the layer unchanged
  int ii = 300, jj = 300, kk = 30;           // the size of the map
  int insertX = 0, insertY = 0, insertZ = 0;
  int reduceX = 0, reduceY = 0;  // cells that a cut leaves out
  Plane plane = XY;
  int cut = 0;
  bool useNames = true, keepAssignments = false, originAtTop = false, useDefaults = true;

  bool HasPool() const { return !quorheader.DataFilename.empty(); }
  std::vector<std::string> VariableTexts() const;  // "<unchanged>" first
  int CutMaximum() const;
  double CutMeters() const;

  void SelectPool();  // asks the user for one
  void OpenPool(const std::string& name);
  void externFileCall(const std::string& name);
  void Step(int by);  // to another time of the run, which is extracted
  void Create2D();
  void Create3D();
  void Reset();

 private:
  bool GetInfFileData(const std::string& name);
  void FindFileInDir(const std::string& name);
  void ReadSpacing();
  void Comparespacing() const;
  void UpdateDatafields();
  void Copy2DSpacing2Map() const;
  void Copy3DSpacing2Map() const;
  void CopyLayerHeights() const;
  void Extract(Slot slot, int code) const;
  void StoreValue(int code, int i, int j, int k, float value) const;

  std::vector<float> dx_, dy_, dz_;  // of the first pool
  bool firstPool_ = true;
  std::vector<std::string> pools_;  // of the run, in the order of time
  int position_ = -1;
};

}  // namespace quorvel
