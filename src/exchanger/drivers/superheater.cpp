/*
 * Rates the exchangers in which warm refrigerant liquid heats the suction gas of a stage.
 * `rate_superheater` picks the records of the stage; `rate` fills the duty from the stage and
 * cycle data, then leaves it without effect, computes it from a stated rise or hands it to the
 * single-phase engine. The rise of the gas and the drop of the liquid are kept in the call and
 * compared with the next pass, and the stage is repeated until both settle. The kept liquid drop
 * also enters the next duty, because the low stage's liquid offset already contains it.
 * `rate_simple_superheater` works on a duty alone and needs no call.
 */
#include "exchanger/drivers/superheater.h"

#include <algorithm>
#include <cmath>

#include "auxfluids/brines.h"
#include "exchanger/common/media.h"
#include "exchanger/single_phase/single_phase_engine.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/progress.h"
#include "records/stage_view.h"

namespace exchanger {

namespace {

// Indices into the two-element arrays of the duty: side 1 of the comments is index 0.
constexpr int liquid_side = 0, gas_side = 1;

namespace medium = records::medium;
namespace flow_kind = records::flow_kind;
using records::Interstage;
namespace message = records::message;
using records::Messages;
using records::Stage;

constexpr std::string_view stated_superheater = "SIMU";
constexpr Real most_saturation_drop = 10.0f;  // K

/// The stage whose gas is warmed, with the records of its superheater.
struct Place {
  Stage stage;
  const records::ExchangerEntry& entry;
  Position position;
  // `step` is the point at which the run can be left before rating; `repeated_step` is where the
  // plant goes on if the result has moved.
  PlantStep step, repeated_step;
  Int message_slot;
};

Place place_of(Stage stage) {
  if (stage == Stage::low) {
    return {Stage::low,
            entry_of(Position::low_superheater),
            Position::low_superheater,
            PlantStep::low_superheater,
            PlantStep::low_stage,
            records::message_slot::low_stage_superheater};
  }
  // In a compound machine both stages belong to one step, so the high stage cannot be repeated
  // alone.
  return {Stage::high,
          entry_of(Position::high_superheater),
          Position::high_superheater,
          PlantStep::high_superheater,
          is_compound_machine() ? PlantStep::compound : PlantStep::high_stage,
          records::message_slot::high_stage_superheater};
}

/// The liquid leaves an open economizer at the temperature of its vessel, whatever it had before.
bool leaves_economizer_vessel(const records::StageRecord& stage) {
  return stage.economizer_mode == records::economizer::open;
}

/// Saturation temperature at the pressure of the liquid, °C.
Real liquid_saturation(const SuperheaterCall& call, Stage stage) {
  const auto& stages = records::stage_data.stage;
  const auto& duty = records::stage_data.duty;
  // The vessel's temperature is taken as it is, without the losses of the line.
  if (leaves_economizer_vessel(stages[stage])) return stages[stage].economizer_liquid_temperature;
  // What the last rating of the subcooler left in its record, in K.
  const Real in_front = duty.subcooler.pressure_drop[liquid_side];
  // Condensing at 40 °C, 0.5 K lost in the line and 1 K in the subcooler give 38.5 °C.
  if (stage == Stage::high) return stages.high.condensing_temperature - call.liquid_saturation_drop - in_front;
  const auto kind = records::unit_definition.head.interstage_kind;
  // Here the low stage's liquid starts from that stage's own condensing temperature, so losses of
  // the high side do not count.
  if (kind == Interstage::open || kind == Interstage::cascade)
    return stages.low.condensing_temperature - call.liquid_saturation_drop;
  // Behind a vessel of the high stage the count starts anew at the vessel's temperature, and just
  // the line losses are left to subtract.
  if (leaves_economizer_vessel(stages.high)) {
    return stages.high.economizer_liquid_temperature - call.liquid_saturation_drop;
  }
  // The low stage's liquid has passed the subcooler and the high superheater, and their losses add
  // up: 40 - 1 - 0.5 - 0.3 = 38.2 °C.
  return stages.high.condensing_temperature - in_front - duty.superheater.high.pressure_drop[liquid_side] -
         call.liquid_saturation_drop;
}

/// Temperature of the liquid that enters, °C.
Real liquid_inlet(const SuperheaterCall& call, Stage stage) {
  // Two ways to the inlet: down from the condensing temperature by each cooling on the way, as 40
  // - 3 - 2 = 35 °C, or for a separate low stage from its liquid offset. At -5 °C condensing, an
  // offset of -8 K of which this superheater caused 6 K gives -5 - 8 + 6 = -7 °C. Without adding
  // the 6 K back, each pass would cool the liquid once more.
  const auto& stages = records::stage_data.stage;
  if (stage == Stage::high || is_compound_machine()) {
    const Real rectifier_drop = records::exchanger_data.rectifier.liquid_temperature_drop;
    return stages[stage].condensing_temperature - records::unit_equipment.condenser.subcooling - call.liquid_cooling -
           rectifier_drop;
  }
  if (leaves_economizer_vessel(stages.low)) return stages.low.economizer_liquid_temperature;
  // The stage's liquid offset holds what this superheater took off in the last pass.
  return stages.low.condensing_temperature + stages.low.liquid_subcooling + call.liquid_drop;
}

/// Side 1 is the warm liquid, side 2 the cold gas; both outlets are to be found.
void fill_duty(const SuperheaterCall& call, Stage which, records::SinglePhaseDuty& duty) {
  const auto& stage = records::stage_data.stage[which];
  const auto& cycle = records::stage_data.cycle;
  const Int refrigerant = records::refrigerant_of(which);
  duty.tube_side = 2;
  const Real units = units_of(duty.number);
  for (int side : {0, 1}) {
    duty.medium[side] = refrigerant + medium::secondary_offset;
    duty.flow_kind[side] = flow_kind::mass;
    duty.fouling[side] = 0;
    duty.rating_unknown[side] = records::unknown::outlet;
    // Wipes the result of the last pass; 0 stands for a temperature still to be found.
    duty.outlet_temperature[side] = 0;
    // Flow of one unit. A mass flow of 6 with 1 taken in between the stages gives, over two units,
    // 3 on the liquid side and 2.5 on the gas side after the subtraction below.
    duty.flow[side] = cycle[which].mass_flow / units;
  }
  // What a machine with both stages takes in between them has not passed the evaporator.
  duty.flow[gas_side] -= cycle[which].interstage_flow / units;

  // Both references are saturation temperatures and must be set before the inlets, which are held
  // against them below.
  duty.reference_temperature[liquid_side] = liquid_saturation(call, which);
  duty.reference_temperature[gas_side] = stage.evaporating_temperature - call.gas_saturation_drop;
  // The pressures go along for media that are known by pressure; for others the companion is 0.
  duty.companion_value[liquid_side] =
      medium::is_known_by_pressure(duty.medium[liquid_side]) ? cycle[which].discharge_pressure : 0.0f;
  duty.companion_value[gas_side] =
      medium::is_known_by_pressure(duty.medium[gas_side]) ? cycle[which].suction_pressure : 0.0f;

  // The liquid stays below and the gas above its saturation line, or the properties jump to the other phase. 0 would
  // read as "to be found".
  auto& liquid = duty.inlet_temperature[liquid_side];
  auto& gas = duty.inlet_temperature[gas_side];
  liquid = liquid_inlet(call, which);
  // Superheat counts from the evaporating temperature, the reference from below it by the line
  // loss: at -10 °C with 5 K superheat and 1 K loss the gas enters at -5 °C against a reference of
  // -11 °C.
  gas = stage.evaporating_temperature + call.gas_superheat;
  if (liquid == 0) liquid = 0.01f;
  // Liquid at 39 °C with saturation at 38.5 °C is set to 38.49 °C.
  if (liquid >= duty.reference_temperature[liquid_side]) liquid = duty.reference_temperature[liquid_side] - 0.01f;
  if (gas == 0) gas = 0.01f;
  if (gas <= duty.reference_temperature[gas_side]) gas = duty.reference_temperature[gas_side] + 0.01f;
  // Between two that are nearly as warm no heat flows that the engine could find.
  constexpr Real least_difference = 0.1f;  // K
  // Comes last, so that it compares the corrected inlets. Liquid at 5 °C and gas at 4.95 °C are
  // closer than 0.1 K, and the gas is set to 4 °C.
  if (gas > liquid - least_difference) gas = liquid - 1;
}

bool loses_too_much(const records::SinglePhaseDuty& duty) {
  // This option switches the limit off for both sides.
  if (records::poller_state.options.pressure_unit_switch == 1) return false;
  for (int side : {0, 1}) {
    // Medium codes from the LPG mixture upwards are not judged. A loss of exactly 10 K still
    // passes.
    if (duty.medium[side] < medium::secondary_offset + medium::lpg_mixture &&
        duty.rated_pressure_drop(side) > most_saturation_drop)
      return true;
  }
  return false;
}

DriverAnswer rate(SuperheaterCall& call, const Place& place) {
  auto& duty = records::stage_data.duty.superheater[place.stage];
  fill_duty(call, place.stage, duty);
  // A stated type never reaches the engine: its rise comes from the job, not from a geometry.
  const bool stated = place.entry.type_code == stated_superheater;
  const Real stated_rise = records::stage_data.stage[place.stage].suction_line_superheat;
  // A job that states no superheat has a superheater without effect.
  const bool idle = stated && stated_rise <= 0;
  Status status = 0;
  if (idle) {
    duty.capacity = 0;
    // Outlets equal to inlets mean no heat, and the status stays 0.
    std::ranges::copy(duty.inlet_temperature, duty.outlet_temperature);
  } else if (stated) {
    // `rate_simple_superheater` needs the gas outlet as input, and `fill_duty` has just set it to
    // 0.
    duty.outlet_temperature[gas_side] = duty.inlet_temperature[gas_side] + stated_rise;
    rate_simple_superheater(duty, status);
  } else {
    SideVerdict verdict[2];
    rate_single_phase_exchanger(place.position, duty, verdict, status);
  }
  const Real units = units_of(duty.number);
  duty.capacity *= units;
  for (Real& flow : duty.flow) flow *= units;
  // Returns ahead of the checks and of the kept values, which stay as the caller has them.
  if (idle) return DriverAnswer::accepted;
  for (int side : {0, 1}) duty.pressure_drop[side] = duty.rated_pressure_drop(side);
  // The engine's own errors have no text at a superheater.
  if (status != 0 || loses_too_much(duty)) {
    // One message stands for both a failed rating and too large a loss. The kept values are not
    // updated, so a failed result does not enter a later comparison.
    Messages{place.message_slot}.raise(message::superheater::too_small);
    return DriverAnswer::failed;
  }

  // What was only stated may be more than the liquid can give. The error fails the unit where it stands.
  const bool crosses = duty.outlet_temperature[gas_side] > duty.inlet_temperature[liquid_side] ||
                       duty.outlet_temperature[liquid_side] < duty.inlet_temperature[gas_side];
  // Gas that is to leave at 35 °C while the liquid enters at 30 °C is such a case. Results of the
  // engine are not tested here, and the answer below does not depend on the message.
  Messages{place.message_slot}.raise_if(stated && crosses, message::superheater::too_small);

  const Real gas_rise = duty.outlet_temperature[gas_side] - duty.inlet_temperature[gas_side];
  const Real liquid_drop = duty.inlet_temperature[liquid_side] - duty.outlet_temperature[liquid_side];
  // Must come before the kept values are overwritten. The larger change decides: a rise from 10 to
  // 10.05 K and a drop from 6 to 6.3 K give 0.3 K, so the stage is repeated.
  const Real change = std::max(std::fabs(gas_rise - call.gas_rise), std::fabs(liquid_drop - call.liquid_drop));
  call.gas_rise = gas_rise;
  // Kept for the plant, but its change does not call for another pass.
  call.gas_drop = duty.rated_pressure_drop(gas_side);
  call.liquid_drop = liquid_drop;
  if (call.trace) records::trace_iteration(trace_code::change, change, 0);
  // The kept values start at 0, so a first result above 0.1 K leads to at least one repetition.
  return change > 0.1f ? repeat_from(place.repeated_step) : DriverAnswer::accepted;
}

}  // namespace

DriverAnswer rate_superheater(SuperheaterCall& call) {
  const auto place = place_of(call.stage);
  records::message_register.current_message_slot = place.message_slot;
  // Leaves before the duty or the kept values are touched, so the step can be entered again
  // unchanged.
  if (leave_before(place.step, 'X')) return DriverAnswer::come_back;
  // A stage with a circuit of its own has its own refrigerant slot; otherwise that of the plant
  // applies.
  take_as_second_fluid(records::has_own_circuit(place.stage) ? medium_slot_of::low_stage : medium_slot_of::plant);
  const auto answer = rate(call, place);
  // Taken back whatever the answer was, after a failure too.
  Messages{place.message_slot}.clear(message::subcooler::secondary_is_vapour);
  return answer;
}

void rate_simple_superheater(records::SinglePhaseDuty& duty, Status& status) {
  // Looks up one side at the given temperature and writes the properties into the duty, even if
  // the lookup reports a failure; the caller has to test the returned status.
  const auto find_properties = [&duty](int side, Real temperature) {
    auxfluids::MediumProperties state{.medium = duty.medium[side],
                                      .temperature = temperature,
                                      .pressure = duty.companion_value[side],
                                      .reference = duty.reference_temperature[side],
                                      .companion = duty.companion_value[side]};
    const Status failure = auxfluids::find_medium_properties(state);
    duty.heat_capacity[side] = state.heat_capacity;
    duty.density[side] = state.density;
    duty.conductivity[side] = state.conductivity;
    duty.viscosity[side] = state.viscosity;
    return failure;
  };

  // Preset for the early returns: no flow and no heat leave with 1 unless a failed lookup sets
  // another value.
  status = 1;
  // Written as a negation so that a flow that is not a number is turned away too. Both flows are
  // divisors or factors below.
  if (!(duty.flow[liquid_side] > 0) || !(duty.flow[gas_side] > 0)) return;
  const Real rise = duty.outlet_temperature[gas_side] - duty.inlet_temperature[gas_side];
  // Both ends of the gas are given, so its mean is known at once: from -5 to 5 °C it is 0 °C.
  duty.mean_temperature[gas_side] = duty.inlet_temperature[gas_side] + rise / 2;
  if (find_properties(1, duty.mean_temperature[gas_side]) != 0) {
    status = 4;
    return;
  }
  // A rise of 10 K, a flow of 2 and a heat capacity of 1 give 20.
  duty.capacity = rise * duty.flow[gas_side] * duty.heat_capacity[gas_side];
  // A gas outlet at or below its inlet ends here.
  if (!(duty.capacity > 0)) return;
  // The liquid's outlet depends on the heat capacity that is being looked up, so 3 K below the
  // inlet serves as an estimate of its mean; it is not refined afterwards.
  if (find_properties(0, duty.inlet_temperature[liquid_side] - 3) != 0) {
    status = 3;
    return;
  }
  // Heat balance with the gas: 20 over a flow of 2 and a heat capacity of 2 is a drop of 5 K, from
  // 35 to 30 °C.
  const Real drop = duty.capacity / (duty.flow[liquid_side] * duty.heat_capacity[liquid_side]);
  duty.outlet_temperature[liquid_side] = duty.inlet_temperature[liquid_side] - drop;
  duty.mean_temperature[liquid_side] = duty.inlet_temperature[liquid_side] - drop / 2;

  // Counterflow: the liquid's inlet faces the gas outlet. At least 1 K is assumed at each end, so
  // that the logarithm and the quotient stay defined even if the stated rise makes the
  // temperatures cross.
  const Real warm_end = std::max(duty.inlet_temperature[liquid_side] - duty.outlet_temperature[gas_side], 1.0f);
  const Real cold_end = std::max(duty.outlet_temperature[liquid_side] - duty.inlet_temperature[gas_side], 1.0f);
  const Real ratio = warm_end / cold_end;
  // Ends of 30 and 35 K give -5 / ln(0.857), about 32.4 K. For nearly equal ends this would become
  // 0 / 0, so the warm end is taken instead.
  duty.mean_temperature_difference = std::fabs(ratio - 1) < 1e-4f ? warm_end : (warm_end - cold_end) / std::log(ratio);

  duty.number = 1;
  duty.tube_side = 1;
  duty.overall_k = 0;
  duty.pass_count = 0;
  std::ranges::fill(duty.nozzle_velocity, 1.0f);
  // No geometry is rated, so these fields get fixed values in place of what an earlier rating may
  // have left.
  for (int side : {0, 1}) {
    duty.fouling[side] = 0;
    duty.flow_kind[side] = flow_kind::mass;
    duty.pressure_drop[side] = 1;
    duty.film_coefficient[side] = duty.velocity[side] = duty.reynolds[side] = 0;
    duty.lowest_temperature[side] = duty.largest_difference[side] = duty.highest_temperature[side] = 0;
  }
  // Set last: 0 is returned only with a completely filled duty.
  status = 0;
}

}  // namespace exchanger
