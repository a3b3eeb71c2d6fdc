#pragma once
#include <array>
#include <cmath>
#include <optional>

#include "hxplate/fluids/side_fluid.h"

namespace hxplate {

/// The phase equilibrium of a side's components: one vapour with the inert gases, and one ideal liquid for each group
/// of condensables. Vapour fractions are molar. The side's flows must be balanced.
class Equilibrium {
 public:
  /// `held_back` names a group that is taken not to condense.
  explicit Equilibrium(const SideFluid& side, std::optional<Group> held_back = {});

  /// Finds the sought value of `state`, between -200 and 600 °C or 0.5 Pa and 100 bar, and the compositions of the two
  /// phases. False when there is none. A phase that is absent has all its fractions 0.
  bool SolveEquilibrium(Sought sought, StreamState& state, Composition& x, Composition& y);

  /// Above 0 when the vapour of `state` holds more of this group than it can.
  double supersaturation(Group group, const StreamState& state);

 private:
  struct Members {
    int begin = 0, end = 0;
  };

  void TakeRatios(double T, double p);
  double saturation_sum(Members members, double vapour) const;
  double liquid_of(Members members, double vapour) const;
  double PhaseSums(double vapour) const;
  double excess_vapour(double vapour) const;
  double vapour_fraction() const;
  void TakeCompositions(double vapour, Composition& x, Composition& y) const;

  const SideFluid& side_;
  std::array<Members, 2> groups_;
  std::vector<Members> condensing_;
  double not_condensing_ = 1;   // share of all moles
  std::vector<double> shares_;  // of all moles, by component
  std::vector<double> ratios_;  // y over x at the last temperature and pressure
};

/// Where `f` is 0 between `low` and `high`, at which it has the values of different sign `f_low` and `f_high`. By false
/// position, with the weight of an end that stays halved each time.
template <class Function>
double root_between(Function f, double low, double f_low, double high, double f_high, double tolerance) {
  for (int pass = 0; pass < 200 && f_high != 0 && std::abs(high - low) > tolerance; ++pass) {
    const bool halve = pass % 4 == 3;  // keeps the pace where one end's value dwarfs the other's
    const double next = halve ? (low + high) / 2 : high - f_high * (high - low) / (f_high - f_low);
    const double f_next = f(next);
    if ((f_next < 0) != (f_high < 0)) {
      low = high;
      f_low = f_high;
    } else if (!halve) {
      f_low /= 2;
    }
    high = next;
    f_high = f_next;
  }
  return high;
}

/// The zero of a rising function within `lowest` and `highest`, looked for in steps from `start`.
template <class Function>
std::optional<double> root_from(Function f, double start, double step, double lowest, double highest) {
  double at = start, f_at = f(at);
  if (f_at > 0) step = -step;
  while (f_at != 0) {
    const double next = std::clamp(at + step, lowest, highest);
    if (next == at) return {};
    const double f_next = f(next);
    if (std::isnan(f_next)) return {};
    if ((f_next < 0) != (f_at < 0)) return root_between(f, at, f_at, next, f_next, 1e-6);
    at = next;
    f_at = f_next;
  }
  return at;
}

}  // namespace hxplate
