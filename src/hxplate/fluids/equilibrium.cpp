/*
 * Splits a mixture between one vapour and the liquids of two groups by seeking the temperature,
 * pressure or vapour fraction at which the vapour's mole fractions add up to 1. The constructor
 * fixes the molar shares and sorts out which groups may condense. A solve then puts the ratios for
 * a trial state into ratios_, and the sums, liquid amounts and compositions are worked out from
 * them. TakeRatios therefore has to run before the const methods, whose answers hold for the last
 * state tried.
 */
#include "hxplate/fluids/equilibrium.h"

#include <cmath>
#include <numeric>

namespace hxplate {
namespace {

constexpr double all_vapour = 0.99999;  // from here on a state is taken as its dew point

void normalise(Composition& fractions) {
  const double sum = std::accumulate(fractions.begin(), fractions.end(), 0.0);
  for (float& fraction : fractions) fraction = sum > 0 ? float(fraction / sum) : 0;
}

}  // namespace

Equilibrium::Equilibrium(const SideFluid& side, std::optional<Group> held_back)
    : side_(side), shares_(side.count()), ratios_(side.count()) {
  double moles = 0;
  for (int i = 0; i < side.count(); ++i) moles += shares_[i] = side.MolarFlow(i);
  for (double& share : shares_) share /= moles;

  const int second = side.inertCount + side.groupCount[0];
  groups_ = {Members{side.inertCount, second}, Members{second, second + side.groupCount[1]}};
  not_condensing_ = std::accumulate(shares_.begin(), shares_.begin() + side.inertCount, 0.0);
  for (const Group group : {Group::first, Group::second}) {
    const Members members = groups_[int(group)];
    // A held-back group counts as a gas: its moles join the inert share and it stays out of
    // condensing_.
    if (group == held_back)
      not_condensing_ = std::accumulate(&shares_[0] + members.begin, &shares_[0] + members.end, not_condensing_);
    else if (members.end > members.begin)
      condensing_.push_back(members);
  }
}

// Covers both groups, held back or not, because supersaturation may ask about one that does not
// condense.
void Equilibrium::TakeRatios(double T, double p) {
  const bool plain_ratio = side_.inertCount > 0 || side_.linkFlag;
  for (int i = groups_[0].begin; i < groups_[1].end; ++i) {
    const Fluid& component = side_.components[i];
    ratios_[i] = component.EquilibriumRatio(T, p, p, component.vapourPressure(T), plain_ratio);
  }
}

/// The sum of the mole fractions that a first drop of this group would have; a drop exists from 1 on.
double Equilibrium::saturation_sum(Members members, double vapour) const {
  double sum = 0;
  for (int i = members.begin; i < members.end; ++i) sum += shares_[i] / (vapour * ratios_[i]);
  return sum;
}

/// The group's liquid, as a share of all moles, beside that much vapour.
double Equilibrium::liquid_of(Members members, double vapour) const {
  const double whole = std::accumulate(&shares_[0] + members.begin, &shares_[0] + members.end, 0.0);
  if (vapour <= 0) return whole;
  // Is 0 where the liquid's mole fractions add up to 1; the reciprocal makes it a straight line
  // for a single component. Share 0.6, ratio 0.2 and vapour 0.5 give (0.1 + liquid) / 0.6 - 1, so
  // 0.5 is liquid and 0.1 stays vapour.
  const auto shortfall = [&](double liquid) {
    double sum = 0;
    for (int i = members.begin; i < members.end; ++i) sum += shares_[i] / (vapour * ratios_[i] + liquid);
    return 1 / sum - 1;
  };
  const double without_liquid = shortfall(0);
  // With liquid = whole no denominator is below whole, so the sum is at most 1 and the root is
  // bracketed. A start at 0 or above means that the group is not saturated.
  return without_liquid >= 0 ? 0 : root_between(shortfall, 0, without_liquid, whole, shortfall(whole), 1e-12);
}

/// The sum of the vapour's mole fractions when every liquid's own sum is 1.
double Equilibrium::PhaseSums(double vapour) const {
  double sum = not_condensing_ > 0 ? not_condensing_ / vapour : 0;
  for (const Members members : condensing_) {
    const double liquid = liquid_of(members, vapour);
    for (int i = members.begin; i < members.end; ++i) sum += shares_[i] * ratios_[i] / (vapour * ratios_[i] + liquid);
  }
  return sum;
}

/// Above 0 when the last ratios give more vapour than this.
double Equilibrium::excess_vapour(double vapour) const {
  if (vapour < all_vapour) return std::log(PhaseSums(vapour));
  // With all of it vapour the sum is 1 at any temperature above the dew point, and tells nothing.
  double nearest = 0;
  for (const Members members : condensing_) nearest = std::max(nearest, saturation_sum(members, 1));
  return -std::log(nearest);
}

double Equilibrium::vapour_fraction() const {
  if (excess_vapour(1) > -0.00001) return superheated_quality;
  const auto excess = [&](double vapour) { return std::log(PhaseSums(vapour)); };
  // The inert moles are the least vapour possible. Without them this is the test for the bubble
  // point.
  const double at_least = excess(not_condensing_);
  if (at_least <= 0) return not_condensing_ > 0 ? not_condensing_ : subcooled_quality;
  return root_between(excess, not_condensing_, at_least, 1, excess(1), 1e-9);
}

void Equilibrium::TakeCompositions(double vapour, Composition& x, Composition& y) const {
  const Composition whole(shares_.begin(), shares_.end()), absent(shares_.size(), 0);
  x = vapour < 0 ? whole : absent;
  y = vapour < 0 ? absent : whole;
  if (vapour < 0 || vapour > 1) return;

  if (vapour > 0)
    for (float& fraction : y) fraction = float(fraction / vapour);
  for (const Members members : condensing_) {
    const bool at_dew_point = vapour >= all_vapour;
    const double liquid = at_dew_point ? 0 : liquid_of(members, vapour);
    // At the dew point there is no amount of liquid to weigh by. A group whose first drop is
    // forming gets weight 1 and any other 0, so x describes that drop.
    const double weight = at_dew_point ? saturation_sum(members, 1) > 0.999 : liquid;
    for (int i = members.begin; i < members.end; ++i) {
      const double in_own_liquid = shares_[i] / (vapour * ratios_[i] + liquid);
      x[i] = float(weight * in_own_liquid);
      y[i] = float(ratios_[i] * in_own_liquid);
    }
  }
  normalise(x);
  normalise(y);
}

bool Equilibrium::SolveEquilibrium(Sought sought, StreamState& state, Composition& x, Composition& y) {
  double T = state.temperature, p = state.pressure;
  // PhaseSums divides by the vapour that holds the inert gas, so it must not be 0. A wanted
  // fraction of 0.3 with 0.4 inert makes the sum at least 1.33 at any temperature, and the search
  // fails.
  double vapour = std::clamp<double>(state.vapourFraction, not_condensing_ > 0 ? 0.00001 : 0, 1);
  const auto excess_at = [&](double celsius, double pascal) {
    TakeRatios(celsius, pascal);
    return excess_vapour(vapour);
  };

  if (sought == Sought::temperature) {
    const auto root = root_from([&](double celsius) { return excess_at(celsius, p); }, 20, 20, -200, 600);
    if (!root) return false;
    state.temperature = float(T = *root);
  } else if (sought == Sought::pressure) {
    // More pressure means less vapour, so the sign is turned to give root_from a rising function.
    // A step of 0.7 in the logarithm about doubles the pressure.
    const auto shortfall = [&](double log_p) { return -excess_at(T, std::exp(log_p)); };
    const auto root = root_from(shortfall, std::log(1e5), 0.7, std::log(0.5), std::log(1e7));
    if (!root) return false;
    state.pressure = float(p = std::exp(*root));
  }
  TakeRatios(T, p);
  if (sought == Sought::vapour_fraction) {
    vapour = vapour_fraction();
    if (std::isnan(vapour)) return false;
    state.vapourFraction = float(vapour);
  }
  TakeCompositions(vapour, x, y);
  return true;
}

// Counts the whole group as vapour: share 0.1, ratio 0.1 and vapour fraction 0.5 give a sum of 2
// and the answer ln 2 = 0.69.
double Equilibrium::supersaturation(Group group, const StreamState& state) {
  TakeRatios(state.temperature, state.pressure);
  return std::log(saturation_sum(groups_[int(group)], std::min(state.vapourFraction, 1.0f)));
}

}  // namespace hxplate
