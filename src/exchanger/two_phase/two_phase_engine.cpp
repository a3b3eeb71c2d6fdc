/*
 * Rates the shell-and-tube exchanger at one position and writes the outcome to the shared plant
 * records. rate_two_phase_exchanger() picks the message slot, clears what an earlier rating raised
 * there, loads the apparatus and lets a TwoPhaseRating iterate on its own copy of the duty. Only
 * if that succeeds does complete() add what needs a finished solution, such as the separator loss,
 * the rectifier load and the refrigerant flow. The selected refrigerant, the property slot and the
 * cycle values are shared state, so they are exchanged for the time of the rating and put back
 * afterwards.
 */
#include "exchanger/two_phase/two_phase_engine.h"

#include <algorithm>
#include <iterator>

#include "base/one_of.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "exchanger/common/position_driver.h"
#include "exchanger/two_phase/two_phase_checks.h"
#include "exchanger/two_phase/two_phase_rating.h"
#include "exchanger/vessels/built_in_separator.h"
#include "exchanger/vessels/oil_rectifier.h"
#include "records/exchanger_data.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"

namespace exchanger {
namespace {

constexpr int refrigerant_side = 0, secondary_side = 1;  // of a position's result

namespace medium = records::medium;
namespace message = records::message;
using records::Messages;

/// Where the engine finds and reports an exchanger. Its message slots are not always those of the position's driver.
struct EnginePlace {
  Position position;
  Int message_slot;
  bool has_result;  // a record in `oil_equipment_results`
};
// A position without a row cannot be rated here. The oil rectifier and the high-stage oil cooler
// share a message slot, so rating one also clears the rating messages of the other.
constexpr EnginePlace places[] = {
    {Position::evaporator, records::message_slot::evaporator, true},
    {Position::condenser, records::message_slot::condenser, true},
    {Position::desuperheater, records::message_slot::desuperheater_condensing_zone, false},
    {Position::high_oil_cooler, records::message_slot::high_stage_oil_cooler_by_refrigerant, true},
    {Position::low_oil_cooler, records::message_slot::low_stage_oil_cooler_by_refrigerant, true},
    {Position::high_economizer, records::message_slot::high_stage_economizer_rating, true},
    {Position::low_economizer, records::message_slot::low_stage_economizer_rating, true},
    {Position::evaporator_rectifier, records::message_slot::evaporator_oil_rectifier, false},
    {Position::condenser_rectifier, records::message_slot::condenser_oil_rectifier, false},
    {Position::interstage_rectifier, records::message_slot::interstage_oil_rectifier, false},
    {Position::oil_rectifier, records::message_slot::high_stage_oil_cooler_by_refrigerant, false},
};

const EnginePlace* place_of(Position position) {
  const auto found = std::ranges::find(places, position, &EnginePlace::position);
  return found == std::end(places) ? nullptr : found;
}

/// The unit's entry, with the class code of the model that is loaded.
records::ExchangerEntry loaded_entry(Position position, const Apparatus& apparatus) {
  const PositionRow* row = find_position(position);
  records::ExchangerEntry entry;
  // A copy, so that the class code written next stays out of the unit's own record. Without a row
  // the entry starts from its defaults.
  if (row) entry = *row->entry;
  records::put_class_code(entry, apparatus.definition.designation);
  return entry;
}

// Without this, messages from an earlier rating in the same slot would stand beside the new
// result.
void forget_last_rating(const Messages& messages) {
  using enum RatingError;
  for (const auto error : {oil_without_inlet, tube_out_of_range, tube_data, circulation, medium_data, medium_limits,
                           medium_properties, unknown_solution, input, iteration, transfer, no_design_flow,
                           tube_for_refrigerant, undefined_solution, too_small, refrigerant, weak_brine})
    messages.clear(message_of(error));
  messages.clear_range(message::evaporator::too_slow_in_tubes, message::evaporator::tubes_vibrate);
  messages.clear_range(message::evaporator::liquid_near_slot, message::evaporator::medium_outside_limits);
  messages.clear_range(message::evaporator::nozzle_properties_failed, message::evaporator::inlet_too_fast);
  messages.clear_range(message::evaporator::medium_too_fast, message::evaporator::speeds_not_checked);
  messages.clear({message::evaporator::intermediate_baffles, message::evaporator::vibration_not_analysed,
                  message::evaporator::tube_not_supported});
  if (messages.slot != records::message_slot::evaporator) return;
  messages.clear({message::evaporator::freezing_risk, message::evaporator::confirm_brine,
                  message::evaporator::oil_too_viscous, message::evaporator::te_too_low});
}

/// Some exchangers are rated with R407C in place of refrigerants that have no data for their tubes.
class RatedRefrigerant {
 public:
  // `own_` is initialised before this body runs, so it holds the caller's code even when the swap
  // follows. The object has to exist before the TwoPhaseRating, whose constructor reads the
  // selected code once.
  explicit RatedRefrigerant(const Apparatus& apparatus) {
    if (base::is_one_of(own_, medium::retrofit_blends) &&
        base::is_one_of(apparatus.definition.type_text.characters(1, 4), r407c_rated_types))
      records::refrigerant_selection.code = medium::r407c;
  }
  // Runs on each way out of the enclosing scope. Where no swap took place it writes the same code
  // back.
  ~RatedRefrigerant() { records::refrigerant_selection.code = own_; }
  RatedRefrigerant(const RatedRefrigerant&) = delete;
  RatedRefrigerant& operator=(const RatedRefrigerant&) = delete;

 private:
  const Int own_ = records::refrigerant_selection.code;
};

/// Turns the medium's head into the unit that its duty record shows. False when a refrigerant's cannot be.
bool store_pressure_drop(TwoPhaseRating& rating) {
  auto& duty = rating.duty;
  // The head is in metres of the medium: 2 m at 1000 kg/m³ are about 19,600 Pa. Air is shown in
  // pascals and a refrigerant in kelvin; other media keep the metres that the rating left in the
  // field, unless the unit switch below is set.
  const double pascal = rating.secondary_head * double(duty.density) * gravity;
  if (medium::is_air(duty.medium)) duty.pressure_drop = Real(pascal);
  if (medium::is_refrigerant(duty.medium)) {
    const records::SlotScope own_slot = rating.medium_slot();
    const double kelvin = pascal * media::saturation_slope(duty.medium, rating.medium.reference, rating.medium.vapour);
    // Written as a negation so that NaN is refused along with zero and negative values.
    if (!(kelvin > 0)) return false;
    duty.pressure_drop = Real(kelvin);
    const double saturation = rating.medium.reference - kelvin;
    // The loss lowers the saturation temperature towards the outlet. A liquid with its reference
    // at 10 °C and a loss of 2 K ends at a saturation of 8 °C, so if it leaves at 9 °C it has
    // begun to boil. A cooled vapour begins to condense once its outlet lies below the lowered
    // value. While the exchanger condenses, the medium is heated and its vapour cannot turn
    // liquid.
    rating.medium_changes_phase = rating.medium.vapour ? !rating.condensing && saturation > duty.outlet_temperature
                                                       : saturation < duty.outlet_temperature;
  }
  // Has to come last, because it replaces the kelvin of a refrigerant as well. The conversion
  // above is still needed for the change of phase, and can still fail.
  if (records::poller_state.options.pressure_unit_switch == 1) duty.pressure_drop = Real(pascal);
  return true;
}

// Runs once, after the iteration, so the lowered saturation temperature does not act back on the
// coefficients.
void check_separator(TwoPhaseRating& rating) {
  auto& duty = rating.duty;
  const auto& definition = rating.apparatus.definition;
  if (rating.condensing || definition.outlet_nozzle_count < 1 || definition.separator_count < 1) return;
  SeparatorResult result;
  Status status;
  rate_built_in_separator({.mode = SeparatorMode::evaporator,
                           .message_slot = rating.at.message_slot,
                           .refrigerant = rating.at.refrigerant,
                           .saturation_temperature = duty.saturation_temperature,
                           .units = duty.number,
                           .capacity = duty.capacity},
                          rating.at.states, rating.apparatus, result, status);
  // A failure is reported but does not end the rating: the loss below is still applied, at no less
  // than its minimum.
  if (status != 0) Messages{rating.at.message_slot}.raise(message::evaporator::separator_failed);
  constexpr Real least_loss = 0.3f;  // K
  duty.separator_loss = std::max(result.temperature_loss, least_loss);
  duty.separator_velocity = result.vapour_velocity;
  duty.separator_ratio = result.velocity_ratio;
  // If the separator's own loss is only 0.1 K the minimum counts, and -10 °C becomes -10.3 °C.
  duty.saturation_temperature -= duty.separator_loss;
}

// The duty's capacity is for one unit, so it is multiplied by the number of units before the load
// is sought. Without a rectifier the field keeps the value it came with.
void find_rectifier_load(TwoPhaseRating& rating) {
  auto& duty = rating.duty;
  if (records::exchanger_data.rectifier.present != 1) return;
  Status status;
  duty.oil_rectifier_capacity = find_oil_rectifier_load({.refrigerant = rating.at.refrigerant,
                                                         .capacity = duty.capacity * units_of(duty.number),
                                                         .oil_content = duty.oil_content_after_separator,
                                                         .oil_concentration = duty.oil_content_in_evaporator,
                                                         .liquid_temperature = duty.liquid_temperature},
                                                        rating.at.states, status);
  if (status != 0) Messages{rating.at.message_slot}.raise(message::evaporator::rectifier_failed);
}

/// A flooded oil cooler with the refrigerant in its tubes works by gravity: its loss is wanted as a head.
bool is_thermosyphon(const records::ExchangerEntry& entry, Position position) {
  return (position == Position::high_oil_cooler || position == Position::low_oil_cooler) && entry.is_flooded() &&
         entry.phase_side == records::PhaseSide::boils_in_tubes;
}

// Expects a converged rating. The vibration, nozzle and solution checks come before
// check_separator() and so see the saturation temperature without the separator's loss.
Status complete(TwoPhaseRating& rating, Position position) {
  if (!store_pressure_drop(rating)) return rating.report_limits();
  const bool desuperheater = position == Position::desuperheater;
  report_tube_vibration(rating, position);
  if (!desuperheater) report_nozzle_velocities(rating);
  judge_solution(rating);
  check_separator(rating);
  if (position == Position::evaporator) find_rectifier_load(rating);
  // From here on the field holds metres and no longer kelvin, so nothing added below may read it
  // as a temperature difference.
  if (is_thermosyphon(rating.entry, position))
    rating.duty.refrigerant_temperature_change = Real(rating.refrigerant_head);
  // For the desuperheater the flow keeps the value that it came with.
  if (!desuperheater) rating.duty.refrigerant_flow = Real(rating.duty.capacity / rating.enthalpy_difference());
  return 0;
}

void store_result(const TwoPhaseRating& rating, records::PositionResult& result) {
  // The head is -1 where the rating could not derive one; the record then shows 0.
  result.pressure_head[refrigerant_side] = Real(std::max(0.0, rating.refrigerant_head));
  result.pressure_head[secondary_side] = rating.secondary_head;
  result.pressure_drop[refrigerant_side] = Real(rating.refrigerant_loss);
  // Stored in thousands of pascals: 2 m at 1000 kg/m³ become about 19.6.
  result.pressure_drop[secondary_side] = Real(rating.secondary_head * rating.duty.density * gravity / 1000);
  result.state_value = rating.at.states.flash_fraction;
}

}  // namespace

void rate_two_phase_exchanger(Position position, records::TwoPhaseDuty& duty, Real offset, MediumLimits& limits,
                              Status& status) {
  limits = {};
  // Stands until the rating returns its own status, so an unknown position leaves as a failure
  // with `duty` untouched and no message raised.
  status = engine_status::failed;
  const EnginePlace* place = place_of(position);
  if (!place) return;
  forget_last_rating({place->message_slot});
  const Apparatus apparatus = apparatus_of(place->position);
  const RatedRefrigerant rated_refrigerant(apparatus);
  const records::SlotScope plant_slot(medium_slot_of::plant);
  // Whatever the rating does to the shared cycle values is undone from this copy at the end, so no
  // return may be added in between without restoring them.
  const records::CycleValues plant_cycle = records::cycle_state.value;

  TwoPhaseRating rating(place->position, apparatus, loaded_entry(place->position, apparatus), place->message_slot, duty,
                        offset);
  status = rating.run();
  // After a failure the caller keeps the medium's limits. After a success two of the fields are
  // reused for heads in metres, and only `lowest` keeps its meaning.
  limits = rating.medium.limits;
  if (status == 0) {
    limits.span = Real(rating.refrigerant_head);
    limits.highest = rating.secondary_head;
    status = complete(rating, place->position);
  }
  // This also happens after a failure: the caller then finds the state in which the rating
  // stopped, not its own input.
  duty = rating.duty;
  const int index = result_index(place->position);
  if (place->has_result) store_result(rating, records::oil_equipment_results.position[index]);
  // The evaporator, condenser and interstage rectifiers leave the geometry record alone. The
  // desuperheater and the oil rectifier have no result record either, but do store their geometry.
  const bool rectifier =
      !place->has_result && place->position != Position::desuperheater && place->position != Position::oil_rectifier;
  if (!rectifier) records::exchanger_results.geometry[index] = rating.apparatus.geometry;
  records::cycle_state.value = plant_cycle;
}

}  // namespace exchanger
