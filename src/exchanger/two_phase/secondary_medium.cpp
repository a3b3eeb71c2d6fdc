/*
 * Supplies the two-phase rating with the state of its secondary medium and tells it which quantity
 * of the duty is open. `update_secondary_medium` either shifts properties stated in the duty,
 * reuses the strength kept in `last_companion`, or asks `auxfluids` at mean and then at wall
 * temperature. The mean values go into the duty, the wall values into `SecondaryMedium::at_wall`.
 * The order matters: the mean call settles the reference and companion values with which the wall
 * call then asks.
 */
#include "exchanger/two_phase/secondary_medium.h"

#include <algorithm>
#include <cmath>

#include "auxfluids/brines.h"
#include "exchanger/common/media.h"
#include "records/exchanger_engine_settings.h"
#include "records/medium_codes.h"

namespace exchanger {
namespace {

namespace medium = records::medium;
namespace unknown = records::unknown;

/// How `exchanger_engine_settings.brine_mode` treats the concentration of a brine.
enum BrineMode : Int { as_found = 0, as_given = 1, as_in_last_rating = 2 };

/// For `as_in_last_rating`: a series of ratings with one brine finds its strength once.
Real last_companion = 0;

auxfluids::MediumProperties ask(const records::TwoPhaseDuty& duty, const SecondaryMedium& medium, Real temperature,
                                Status& status) {
  auxfluids::MediumProperties answer;
  answer.medium = duty.medium;
  answer.refrigerant = medium.dissolved_refrigerant;
  answer.temperature = temperature;
  answer.pressure = media::usual_pressure;
  answer.reference = duty.reference_temperature;
  answer.companion = duty.companion_value;
  status = auxfluids::find_medium_properties(answer);
  return answer;
}

// Writes what was found into the duty whatever the status, so a caller has to look at the status
// before using the properties.
Status take_properties(records::TwoPhaseDuty& duty, SecondaryMedium& medium) {
  // The answer below overwrites both values, so a refrigerant gets its saturation temperature back
  // and a companion of 0 before each call.
  if (medium::is_refrigerant(duty.medium)) {
    duty.reference_temperature = medium.reference;
    duty.companion_value = 0;
  }
  Status status;
  const auto found = ask(duty, medium, duty.mean_temperature, status);
  duty.viscosity = found.viscosity;
  duty.conductivity = found.conductivity;
  duty.heat_capacity = found.heat_capacity;
  duty.density = found.density;
  medium.limits = {found.lowest, found.span, found.highest};
  medium.phase = found.phase;
  if (!medium::is_oil(duty.medium)) {  // its solution has been settled before the first pass
    duty.reference_temperature = found.reference;
    duty.companion_value = found.companion;
  }
  if (status == auxfluids::medium_status::no_oil_data) return secondary_status::no_solution_data;
  if (status == auxfluids::medium_status::refrigerant_failed) return secondary_status::property_missing;
  // Every other non-zero status of the property call counts as outside the limits.
  return status == 0 ? 0 : secondary_status::outside_limits;
}

void take_wall_properties(const records::TwoPhaseDuty& duty, SecondaryMedium& medium) {
  constexpr Real worth_a_call = 0.2f;  // K
  const bool refrigerant = medium::is_refrigerant(duty.medium);
  // With the mean at 40 °C, a wall at 40.1 °C takes over the mean properties, while one at 40.5 °C
  // costs a second call.
  if (refrigerant && std::abs(duty.wall_temperature - duty.mean_temperature) <= worth_a_call) {
    medium.at_wall = fluid_of(duty);
    return;
  }
  Status status;
  const auto found = ask(duty, medium, duty.wall_temperature, status);
  // What condenses or boils at the wall is another fluid for the correlations. A brine below its freezing temperature
  // still has its properties.
  const bool usable = refrigerant ? status == 0 && found.phase == medium.phase : found.viscosity > 0;
  // Otherwise `at_wall` stays as it is; `update_secondary_medium` puts the mean values there if it
  // is incomplete.
  if (usable) medium.at_wall = {found.density, found.heat_capacity, found.viscosity, found.conductivity};
}

Status shift_stated_properties(const records::TwoPhaseDuty& duty, SecondaryMedium& medium) {
  const Real warmer = duty.wall_temperature - duty.mean_temperature;
  Status status;
  medium.at_wall = fluid_of(duty);
  medium.at_wall.viscosity = auxfluids::shifted_viscosity(duty.viscosity, warmer, status);
  medium.at_wall.density *= 1 + 0.0001f * warmer;
  // No property call tells the phase of a stated medium, so its density decides; the wide limits
  // below stand in for a range of its own.
  medium.phase = duty.density < media::lightest_liquid ? auxfluids::medium_gas : auxfluids::medium_liquid;
  medium.limits = {-99.9f, 999, 999};
  return status == 0 ? 0 : secondary_status::property_missing;
}

}  // namespace

// May change an end temperature in the duty even when it returns null.
OpenQuantity find_open_quantity(records::TwoPhaseDuty& duty) {
  using records::TwoPhaseDuty;
  Real &inlet = duty.inlet_temperature, &outlet = duty.outlet_temperature;
  const bool finds_inlet = duty.rating_unknown == unknown::inlet, finds_outlet = duty.rating_unknown == unknown::outlet;
  // The open end would else count as 0 °C, and a flow would be found that nobody gave.
  if (duty.flow == 0 && (finds_inlet || finds_outlet)) return nullptr;
  // With capacity or flow at 0 that one is the unknown, so a 0 at an end is a real temperature.
  // Capacity 0, flow 2, inlet 0 and outlet 6 make the inlet `stated_zero` and leave the capacity
  // open.
  const bool no_end_open = duty.capacity == 0 || duty.flow == 0, both_zero = inlet == 0 && outlet == 0;
  if (inlet == 0 && (no_end_open || (both_zero && finds_outlet))) inlet = media::stated_zero;
  // If capacity and flow are given and both ends are 0, `rating_unknown` decides: when the inlet
  // is sought, the outlet becomes `stated_zero` and the inlet stays open. If it names neither end,
  // both stay 0 and the result is null.
  if (outlet == 0 && (no_end_open || (both_zero && finds_inlet))) outlet = media::stated_zero;
  OpenQuantity open = nullptr;
  for (const auto quantity : {&TwoPhaseDuty::capacity, &TwoPhaseDuty::flow, &TwoPhaseDuty::inlet_temperature,
                              &TwoPhaseDuty::outlet_temperature}) {
    // NaN differs from 0 and would otherwise pass as a given value.
    if (!std::isfinite(duty.*quantity)) return nullptr;
    if (duty.*quantity != 0) continue;
    if (open) return nullptr;
    open = quantity;
  }
  return open;
}

void update_secondary_medium(records::TwoPhaseDuty& duty, SecondaryMedium& medium, Status& status) {
  const Int mode = records::exchanger_engine_settings.brine_mode;
  status = 0;
  if (duty.medium == medium::stated) {
    status = shift_stated_properties(duty, medium);
  } else if (mode == as_in_last_rating && !medium::is_oil(duty.medium)) {
    duty.companion_value = last_companion;
  } else {
    // The previous pass left the found reference in the duty, so the given one is restored before
    // asking.
    if (mode == as_given && medium::is_brine(duty.medium)) duty.reference_temperature = medium.reference;
    status = take_properties(duty, medium);
    if (status == 0) take_wall_properties(duty, medium);
    last_companion = duty.companion_value;
  }
  if (status != 0) return;
  // Comparing with > 0 also rejects NaN.
  const auto complete = [](const FluidProperties& f) {
    return f.density > 0 && f.heat_capacity > 0 && f.viscosity > 0 && f.conductivity > 0;
  };
  if (!complete(fluid_of(duty))) status = secondary_status::property_missing;
  // Keeps `wall_prandtl` from dividing by a conductivity of 0 when the wall call gave nothing
  // usable.
  if (!complete(medium.at_wall)) medium.at_wall = fluid_of(duty);
  medium.gas = duty.density < media::lightest_liquid;
}

void keep_medium_phase(const SecondaryMedium& medium, records::TwoPhaseDuty& duty) {
  constexpr Real distance = 0.1f;  // K from the saturation line
  if (!medium::is_refrigerant(duty.medium)) return;
  Real& mean = duty.mean_temperature;
  // With saturation at 40 °C, a vapour mean of 39.7 becomes 40.1 and a liquid mean of 40.3 becomes
  // 39.9; otherwise the property call could answer for the other phase.
  mean = medium.vapour ? std::max(mean, medium.reference + distance) : std::min(mean, medium.reference - distance);
}

void forget_last_brine() {
  last_companion = 0;
}

}  // namespace exchanger
