#pragma once

#include <optional>

#include "kernel/surfaces/buildings/Microclimate.h"
#include "kernel/surfaces/greening/GreeningPlant.h"
#include "kernel/surfaces/greening/GreeningSubstrate.h"

namespace quorvel {

class TBuildingWall;

// The plants on a facade or a roof, with their substrate if they grow in one. `wall` is the element behind them.
class tGreening {
 public:
  tGreening(int greeningDBIndex, const TBuildingWall& wall);

  // One surface step: the climate among the leaves, what of it reaches the wall, and after the wall's own step the
  // plants and their substrate.
  void CalculateInCanopyClimate(double dt, const TBuildingWall& wall);
  tMicroclimate ModifyMicroclimate(const TBuildingWall& wall);
  void CalcGreeningState(double dt, const TBuildingWall& wall);

  double GetWaterAccess() const;   // share of the wanted water that the plants get
  double GetLeafVapour() const;    // from the leaves into the free cell, (g/kg)/s
  double GetSensibleHeat() const;  // from leaves and substrate, W/m²
  double GetLatentHeat() const;

  tGreeningPlant GreeningPlant;
  std::optional<tGreeningSubstrate> GreeningSubstrate;

  tMicroclimate GreeningMicroClimate;  // in front of the leaves. Written by the wall
  tMicroclimate InCanopyClimate;       // among them

  double GreeningWeight;              // of the leaves against what lies behind them, 0 to 1
  double LADweighted;                 // their area spread over the free cell, m²/m³
  double q_sw_reflectedGreening = 0;  // by leaves and what lies behind them, W/m²

 private:
  // What becomes of the light in front of the greening, W/m²
  struct tLight {
    double beam;             // on the leaves, along the beam; none from behind the wall
    double direct, diffuse;  // behind the leaves; direct along the beam
    double onSurface;        // both, on what lies there
    double reflected;        // by the leaves
    double passing;          // share of diffuse light that leaves let through
  };
  tLight PassLeaves() const;
  double ReduceWindSpeed(double speed) const;

  double LeafArea;               // per area of the wall
  double LeafAngleDistribution;  // projected leaf area per leaf area
  double fracCoverWind;          // share of the wind that meets leaves
  double sqrt_cDrag;             // what remains of it behind them
  tLight light_{};               // of the step
};

}  // namespace quorvel
