/*
 * Rates one screw stage from its records and writes capacity, power, oil and cycle states back to
 * them. `rate_screw_stage` makes a `StageCall`, whose constructor tidies the inputs and whose
 * `rate` picks the way: own curves port by port, or the second brand's program. On the first way
 * the states are found, the ports are compared and the best rating is stored; some types repeat
 * this with the pressure losses in their ports. The states lie in the shared
 * `records::cycle_state`, so two ratings must not run at the same time.
 */
#include "screw/rating/stage_rating.h"

#include <algorithm>

#include "models/type_codes.h"
#include "records/cycle_state.h"
#include "records/medium_codes.h"
#include "records/medium_slots.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "records/unit_results.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/saturation_sides.h"
#include "refrig/properties/vapour.h"
#include "screw/common/standard_corrections.h"
#include "screw/rating/brenna_port_losses.h"
#include "screw/rating/port_choice.h"
#include "screw/rating/port_rating.h"
#include "screw/rating/second_brand.h"
#include "screw/rating/stage_results.h"

namespace screw {
namespace {

namespace type = models::type;
namespace economizer = records::economizer;
namespace message = records::message;
using records::Stage;
using records::stage_messages;

// Serves a single rating. It must not be copied: `point_` refers to the `given_` of the object it
// was made in, and a copy would go on reading that one.
class StageCall {
 public:
  StageCall(Stage which, Real line_drop, const records::CompressorDefinition& compressor, records::StageRecord& stage,
            records::StageCycleRecord& cycle, const records::StageAuxRecord& reference)
      : stage_(stage), cycle_(cycle), point_{.compressor = compressor, .stage = given_, .reference = reference} {
    point_.which = which;
    point_.transfer = records::unit_results.switches.cycle_transfer;
    point_.medium = records::refrigerant_selection.code;
    // From here on `point_.te` is the temperature at the compressor, while the record keeps that
    // of the evaporator: -10 with a drop of 1 becomes -11.
    point_.te = stage.evaporating_temperature - line_drop;
    // A mode outside the known range counts as no economizer, so that later comparisons of modes
    // hold.
    if (stage.economizer_mode < economizer::none || stage.economizer_mode > economizer::closed)
      stage.economizer_mode = economizer::none;
    if (!compressor.allows_side_load()) {
      stage_messages.raise_if(stage.side_load_capacity > 0.1f, message::stage::side_load_adjusted);
      stage.side_load_capacity = 0;
    }
    if (point_.transfer) stage.suction_line_superheat = 0;
    // Begins with an empty cycle, because `rate` takes a discharge enthalpy above zero as one that
    // is already found.
    cycle = {};
  }

  Status rate();

 private:
  /// `extra` are the losses in the compressor's own ports.
  Status rate_ports(Real extra_suction_loss, Real extra_discharge_loss);
  Status find_states();
  Real transfer_suction_temperature();
  Status repeat_with_port_losses();
  Status rate_outside();
  void choose_port_by_ratio();

  records::StageRecord& stage_;
  records::StageCycleRecord& cycle_;
  // The copy that the rating steps read through `point_.stage`. It has to be taken again whenever
  // `stage_` has been adjusted, or they work with old inputs.
  records::StageRecord given_ = stage_;
  StagePoint point_;
  PortRating best_;
  // Kept apart from `best_` because another port can be the better one at minimum load.
  PortRating best_at_minimum_load_;
};

/// The gas comes at a temperature of its own, which must lie above the dew line of its pressure.
Real StageCall::transfer_suction_temperature() {
  // In a transfer the field `suction_superheat` holds the gas temperature itself. With `te` at -10
  // and a gas of -20, the suction is raised to -9. For media that use a slot, the limit comes from
  // the dew line instead, and raising it gives a message.
  Real lowest = point_.te + 1;
  if (records::medium::uses_slot(point_.medium)) {
    lowest = refrig::temperature_at(refrig::Side::dew, point_.medium, point_.te).value_or(-300) + 1;
    if (stage_.suction_superheat < lowest) stage_messages.raise(message::stage::suction_raised);
  }
  // Written back to the record too, so that it shows the temperature which was rated.
  return stage_.suction_superheat = std::max(stage_.suction_superheat, lowest);
}

// Needs the losses in `point_` to be set first. It derives the liquid and suction temperatures and
// renews the shared cycle states, so references to those show the new values afterwards.
Status StageCall::find_states() {
  const Real te = point_.te, tc = stage_.condensing_temperature;
  if (point_.transfer) {
    point_.liquid_temperature = tc - 1;
    point_.suction_temperature = transfer_suction_temperature();
  } else {
    point_.liquid_temperature = tc - stage_.liquid_subcooling;
    // The suction stays at least 0.5 K above saturation. With -10, a superheat of 5 and a loss of
    // 1 it is -6; without superheat it would be -11 and becomes -9.5.
    point_.suction_temperature = std::max(te + stage_.suction_superheat - point_.suction_loss, te + 0.5f);
  }
  const models::CycleTemperatures at = {.te = te,
                                        .tc = tc,
                                        .liquid = point_.liquid_temperature,
                                        .suction = point_.suction_temperature,
                                        .line_superheat = stage_.suction_line_superheat,
                                        .suction_loss = point_.suction_loss,
                                        .discharge_loss = point_.discharge_loss};
  return models::find_cycle_states(at, stage_) ? 0 : failed;
}

/// The ports in their order, up to the first that is no better than the one before it.
Status StageCall::rate_ports(Real extra_suction_loss, Real extra_discharge_loss) {
  point_.suction_loss = stage_.suction_line_loss + extra_suction_loss;
  point_.discharge_loss = stage_.discharge_line_loss + extra_discharge_loss;
  // The choice of ports needs the pressure ratio, so the states come first.
  Status status = find_states();
  if (status != 0) return status;
  const auto& state = records::cycle_state.value;
  const auto ports =
      ports_to_rate(point_.compressor, point_.which, state.discharge_pressure / state.suction_pressure, stage_);
  if (ports.empty()) {
    fail(models::StageError::compressor_unknown);
    return unknown_compressor;
  }
  // Both `find_states` and `ports_to_rate` can have changed the record, and `rate_port` reads this
  // copy.
  given_ = stage_;
  for (const VolumeRatioPort& port : ports) {
    PortRating rating;
    status = rate_port(point_, port, rating);
    // One port that fails ends the whole rating, even if an earlier one was good.
    if (status != 0) return status;
    // The first port is taken without comparison, so that results left from an earlier run through
    // the ports cannot win. This stands before the break below, so the port that ends the search
    // still counts at minimum load.
    if (port.number == ports.front().number || rating.minimum_load.cop > best_at_minimum_load_.minimum_load.cop)
      best_at_minimum_load_ = rating;
    // A transfer has no useful cooling, so the lower power decides there; otherwise the higher COP
    // does.
    const bool better = port.number == ports.front().number ||
                        (point_.transfer ? rating.shaft_power < best_.shaft_power : rating.cop > best_.cop);
    // Takes it that the ports get better up to one best and then worse. With COPs of 3.1, 3.4 and
    // 3.3 the second is kept and a fourth is not rated.
    if (!better) break;
    best_ = rating;
  }
  return 0;
}

/// The gas loses pressure in the ports of these compressors before and behind the rotors, so they take less in and more
/// power than between the same pressures without them. All states stay those at the flanges.
Status StageCall::repeat_with_port_losses() {
  // A copy, because the second run through the ports overwrites the shared states with those at
  // the rotors.
  const auto flange_states = records::cycle_state;
  const StagePoint flange_point = point_;
  const auto& state = flange_states.value;
  Status status = 0, member_status = 0;
  // The losses follow from the flows and the discharge temperature of the first run, so that one
  // must have finished. They are not refined after the second.
  const BrennaFlow flow = {
      .suction_volume = state.suction_volume,
      .discharge_volume = refrig::vapour_volume(point_.medium, state.discharge_pressure, best_.discharge.temperature,
                                                status, member_status),
      .suction_flow = best_.compressor.mass_flow,
      .discharge_flow = best_.compressor.mass_flow + best_.economizer.port_flow + best_.economizer.side_load_flow,
      .te = point_.te,
      .tc = stage_.condensing_temperature,
      .evaporating_pressure = state.evaporating_pressure,
      .condensing_pressure = state.condensing_pressure};
  Real suction_loss = 0, discharge_loss = 0;
  if (status == 0) {
    find_brenna_port_losses(point_.compressor.model_number, stage_.compressor_type_code, point_.medium, flow,
                            suction_loss, discharge_loss, status);
  }
  if (status != 0) return fail(models::StageError::internal_loss_failed);
  // Chooses among the ports anew, so the best one can differ from that of the first run.
  status = rate_ports(suction_loss, discharge_loss);
  if (status != 0) return status;

  const auto& rotor_state = records::cycle_state.value;
  const auto rise = [](const auto& at) { return at.isentropic_enthalpy - at.suction_enthalpy; };
  // The mass flow is the same at both places, so the efficiency changes with the specific volume:
  // 0.88 at the rotors, with 0.10 at the flange and 0.11 behind the loss, gives 0.80. The
  // isentropic one follows the enthalpy rise likewise: 0.77 × 40 / 44 = 0.70.
  best_.compressor.volumetric_efficiency *= state.suction_volume / rotor_state.suction_volume;
  best_.compressor.isentropic_efficiency *= rise(state) / rise(rotor_state);
  // Throttled gas keeps its enthalpy, so the rotors get what the evaporator gives.
  const Real effect_lost = state.refrigerating_effect - rotor_state.refrigerating_effect;
  best_.cooling_capacity += effect_lost * best_.compressor.mass_flow;
  best_.minimum_load.capacity += effect_lost * best_.minimum_load.mass_flow;
  // The capacities have just changed, so the COPs from `rate_port` no longer fit them.
  settle_cop(best_);
  // `rotor_state` refers to this record, so it must have been used up by now. The oil balance
  // below reads the condensing temperature from here and the discharge loss from `point_`, so both
  // have to be back at the flange before it.
  records::cycle_state = flange_states;
  point_.suction_loss = flange_point.suction_loss;
  point_.discharge_loss = flange_point.discharge_loss;
  point_.suction_temperature = flange_point.suction_temperature;
  status = balance_oil(point_, best_);
  // At minimum load the machine goes over to the port that is best there.
  if (best_at_minimum_load_.port.number != best_.port.number)
    best_.discharge_min_load.oil_cooler_duty = best_at_minimum_load_.discharge_min_load.oil_cooler_duty;
  return status;
}

/// The slide of these models sets itself to the best volume ratio, whatever port their curves belong to.
void StageCall::choose_port_by_ratio() {
  constexpr Real ratios[] = {1.9f, 2.6f, 3.2f, 4.8f};
  const auto& state = records::cycle_state.value;
  Real exponent = 0;
  Status status = 0;
  // One exponent stands for the whole compression, taken at the mean of the pressures and of the
  // temperatures.
  refrig::find_isentropic_exponent(point_.medium, (state.suction_pressure + state.discharge_pressure) / 2,
                                   (point_.te + stage_.condensing_temperature) / 2, exponent, status);
  // Without an exponent the ratios cannot be compared, so port and ratio stay as they were stored.
  if (status != 0) return;
  Real best = 0;
  for (Real ratio : ratios) {
    const Real factor =
        find_volume_ratio_factor(stage_.compressor_type_code, 0, ratio, cycle_.pressure_ratio, exponent, status);
    // A tie keeps the smaller ratio, as they are tried in rising order.
    if (factor <= best) continue;
    best = factor;
    // The value is copied from the table unchanged, which is why the exact comparison below works:
    // 3.2 gives port 1, 4.8 port 2, and the two smaller ones 0.
    stage_.fixed_volume_ratio = ratio;
  }
  // Only the last two are ports that a job can name.
  stage_.port_number = stage_.fixed_volume_ratio == ratios[2] ? 1 : stage_.fixed_volume_ratio == ratios[3] ? 2 : 0;
}

// The program picks the volume ratio itself, so there is no run through the ports. The states are
// still needed, for the oil and the cycle values.
Status StageCall::rate_outside() {
  point_.suction_loss = stage_.suction_line_loss;
  point_.discharge_loss = stage_.discharge_line_loss;
  const Status status = find_states();
  // `find_states` may have raised the suction temperature of a transfer, so the copy is renewed
  // before the point is handed on.
  given_ = stage_;
  return status == 0 ? rate_second_brand(point_, stage_, cycle_) : status;
}

Status StageCall::rate() {
  const Int type = stage_.compressor_type_code;
  Status status = is_second_brand(type) ? rate_outside() : rate_ports(0, 0);
  if (status == 0 && type::is_brenna(type)) status = repeat_with_port_losses();
  if (status != 0) return status;
  // Read after the ports have been settled, as a fixed port that the model doesn't have counts as
  // not given, and before the result is stored in the same record.
  const bool port_given = stage_.port_fixed;
  if (!is_second_brand(type)) store_port_rating(point_, best_, stage_, cycle_);
  // A discharge state that came with the rating is kept; just an empty one is computed.
  if (!(cycle_.discharge_enthalpy > 0) && !models::find_discharge_state(cycle_)) return failed;
  complete_stage(point_, stage_, cycle_);
  // Comes last because it needs the pressure ratio in the cycle and replaces the port number and
  // volume ratio stored above.
  if (!port_given && type::is_converter_screw(type)) choose_port_by_ratio();

  const bool single_stage =
      point_.which == Stage::high && records::component_definitions.compressor.low.family_code.blank();
  // A high stage above a low one is left out of the pressure check below.
  const bool open_economizer =
      stage_.economizer_mode == economizer::open && (point_.which == Stage::low || single_stage);
  if (open_economizer && cycle_.economizer_pressure - cycle_.suction_pressure < 1e5f) {
    stage_messages.raise(message::stage::low_economizer_pressure);
  }
  stage_messages.raise_if(type == type::nrv_81 && port_given && stage_.port_number == 1,
                          message::stage::fixed_port_at_minimum_load);
  return 0;
}

}  // namespace

void rate_screw_stage(Stage which, Real line_drop, const records::CompressorDefinition& compressor,
                      records::StageRecord& stage, records::StageCycleRecord& cycle,
                      const records::StageAuxRecord& reference, Status& status) {
  auto& slot = records::medium_slots.current_slot;
  // Keeps the shared slot number within 1 to 9 before a property call can use it; 0 becomes 1.
  slot = std::clamp(slot, 1, 9);
  // These messages are raised under conditions but not taken back in the rating, so those of an
  // earlier one would stay.
  stage_messages.clear({message::stage::outdated_economizer_model, message::stage::low_economizer_pressure});
  stage_messages.clear(message::stage::no_oil_cooler_in_transfer);
  status = StageCall(which, line_drop, compressor, stage, cycle, reference).rate();
  if (status == 0) return;
  // Nobody shall take the results of an earlier rating for those of this one.
  stage.cooling_capacity = stage.condenser_duty = stage.shaft_power = stage.cop = stage.oil_cooler_capacity = 0;
}

}  // namespace screw
