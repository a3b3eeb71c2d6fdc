/*
 * Writes the outcome of a rated port into the stage and cycle records, then derives condenser
 * duty, port states and injected liquid from them. store_port_rating has to run before
 * complete_stage: it resets the cycle record and sets the capacities, flows and side load that the
 * second step reads. Discharge enthalpy is not set after that reset, so it must be put into the
 * cycle between the two calls. Both functions also read the shared records::cycle_state, which
 * must still describe the same compressor at the same operating point.
 */
#include "screw/rating/stage_results.h"

#include <algorithm>

#include "records/cycle_points.h"
#include "records/messages.h"
#include "records/slot_scope.h"
#include "records/unit_results.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"
#include "screw/rating/injection_port.h"

namespace screw {
namespace {

using records::Stage;

namespace oil_cooling = records::oil_cooling;

/// The gas that comes in through a port, as a package shows it. Temperatures in °C, K; enthalpies in kJ/kg.
void store_port_points(Int medium, Real saturation, Real liquid, Real gas_temperature, Real port_loss,
                       Real (&points)[7]) {
  // A named local, so that the scope lasts for all property calls below and ends with the
  // function.
  const records::SlotScope dew_side(records::medium_slots.current_slot, false);
  Status status = 0, member_status = 0;
  const Real pressure = refrig::saturation_pressure(medium, saturation, status, member_status);
  // The port loss is in K and lowers the saturation temperature, not the pressure: at 0 °C with a
  // loss of 1 K, the port pressure is the saturation pressure at -1 °C.
  const Real port_pressure = refrig::saturation_pressure(medium, saturation - port_loss, status, member_status);
  // Temperature the suction gas would reach if it were compressed to the port pressure at constant
  // entropy. It depends on the suction entropy that the rating left in cycle_state.
  const Real isentropic = refrig::temperature_from_entropy(
      medium, port_pressure, records::cycle_state.value.suction_entropy, status, member_status);
  // The order here is the layout of the seven points, and their number must not exceed the array
  // that receives them.
  const Real found[] = {saturation,
                        pressure,
                        refrig::liquid_enthalpy(medium, liquid, status, member_status),
                        refrig::vapour_enthalpy(medium, pressure, gas_temperature, status),
                        port_pressure,
                        isentropic,
                        refrig::vapour_enthalpy(medium, port_pressure, isentropic, status)};
  std::ranges::copy(found, points);
}

void store_package_points(const StagePoint& point, const records::StageRecord& stage) {
  auto& points = records::screw_package_options.port_state_points[point.which];
  // Both sets are marked as empty first, so a stage that has lost its economizer or side load
  // doesn't go on showing the points of an earlier rating.
  std::ranges::fill(points.economizer, -999.9f);
  std::ranges::fill(points.side_load, -999.9f);
  if (stage.economizer_mode != records::economizer::none) {
    // The saturation temperature is passed as the gas temperature too: economizer gas enters
    // without superheat, unlike the side load below.
    store_port_points(point.medium, stage.economizer_temperature, stage.economizer_liquid_temperature,
                      stage.economizer_temperature, stage.economizer_port_loss, points.economizer);
  }
  if (stage.side_load_capacity > 0.1f) {
    // This saturation temperature was stored by store_port_rating. At -5 °C with 10 K superheat
    // the gas arrives at 5 °C; liquid at a condensing dew point of 40 °C with 5 K subcooling has
    // 35 °C.
    const Real saturation = records::unit_results.rating_result[point.which].side_load_saturation;
    store_port_points(point.medium, saturation, stage.condensing_dew - stage.side_load_subcooling,
                      saturation + stage.side_load_superheat, stage.side_load_line_loss, points.side_load);
  }
}

}  // namespace

void store_oil_data(const StagePoint& point, const OilState& oil, Real saturation, records::StageRecord& stage) {
  stage.oil_concentration = oil.concentration;
  stage.oil_density = oil.density;
  stage.oil_heat_capacity = oil.heat_capacity;
  // For a user-defined oil the viscosity in the record is kept. The duty of the oil cooler below
  // still gets the value from `oil`.
  if (stage.oil_number != user_defined_oil) stage.oil_viscosity = oil.viscosity;
  stage.oil_conductivity = oil.conductivity;
  // The selection of the oil cooler starts from here.
  auto& duty = records::stage_data.duty.oil_cooler[point.which];
  // Every mode other than water uses side 1. The side that isn't chosen keeps what it held before.
  const int side = stage.oil_cooling_mode == oil_cooling::water ? 0 : 1;
  duty.reference_temperature[side] = saturation;
  duty.companion_value[side] = oil.concentration;
  duty.heat_capacity[side] = oil.heat_capacity;
  duty.density[side] = oil.density;
  duty.conductivity[side] = oil.conductivity;
  // The cooler duty holds viscosity times density, whereas the stage record holds the viscosity
  // alone.
  duty.viscosity[side] = oil.viscosity * oil.density;
}

void store_port_rating(const StagePoint& point, const PortRating& best, records::StageRecord& stage,
                       records::StageCycleRecord& cycle) {
  const FamilyRating& rated = best.compressor;
  const EconomizerRating& economizer = best.economizer;
  const auto& state = records::cycle_state.value;
  // A stage can fix its port or volume ratio as input. From here on the record holds what was
  // rated in their place.
  stage.port_number = best.port.number;
  stage.fixed_volume_ratio = best.port.volume_ratio;
  stage.shaft_speed = rated.speed;
  stage.maximum_speed = rated.maximum_speed;
  stage.load = rated.load;
  stage.minimum_load = best.minimum_load.load;
  stage.cooling_capacity = best.cooling_capacity;
  stage.cooling_capacity_min_load = best.minimum_load.capacity;
  stage.shaft_power = best.shaft_power;
  stage.shaft_power_min_load = best.minimum_load.shaft_power;
  stage.cop = best.cop;
  stage.cop_min_load = best.minimum_load.cop;

  stage.oil_flow = rated.oil_flow;
  stage.oil_inlet_temperature = rated.oil_inlet_temperature;
  stage.oil_cooler_capacity = best.discharge.oil_cooler_duty;
  stage.oil_cooler_capacity_min_load = best.discharge_min_load.oil_cooler_duty;
  store_oil_data(point, best.oil, best.discharge_saturation, stage);

  // A factor of 1 leaves the COP unchanged when there is no economizer.
  stage.economizer_cop_factor = best.has_economizer ? economizer.cop_gain : 1;
  stage.economizer_capacity = economizer.economizer_capacity;
  stage.economizer_port_flow = economizer.port_flow;
  stage.economizer_port_flow_min_load = economizer.port_flow_min_load;
  if (best.has_economizer) {
    stage.economizer_approach = economizer.approach;
    stage.economizer_temperature = economizer.temperature;
    stage.economizer_liquid_temperature = economizer.leaving_temperature;
    // The economizer's leaving temperature sets the subcooling: condensing at 40 °C and leaving at
    // 10 °C gives 30 K. complete_stage subtracts it again and so finds the liquid volume at 10 °C.
    stage.liquid_subcooling = stage.condensing_temperature - economizer.leaving_temperature;
  } else {
    stage.economizer_temperature = stage.economizer_liquid_temperature = 0;
  }
  // Has to come before side_load_capacity is overwritten below, as it compares the requested load
  // with the flow found. The negated test also treats a NaN flow as none.
  if (stage.side_load_capacity > 0.1f && !(economizer.side_load_flow > 0))
    records::stage_messages.raise(records::message::stage::side_load_adjusted);
  stage.side_load_flow = economizer.side_load_flow;
  stage.side_load_cop = economizer.side_load_cop;
  stage.side_load_capacity = economizer.side_load_flow > 0 ? economizer.side_load : 0;
  records::unit_results.rating_result[point.which].side_load_saturation =
      economizer.side_load_flow > 0 ? economizer.side_load_saturation : 0;

  // Clears results of an earlier rating, so that fields not set below don't carry over.
  cycle = {};
  cycle.suction_temperature = point.suction_temperature;
  cycle.suction_pressure = state.suction_pressure;
  cycle.suction_enthalpy = state.suction_enthalpy;
  cycle.suction_volume = state.suction_volume;
  cycle.discharge_temperature = best.discharge.temperature;
  cycle.discharge_temperature_min_load = best.discharge_min_load.temperature;
  cycle.discharge_pressure = state.discharge_pressure;
  cycle.isentropic_enthalpy = state.isentropic_enthalpy;
  cycle.pressure_ratio = state.discharge_pressure / state.suction_pressure;
  cycle.mass_flow = rated.mass_flow;
  cycle.mass_flow_min_load = best.minimum_load.mass_flow;
  cycle.total_flow = rated.mass_flow + economizer.port_flow + economizer.side_load_flow;
  // Needs a mass flow other than zero.
  cycle.refrigerating_effect = best.cooling_capacity / rated.mass_flow;
  cycle.volumetric_efficiency = rated.volumetric_efficiency;
  cycle.isentropic_efficiency = rated.isentropic_efficiency;
  // Unlike the other flows here, this one is for all compressors. With 3 compressors of 0.1 it
  // becomes 0.3, which scale_to_stage divides by 3 before it multiplies the whole cycle by 3.
  cycle.swept_volume_flow = rated.swept_volume_flow * stage.number_of_compressors;
  cycle.economizer_pressure = best.has_economizer ? economizer.pressure : 0;
  records::screw_package_options.minimum_load = best.minimum_load;
}

void complete_stage(const StagePoint& point, records::StageRecord& stage, records::StageCycleRecord& cycle) {
  const auto& state = records::cycle_state.value;
  Status status = 0, member_status = 0;
  cycle.adiabatic_enthalpy = cycle.discharge_enthalpy;
  // Gas warms up in the suction line too. Heat that the oil gives to boiling refrigerant ends in the condenser, but
  // for that of a low stage.
  const Real evaporator_outlet = state.refrigerating_effect + state.liquid_enthalpy;
  // Heat picked up between evaporator and compressor: an effect of 150 and a liquid enthalpy of
  // 250 kJ/kg give 400 at the outlet, so suction gas at 406 brings 6 kJ/kg. Without line
  // superheat, a difference between the two is not counted.
  const Real line_heat = stage.suction_line_superheat > 0 ? state.suction_enthalpy - evaporator_outlet : 0;
  const bool oil_heat_leaves = stage.oil_cooling_mode == oil_cooling::water ||
                               (stage.oil_cooling_mode == oil_cooling::refrigerant && point.which == Stage::low);
  // For example 100 kW cooling, 30 kW shaft power, no side load and 6 kJ/kg at 2 kg/s make 142 kW;
  // an oil cooler of 10 kW whose heat leaves elsewhere brings it to 132 kW.
  stage.condenser_duty = stage.cooling_capacity + stage.shaft_power + stage.side_load_capacity +
                         line_heat * cycle.mass_flow - (oil_heat_leaves ? stage.oil_cooler_capacity : 0);
  if (!point.transfer) {
    cycle.liquid_enthalpy = state.liquid_enthalpy;
    cycle.liquid_volume = refrig::liquid_volume(point.medium, stage.condensing_temperature - stage.liquid_subcooling,
                                                status, member_status);
  }
  // Follows the liquid values above because it is handed the cycle record that they complete.
  records::store_cycle_points(point.which, cycle);
  store_package_points(point, stage);

  // The pressure search gets the same records as add_injected_flow and comes before it. The flow
  // step itself runs for every cooling mode.
  if (stage.oil_cooling_mode == oil_cooling::injection &&
      (point.which == Stage::high || point.compressor.injects_like_high_stage())) {
    find_injection_pressure(point.medium, point.compressor, point.which, stage, cycle, status);
  }
  add_injected_flow(point.which, stage, cycle, status);
}

}  // namespace screw
