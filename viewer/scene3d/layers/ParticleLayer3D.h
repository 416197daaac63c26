#pragma once

#include "viewer/scene3d/layers/DataLayer3D.h"
#include "viewer/scene3d/layers/Drift.h"

namespace quorvel {

enum ParticleForm3D { CrossedSquares = 1, Sphere = 2 };

struct TParticleSettings {
  float speed = 40;    // a step is the wind divided by it, in widths of the first column: larger is slower
  int turbulence = 2;  // random spread of a step, in thousandths of a cell
  float size3D = 0.5f;
  bool UseDataColor = false;
  int Form = CrossedSquares;
  int color = 0;
  bool ReplaceDead = true;  // particles that have left the grid start again
  bool Fade = false;        // invisible up to the data value FadeMinValue, opaque from FadeMaxValue on
  float FadeMinValue = 0, FadeMaxValue = 0;
};

// The wind (u, v, w) of each cell, and massless particles that drift with it. The layer's geometry is the shape of
// one particle; it is shown while the animation runs.
class TParticlelayer3D : public TBaselayer3DTriple {
 public:
  TParticlelayer3D(TMapLayout3D& layout3D, const TSpeciallayer3D& speciallayer3D, const TDatalayer3D& datalayer3D);

  const TSpeciallayer3D* assignedSpeciallayer3D;
  const TDatalayer3D* assignedDatalayer3D;
  bool AnimationRunning = false;
  TParticleSettings Particle;
  int NrParticles2Use;
  int InsertLocation;    // all but StartAtMarkers start in ParticleArealimit
  int InsertSpecialID;   // the code of the marker cells
  int refreshfrequency;  // milliseconds from step to step
  TViewport3D ParticleArealimit;
  std::vector<p3D> SpecialLocations;  // the centres of the marker cells
  std::vector<p3D> Particles3D;       // grid positions

  void ResetLayerSettings() override;

  void StartFrom(int location);  // each start brings its own section of the model
  void InitAnimation();          // places all particles anew and sets AnimationRunning, unless markers are missing
  void MakeParticleDisplaylist() { DiscardGeometry(); }  // after a change of the shape

  // One frame: restarts the dead, moves all if asked to, and returns those that are in the grid.
  std::vector<Copy> Particleanimation(bool move);
  p3D MoveParticle(const p3D& position, float speed) const;

 private:
  bool IsShown() const override { return AnimationRunning; }
  Mesh BuildGeometry() override;
  void CreateInletList(int code);
  p3D StartPoint() const;
  bool IsDead(const p3D& p) const;
  Rgba ColourAt(const p3D& p) const;
};

}  // namespace quorvel
