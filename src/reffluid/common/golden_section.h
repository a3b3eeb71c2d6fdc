#pragma once
#include <utility>

namespace reffluid {

constexpr double golden_section = 0.6180340051651001;

struct Extremum {
  double at = 0, value = 0;
};

/// The maximum or minimum of `function` between `from` and `to`. Each of the steps narrows the interval to 0.618 of it.
template <class Function>
Extremum find_extremum(double from, double to, int steps, bool maximise, Function function) {  // GOLD
  const double sign = maximise ? 1 : -1;
  double best = from + (to - from) * golden_section, best_value = sign * function(best);
  for (int step = 0; step < steps; ++step) {
    const double trial = from + (to - from) * (1 - golden_section), value = sign * function(trial);
    if (best_value < value) {
      to = std::exchange(best, trial);
      best_value = value;
    } else {
      from = std::exchange(to, trial);  // turned round, so that `best` keeps its place in the interval
    }
  }
  return {(from + to) / 2, sign * best_value};
}

}  // namespace reffluid
