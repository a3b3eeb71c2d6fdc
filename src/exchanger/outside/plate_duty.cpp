#include "exchanger/outside/plate_duty.h"

#include <cmath>

#include "auxfluids/brines.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/media.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"

namespace exchanger {
namespace {

namespace unknown = records::unknown;

/// A side as its record states it.
struct StatedSide {
  Real reference, companion;
  Int flow_kind;
  Real flow;
  Real allowed_head;  // m
  Int unknown;
};

Status find_fluid(const StatedSide& stated, Real temperature, PlateSide& side) {
  if (side.medium == records::medium::stated) return side.fluid.density > 0 && side.fluid.heat_capacity > 0 ? 0 : 1;
  auxfluids::MediumProperties state;
  state.medium = side.medium;
  state.refrigerant = records::refrigerant_selection.code;
  state.temperature = temperature;
  state.pressure = 100000;
  state.reference = stated.reference;
  state.companion = stated.companion;
  const Status status = auxfluids::find_medium_properties(state);
  side.fluid = {state.density, state.heat_capacity, state.viscosity, state.conductivity};
  return status;
}

/// Finds the side's unknown quantity, or the capacity, from the others.
Status close_heat_balance(const StatedSide& stated, PlateSide& side, Real& heat) {
  const double direction = side.heated ? 1 : -1;
  // The properties depend on the temperature that is looked for, but little: twice is enough.
  for (int round = 0; round < 2; ++round) {
    const bool one_end = round == 0 && (stated.unknown == unknown::inlet || stated.unknown == unknown::outlet);
    const Real known_end = stated.unknown == unknown::inlet ? side.outlet : side.inlet;
    if (find_fluid(stated, one_end ? known_end : (side.inlet + side.outlet) / 2, side) != 0) return 2;
    side.flow = stated.flow * (stated.flow_kind == records::flow_kind::volume ? side.fluid.density : 1);
    const double rise = direction * (side.outlet - side.inlet), rate = double(side.flow) * side.fluid.heat_capacity;
    switch (stated.unknown) {
      case unknown::inlet:
        side.inlet = Real(side.outlet - direction * heat / rate);
        break;
      case unknown::outlet:
        side.outlet = Real(side.inlet + direction * heat / rate);
        break;
      case unknown::capacity:
        heat = Real(rate * rise);
        break;
      default:
        side.flow = Real(heat / (side.fluid.heat_capacity * rise));
    }
  }
  side.allowed_drop = Real(stated.allowed_head * side.fluid.density * gravity / 1000);
  const bool complete = heat > 0 && side.flow > 0 && direction * (side.outlet - side.inlet) > 0;
  return complete && std::isfinite(heat + side.flow + side.inlet + side.outlet) ? 0 : 1;
}

Status read_two_phase(const PositionRow& row, PlateDuty& duty) {
  const auto& d = *row.two_phase_duty;
  const bool condenser = duty.position == Position::condenser;
  duty.service = condenser ? PlateService::condenser : PlateService::evaporator;
  duty.capacity = d.capacity;
  duty.saturation_temperature = d.saturation_temperature;
  duty.superheat = d.superheat;
  duty.subcooling = d.subcooling;
  duty.gas_temperature = condenser ? row.record->refrigerant_inlet_temperature : 0;
  PlateSide& side = duty.side[0];
  side.medium = d.medium;
  side.heated = condenser;
  side.inlet = d.inlet_temperature;
  side.outlet = d.outlet_temperature;
  side.fouling = d.fouling;
  side.fluid = {d.density, d.heat_capacity, d.viscosity, d.conductivity};
  const Real allowed_head = row.record->max_pressure_loss[condenser ? 1 : 0];
  return close_heat_balance(
      {d.reference_temperature, d.companion_value, d.flow_kind, d.flow, allowed_head, d.rating_unknown}, side,
      duty.capacity);
}

Status read_two_liquids(const PositionRow& row, PlateDuty& duty) {
  const auto& d = *row.single_phase_duty;
  duty.service = PlateService::two_liquids;
  duty.capacity = d.capacity;
  // The secondary side usually knows the capacity.
  for (const int i : {1, 0}) {
    PlateSide& side = duty.side[i];
    side.medium = d.medium[i];
    side.heated = i == 1;
    side.inlet = d.inlet_temperature[i];
    side.outlet = d.outlet_temperature[i];
    side.fouling = d.fouling[i];
    side.fluid = {d.density[i], d.heat_capacity[i], d.viscosity[i], d.conductivity[i]};
    const Status status = close_heat_balance({d.reference_temperature[i], d.companion_value[i], d.flow_kind[i],
                                              d.flow[i], row.record->max_pressure_loss[i], d.rating_unknown[i]},
                                             side, duty.capacity);
    if (status != 0) return status;
  }
  return 0;
}

}  // namespace

void find_plate_duty(Position position, bool two_liquids, PlateDuty& duty, Status& status) {
  duty = {};
  duty.position = position;
  status = 1;
  const PositionRow* row = find_position(position);
  if (!row || !row->record) return;
  if (two_liquids && row->single_phase_duty) status = read_two_liquids(*row, duty);
  if (!two_liquids && row->two_phase_duty) status = read_two_phase(*row, duty);
}

}  // namespace exchanger
