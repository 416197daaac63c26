#pragma once

#include <array>

namespace quorvel {

// Heat conduction through a wall or the substrate of a greening: three layers of material and seven nodes. The nodes
// are the surfaces, the centres of the layers and the boundaries between them.

struct tHeatLayer {
  double thickness;     // m
  double conductivity;  // W/(m K)
  double heatCapacity;  // J/(m³ K)
};
using tHeatLayers = std::array<tHeatLayer, 3>;  // the outer layer first

using tLayerNodes = std::array<double, 7>;  // K, from the outer surface (0) to the inner one (6)

class tLayerConduction {
 public:
  tLayerConduction() = default;
  explicit tLayerConduction(const tHeatLayers& layers);

  // Between a surface and the node next to it, W/(m² K)
  double OuterConductance() const { return conductance_.front(); }
  double InnerConductance() const { return conductance_.back(); }

  // One implicit step over dt seconds, with the surfaces at their new temperatures.
  void Advance(tLayerNodes& nodes, double dt, double outerSurface, double innerSurface) const;

 private:
  static constexpr int InnerNodes = 5;

  std::array<double, InnerNodes + 1> conductance_{};  // between a node and the next, W/(m² K)
  std::array<double, InnerNodes> heatCapacity_{};     // of the nodes between the surfaces, J/(m² K)
};

}  // namespace quorvel
