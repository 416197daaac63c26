#include "kernel/surfaces/buildings/LayerConduction.h"

namespace quorvel {

tLayerConduction::tLayerConduction(const tHeatLayers& layers) {
  // Half a layer lies between two nodes. Each node holds half of what lies on either side, so that all heat which
  // leaves one material enters the next, however different they are.
  const auto heatCapacityBehind = [&](int node) {
    return layers[node / 2].heatCapacity * layers[node / 2].thickness / 2;
  };
  for (int n = 0; n <= InnerNodes; ++n) conductance_[n] = layers[n / 2].conductivity / (layers[n / 2].thickness / 2);
  for (int n = 0; n < InnerNodes; ++n) heatCapacity_[n] = (heatCapacityBehind(n) + heatCapacityBehind(n + 1)) / 2;
}

void tLayerConduction::Advance(tLayerNodes& nodes, double dt, double outerSurface, double innerSurface) const {
  nodes.front() = outerSurface, nodes.back() = innerSurface;
  std::array<double, InnerNodes> share;  // of a node's temperature that follows from the next node
  double shareBefore = 0;
  for (int n = 0; n < InnerNodes; ++n) {
    const double before = conductance_[n], behind = conductance_[n + 1], held = heatCapacity_[n] / dt;
    const double reciprocal = 1 / (held + before * (1 - shareBefore) + behind);
    nodes[n + 1] = (held * nodes[n + 1] + before * nodes[n]) * reciprocal;
    share[n] = shareBefore = behind * reciprocal;
  }
  for (int n = InnerNodes; n > 0; --n) nodes[n] += share[n - 1] * nodes[n + 1];
}

}  // namespace quorvel
