#pragma once
#include <string>
#include <string_view>

#include "base/types.h"
#include "elements/element_lines.h"
#include "records/duty_codes.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"

// The two sides of an exchanger as the answer shows them. Used inside this folder only.

namespace xmlio {

/// A side whose fluid keeps its phase.
struct FluidSide {
  std::string designation;
  Real density = 0;        // kg/m³
  Real heat_capacity = 0;  // kJ/(kg K)
  Real viscosity = 0;      // Pa s
  Real conductivity = 0;   // W/(m K)
  Real inlet_temperature = 0, outlet_temperature = 0;
  Real inlet_velocity = 0, outlet_velocity = 0;  // m/s, 0 = not known
  bool shows_wall_temperature = false;
  Real wall_temperature = 0;
  Int flow_kind = records::flow_kind::volume;  // any but mass counts as volume
  Real flow = 0;
  Real mean_velocity = 0;
  Real pressure_loss = 0;
  Real fouling = 0;
  Real reynolds = 0;
  Real head = 0;           // m, of oil coolers in series
  Real pressure_drop = 0;  // kPa, the same
  Real film_coefficient = 0;
};

/// Side 0 (cooled) or 1 (heated) of an exchanger without a phase change.
FluidSide fluid_side(const records::SinglePhaseDuty& duty, int side, std::string_view designation);

/// The secondary medium of an exchanger in which the refrigerant boils or condenses, in the tubes or around them.
FluidSide secondary_side(const records::TwoPhaseDuty& duty, bool refrigerant_in_tubes, std::string_view designation);

void write_fluid_side(elements::ElementTarget target, std::string_view name, const FluidSide& side);

enum class PhaseChange { evaporating, condensing };

/// The refrigerant's side of such an exchanger. An evaporator also shows its superheat, a condenser its subcooling.
void write_refrigerant_side(elements::ElementTarget target, std::string_view name, const records::TwoPhaseDuty& duty,
                            std::string_view designation, bool refrigerant_in_tubes, bool is_evaporator,
                            bool is_condenser);

/// The boiling or the condensing refrigerant of a cascade exchanger.
void write_cascade_side(elements::ElementTarget target, std::string_view name, const records::CascadeDuty& duty,
                        PhaseChange phase_change, std::string_view designation);

}  // namespace xmlio
