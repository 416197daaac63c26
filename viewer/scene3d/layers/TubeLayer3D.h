#pragma once

#include "viewer/scene3d/layers/ParticleLayer3D.h"

namespace quorvel {

struct tTubeVerticeData {
  p3D point;  // a grid position
  // FinishTube sets the rest.
  tNRGBcolor color = {};
  float Radius = 0;  // m
  float Transparency = 0;
};

// The way that the wind takes from one start.
struct tTube3D {
  std::vector<tTubeVerticeData> vertices;

  // In metres: of all segments, of the first n, and of the one that starts at vertex n.
  float GetTubeLength(const TMapLayout3D& layout) const { return PartialLength(layout, vertices.size()); }
  float PartialLength(const TMapLayout3D& layout, int n) const;
  float SegmentLength(const TMapLayout3D& layout, int n) const;
};

struct TTubeSettings {
  float VirtTimeStep = 1;  // a step is the wind times this, in widths of the first column
  int turbulence = 20;     // random spread of a step, in thousandths of a cell
  bool UseDataColor = true;
  int color = 0x0000FF;
  bool Fade = false;  // these three are only kept
  float FadeMinValue = 0, FadeMaxValue = 0;
  float maxTubeLength = 500;    // m
  float TubeRadius = 0.1f;      // m
  float Transparency = 0;       // without the motion effect
  bool useMotionEffect = true;  // from invisible at the start to opaque at the head
};

// Trajectories through the wind of the particle layer, drawn as tubes. Their ways stay until they are generated anew;
// colours, radii and transparencies follow the settings whenever the geometry is built.
class Ttubelayer3D : public TBaselayer3D {
 public:
  Ttubelayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D, const TDatalayer3D& datalayer3D,
               const TParticlelayer3D& particlelayer3D);

  const TSpeciallayer3D* assignedSpeciallayer3D;
  const TDatalayer3D* assignedDatalayer3D;
  const TParticlelayer3D* assignedParticleLayer3D;
  TTubeSettings TubeSettings;
  int InsertLocation;
  int InsertSpecialID;  // the code of the marker cells
  int NrTubesToShow;
  TViewport3D TubeArealimit;                    // only kept
  std::vector<p3D> SpecialLocations;            // the marker cells
  std::vector<tTube3D> Tubes3D;

  void ResetLayerSettings() override;
  void ClearLayer(float value) override;  // frees the tubes, too

  void GenerateTubes();
  void RebuildTubes();  // finishes all tubes again; generates them when there are none
  void FreeTubes();
  int NrActiveTubes() const { return Tubes3D.size(); }

  tTube3D TraceTube(const p3D& start) const;
  void FinishTube(tTube3D& tube) const;

 private:
  Mesh BuildGeometry() override;
  std::optional<p3D> StartPoint() const;
  std::optional<p3D> NextTubePoint(const p3D& p) const;  // nothing where the tube is stuck or leaves the grid
};

}  // namespace quorvel
