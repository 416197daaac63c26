#pragma once

#include <random>
#include <vector>

#include "viewer/map2d/layers/VectorLayer.h"

namespace quorvel {

struct TParticle2D {
  float x = 0, y = 0;        // metres from the upper left corner
  int gridX = 0, gridY = 0;  // where it was last found
  bool alive = false;
};

struct ParticleSettings2D {
  enum { Anywhere, FromLeft, FromRight, FromTop, FromBottom, FromSpecialCells };  // ParticleInlet
  static constexpr int MaxParticles = 5000;

  int ParticleInlet = Anywhere;
  int ParticleInletspecialID = 8;
  int NrParticles = 1000;               // counts as 1 to MaxParticles
  float Particle_Dt = 1;                // s
  int ParticleAnimationMode = 0;        // 1 while the animation runs
  bool ParticleNoZeroField = true;      // particles in calm cells start anew
  bool ParticleReplaceFinished = true;  // so do those that leave the map
  bool ShowTrajectory = false;
  bool ParticleInited = false;
  int ParticleAnimationLoops = 200;  // steps of a trajectory
  int particlesize = 1;              // half the side of its square; 0 is one pixel
  int particleRandomRange = 40;      // turbulence, percent of the step
  TColor particlecolor = clRed;
  bool useDatalayercolor = false;
};

// Particles that drift with the vector layer's field. They go up the page for v > 0, wherever the origin is.
class TParticlelayer : public TGraphiclayer, public ParticleSettings2D {
 public:
  using TGraphiclayer::TGraphiclayer;

  std::vector<TParticle2D> Particle = std::vector<TParticle2D>(MaxParticles + 1);  // from 1
  const TSpeciallayer* assignedSpeciallayer = nullptr;
  TDatalayer* assignedDatalayer = nullptr;
  const TVectorlayer* assignedVectorlayer = nullptr;

  void ResetLayerSettings();
  int ParticlesInUse() const { return std::clamp(NrParticles, 1, MaxParticles); }

  void InitParticles();     // puts all that are in use at the inlet
  void AnimateParticles();  // moves and draws each of them once
  void DrawTrajectoryLayer();

 private:
  struct Area;
  Area SurveyArea() const;
  int RandomBelow(double limit);
  void initParticle(TParticle2D& particle, const Area& area);
  void moveParticle(TParticle2D& particle, const Area& area, float dt);
  void drawParticle(const TParticle2D& particle);

  std::mt19937 random_;
};

}  // namespace quorvel
