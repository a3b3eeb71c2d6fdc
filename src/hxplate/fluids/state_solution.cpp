/*
 * Solves a side's stream for the one quantity of its state that is missing, and finds where its
 * phases begin and end. SolveState takes vapour fractions by mass and picks a method; the methods
 * come down to EvaluatePoint, which works with molar fractions and, for a mixture, has x[point]
 * and y[point] filled as it goes. So the compositions belong to the last evaluation, and a search
 * has to end with one at its result. A search for flows likewise leaves its result in the side's
 * own flows. FindPhaseLimits always works at point 0.
 */
#include <cmath>

#include "hxplate/fluids/equilibrium.h"
#include "hxplate/fluids/side_fluid.h"

// The third of pressure, temperature and vapour fraction of a side's stream, and the limits of its phases.

namespace hxplate {
namespace {

constexpr double fraction_tolerance = 0.00004;

Group other_group(Group group) {
  return group == Group::first ? Group::second : Group::first;
}

// The sought quantity may hold anything, since it is about to be overwritten; the other two must
// be there, and the pressure must be above 0.
bool has_its_inputs(Sought sought, const StreamState& state) {
  return (sought == Sought::pressure || state.pressure > 0) &&
         (sought == Sought::temperature || given(state.temperature)) &&
         (sought == Sought::vapour_fraction || given(state.vapourFraction));
}

// A pure fluid has one saturation curve, so the vapour fraction plays no part when pressure or
// temperature is sought. When the fraction is sought, the answer is all liquid or superheated,
// nothing between. The factor 0.9999 lets a stream right at saturation count as vapour: at a
// pressure of 10, a vapour pressure of 9.9995 is above 9.999 and passes.
void solve_pure(const Fluid& fluid, Sought sought, StreamState& state) {
  if (sought == Sought::pressure)
    state.pressure = fluid.vapourPressure(state.temperature);
  else if (sought == Sought::temperature)
    state.temperature = fluid.vapourPressure.Inverse(state.pressure);
  else
    state.vapourFraction = fluid.vapourPressure(state.temperature) > 0.9999 * state.pressure ? superheated_quality : 0;
}

/// The molar fraction that belongs to a fraction by mass depends on the compositions that are being sought.
int solve_at_mass_fraction(SideFluid& side, Sought sought, StreamState& state) {
  if (!given(state.vapourFraction)) return fluid_status::no_equilibrium;
  // Fractions outside 0 to 1 are solved as the nearest limit, but the caller's own value stays in
  // `state`.
  const float by_mass = std::clamp(state.vapourFraction, 0.0f, 1.0f);
  StreamState trial = state;
  int status = 0;
  const auto excess = [&](double molar) {
    trial.vapourFraction = float(molar);
    status = side.EvaluatePoint(sought, trial);
    // No pressure or temperature within reach leaves so little vapour beside the inert gases.
    return status == 0 ? side.MassFraction(trial.vapourFraction) - by_mass : -1;
  };
  // In these cases both bases give the same number, so no search is needed.
  const bool same_on_both_bases = side.count() == 1 || by_mass == 0 || by_mass == 1;
  // The ends need no evaluation: no vapour and all vapour are the same by mass and by mole. For
  // 0.3 by mass, the excess is -0.3 at 0 and 0.7 at 1. The outer call evaluates once more at the
  // root, so that `trial`, `status` and the compositions belong to it and not to the last value
  // tried.
  const double left = excess(same_on_both_bases ? by_mass : root_between(excess, 0, -by_mass, 1, 1 - by_mass, 1e-7));
  if (status != 0) return status;
  // The failure value of -1 makes a step in the excess, and a search can close in on that step
  // instead of a true root. What is left over tells the two apart.
  if (std::abs(left) >= fraction_tolerance) return fluid_status::fraction_not_settled;
  // `trial` holds the molar fraction, so the fraction by mass is kept from the caller's state.
  state = {trial.pressure, trial.temperature, state.vapourFraction};
  return 0;
}

// The conversion has to come after the evaluation, because it depends on the compositions found
// there.
int solve_mass_fraction(SideFluid& side, StreamState& state) {
  const int status = side.EvaluatePoint(Sought::vapour_fraction, state);
  state.vapourFraction = side.MassFraction(state.vapourFraction);
  return status;
}

/// Bisects the second unknown flow; the first follows from the balance.
int solve_flows(SideFluid& side, const StreamState& target) {
  if (side.unknownCount != 2) return fluid_status::no_bracket;
  // The order counts: the second unknown is used as an index into `flows`, while the first may
  // also be `side_total`.
  const auto [balanced, varied] = side.unknown;
  const auto total = [&] { return side.sideFlow ? side.sideFlow->value : 1.0f; };
  // Each call writes both unknown flows into the side and solves a copy of the target, so the
  // wanted fraction stays untouched.
  const auto excess = [&, balanced = balanced, varied = varied](double flow) {
    side.flows[varied] = {float(flow), false};
    side.BalanceFlows(balanced);
    StreamState state = target;
    solve_mass_fraction(side, state);
    return state.vapourFraction - target.vapourFraction;
  };

  double known = std::max(total(), 0.0f);
  for (const QualifiedValue& flow : side.flows) known += std::max(flow.value, 0.0f);
  double low = 0.0001 * known / side.count();
  const double at_low = excess(low);
  // This must follow excess(low): with the varied flow close to nothing, the balance has just
  // given the other component nearly everything there is to share, which is the most that the
  // varied one can reach.
  double high = balanced == SideFluid::side_total ? 20 * total() : side.flows[balanced].value;
  // Equal signs at both ends mean that no flow between them gives the wanted fraction. The trial
  // values are then cleared, so that they don't pass for known flows.
  if (!(high > low) || excess(high) * at_low > 0) {
    side.flows[varied].Clear();
    if (balanced != SideFluid::side_total)
      side.flows[balanced].Clear();
    else if (side.sideFlow)
      side.sideFlow->Clear();
    return fluid_status::no_bracket;
  }
  for (int pass = 0; pass < 40 && high - low > 1e-5 * high; ++pass) {
    // The end whose sign matches the middle moves up, so it doesn't matter whether more of this
    // flow raises or lowers the fraction. The flows of the last middle stay in the side as the
    // result.
    const double middle = (low + high) / 2;
    ((excess(middle) < 0) == (at_low < 0) ? low : high) = middle;
  }
  return 0;
}

}  // namespace

// Vapour fractions are molar here. A single-phase side has its compositions set and its state left
// alone. A pure fluid is solved before the flows are checked, as it doesn't need them; a mixture
// needs every flow.
int SideFluid::EvaluatePoint(Sought sought, StreamState& state) {
  if (!is_two_phase(flowType)) {
    SetFixedCompositions();
    return 0;
  }
  const int failure = sought == Sought::vapour_fraction ? fluid_status::no_phase_split : fluid_status::no_equilibrium;
  if (!has_its_inputs(sought, state)) return failure;
  if (count() == 1) {
    solve_pure(components[0], sought, state);
    return 0;
  }
  if (!std::ranges::all_of(flows, &QualifiedValue::known)) return failure;
  return Equilibrium(*this).SolveEquilibrium(sought, state, x[point], y[point]) ? 0 : failure;
}

int SideFluid::SolveState(Sought sought, StreamState& state) {
  if (!is_two_phase(flowType)) return EvaluatePoint(sought, state);
  if (sought == Sought::flows) return solve_flows(*this, state);
  if (sought == Sought::vapour_fraction) return solve_mass_fraction(*this, state);
  return solve_at_mass_fraction(*this, sought, state);
}

// Starts from the pressure or, when none is given, from dewTemperature, and fills in the other.
// The steps build on each other: the dew point shows which group condenses first, and that group's
// condensation leads to the transition. A failure on the way keeps the limits already written.
int SideFluid::FindPhaseLimits(float& pressure) {
  point = 0;
  if (!linkFlag || !std::ranges::all_of(flows, &QualifiedValue::known)) return fluid_status::no_equilibrium;

  StreamState dew{pressure, dewTemperature, 1};
  if (const int status = EvaluatePoint(given(pressure) ? Sought::temperature : Sought::pressure, dew)) return status;
  pressure = dew.pressure;
  dewTemperature = dew.temperature;
  Equilibrium both(*this);
  const bool first_condenses = both.supersaturation(Group::first, dew) > both.supersaturation(Group::second, dew);
  selectedGroup = first_condenses ? Group::first : Group::second;

  // Inert gases never condense, so a side that holds them has no bubble point and the temperature
  // stays not given.
  bubbleTemperature = not_given;
  if (inertCount == 0) {
    StreamState bubble{pressure, not_given, 0};
    if (const int status = EvaluatePoint(Sought::temperature, bubble)) return status;
    bubbleTemperature = bubble.temperature;
  }

  // Below the dew point the selected group condenses alone, until the vapour that is left is saturated with the other.
  const Group late = other_group(selectedGroup);
  Equilibrium alone(*this, late);
  StreamState state = dew;
  // Positive while the remaining vapour can still hold the late group, 0 where that group starts
  // to condense.
  const auto room_for_late_group = [&](double T) {
    state.temperature = float(T);
    alone.SolveEquilibrium(Sought::vapour_fraction, state, x[0], y[0]);
    return -alone.supersaturation(late, state);
  };
  const auto transition = root_from(room_for_late_group, dewTemperature, 10, -200, dewTemperature + 0.01);
  if (!transition) return fluid_status::no_equilibrium;
  // The search may have ended on another temperature, so the state and the compositions are worked
  // out again at the root before they are read.
  room_for_late_group(*transition);
  transitionTemperature = state.temperature;
  transitionFraction = std::min(state.vapourFraction, 1.0f);
  return 0;
}

}  // namespace hxplate
