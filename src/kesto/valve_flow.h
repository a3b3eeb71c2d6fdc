#pragma once
#include "kesto/package_records.h"

// One equation for the gas valves and the oil valves of a package. Volume flows in ft³/min, densities in lbm/ft³,
// pressures in psia and psi.

namespace kesto {

enum class Phase { gas, liquid };

/// The drop is 0 for a valve without constants or without inlet pressure. `valve_drop_above_inlet`: the valve cannot
/// pass this flow; `valve_drop_not_settled`: a box and drop 0.
Status CalcValvePressureDrop(Phase phase, const ValveLaw& valve, double volume_flow, double density,
                             double inlet_pressure, double& drop);
/// The same without the status.
double GasValveDrop(const ValveLaw& valve, double volume_flow, double density, double inlet_pressure);
double LiquidValveDrop(const ValveLaw& valve, double volume_flow, double density, double inlet_pressure);

/// The expansion coefficient of a gas valve with connections of this diameter in inch.
double expansion_coefficient(double cv, double diameter);

/// The volume flow at a drop; 0 below the valve's fixed drop.
double LiquidValveFlow(const ValveLaw& valve, double density, double drop);
double GasValveFlow(const ValveLaw& valve, double density, double inlet_pressure, double drop);
double ValveFlow(Phase phase, const ValveLaw& valve, double density, double inlet_pressure, double drop);

/// The Cv that passes a mass flow in lbm/min of a liquid with a density in lb/gal.
double LiquidValveCv(double mass_flow, double density, double drop);

/// The law of both valves in a row.
void CombineValves(ValveSet& set);

/// Drop and outlet pressure from the mass flow. False, and no drop, when there is no valve or no flow.
bool OilValveDrop(CircuitValve& valve, Int oil);
/// The flows from both pressures. False, and no flow, when there is no valve or a pressure is 0.
bool OilValveFlow(CircuitValve& valve, Int oil);

}  // namespace kesto
