#include "kernel/databases/DatabaseSetup.h"
#include "kernel/model/Constants.h"
#include "kernel/model/fields/FaceFields.h"
#include "kernel/output/FaceQuantity.h"
#include "kernel/output/OutputFolders.h"
#include "kernel/output/Quantities.h"
#include "kernel/output/pairs/ResultPair.h"
#include "kernel/output/pairs/TopicWriters.h"
#include "kernel/radiation/ViewFactors.h"
#include "kernel/surfaces/buildings/Buildings.h"

namespace quorvel {

namespace {

// The wall of a face as its database describes it.
struct tWallSurface {
  const tMaterialDataRec& material;  // of the outer surface
  float transmission;
};
tWallSurface SurfaceOf(const tFace& face) {
  const auto& [i, j, k, direction] = face;
  const int position = FaceFields[direction].WallDBIndex(i, j, k);
  if (FaceFields[direction].SingleWall(i, j, k)) {
    const tSingleWallDataRec& wall = SingleWallDB.Data[position];
    return {MaterialDB.Data[wall.MaterialIndex], wall.transmissionWall};
  }
  const tWallDataRec& wall = WallDB.Data[position];
  return {MaterialDB.Data[wall.materialIndex[0]], wall.transmissionWall};
}

template <class Property>
tFaceValue OfWall(const Property& property) {
  return [=](const tFace& face) -> double { return face.HasWall() ? property(SurfaceOf(face)) : Missing; };
}

template <class Property>
tFaceValue OfView(const Property& property) {
  return [=](const tFace& face) -> double {
    return face.HasWall() ? property(FaceViewShedGrid(face.i, face.j, face.k, face.direction)) : Missing;
  };
}

double BuildingNumber(const tFace& face) { return face.HasWall() ? GetOrgBuildingNr(face.Building()) : Missing; }

double LeafAreaIndex(const tFace& face) {
  const int position = FaceFields[face.direction].GreeningDBIndex(face.i, face.j, face.k);
  return position > Missing ? GreeningDB.Data[position].LAI : Missing;
}

}  // namespace

std::vector<tFaceQuantity> StaticFacadeQuantities() {
  return {
      {"Albedo of facade ()", OfWall([](const tWallSurface& wall) { return wall.material.reflection; })},
      {"Transmission of facade ()", OfWall([](const tWallSurface& wall) { return wall.transmission; })},
      {"Emissivity of facade ()", OfWall([](const tWallSurface& wall) { return wall.material.emissivity; })},
      {"View factor sky ()", OfView([](const tViewshed& view) { return view.Sky; })},
      {"View factor soil ()", OfView([](const tViewshed& view) { return view.Soil; })},
      {"View factor bldg ()", OfView([](const tViewshed& view) { return view.Building; })},
      {"View factor veg ()", OfView([](const tViewshed& view) { return view.Vegetation; })},
      {"Building number ()", BuildingNumber},
      {"Facade/ Roof Greening LAI (m³/m³)", LeafAreaIndex},
      {"View factor sum ()",
       OfView([](const tViewshed& view) { return view.Soil + view.Building + view.Vegetation + view.Sky; })},
  };
}

void WriteBuildingStaticQDX(const std::string& name, const std::string& title, tSimFileState state) {
  TQDXFile header = ResultHeader(fcFacadeStatic, "_BLDG_", title, state);
  header.Sunposition = header.WindInflow = Missing;
  WriteFacePair(BuildingsStaticFolder, name, header, StaticFacadeQuantities());
}

}  // namespace quorvel
