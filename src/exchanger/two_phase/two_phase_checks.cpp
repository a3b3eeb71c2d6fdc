#include "exchanger/two_phase/two_phase_checks.h"

#include <algorithm>
#include <iterator>

#include "exchanger/checks/nozzle_velocities.h"
#include "exchanger/checks/tube_vibration.h"
#include "exchanger/common/media.h"

namespace exchanger {
namespace {

SlotMessages messages_of(const TwoPhaseRating& rating) {
  return {rating.at.message_slot};
}

/// Refrigerants that must not evaporate below this temperature, °C.
struct LowestEvaporation {
  Int refrigerants[14];
  Real celsius;
};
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
  const SlotMessages messages{records::message_slot::evaporator};
  messages.warn(1, duty.medium == media::water && duty.saturation_temperature < 0);
  constexpr Int doubtful_brine = 201;
  messages.warn(2, duty.medium == doubtful_brine);
  const Real centipoise = duty.viscosity * 1000;
  messages.warn(3, duty.medium >= 301 && duty.medium <= 398 && centipoise > 100, centipoise);
  const auto limit = std::ranges::find_if(
      lowest_evaporation, [=](const auto& row) { return std::ranges::count(row.refrigerants, refrigerant) > 0; });
  const bool too_cold = limit != std::end(lowest_evaporation) && duty.saturation_temperature < limit->celsius;
  messages.warn(4, too_cold, too_cold ? limit->celsius : 0);
}

void judge_freezing(const TwoPhaseRating& rating) {
  const auto& duty = rating.duty;
  const auto& definition = rating.apparatus.definition;
  const SlotMessages messages = messages_of(rating);
  constexpr Int boils_in_tubes = 2;
  if (definition.construction_code == boils_in_tubes) {
    const bool freezes =
        duty.medium >= media::water && duty.medium < 300 && duty.reference_temperature + 1 > duty.wall_temperature;
    messages.warn(34, freezes, duty.wall_temperature);
  } else {
    const bool flooded = definition.kind == 2 || definition.kind == 4;
    messages.warn(35, flooded && duty.medium == media::water && duty.saturation_temperature < 0);
  }
}

void judge_medium(const TwoPhaseRating& rating) {
  const Int medium = rating.duty.medium;
  const SlotMessages messages = messages_of(rating);
  if (rating.medium_changes_phase) return messages.warn(36, true);
  constexpr Int gas_or_too_warm = 1;
  if (rating.medium.phase != gas_or_too_warm) return;
  if (media::is_refrigerant(medium) || medium >= media::stated) return messages.note(13, true);
  messages.warn(37, true, rating.medium.limits.lowest);
  messages.warn(37, true, rating.medium.limits.span);
}

void judge_differences(const TwoPhaseRating& rating) {
  const auto& [definition, tube, geometry] = rating.apparatus;
  const SlotMessages messages = messages_of(rating);
  const bool variant = rating.entry.route == "1" || rating.entry.route == "2";
  if (rating.entry.construction != "2") {
    if (variant && rating.inlet_difference < 6) {
      messages.warn(26, true);
    } else if (rating.entry.evaporator_form == "2" && rating.inlet_difference < 10) {
      messages.warn(25, true);
    }
  }
  if (definition.kind == shell_model::baffled && rating.duty.reynolds < 150) messages.warn(27, true);
  if (rating.medium_in_tubes() && tube.tube_type == inner_kind::special_fins && rating.duty.reynolds < 20)
    messages.warn(28, true);
}

void judge_tubes(const TwoPhaseRating& rating) {
  constexpr std::string_view made_for_r22[] = {"39", "20", "TKC1", "TNC1", "TSX1", "TSX2"};
  constexpr Int r22 = 6;
  const Text<4> type = rating.apparatus.definition.tube_key.characters(1, 4);
  if (rating.at.refrigerant != r22 && std::ranges::find(made_for_r22, type.view()) != std::end(made_for_r22))
    messages_of(rating).note(23, true);
}

}  // namespace

void QH0399(const TwoPhaseRating& rating, Position position) {
  using Finding = VibrationFinding;
  const auto& duty = rating.duty;
  const SlotMessages messages = messages_of(rating);
  const bool in_tubes = rating.medium_in_tubes();
  VibrationResult result;
  if (duty.density >= media::lightest_liquid) {
    const Real refrigerant_density = 1 / rating.at.states.evaporating_liquid_volume;
    result = check_tube_vibration(rating.apparatus, position,
                                  {in_tubes ? FlowPlace::tubes : FlowPlace::shell, duty.velocity, rating.at.volume_flow,
                                   in_tubes ? duty.density : refrigerant_density,
                                   in_tubes ? refrigerant_density : duty.density, duty.viscosity / duty.density});
  }
  const auto found = [&](Finding a, Finding b) { return result.finding == a || result.finding == b; };
  messages.note(22, result.not_analysed);
  messages.warn(10, found(Finding::too_slow_in_hard_tubes, Finding::too_slow_in_tubes), result.limit);
  messages.warn(11, result.finding == Finding::too_fast_in_tubes, result.limit);
  messages.warn(12, result.finding == Finding::too_slow_in_shell, result.limit);
  const bool too_fast = result.finding == Finding::too_fast_in_shell;
  const bool has_baffles = rating.apparatus.definition.baffle_spaces > 1;
  messages.warn(13, too_fast && has_baffles, result.limit);
  messages.note(12, too_fast && !has_baffles);
  messages.warn(14, result.finding == Finding::tubes_vibrate);
  // Other exchangers show the velocities in their nozzles instead.
  messages.note(15, position == Position::desuperheater &&
                        (result.not_checked || found(Finding::no_tube_limits, Finding::no_shell_limits)));
  const bool checked = !result.not_checked && !result.not_analysed;
  messages.note(8, checked && rating.entry.route == "2" && rating.apparatus.definition.passes == 1);
}

void QH0398(TwoPhaseRating& rating) {
  auto& duty = rating.duty;
  const auto& states = rating.at.states;
  const SlotMessages messages = messages_of(rating);
  const bool condenser = rating.entry.condensing_form == "2";
  const double difference =
      condenser ? rating.enthalpy_difference() : double(states.evaporating_vapour_enthalpy) - states.liquid_enthalpy;
  NozzleFlows flows;
  flows.flow_factor = duty.number;
  flows.flow_kind[0] = duty.flow_kind;
  flows.flow[0] = duty.flow;
  flows.density[0] = duty.density;
  flows.flow_kind[1] = 2;
  flows.flow[1] = Real(duty.capacity / difference);
  flows.vapour_temperature = flows.saturation_temperature = duty.saturation_temperature;
  flows.superheat = duty.superheat;
  flows.liquid_temperature = duty.liquid_temperature;
  flows.subcooling = duty.subcooling;
  const NozzleFinding finding = find_nozzle_velocities(rating.apparatus, flows);
  report_nozzle_finding(messages.slot, finding);
  // Here missing properties are those of the refrigerant.
  messages.warn(39, finding == NozzleFinding::no_properties);
  if (finding == NozzleFinding::no_properties) messages.warn(40, false);

  const auto& velocity = rating.apparatus.geometry.nozzle_velocity;
  std::ranges::copy(velocity, duty.nozzle_velocity);
  if (rating.entry.route != "1") return;
  constexpr Real highest_momentum = 2300;  // kg/(m s²)
  messages.note(10,
                std::any_of(velocity, velocity + 2, [&](Real v) { return duty.density * v * v > highest_momentum; }));
}

void judge_solution(const TwoPhaseRating& rating) {
  judge_freezing(rating);
  if (rating.entry.route == "2") judge_second_variant(rating);
  judge_tubes(rating);
  judge_medium(rating);
  judge_differences(rating);
}

}  // namespace exchanger
