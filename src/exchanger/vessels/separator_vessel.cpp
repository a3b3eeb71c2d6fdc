/*
 * Rates a vessel in which liquid flashes to the evaporating temperature and the vapour is drawn
 * off at the top. The liquid's enthalpy drop links capacity and mass flow, so one of them is found
 * from the other. The capacity then gives the vapour flow, and both flows give the nozzle
 * velocities that are written into the duty. Last come two warnings, for liquid too low above the
 * drain and for vapour too fast in the shell; they leave the status at 0.
 */
#include "exchanger/vessels/separator_vessel.h"

#include <algorithm>
#include <cmath>

#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/refrigerant_values.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"

namespace exchanger {
namespace {

namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;
namespace message = records::message;

enum : Status { checked = 0, no_separator = 1, unusable_duty = 2, no_diameter = 3, no_state = 4 };

/// Liquid that has to stand above a nozzle in the bottom so that no gas is drawn in, m.
double least_liquid_height(double volume_flow, double diameter) {
  const double froude = volume_flow / (std::sqrt(diameter * 9.81) * circle_area(diameter));
  // With a nozzle of 0.1 m, a Froude number of 0.25 asks for 0.0395 m of liquid and one of 2 for
  // 0.2 m.
  return froude >= 1 ? 0.5 * diameter * froude * froude : 0.79 * diameter * std::sqrt(froude);
}

/// Which flow goes with the capacity, and the reverse. `flash_heat` in kJ/kg is what the liquid gives off.
bool complete(Real flash_heat, records::TwoPhaseDuty& duty) {
  if (duty.rating_unknown == unknown::flow && duty.capacity > 0) {
    // The flow found here is in kg/s whatever kind the duty named before, so the kind has to
    // change with it.
    duty.flow_kind = flow_kind::mass;
    duty.flow = duty.capacity / flash_heat;
    return true;
  }
  // A given flow is used only as mass flow, because the enthalpy drop is per kilogram. With 20
  // kJ/kg, 5 kg/s make 100 kW.
  if (duty.rating_unknown != unknown::capacity || duty.flow_kind != flow_kind::mass || !(duty.flow > 0)) return false;
  duty.capacity = flash_heat * duty.flow;
  return true;
}

}  // namespace

void check_separator_vessel(std::string_view type_code, records::TwoPhaseDuty& duty,
                            const records::ExchangerDefinitionRecord& vessel, Status& status) {
  status = without_padding(type_code) == types::separator_vessel ? checked : no_separator;
  if (status != checked) return;
  status = vessel.shell_diameter > 0 ? checked : no_diameter;
  if (status != checked) return;

  const Int refrigerant = records::refrigerant_selection.code;
  const Real te = duty.outlet_temperature, liquid = duty.liquid_temperature;
  records::CycleValues state;
  status = copy_cycle_values(refrigerant, {te, liquid, te}, state);
  // The latent heat is a divisor further down, so a state without a positive one counts as failed.
  status = status == 0 && state.latent_heat > 0 ? checked : no_state;
  if (status != checked) return;
  // From here on the duty is changed, even when the call then ends with status 2.
  duty.medium = refrigerant + records::medium::secondary_offset;
  duty.saturation_temperature = te;
  duty.reference_temperature = te;
  duty.companion_value = state.evaporating_pressure;
  // The lower limit of 1 kJ/kg keeps the division in complete() away from zero and from a negative
  // flow when the liquid arrives no warmer than the vessel.
  status = complete(std::max(1.0f, state.liquid_enthalpy - state.evaporating_liquid_enthalpy), duty) ? checked
                                                                                                     : unusable_duty;
  if (status != checked) return;

  const double vapour_density = 1.0 / state.evaporating_vapour_volume;
  const double liquid_density = 1.0 / state.evaporating_liquid_volume;
  const double slope = state.saturation_slope;
  // The heat that the liquid gives off evaporates a part of it: 100 kW at a latent heat of 200
  // kJ/kg make 0.5 kg/s of vapour.
  duty.refrigerant_flow = duty.capacity / state.latent_heat;
  const double vapour_flow = duty.refrigerant_flow / vapour_density, liquid_flow = duty.flow / liquid_density;  // m³/s
  // A nozzle count of 0 is taken as one nozzle; without a diameter the velocity is 0.
  const auto velocity = [](double flow, double diameter, Int nozzles) {
    return diameter > 0 ? flow / (std::max(1, nozzles) * circle_area(diameter)) : 0;
  };
  const double inlet = velocity(vapour_flow, vessel.inlet_nozzle_diameter, vessel.inlet_nozzle_count);
  const double outlet = velocity(vapour_flow, vessel.outlet_nozzle_diameter, vessel.outlet_nozzle_count);
  const double drain = velocity(liquid_flow, vessel.liquid_nozzle_diameter, vessel.liquid_nozzle_count);
  duty.nozzle_velocity[velocity_in::shell_inlet] = Real(inlet);
  duty.nozzle_velocity[velocity_in::shell_outlet] = Real(outlet);
  duty.nozzle_velocity[velocity_in::tube_inlet] = 0;
  duty.nozzle_velocity[velocity_in::tube_outlet] = duty.velocity = Real(drain);
  // Three velocity heads of the vapour in the outlet, times the saturation slope. The next value
  // takes half a head of the drained liquid in the same way.
  duty.refrigerant_temperature_change = Real(3.0 * vapour_density * outlet * outlet / 2 * slope);
  duty.pressure_drop = Real(0.5 * liquid_density * drain * drain / 2 * slope);

  const records::Messages messages{records::message_slot::current};
  if (vessel.liquid_nozzle_diameter > 0 && vessel.liquid_height > 0) {
    const Real least = Real(least_liquid_height(liquid_flow, vessel.liquid_nozzle_diameter));
    messages.raise_if(least > vessel.liquid_height, message::evaporator::liquid_too_low, least);
  }
  // M. Souders and G. G. Brown (1934): drops fall out of slower vapour.
  const double fastest = 0.04 * std::sqrt((liquid_density - vapour_density) / vapour_density);
  messages.raise_if(vapour_flow / circle_area(vessel.shell_diameter) > fastest, message::evaporator::too_fast_in_shell,
                    Real(fastest));
}

}  // namespace exchanger
