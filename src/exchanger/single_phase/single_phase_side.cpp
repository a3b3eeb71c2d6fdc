#include "exchanger/single_phase/single_phase_side.h"

#include <algorithm>
#include <cmath>

#include "auxfluids/oil_solutions.h"
#include "exchanger/common/media.h"
#include "records/medium_codes.h"
#include "records/slot_scope.h"
#include "refrig/properties/saturation.h"

namespace exchanger {
namespace {

namespace medium = records::medium;
namespace flow_kind = records::flow_kind;

constexpr Real worth_a_call = 0.002f;  // K; properties are kept while the temperature moves by less
constexpr Int first_given_by_pressure = 130;

/// Refrigerants from this code on are known by their pressure.
bool given_by_pressure(Int medium) {
  return medium::is_air(medium) || (medium::is_refrigerant(medium) && medium >= first_given_by_pressure);
}

/// The first fluid lies in slot 1, the second in slot 2.
records::SlotScope slot_of_side(int index) {
  return records::SlotScope(index + 1);
}

}  // namespace

SinglePhaseSide::SinglePhaseSide(const records::SinglePhaseDuty& duty, int index, Position position)
    : medium(duty.medium[index]),
      fouling(duty.fouling[index]),
      flow_kind(duty.flow_kind[index]),
      flow(duty.flow[index]),
      inlet(duty.inlet_temperature[index]),
      outlet(duty.outlet_temperature[index]),
      unknown(unknown_of(duty, index)),
      reference(duty.reference_temperature[index]),
      companion(duty.companion_value[index]),
      index_(index),
      position_(position),
      given_reference_(reference),
      companion_known_(companion != 0) {
  state.medium = medium;
  state.fluid = {duty.density[index], duty.heat_capacity[index], duty.viscosity[index], duty.conductivity[index]};
  if (medium::is_refrigerant(medium) && !given_by_pressure(medium) && reference == 0 && companion > 0) {
    Status status, member;
    const Real saturation = refrig::saturation_temperature(medium::own_code(medium), companion, status, member);
    if (status == 0) reference = given_reference_ = saturation;
  }
  if (medium::is_oil(medium))
    dissolved_refrigerant_ = media::refrigerant_in_oil(*find_position(position)->entry, index, position);
}

double SinglePhaseSide::mass_flow() const {
  return flow_kind == flow_kind::volume ? double(flow) * state.fluid.density : flow;
}

void SinglePhaseSide::set_mass_flow(double mass_flow) {
  flow = Real(flow_kind == flow_kind::volume ? mass_flow / state.fluid.density : mass_flow);
}

bool SinglePhaseSide::find_oil_share(Int mode, Real temperature) {
  return auxfluids::find_oil_share(mode, Int(position_), dissolved_refrigerant_, medium, temperature, companion,
                                   reference) == 0;
}

bool SinglePhaseSide::dissolve_refrigerant(bool first) {
  if (!medium::is_oil(medium)) return true;
  // An unknown share depends on the inlet temperature. Where that is looked for too, it is found again in each pass.
  const bool follows_inlet = !companion_known_ && unknown == Unknown::inlet;
  if (!first && !follows_inlet) return true;
  Real temperature = inlet;
  if (first && unknown == Unknown::inlet) temperature = cooled() ? outlet + 1 : outlet - 1;
  return find_oil_share(companion_known_ ? 2 : 1, temperature);
}

bool SinglePhaseSide::settle_dissolved_refrigerant() {
  return !medium::is_oil(medium) || find_oil_share(2, inlet);
}

void SinglePhaseSide::choose_temperature(bool first, Real warmer_than) {
  Real& t = state.temperature;
  const Real to_wall = state.wall_temperature - t;
  t = (inlet + outlet) / 2;
  if (first && unknown == Unknown::outlet) t = inlet;
  if (first && unknown == Unknown::inlet) t = outlet;
  if (first) state.wall_temperature = t - 4;
  if (!first && cooled()) t = std::max(t, warmer_than);
  if (medium::is_refrigerant(medium)) {
    if (!first || !given_by_pressure(medium)) keep_refrigerant_phase();
  } else if (medium == medium::water || medium::is_brine(medium)) {
    keep_within_limits(first);
  }
  // The wall goes with its medium: left behind, it could be met at the very same temperature, where no heat flows.
  if (!first) state.wall_temperature = t + to_wall;
}

void SinglePhaseSide::keep_within_limits(bool first) {
  Real& t = state.temperature;
  if (!first) t = std::clamp(t, lowest, std::max(lowest, reference + span));
  if (medium == medium::water || companion_known_) return;
  // A brine of unknown strength may not freeze at the side's cold end.
  reference = t > given_reference_ ? given_reference_ : std::min(given_reference_, coldest());
  if (!first) reference = std::max(reference, lowest);
}

void SinglePhaseSide::keep_refrigerant_phase() {
  Real& t = state.temperature;
  // What enters decides the phase: else the properties would jump within the search. On the saturation line itself only
  // a liquid can give heat and only a vapour can take it without a change of phase.
  const Real end = unknown == Unknown::inlet ? outlet : inlet;
  const bool liquid = cooled() ? end <= reference : end < reference;
  if (span > 0) {
    t = std::clamp(t, lowest, lowest + span);
    reference = std::max(std::min(reference, highest), lowest);
  }
  // The liquid must lie just below the line, or the properties would be those of the vapour.
  t = liquid ? std::min(t, reference - 0.01f) : std::max(t, reference + 0.01f);
}

Status SinglePhaseSide::ask(Real temperature, auxfluids::MediumProperties& answer) const {
  answer = {};
  answer.medium = medium;
  answer.refrigerant = dissolved_refrigerant_;
  answer.temperature = temperature;
  answer.pressure = media::usual_pressure;
  answer.reference = reference;
  answer.companion = companion;
  const bool brine = medium::is_brine(medium);
  if (given_by_pressure(medium)) answer.reference = -999;
  if (medium::is_oil(medium) || (brine && companion_known_)) answer.reference = 0;
  if (brine && !companion_known_) answer.companion = 0;
  const records::SlotScope own_slot = slot_of_side(index_);
  return auxfluids::find_medium_properties(answer);
}

void SinglePhaseSide::take(const auxfluids::MediumProperties& answer) {
  state.fluid = {answer.density, answer.heat_capacity, answer.viscosity, answer.conductivity};
  lowest = answer.lowest;
  span = answer.span;
  highest = answer.highest;
  phase = answer.phase;
  if (medium::is_oil(medium)) return;  // these two are found apart from the properties
  reference = answer.reference;
  companion = answer.companion;
}

SinglePhaseSide::PropertyAnswer SinglePhaseSide::ask_until_answered() {
  Real& t = state.temperature;
  changed_phase = false;
  for (int attempt = 0; attempt < 100; ++attempt) {
    auxfluids::MediumProperties answer;
    const Status status = ask(t, answer);
    take(answer);
    if (status == 0) return PropertyAnswer::good;
    if (status == auxfluids::medium_status::no_oil_data) return PropertyAnswer::no_oil_data;
    if (medium::is_oil(medium)) {
      // Close to its equilibrium temperature the solution has no data: look for the next temperature that has.
      if (cooled() ? t > 500 || t <= reference : t >= inlet) break;
      t += cooled() ? -10 : 5;
    } else if (given_by_pressure(medium) && status == auxfluids::medium_status::refrigerant_failed &&
               last_temperature_ != 0 && t != last_temperature_) {
      changed_phase = true;
      t = last_temperature_;
    } else {
      break;
    }
  }
  return PropertyAnswer::outside_limits;
}

SinglePhaseSide::PropertyAnswer SinglePhaseSide::update_properties(bool first) {
  const PropertyAnswer answer = medium == medium::stated ? shift_stated_properties() : ask_where_moved(first);
  state.gas = state.fluid.density < media::lightest_liquid;
  return answer;
}

SinglePhaseSide::PropertyAnswer SinglePhaseSide::shift_stated_properties() {
  const FluidProperties& f = state.fluid;
  lowest = -999, span = 1998, highest = 999;
  phase = f.density < media::lightest_liquid ? 1 : 0;
  if (f.density == 0 || f.heat_capacity == 0 || f.viscosity == 0 || f.conductivity == 0)
    return PropertyAnswer::outside_limits;
  const Real warmer = state.wall_temperature - state.temperature;
  Status status;
  state.wall = {f.density * (1 + 0.0001f * warmer), auxfluids::shifted_viscosity(f.viscosity, warmer, status)};
  return status == 0 ? PropertyAnswer::good : PropertyAnswer::outside_limits;
}

SinglePhaseSide::PropertyAnswer SinglePhaseSide::ask_where_moved(bool first) {
  if (first || std::abs(state.temperature - last_temperature_) > worth_a_call) {
    const PropertyAnswer answer = ask_until_answered();
    if (answer != PropertyAnswer::good) return answer;
    last_temperature_ = state.temperature;
  }
  const Real wall = state.wall_temperature;
  if (first || std::abs(wall - last_wall_temperature_) > worth_a_call) {
    auxfluids::MediumProperties at_wall;
    ask(wall, at_wall);
    // What condenses or boils at the wall is another fluid for the correlations.
    const bool usable =
        at_wall.viscosity > 0 && at_wall.density > 0 && (!medium::is_refrigerant(medium) || at_wall.phase == phase);
    state.wall = usable ? WallProperties{at_wall.density, at_wall.viscosity}
                        : WallProperties{state.fluid.density, state.fluid.viscosity};
    last_wall_temperature_ = wall;
  }
  return PropertyAnswer::good;
}

bool SinglePhaseSide::within_limits() const {
  if (medium::is_refrigerant(medium) || medium::is_air(medium) || medium == medium::stated) return true;
  return lowest <= reference && lowest <= outlet && reference + span >= inlet;
}

bool SinglePhaseSide::limits_were_hit() const {
  const Real t = state.temperature;
  if (medium::is_refrigerant(medium))
    return reference <= lowest || t <= lowest || t >= lowest + span || reference >= highest;
  if (medium == medium::water) return t <= lowest || t >= reference + span;
  if (medium > medium::water && medium < medium::first_oil)
    return lowest >= reference || t >= reference + span || t <= lowest;
  return false;
}

double SinglePhaseSide::saturation_slope() const {
  const records::SlotScope own_slot = slot_of_side(index_);
  return media::saturation_slope(medium, reference, phase == 1);
}

}  // namespace exchanger
