/*
 * Turns the duty record of a position into a plate duty whose heat balance closes, and writes a
 * rated duty back. find_plate_duty reads the record into one or two sides, may estimate a
 * capacity, and lets balance_plate_duty solve each side for its one unknown. Both sides meet in
 * duty.capacity, so what the first one finds there is what the second must match. Storing undoes
 * the conversions of reading: flows return to the record's kind, pressure drops to its unit.
 */
#include "exchanger/outside/plate_duty.h"

#include <algorithm>
#include <cmath>

#include "auxfluids/brines.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "records/medium_codes.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/slot_scope.h"

namespace exchanger {
namespace {

namespace medium = records::medium;
namespace unknown = records::unknown;
using records::flow_kind::volume;

/// The medium slots of the secondary media; those of two liquids are the first two.
constexpr Int evaporator_medium_slot = 3, condenser_medium_slot = 4;

// Fills the request from the side and looks the medium up at the usual pressure, since a side
// carries no pressure of its own.
Status ask_medium(const PlateSide& side, Real temperature, auxfluids::MediumProperties& state) {
  state.medium = side.medium;
  state.refrigerant = records::refrigerant_selection.code;
  state.temperature = temperature;
  state.pressure = media::usual_pressure;
  state.reference = side.reference;
  state.companion = side.companion;
  // Must live until the lookup in the return statement is done, although nothing refers to it by
  // name.
  const records::SlotScope own_slot(side.slot);
  return auxfluids::find_medium_properties(state);
}

Status find_fluid(Real temperature, PlateSide& side) {
  // A stated medium brings its own values and is not looked up. Only density and heat capacity are
  // tested, as the heat balance needs no others.
  if (side.medium == medium::stated) return side.fluid.density > 0 && side.fluid.heat_capacity > 0 ? 0 : 1;
  auxfluids::MediumProperties state;
  const Status status = ask_medium(side, temperature, state);
  side.fluid = {state.density, state.heat_capacity, state.viscosity, state.conductivity};
  // For media that can freeze, the lookup's reference and companion values are kept in the side;
  // the next round starts from them and the duty record receives them.
  if (media::can_freeze(side.medium)) side.reference = state.reference, side.companion = state.companion;
  return status;
}

// A volume flow is kept apart until the density is known. When the flow itself is looked for, the
// number goes to `flow` whatever its kind: a set volume_flow would replace the computed flow in
// the next round.
void take_flow(PlateSide& side, Int flow_kind, Real flow) {
  (flow_kind == volume && side.unknown != unknown::flow ? side.volume_flow : side.flow) = flow;
}

/// Finds the side's unknown quantity, or the capacity, from the others.
Status close_heat_balance(PlateSide& side, Real& heat) {
  // Makes the rise positive on both sides: a cooled liquid from 12 to 7 °C gives -1 * (7 - 12) = 5
  // K.
  const double direction = side.heated ? 1 : -1;
  // The properties depend on the temperature that is looked for, but little: twice is enough.
  for (int round = 0; round < 2; ++round) {
    // With one end unknown the mean has no meaning yet, so the first round takes the properties at
    // the known end and the second at the mean of both.
    const bool one_end = round == 0 && (side.unknown == unknown::inlet || side.unknown == unknown::outlet);
    const Real known_end = side.unknown == unknown::inlet ? side.outlet : side.inlet;
    if (find_fluid(one_end ? known_end : side.mean_temperature(), side) != 0) return plate_duty_status::no_properties;
    if (side.volume_flow != 0) side.flow = side.volume_flow * side.fluid.density;
    const double rise = direction * (side.outlet - side.inlet), rate = double(side.flow) * side.fluid.heat_capacity;
    // The rate is a divisor below. Written this way, the test also refuses a rate that is not a
    // number.
    if (side.unknown != unknown::flow && !(rate > 0)) return plate_duty_status::incomplete;
    switch (side.unknown) {
      case unknown::inlet:
        // With a rate of 20 kW/K and 100 kW the ends lie 5 K apart: a heated side that leaves at
        // 15 °C enters at 10 °C, a cooled one at 20 °C.
        side.inlet = Real(side.outlet - direction * heat / rate);
        break;
      case unknown::outlet:
        side.outlet = Real(side.inlet + direction * heat / rate);
        break;
      case unknown::capacity:
        // `heat` refers to the caller's capacity, so the result is also what the other side is
        // balanced against.
        heat = Real(rate * rise);
        break;
      default:
        // Any other code of the unknown ends here too. A rise or heat capacity of 0 gives no
        // usable flow, which the tests after the loop refuse.
        side.flow = Real(heat / (side.fluid.heat_capacity * rise));
    }
  }
  // Metres of liquid to kPa: 5 m at 1000 kg/m³ give about 49 kPa.
  side.allowed_drop = Real(side.allowed_head * side.fluid.density * gravity / 1000);
  // Temperatures that run the wrong way are refused as well, such as a heated side that leaves
  // colder than it enters.
  const bool complete = heat > 0 && side.flow > 0 && direction * (side.outlet - side.inlet) > 0;
  // One infinite or undefined value spoils the whole sum, so a single test covers all four.
  return complete && std::isfinite(heat + side.flow + side.inlet + side.outlet) ? 0 : plate_duty_status::incomplete;
}

void read_two_phase(const PositionRow& row, PlateDuty& duty) {
  const auto& d = *row.two_phase_duty;
  // Any position other than the condenser is read as an evaporator, refrigerant-cooled oil coolers
  // included; their secondary medium is the one that is cooled.
  const bool condenser = duty.position == Position::condenser;
  duty.service = condenser ? PlateService::condenser : PlateService::evaporator;
  duty.capacity = d.capacity;
  duty.saturation_temperature = d.saturation_temperature;
  duty.superheat = d.superheat;
  duty.subcooling = d.subcooling;
  duty.gas_temperature = condenser ? row.record->refrigerant_inlet_temperature : 0;
  duty.side[plate_side::secondary] = {
      .medium = d.medium,
      .slot = condenser ? condenser_medium_slot : evaporator_medium_slot,
      .heated = condenser,
      .reference = d.reference_temperature,
      .companion = d.companion_value,
      .unknown = d.rating_unknown == unknown::not_chosen ? unknown::flow : d.rating_unknown,
      .inlet = d.inlet_temperature,
      .outlet = d.outlet_temperature,
      .fouling = d.fouling,
      .allowed_head = row.record->max_pressure_loss[condenser ? 1 : 0],
      .fluid = {d.density, d.heat_capacity, d.viscosity, d.conductivity}};
  // Has to follow the assignment of the whole side, which would wipe the flow out, and needs the
  // unknown that is set there.
  take_flow(duty.side[plate_side::secondary], d.flow_kind, d.flow);
}

void read_two_liquids(const PositionRow& row, PlateDuty& duty) {
  const auto& d = *row.single_phase_duty;
  duty.service = PlateService::two_liquids;
  duty.capacity = d.capacity;
  // Entry 0 is the cooled liquid and entry 1 the heated one, in the record as in the duty. A
  // negative fouling counts as 0, and an unknown that was not chosen means the flow.
  for (const int i : {0, 1}) {
    duty.side[i] = {.medium = d.medium[i],
                    .slot = i + 1,
                    .heated = i == 1,
                    .reference = d.reference_temperature[i],
                    .companion = d.companion_value[i],
                    .unknown = d.rating_unknown[i] == unknown::not_chosen ? unknown::flow : d.rating_unknown[i],
                    .inlet = d.inlet_temperature[i],
                    .outlet = d.outlet_temperature[i],
                    .fouling = std::max(d.fouling[i], 0.0f),
                    .allowed_head = row.record->max_pressure_loss[i],
                    .fluid = {d.density[i], d.heat_capacity[i], d.viscosity[i], d.conductivity[i]}};
    take_flow(duty.side[i], d.flow_kind[i], d.flow[i]);
  }
}

/// The capacity at which `side` comes within 3 K of the other side, or half the way when they are closer than 6 K.
/// 0 unless its flow and inlet are given.
Real usual_capacity(PlateSide side, const PlateSide& other) {
  constexpr Real usual_approach = 3;
  // `side` is a copy, so the outlet assumed below does not reach the duty, where it stays the
  // unknown.
  if (side.unknown != unknown::outlet) return 0;
  // The other side's inlet is the limit that this side can approach; its outlet serves when the
  // inlet is itself unknown.
  const Real target = other.unknown == unknown::inlet ? other.outlet : other.inlet;
  // A liquid cooled from 40 °C against 30 °C is 10 K away and gets 3 K, so it leaves at 33 °C.
  // Against 36 °C it gets half of 4 K and leaves at 38 °C.
  const Real approach = std::min(usual_approach, std::abs(side.inlet - target) / 2);
  side.outlet = target + (side.heated ? -approach : approach);
  side.unknown = unknown::capacity;
  Real capacity = 0;
  // A cooled side that enters colder than its target would have to warm up; the balance refuses
  // that, and the estimate is 0.
  return close_heat_balance(side, capacity) == 0 ? capacity : 0;
}

/// The stream that can take or give less sets the capacity.
Real usual_capacity(const PlateDuty& duty) {
  const Real cooled = usual_capacity(duty.side[plate_side::cooled], duty.side[plate_side::heated]),
             heated = usual_capacity(duty.side[plate_side::heated], duty.side[plate_side::cooled]);
  // An estimate of 0 means none. Of 80 and 120 kW the result is 80; of 0 and 120 it is 120, as the
  // larger is then the only one.
  return cooled > 0 && heated > 0 ? std::min(cooled, heated) : std::max(cooled, heated);
}

/// Pressure drop of a liquid in the unit of the duty records.
Real liquid_drop(Real kilopascals, Real density) {
  const Real pascals = 1000 * kilopascals;
  // Pa when the switch is 1, otherwise metres of the liquid: 49 kPa at 1000 kg/m³ are about 5 m.
  return records::poller_state.options.pressure_unit_switch == 1 ? pascals : Real(pascals / (density * gravity));
}

/// The same of a refrigerant: K of its saturation temperature.
Real refrigerant_drop(Real kilopascals, Int refrigerant, Real saturation) {
  return Real(1000 * kilopascals * media::saturation_slope(refrigerant, saturation - 0.5f, saturation + 0.5f));
}

Real mean_difference(const PlateDuty& duty, const PlatePerformance& performance) {
  // 100 kW over 2000 W/(m² K) and 10 m² give 5 K. Without a coefficient or an area the difference
  // is stored as 0.
  const Real conductance = performance.coefficient * performance.area;
  return conductance > 0 ? 1000 * duty.capacity / conductance : 0;
}

// Superheat, subcooling, fouling and the medium are not written, so the record keeps its input for
// them.
void store_refrigerant_duty(const PlateDuty& rated, const PlatePerformance& performance, records::TwoPhaseDuty& duty) {
  const PlateSide& side = rated.side[plate_side::secondary];
  duty.saturation_temperature = rated.saturation_temperature;
  duty.inlet_temperature = side.inlet;
  duty.outlet_temperature = side.outlet;
  duty.mean_temperature = side.mean_temperature();
  duty.reference_temperature = side.reference;
  duty.companion_value = side.companion;
  duty.capacity = rated.capacity;
  // The duty holds a mass flow, while the record keeps the kind it was entered in: 5 kg/s at 1000
  // kg/m³ go back as 0.005 m³/s.
  duty.flow = duty.flow_kind == volume ? side.flow / side.fluid.density : side.flow;
  duty.density = side.fluid.density;
  duty.heat_capacity = side.fluid.heat_capacity;
  duty.viscosity = side.fluid.viscosity;
  duty.conductivity = side.fluid.conductivity;
  duty.overall_k = performance.coefficient;
  duty.mean_temperature_difference = mean_difference(rated, performance);
  // The performance itself says which entry of its pairs belongs to the secondary medium and which
  // to the refrigerant; a caller with another order has to set these indices.
  duty.velocity = performance.velocity[performance.secondary];
  duty.plate_result = performance.margin;
  duty.pressure_drop = liquid_drop(performance.pressure_drop[performance.secondary], side.fluid.density);
  duty.refrigerant_temperature_change =
      refrigerant_drop(performance.pressure_drop[performance.refrigerant], records::refrigerant_selection.code,
                       rated.saturation_temperature);
}

void store_liquid_duty(const PlateDuty& rated, const PlatePerformance& performance, records::SinglePhaseDuty& duty) {
  duty.capacity = rated.capacity;
  duty.overall_k = performance.coefficient;
  duty.mean_temperature_difference = mean_difference(rated, performance);
  for (const int i : {0, 1}) {
    const PlateSide& side = rated.side[i];
    duty.inlet_temperature[i] = side.inlet;
    duty.outlet_temperature[i] = side.outlet;
    duty.mean_temperature[i] = side.mean_temperature();
    duty.reference_temperature[i] = side.reference;
    duty.companion_value[i] = side.companion;
    duty.flow[i] = duty.flow_kind[i] == volume ? side.flow / side.fluid.density : side.flow;
    duty.density[i] = side.fluid.density;
    duty.heat_capacity[i] = side.fluid.heat_capacity;
    duty.viscosity[i] = side.fluid.viscosity;
    duty.conductivity[i] = side.fluid.conductivity;
    duty.velocity[i] = performance.velocity[i];
    duty.pressure_drop[i] = liquid_drop(performance.pressure_drop[i], side.fluid.density);
  }
  // A refrigerant on the cooled side has its drop stored in kelvins too, beside the liquid drop
  // above. Its inlet temperature takes the place of the saturation temperature.
  if (const PlateSide& liquid = rated.side[plate_side::cooled]; medium::is_refrigerant(liquid.medium))
    duty.rated_pressure_drop(0) =
        refrigerant_drop(performance.pressure_drop[plate_side::cooled], medium::own_code(liquid.medium), liquid.inlet);
}

}  // namespace

// Unlike find_fluid it leaves the side alone and looks up a stated medium as well. `fluid` is
// overwritten even when the status is not 0, so test the status before using it.
Status find_side_properties(const PlateSide& side, Real temperature, FluidProperties& fluid) {
  auxfluids::MediumProperties state;
  const Status status = ask_medium(side, temperature, state);
  fluid = {state.density, state.heat_capacity, state.viscosity, state.conductivity};
  return status;
}

Status balance_plate_duty(PlateDuty& duty, Real capacity) {
  // Set before the sides are solved: a side whose unknown is the capacity replaces this value, any
  // other side relies on it.
  duty.capacity = capacity;
  // The secondary side usually knows the capacity.
  const int first = duty.sides() == 2 && duty.side[plate_side::cooled].unknown != unknown::capacity
                        ? plate_side::heated
                        : plate_side::cooled;
  // The order matters. If the heated side yields 100 kW, the cooled side is then solved for 100
  // kW; the other way round it would be solved for the old value. A cooled side that looks for the
  // capacity goes first for the same reason.
  const Status status = close_heat_balance(duty.side[first], duty.capacity);
  return status != 0 || duty.sides() == 1 ? status : close_heat_balance(duty.side[1 - first], duty.capacity);
}

void find_plate_duty(Position position, bool two_liquids, PlateDuty& duty, Status& status) {
  duty = {};
  duty.position = position;
  status = plate_duty_status::incomplete;
  const PositionRow* row = find_position(position);
  // A position without a row, plate record or matching duty record leaves with the status set
  // above and nothing but its position filled in.
  if (!row || !row->record || (two_liquids ? !row->single_phase_duty : !row->two_phase_duty)) return;
  (two_liquids ? read_two_liquids : read_two_phase)(*row, duty);
  // In a unit, the capacity that stands in a subcooler's record is that of its last rating.
  const bool open = two_liquids && (position == Position::subcooler || duty.capacity <= 0);
  const Real usual = open ? usual_capacity(duty) : 0;
  // The estimate goes before the record's capacity. Where none can be made, because no side has an
  // open outlet for instance, the recorded value is used after all.
  status = balance_plate_duty(duty, usual > 0 ? usual : duty.capacity);
}

// Expects a duty that find_plate_duty has accepted, so that its position has the duty record which
// the service selects here.
void store_plate_duty(const PlateDuty& duty, const PlatePerformance& performance) {
  const PositionRow& row = *find_position(duty.position);
  if (duty.service == PlateService::two_liquids)
    store_liquid_duty(duty, performance, *row.single_phase_duty);
  else
    store_refrigerant_duty(duty, performance, *row.two_phase_duty);
}

}  // namespace exchanger
