#pragma once

#include <cmath>

#include "kernel/model/Constants.h"

namespace quorvel {

// Lets the exchange of a surface's balance follow that of the air. In calm air a warm surface mixes it and a cool one
// does not: with the exchange of the moment the temperature would jump to and fro between the two, by many degrees at
// each step.
inline void FollowExchange(double& exchange, double ofAir) {
  constexpr double pace = 0.25;
  exchange += (exchange == 0 ? 1 : pace) * (ofAir - exchange);
}

struct BalanceRoot {
  double temperature;  // K
  int steps;           // above FalsePositionMaxSteps: not found, the temperature is the last estimate
};

// The temperature at which the energy balance of a surface closes. `balance` gives the net gain (W/m²) at a trial
// temperature and falls with it; a gain within `zero` counts as closed. Starts from the last temperature with a bracket
// of that many K on each side, which widens until the balance changes its sign, and goes on by false position.
template <class Balance>
BalanceRoot FindBalanceTemperature(double last, double bracket, double zero, const Balance& balance) {
  constexpr double widening = 0.2, precision = 0.01;  // K
  struct Point {
    double temperature, gain;
  };
  const auto at = [&](double temperature) { return Point{temperature, balance(temperature)}; };

  Point low = at(last - bracket), high = at(last + bracket);
  for (int step = 1; low.gain * high.gain > CompareEpsilon && step < BracketMaxSteps; ++step)
    if (high.gain > 0)
      high = at(high.temperature + widening);
    else
      low = at(low.temperature - widening);

  const bool falls = low.gain >= -CompareEpsilon;
  Point gaining = falls ? low : high, losing = falls ? high : low;
  for (int step = 1;; ++step) {
    const double share = losing.gain / (losing.gain - gaining.gain);
    const Point trial = at(losing.temperature + (gaining.temperature - losing.temperature) * share);
    Point& replaced = trial.gain >= -CompareEpsilon ? gaining : losing;
    const double move = std::abs(replaced.temperature - trial.temperature);
    replaced = trial;
    if (move < precision || std::abs(trial.gain) < zero || step > FalsePositionMaxSteps)
      return {trial.temperature, step};
  }
}

}  // namespace quorvel
