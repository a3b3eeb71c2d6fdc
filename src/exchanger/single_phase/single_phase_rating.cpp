/*
 * Finds the state at which the heat given up by one fluid and taken by the other equals what the
 * exchanger can transfer. `run` settles the flows, checks the input and then searches over one
 * free temperature. Each trial goes through `rate`, which renews fluids, heat balance, transfer
 * and wall temperatures in that order and leaves the mismatch in `residual_` for `search`. The
 * input check must come first: it sets `unknown` on both sides, by which `known`, `other` and
 * `variable` choose what is solved for.
 */
#include "exchanger/single_phase/single_phase_rating.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/bracketed_secants.h"
#include "exchanger/common/media.h"
#include "exchanger/convection/design_flow.h"
#include "exchanger/single_phase/single_phase_engine.h"

namespace exchanger {
namespace {

namespace flow_kind = records::flow_kind;

constexpr int most_passes = 100;

using Answer = SinglePhaseSide::PropertyAnswer;

}  // namespace

SinglePhaseRating::SinglePhaseRating(Position position, const records::SinglePhaseDuty& duty)
    : apparatus(apparatus_of(position)),
      side{SinglePhaseSide(duty, 0, position), SinglePhaseSide(duty, 1, position)},
      tube_side_(duty.tube_side) {}

// Must run before `check_input`, which refuses a flow still below 0. What is found is a volume
// flow, so the stated kind is overwritten as well.
Status SinglePhaseRating::take_design_flows() {
  for (int i = 0; i < 2; ++i) {
    if (!(side[i].flow < 0)) continue;
    const bool in_tubes = tube_side_ == i + 1;
    const Int model = in_tubes ? apparatus.definition.construction_code : apparatus.definition.kind;
    const bool has_one = in_tubes ? model == tube_model::single_phase
                                  : model == shell_model::baffled || model == shell_model::vdi_method ||
                                        model == shell_model::natural_convection;
    if (!has_one) continue;  // the input check refuses the flow
    Status status;
    side[i].flow = find_design_flow(in_tubes ? FlowPlace::tubes : FlowPlace::shell, apparatus, status);
    side[i].flow_kind = flow_kind::volume;
    if (status != 0) return single_phase_status::no_design_velocity;
  }
  return 0;
}

bool SinglePhaseRating::check_apparatus() const {
  constexpr Int tube_models[] = {tube_model::single_phase, tube_model::measured_liquid};
  constexpr Int shell_models[] = {shell_model::baffled,       shell_model::plate_fin,
                                  shell_model::vdi_method,    shell_model::natural_convection,
                                  shell_model::bell_delaware, shell_model::special};
  return std::ranges::find(tube_models, apparatus.definition.construction_code) != std::end(tube_models) &&
         std::ranges::find(shell_models, apparatus.definition.kind) != std::end(shell_models);
}

/// Exactly two of flow, inlet and outlet must be there.
bool SinglePhaseRating::check_side(SinglePhaseSide& s) {
  if ((s.flow_kind != flow_kind::volume && s.flow_kind != flow_kind::mass) || !(s.flow >= 0)) return false;
  if (!std::isfinite(s.flow) || !std::isfinite(s.inlet) || !std::isfinite(s.outlet)) return false;
  if (!(s.fouling >= 0 && s.fouling < 1)) return false;
  const bool end_is_open = s.unknown == Unknown::inlet || s.unknown == Unknown::outlet;
  if (s.flow == 0) {
    // The open end would else count as 0 °C, and a flow would be found that nobody gave.
    if (end_is_open) return false;
    // Both ends count as stated here. A plain 0 would read as missing in `check_input`, so it
    // becomes the tiny value for a stated 0 °C.
    s.unknown = Unknown::flow;
    for (Real* end : {&s.inlet, &s.outlet})
      if (*end == 0) *end = media::stated_zero;
  } else {
    if (s.inlet == 0 && s.outlet == 0 && end_is_open)
      (s.unknown == Unknown::inlet ? s.outlet : s.inlet) = media::stated_zero;
    // One end must be missing and one present: with a flow given, 40 and 0 leave the outlet open,
    // while 40 and 30 are refused as one value too many.
    if ((s.inlet == 0) == (s.outlet == 0)) return false;
    s.unknown = s.inlet == 0 ? Unknown::inlet : Unknown::outlet;
  }
  return true;
}

bool SinglePhaseRating::check_input() {
  SinglePhaseSide &hot = side[hot_side], &cold = side[cold_side];
  if (hot.flow == 0 && cold.flow == 0) return false;
  const bool complete[] = {check_side(hot), check_side(cold)};
  if (!complete[0] || !complete[1]) return false;
  const auto given = [](Real a, Real b) { return a != 0 && b != 0; };
  // Any closer, the heat would jump with the last hundredths of a kelvin, and a plant would swing about them.
  constexpr Real least_difference = 0.1f;  // K
  // Lowered instead of refused: at a hot inlet of 60 °C a stated cold outlet of 62 °C becomes 59.9
  // °C. The test on the cold side below still refuses it if that is not above the cold inlet.
  if (given(hot.inlet, cold.outlet)) cold.outlet = std::min(cold.outlet, hot.inlet - least_difference);
  if (given(hot.inlet, hot.outlet) && !(hot.inlet > hot.outlet)) return false;
  if (given(cold.inlet, cold.outlet) && !(cold.outlet > cold.inlet)) return false;
  if (given(hot.inlet, cold.inlet) && !(hot.inlet > cold.inlet)) return false;
  return !given(hot.outlet, cold.inlet) || hot.outlet > cold.inlet;
}

SinglePhaseRating::Range SinglePhaseRating::range() {
  const SinglePhaseSide &hot = side[hot_side], &cold = side[cold_side];
  const bool hot_inlet = hot.unknown != Unknown::inlet, hot_outlet = hot.unknown != Unknown::outlet;
  const bool cold_inlet = cold.unknown != Unknown::inlet;
  constexpr Real least = 0.01f;  // K between inlet and outlet
  // A large exchanger comes nearer than that to the other side's inlet when the inlets lie close together.
  const Real to_inlet = std::min(least, 0.001f * (hot.inlet - cold.inlet));
  Range r;
  if (&known() == &cold && cold.unknown == Unknown::outlet) {
    r = {cold.inlet + 10, cold.inlet + least, hot_inlet ? hot.inlet - to_inlet : 500};
    if (hot_inlet) r.start = std::max(r.start, (hot.inlet + cold.inlet) / 2);
  } else if (&known() == &cold) {
    r = {cold.outlet - 10, cold.outlet - least, -200};
    if (hot_outlet) r.start = std::max(r.start, hot.outlet - 10);
  } else if (hot.unknown == Unknown::outlet) {
    r = {hot.inlet - 10, hot.inlet - least, cold_inlet ? cold.inlet + to_inlet : -200};
    if (cold_inlet) r.start = std::max(r.start, (hot.inlet + cold.inlet) / 2);
  } else {
    r = {hot.outlet + 10, hot.outlet + least, 500};
    if (cold_inlet) r.start = std::max(r.start, cold.inlet + 10);
  }
  // The near end may be the upper or the lower bound. With inlets at 25 and 20 °C the search for
  // the cold outlet would start at 30 °C and is brought back to 24.995 °C.
  r.start = std::clamp(r.start, std::min(r.near_end, r.far_end), std::max(r.near_end, r.far_end));
  return r;
}

Status SinglePhaseRating::update_fluids(bool first) {
  constexpr Status limits[] = {single_phase_status::first_outside_limits, single_phase_status::second_outside_limits},
                   oil_data[] = {single_phase_status::first_without_oil_data,
                                 single_phase_status::second_without_oil_data};
  for (SinglePhaseSide& s : side)
    if (!s.dissolve_refrigerant(first)) return single_phase_status::solution_failed;
  // The hot side is set first, so the cold temperature it must stay 1 K above is that of the
  // previous round. On the first pass this floor is not applied.
  for (int i = 0; i < 2; ++i) side[i].choose_temperature(first, side[cold_side].state.temperature + 1);
  for (int i = 0; i < 2; ++i) {
    const Answer answer = side[i].update_properties(first);
    if (answer != Answer::good) return answer == Answer::no_oil_data ? oil_data[i] : limits[i];
  }
  return 0;
}

void SinglePhaseRating::balance_heat() {
  SinglePhaseSide &k = known(), &o = other();
  // A known hot side of 2 kg/s and 2 kJ/(kg K), cooled from 60 to 50 °C, gives 40 kW; 1 kg/s of
  // 4.2 kJ/(kg K) on the other side then warms by about 9.5 K.
  duty = std::max(0.0, k.mass_flow() * k.state.fluid.heat_capacity * std::abs(double(k.inlet) - k.outlet));
  const double heat_capacity = o.state.fluid.heat_capacity;
  if (o.unknown == Unknown::flow) {
    o.set_mass_flow(duty / (heat_capacity * std::abs(double(o.inlet) - o.outlet)));
  } else {
    const Real change = Real(duty / (o.mass_flow() * heat_capacity)) * (o.cooled() ? -1 : 1);
    if (o.unknown == Unknown::outlet) {
      o.outlet = o.inlet + change;
    } else {
      o.inlet = o.outlet - change;
    }
  }
  // Densities have moved with the temperatures, so the volume flows are renewed before
  // `transfer_heat` reads them.
  for (SinglePhaseSide& s : side) s.state.volume_flow = Real(s.mass_flow() / s.state.fluid.density);
}

Status SinglePhaseRating::transfer_heat() {
  Status status;
  find_film_coefficients(apparatus, tube_side_, Real(duty), {side[hot_side].state, side[cold_side].state}, films,
                         status);
  if (status != 0) return single_phase_status::correlation_failed;
  const auto& tube = apparatus.tube;
  // Resistances in m² K/W. The one in the tubes refers to the inner surface and is carried to the
  // outer one by `area_ratio`: coefficients of 2000 inside and 500 outside with a ratio of 1.2
  // give 1 / (0.002 + 0.0006), about 385 W/(m² K), before fouling and wall.
  const double in_tubes = side[tube_side_ - 1].fouling + 1.0 / films.tube;
  const double around =
      side[2 - tube_side_].fouling + 1.0 / films.shell + (tube.tube_type == inner_kind::special_fins ? 0.00015 : 0);
  overall_k = 1 / (around + in_tubes * tube.area_ratio + double(tube.wall_thickness) / tube.wall_conductivity);

  HeatStream stream[2];
  for (int i = 0; i < 2; ++i)
    stream[i] = {side[i].state.volume_flow, side[i].state.fluid.density, side[i].state.fluid.heat_capacity};
  const double area = apparatus.geometry.transfer_area;
  Real smaller_rate;
  const double effectiveness = exchanger_effectiveness(tube_side_, apparatus.definition.passes, Real(overall_k),
                                                       Real(area), stream, smaller_rate, status);
  if (status != 0 || !std::isfinite(effectiveness)) return single_phase_status::correlation_failed;
  const double transferred = effectiveness * smaller_rate * (double(side[hot_side].inlet) - side[cold_side].inlet);
  // Derived backwards from the heat, so that coefficient, area and mean difference reproduce it:
  // 80 kW through 10 m² at 500 W/(m² K) gives 16 K.
  mean_difference = transferred * 1000 / (area * overall_k);
  residual_ = duty - transferred;
  return 0;
}

void SinglePhaseRating::find_wall_temperatures() {
  // W/m² of the outer surface. Off the solution the heat balance may ask for more than both temperatures allow, and the
  // walls would jump.
  const double flux = overall_k * mean_difference;
  // Kelvin between fluid and wall, across film and fouling: 8000 W/m² at a tube coefficient of
  // 2000 and a ratio of 1.2 gives 4.8 K without fouling.
  const auto drop = [&](int i) {
    const bool in_tubes = tube_side_ == i + 1;
    const double coefficient = in_tubes ? films.tube : films.shell;
    const double ratio = in_tubes ? apparatus.tube.area_ratio : 1;
    const double kelvin = std::clamp(flux * (side[i].fouling + 1 / coefficient) * ratio, -50.0, 50.0);
    // In the tubes a drop of 0 or less is replaced, so that the wall does not meet the temperature
    // of its fluid.
    return Real(in_tubes && kelvin <= 0 ? 0.5 : kelvin);
  };
  side[hot_side].state.wall_temperature = side[hot_side].state.temperature - drop(hot_side);
  side[cold_side].state.wall_temperature = side[cold_side].state.temperature + drop(cold_side);
}

/// Heat balance and transferred heat with the free temperature at `x`. The coefficients depend on the wall temperatures
/// and these on the coefficients, so this goes round until the result stays. Otherwise the search would follow its own
/// past.
Status SinglePhaseRating::rate(Real x) {
  constexpr int most_rounds = 30;
  // `search` resets the counter, so only its first trial starts the fluids afresh. They begin from
  // the given temperatures, and `x` enters just before the heat balance.
  bool first = passes++ == 0;
  if (!first) variable() = x;
  for (int round = 0; round < most_rounds; ++round) {
    Status status = update_fluids(first);
    if (status != 0) return status;
    if (first) variable() = x;
    first = false;
    balance_heat();
    // Settled means a change below 0.03 % of the duty, 30 W at 100 kW, which is finer than the 0.1
    // % `search` asks for. After the last round the result is used as it stands.
    const double last = residual_;
    status = transfer_heat();
    if (status != 0) return status;
    find_wall_temperatures();
    // The first round still has the mean temperatures of the last `x`, and the second one the walls of the first.
    if (round > 1 && std::abs(residual_ - last) < 0.0003 * duty) break;
  }
  return 0;
}

/// The search needs its bracket: where no heat flows the balance holds too, and beyond the solution fluids and
/// correlations may leave their range.
Status SinglePhaseRating::search() {
  const Range r = range();
  BracketedSecants secants(r.near_end, r.far_end, r.start);
  Status status = 0, failure = 0;
  for (passes = 0; passes < most_passes && secants.width() > 0.001;) {
    status = rate(Real(secants.x));
    if (status == 0) {
      if (balances_within(0.001)) return 0;
      secants.take(residual_);
    } else {
      // Limits and correlations can fail merely because the trial went too far, so the search
      // draws back. Missing oil data or a failed solution ends it at once.
      if (status != single_phase_status::first_outside_limits && status != single_phase_status::second_outside_limits &&
          status != single_phase_status::correlation_failed)
        return status;
      if (failure == 0) failure = status;
      secants.retreat();
    }
  }
  // `status` is that of the last trial, so a failed one cannot pass on the strength of an older
  // `residual_`.
  if (status == 0 && balances_within(0.005)) return 0;  // as far as the steps of the properties let it
  if (failure != 0) return failure;
  for (int i = 0; i < 2; ++i)
    if (side[i].limits_were_hit() || !side[i].within_limits()) return single_phase_status::outside_limits(i);
  return single_phase_status::no_convergence;
}

Status SinglePhaseRating::run() {
  if (const Status status = take_design_flows()) return status;
  if (!check_apparatus()) return single_phase_status::other_construction;
  if (!check_input()) return single_phase_status::input;
  // `transfer_heat` picks elements of `side` by `tube_side_`, so it must be 1 or 2 before the
  // search.
  if (tube_side_ != 1 && tube_side_ != 2) return single_phase_status::wrong_tube_side;
  if (const Status status = search()) return status;
  for (int i = 0; i < 2; ++i)
    if (!side[i].within_limits()) return single_phase_status::outside_limits(i);
  // During the search the share may rest on an assumed inlet temperature, so it is found again for
  // the final one.
  for (SinglePhaseSide& s : side)
    if (!s.settle_dissolved_refrigerant()) return single_phase_status::solution_failed;
  return 0;
}

}  // namespace exchanger
