/*
 * Turns a solved two-phase rating into messages for the user, and writes the nozzle velocities
 * into its `duty`. The public functions work on the same rating and return nothing, so a finding
 * shows up as a message and doesn't undo the solution. `judge_solution` calls the private judges
 * in turn; they only read the rating and share no other state. They rely on the final
 * temperatures, Reynolds number and viscosity in `duty`, so the rating has to be complete before
 * they run.
 */
#include "exchanger/two_phase/two_phase_checks.h"

#include <algorithm>
#include <iterator>

#include "exchanger/checks/nozzle_velocities.h"
#include "exchanger/checks/tube_vibration.h"
#include "exchanger/common/media.h"
#include "records/medium_codes.h"
#include "records/messages.h"

namespace exchanger {
namespace {

// Indices into the parallel arrays of `NozzleFlows`: kind, flow and density of one side must stand
// under the same index.
constexpr int secondary_side = 0, refrigerant_side = 1;  // of the nozzles' flows

namespace medium = records::medium;
using records::Route;
namespace message = records::message;
using records::Messages;

Messages messages_of(const TwoPhaseRating& rating) {
  return {rating.at.message_slot};
}

/// Refrigerants that must not evaporate below this temperature, °C.
struct LowestEvaporation {
  // Medium codes. Shorter rows are filled up with 0, so code 0 would match the first row; the
  // lookup counts on a real refrigerant code.
  Int refrigerants[14];
  Real celsius;
};
// Each code stands in one row only, so the order of the rows doesn't matter. A refrigerant that is
// not listed has no limit.
constexpr LowestEvaporation lowest_evaporation[] = {
    {{11, 15, 16, 17, 18, 51, 52, 53, 54, 61, 62, 63, 66}, -40},
    {{6}, -37.4f},
    {{2}, -24.4f},
    {{14}, -20.7f},
};

/// The maker of the second variant wants to be asked in some cases. These messages always stand at the evaporator.
void judge_second_variant(const TwoPhaseRating& rating) {
  const auto& duty = rating.duty;
  const Int refrigerant = rating.at.refrigerant;
  const Messages messages{records::message_slot::evaporator};
  messages.raise_if(duty.medium == medium::water && duty.saturation_temperature < 0,
                    message::evaporator::freezing_risk);
  constexpr Int doubtful_brine = 201;
  messages.raise_if(duty.medium == doubtful_brine, message::evaporator::confirm_brine);
  // From Pa s: 0.12 Pa s are 120 cP and raise the message, 0.1 Pa s are about the limit itself.
  const Real centipoise = duty.viscosity * 1000;
  messages.raise_if(medium::is_listed_oil(duty.medium) && centipoise > 100, message::evaporator::oil_too_viscous,
                    centipoise);
  const auto limit = std::ranges::find_if(
      lowest_evaporation, [=](const auto& row) { return std::ranges::count(row.refrigerants, refrigerant) > 0; });
  // The comparison with the end must come first, as a refrigerant without a row has no limit to
  // read. Refrigerant 6 at -40 °C is below its -37.4 °C, at -30 °C it is not.
  const bool too_cold = limit != std::end(lowest_evaporation) && duty.saturation_temperature < limit->celsius;
  // The value is computed even if the message isn't raised, so the choice here also keeps the end
  // of the table from being read.
  messages.raise_if(too_cold, message::evaporator::te_too_low, too_cold ? limit->celsius : 0);
}

void judge_freezing(const TwoPhaseRating& rating) {
  const auto& duty = rating.duty;
  const auto& definition = rating.apparatus.definition;
  const Messages messages = messages_of(rating);
  // The tube model decides which danger applies: with boiling in the tubes the wall temperature is
  // judged, otherwise water around flooded tubes.
  if (definition.construction_code == tube_model::boiling) {
    // Covers the codes from water up to, but not including, the first oil. The wall must be at
    // least 1 K above the reference temperature: with -5 °C a wall at -4.5 °C is too cold, one at
    // -4 °C is not.
    const bool freezes = duty.medium >= medium::water && duty.medium < medium::first_oil &&
                         duty.reference_temperature + 1 > duty.wall_temperature;
    messages.raise_if(freezes, message::evaporator::wall_too_cold, duty.wall_temperature);
  } else {
    const bool flooded = definition.kind == shell_model::flooded || definition.kind == shell_model::flooded_blend;
    messages.raise_if(flooded && duty.medium == medium::water && duty.saturation_temperature < 0,
                      message::evaporator::flooded_below_zero);
  }
}

void judge_medium(const TwoPhaseRating& rating) {
  const Int medium = rating.duty.medium;
  const Messages messages = messages_of(rating);
  // A change of phase outweighs the other findings, so nothing else is said about the medium.
  if (rating.medium_changes_phase) return messages.raise(message::evaporator::medium_changes_phase);
  constexpr Int gas_or_too_warm = 1;
  if (rating.medium.phase != gas_or_too_warm) return;
  // The same phase answer stands for a gas and for a liquid that is too warm. For refrigerants and
  // for codes from `stated` upwards it is reported as vapour, for the others as outside the
  // limits.
  if (medium::is_refrigerant(medium) || medium >= medium::stated)
    return messages.raise(message::evaporator::medium_is_vapour);
  // Raised twice because a call carries a single value: first the lowest limit, then the span.
  messages.raise(message::evaporator::medium_outside_limits, rating.medium.limits.lowest);
  messages.raise(message::evaporator::medium_outside_limits, rating.medium.limits.span);
}

void judge_differences(const TwoPhaseRating& rating) {
  const auto& [definition, tube, geometry] = rating.apparatus;
  const Messages messages = messages_of(rating);
  // These two routes accept a smaller difference at the expansion valve than other dry expansion:
  // 8 K passes here, while elsewhere it is below the 10 K asked for. Plate exchangers are not
  // judged by it.
  const bool variant = rating.entry.route == Route::dry_r717 || rating.entry.route == Route::dry_halocarbon;
  if (rating.entry.construction != records::Construction::plate) {
    if (variant && rating.inlet_difference < 6) {
      messages.raise(message::evaporator::valve_difference_below_6);
    } else if (!variant && rating.entry.is_dry_expansion() && rating.inlet_difference < 10) {
      messages.raise(message::evaporator::valve_difference_below_10);
    }
  }
  if (definition.kind == shell_model::baffled && rating.duty.reynolds < 150)
    messages.raise(message::evaporator::low_reynolds_in_shell);
  // While the tubes are rated, the same message is cleared or raised for special fins, so this
  // check has to come after the rating.
  if (rating.medium_in_tubes() && tube.tube_type == inner_kind::special_fins && rating.duty.reynolds < 20)
    messages.raise(message::evaporator::low_reynolds_in_tubes);
}

void judge_tubes(const TwoPhaseRating& rating) {
  constexpr std::string_view made_for_r22[] = {"39", "20", "TKC1", "TNC1", "TSX1", "TSX2"};
  constexpr Int r22 = 6;
  // The first four characters of the key name the type. They are compared as a whole, so a longer
  // type that merely begins like a listed one doesn't match.
  const Text<4> type = rating.apparatus.definition.tube_key.characters(1, 4);
  if (rating.at.refrigerant != r22 && std::ranges::find(made_for_r22, type.view()) != std::end(made_for_r22))
    messages_of(rating).raise(message::evaporator::tube_not_supported);
}

}  // namespace

void report_tube_vibration(const TwoPhaseRating& rating, Position position) {
  using Finding = VibrationFinding;
  const auto& duty = rating.duty;
  const Messages messages = messages_of(rating);
  const bool in_tubes = rating.medium_in_tubes();
  VibrationResult result;
  // For a lighter medium, such as a gas, the check is left out; `result` keeps its initial values
  // and the messages below are judged by those.
  if (duty.density >= media::lightest_liquid) {
    const Real refrigerant_density = 1 / rating.at.states.evaporating_liquid_volume;
    // The velocity and flow are those of the secondary medium, wherever it runs. The two densities
    // are for inside and outside the tubes, so they change places with it. The last value is the
    // kinematic viscosity: 0.001 Pa s at 1000 kg/m³ give 0.000001 m²/s.
    result = check_tube_vibration(rating.apparatus, position,
                                  {in_tubes ? FlowPlace::tubes : FlowPlace::shell, duty.velocity, rating.at.volume_flow,
                                   in_tubes ? duty.density : refrigerant_density,
                                   in_tubes ? refrigerant_density : duty.density, duty.viscosity / duty.density});
  }
  const auto found = [&](Finding a, Finding b) { return result.finding == a || result.finding == b; };
  messages.raise_if(result.not_analysed, message::evaporator::vibration_not_analysed);
  messages.raise_if(found(Finding::too_slow_in_hard_tubes, Finding::too_slow_in_tubes),
                    message::evaporator::too_slow_in_tubes, result.limit);
  messages.raise_if(result.finding == Finding::too_fast_in_tubes, message::evaporator::too_fast_in_tubes, result.limit);
  messages.raise_if(result.finding == Finding::too_slow_in_shell, message::evaporator::too_slow_in_shell, result.limit);
  const bool too_fast = result.finding == Finding::too_fast_in_shell;
  // One space means that no baffle divides the shell. Too high a speed then leads to the advice to
  // add baffles, otherwise to the message with the limit.
  const bool has_baffles = rating.apparatus.definition.baffle_spaces > 1;
  messages.raise_if(too_fast && has_baffles, message::evaporator::too_fast_in_shell, result.limit);
  messages.raise_if(too_fast && !has_baffles, message::evaporator::add_baffles);
  messages.raise_if(result.finding == Finding::tubes_vibrate, message::evaporator::tubes_vibrate);
  // Other exchangers show the velocities in their nozzles instead.
  messages.raise_if(position == Position::desuperheater &&
                        (result.not_checked || found(Finding::no_tube_limits, Finding::no_shell_limits)),
                    message::evaporator::speeds_not_checked);
  // The advice on intermediate baffles is given only if the analysis really took place.
  const bool checked = !result.not_checked && !result.not_analysed;
  messages.raise_if(checked && rating.entry.route == Route::dry_halocarbon && rating.apparatus.definition.passes == 1,
                    message::evaporator::intermediate_baffles);
}

void report_nozzle_velocities(TwoPhaseRating& rating) {
  auto& duty = rating.duty;
  const auto& states = rating.at.states;
  const Messages messages = messages_of(rating);
  const bool condenser = rating.entry.condensing_form == records::Service::condensing;
  // kJ/kg taken up or given off by the refrigerant. An evaporator counts from the liquid supplied
  // to the saturated vapour; the superheat is handed over separately below.
  const double difference =
      condenser ? rating.enthalpy_difference() : double(states.evaporating_vapour_enthalpy) - states.liquid_enthalpy;
  NozzleFlows flows;
  flows.flow_factor = duty.number;
  flows.flow_kind[secondary_side] = duty.flow_kind;
  flows.flow[secondary_side] = duty.flow;
  flows.density[secondary_side] = duty.density;
  flows.flow_kind[refrigerant_side] = records::flow_kind::mass;
  // kW divided by kJ/kg gives kg/s, which is why the kind is set to mass: 100 kW at 160 kJ/kg are
  // 0.625 kg/s.
  flows.flow[refrigerant_side] = Real(duty.capacity / difference);
  flows.vapour_temperature = flows.saturation_temperature = duty.saturation_temperature;
  flows.superheat = duty.superheat;
  flows.liquid_temperature = duty.liquid_temperature;
  flows.subcooling = duty.subcooling;
  const NozzleFinding finding = find_nozzle_velocities(rating.apparatus, flows);
  report_nozzle_finding(messages.slot, finding);
  // Here missing properties are those of the refrigerant.
  messages.raise_if(finding == NozzleFinding::no_properties, message::evaporator::nozzle_properties_failed);
  // Has to follow the general report, so that the message about the geometry doesn't stand beside
  // the one about the properties for the same finding.
  if (finding == NozzleFinding::no_properties) messages.clear(message::evaporator::nozzle_geometry_failed);

  const auto& velocity = rating.apparatus.geometry.nozzle_velocity;
  // Copied after the search, since the velocities in the geometry are its result.
  std::ranges::copy(velocity, duty.nozzle_velocity);
  if (rating.entry.route != Route::dry_r717) return;
  constexpr Real highest_momentum = 2300;  // kg/(m s²)
  // Takes the first two velocities with the density of the secondary medium. At 1000 kg/m³ the
  // limit lies near 1.52 m/s: 1.5 m/s gives 2250 and passes, 1.6 m/s gives 2560 and is reported.
  messages.raise_if(
      std::any_of(velocity, velocity + 2, [&](Real v) { return duty.density * v * v > highest_momentum; }),
      message::evaporator::medium_too_fast);
}

// No judge reads what another has raised, so one can be added or moved without changing the
// findings of the rest.
void judge_solution(const TwoPhaseRating& rating) {
  judge_freezing(rating);
  if (rating.entry.route == Route::dry_halocarbon) judge_second_variant(rating);
  judge_tubes(rating);
  judge_medium(rating);
  judge_differences(rating);
}

}  // namespace exchanger
