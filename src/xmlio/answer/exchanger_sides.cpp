/*
 * Turns the duty records of exchangers into sections of the answer, one side at a time. For a
 * fluid that keeps its phase the path has two steps: fluid_side or secondary_side copies the
 * record into a FluidSide, and write_fluid_side prints it, so a caller can fill in between the
 * fields that no record supplies. Refrigerant and cascade sides go straight from record to answer.
 * Nesting follows scope: a section stays open as long as its AnswerSection object lives.
 */
#include "xmlio/answer/exchanger_sides.h"

#include <algorithm>

#include "xmlio/answer/answer_section.h"

namespace xmlio {
namespace {

using elements::write_text;

// A velocity of 0 means not known, so the element is left out rather than shown as 0; the
// temperature is written in either case.
void write_point(ElementTarget target, std::string_view name, Real temperature, Real velocity) {
  const AnswerSection section(target, name);
  elements::write_real(target, "temperature", temperature);
  if (velocity > 0) elements::write_real(target, "velocity", velocity);
}

void write_designation(ElementTarget target, std::string_view designation) {
  const AnswerSection section(target, "refrigerant");
  write_text(target, "designation", designation);
}

/// What ends every side: the losses of oil coolers in series (0 for others) and the film coefficient.
void write_side_end(ElementTarget target, Real head, Real pressure_drop, Real film_coefficient) {
  write_reals(target, {{"pressure_loss_mbg", head},
                       {"pressure_loss_kpa", pressure_drop},
                       {"coefficient_of_transfer", film_coefficient}});
}

}  // namespace

FluidSide fluid_side(const records::SinglePhaseDuty& duty, int side, std::string_view designation) {
  // tube_side counts from 1 and side from 0. With tube_side 2, side 1 runs in the tubes and reads
  // nozzle velocities 2 and 3, while side 0 reads 0 and 1.
  const bool in_tubes = duty.tube_side == side + 1;
  const Real* const nozzles = duty.nozzle_velocity + (in_tubes ? 2 : 0);  // shell in, shell out, tube in, tube out
  FluidSide result;
  result.designation = designation;
  result.density = duty.density[side];
  result.heat_capacity = duty.heat_capacity[side];
  result.viscosity = duty.viscosity[side];
  result.conductivity = duty.conductivity[side];
  result.inlet_temperature = duty.inlet_temperature[side];
  result.outlet_temperature = duty.outlet_temperature[side];
  result.inlet_velocity = nozzles[0];
  result.outlet_velocity = nozzles[1];
  result.flow_kind = duty.flow_kind[side];
  result.flow = duty.flow[side];
  result.mean_velocity = duty.velocity[side];
  result.pressure_loss = duty.pressure_drop[side];
  result.fouling = std::max(duty.fouling[side], 0.0f);  // -1 asks for the usual one of a cooler that is chosen
  result.reynolds = duty.reynolds[side];
  result.film_coefficient = duty.film_coefficient[side];
  return result;
}

// The medium is wherever the refrigerant is not, so the choice of nozzles is the reverse of the
// flag: refrigerant in the tubes gives offset 0, the shell nozzles. The wall temperature is copied
// but stays hidden until the caller sets shows_wall_temperature.
FluidSide secondary_side(const records::TwoPhaseDuty& duty, bool refrigerant_in_tubes, std::string_view designation) {
  const Real* const nozzles = duty.nozzle_velocity + (refrigerant_in_tubes ? 0 : 2);
  FluidSide result;
  result.designation = designation;
  result.density = duty.density;
  result.heat_capacity = duty.heat_capacity;
  result.viscosity = duty.viscosity;
  result.conductivity = duty.conductivity;
  result.inlet_temperature = duty.inlet_temperature;
  result.outlet_temperature = duty.outlet_temperature;
  result.inlet_velocity = nozzles[0];
  result.outlet_velocity = nozzles[1];
  result.wall_temperature = duty.wall_temperature;
  result.flow_kind = duty.flow_kind;
  result.flow = duty.flow;
  result.mean_velocity = duty.velocity;
  result.pressure_loss = duty.pressure_drop;
  result.fouling = duty.fouling;
  result.reynolds = duty.reynolds;
  // The medium's own coefficient: that of the shell when the refrigerant has the tubes.
  // write_refrigerant_side picks the other one.
  result.film_coefficient = refrigerant_in_tubes ? duty.shell_coefficient : duty.tube_coefficient;
  return result;
}

void write_fluid_side(ElementTarget target, std::string_view name, const FluidSide& side) {
  const AnswerSection section(target, name);
  {
    // Closed by its own scope, so that inlet, outlet and flow land in the side's section and not
    // inside the fluid's.
    const AnswerSection fluid(target, "refrigerant");
    write_text(target, "designation", side.designation);
    write_reals(target, {{"density", side.density},
                         {"heat_capacity", side.heat_capacity},
                         {"dynamic_viscosity", side.viscosity},
                         {"conductivity", side.conductivity}});
  }
  write_point(target, "inlet", side.inlet_temperature, side.inlet_velocity);
  write_point(target, "outlet", side.outlet_temperature, side.outlet_velocity);
  if (side.shows_wall_temperature) elements::write_real(target, "min_wall_temperature", side.wall_temperature);
  write_text(target, "flow_type", side.flow_kind == records::flow_kind::mass ? "mass" : "volume");
  write_reals(target, {{"flow", side.flow},
                       {"mean_velocity", side.mean_velocity},
                       {"pressure_loss", side.pressure_loss},
                       {"fouling", side.fouling}});
  if (side.reynolds > 0) elements::write_real(target, "reynolds_number", side.reynolds);
  // head and pressure_drop stay 0 unless the caller has set them, since neither fluid_side nor
  // secondary_side does.
  write_side_end(target, side.head, side.pressure_drop, side.film_coefficient);
}

void write_refrigerant_side(ElementTarget target, std::string_view name, const records::TwoPhaseDuty& duty,
                            std::string_view designation, bool refrigerant_in_tubes, bool is_evaporator,
                            bool is_condenser) {
  const AnswerSection section(target, name);
  write_designation(target, designation);
  elements::write_real(target, "temperature", duty.saturation_temperature);
  // The two flags are tested independently; with both false neither element appears.
  if (is_evaporator) elements::write_real(target, "vapour_superheat", duty.superheat);
  if (is_condenser) elements::write_real(target, "liquid_subcooling", duty.subcooling);
  write_reals(target, {{"liquid_temperature", duty.liquid_temperature},
                       {"flow", duty.refrigerant_flow},
                       {"pressure_loss", duty.refrigerant_temperature_change}});
  write_side_end(target, 0, 0, refrigerant_in_tubes ? duty.tube_coefficient : duty.shell_coefficient);
}

void write_cascade_side(ElementTarget target, std::string_view name, const records::CascadeDuty& duty,
                        PhaseChange phase_change, std::string_view designation) {
  // One record holds both sides: evaporating takes the cold flow and fouling, condensing the hot
  // ones.
  const bool cold = phase_change == PhaseChange::evaporating;
  const AnswerSection section(target, name);
  write_designation(target, designation);
  elements::write_real(target, "temperature", cold ? duty.evaporating_temperature : duty.condensing_temperature);
  if (cold) elements::write_real(target, "liquid_temperature", duty.liquid_temperature);
  write_text(target, "flow_type", "mass");
  write_reals(target, {{"flow", cold ? duty.cold_flow : duty.hot_flow},
                       {"pressure_loss", cold ? 0 : duty.pressure_drop},  // of the condensing side only
                       {"fouling", cold ? duty.cold_fouling : duty.hot_fouling}});
  // Index 0 is the evaporating side here, while in SinglePhaseDuty index 0 is the cooled one.
  write_side_end(target, 0, 0, duty.film_coefficient[cold ? 0 : 1]);
}

}  // namespace xmlio
