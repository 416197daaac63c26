#include "kernel/output/FaceQuantity.h"

#include "common/system/Files.h"
#include "kernel/model/ParallelFor.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/model/grid/Grid.h"
#include "kernel/model/grid/GridLogic.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/surfaces/buildings/BuildingWall.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

std::vector<tFace> FacesWithWallOrGreening(const tResultCells& cells) {
  std::vector<tFace> faces;
  for (int i = cells.border + 1; i <= NX - cells.border; ++i)
    for (int j = cells.border + 1; j <= NY - cells.border; ++j)
      for (int k = 1; k <= NZ; ++k)
        for (int direction = 0; direction < 3; ++direction) {
          const tFace face{i, j, k, direction};
          if (face.HasWall() || FaceFields[direction].GreeningDBIndex(i, j, k) > Missing) faces.push_back(face);
        }
  return faces;
}

}  // namespace

bool tFace::HasWall() const { return FaceFields[direction].WallDBIndex(i, j, k) > Missing; }

const TBuildingWall* tFace::Element() const {
  const int element = HasWall() ? FaceFields[direction].WallElementIndex(i, j, k) : Missing;
  return element < 0 ? nullptr : &WallElements[element];
}

int tFace::Building() const {
  if (BuildingNrGrid(i, j, k) > 0) return BuildingNrGrid(i, j, k);
  const tGridCell n = GetFaceNeighbour({i, j, k}, direction);
  return n.i > 0 && n.j > 0 && n.k > 0 ? BuildingNrGrid(n.i, n.j, n.k) : 0;
}

void WriteFacePair(const std::string& folder, const std::string& name, TQDXFile header,
                   const std::vector<tFaceQuantity>& quantities, const tCellValue& objectCode) {
  header.filetype = 3, header.DataPerVariable = 3;
  for (const tFaceQuantity& quantity : quantities) header.nameVars.push_back(quantity.text);
  header.numberVars = static_cast<int>(quantities.size());

  const tResultCells cells{OutputBorder(), NZ};
  const std::vector<tFace> faces = FacesWithWallOrGreening(cells);
  WriteResultPair(folder, name, header, [&](FileReplacement& file) {
    std::vector<float> values;
    CollectValues({"", objectCode}, cells, values);
    WriteFloats(file, values);

    values.assign(3 * cells.Count(), Missing);
    for (const tFaceQuantity& quantity : quantities) {
      ParallelFor(0, static_cast<int>(faces.size()) - 1, [&](int n) {
        const tFace& face = faces[n];
        values[3 * cells.Place(face.i, face.j, face.k) + face.direction] = static_cast<float>(quantity.valueAt(face));
      });
      WriteFloats(file, values);
    }
  });
}

}  // namespace quorvel
