/*
 * Relates flow and pressure drop of a valve by one law: a fixed drop plus a part that grows with
 * density and the square of the flow. For a gas the expansion factor depends on the drop itself,
 * so finding the drop takes a search, while finding the flow from a known drop is direct. The oil
 * functions apply the law to a valve record, in one direction or the other, and convert the oil's
 * density for it.
 */
#include "kesto/valve_flow.h"

#include <algorithm>
#include <cmath>

#include "kesto/diagnostics.h"
#include "kesto/us_units.h"

namespace kesto {
namespace {

// Cv counts the gal/min of water that pass at a drop of 1 psi, so densities enter the law relative
// to water.
constexpr double water_density = 62.371;  // lbm/ft³ at 60 °F

double expansion_factor(Phase phase, const ValveLaw& valve, double inlet_pressure, double drop) {
  if (phase == Phase::liquid) return 1;
  // With a coefficient of 10 and a drop of 10 psi from 100 psia the factor is 0.962. The
  // coefficient must not be 0 here.
  return 1 - (valve.expansion + 1.717) / valve.expansion * 0.321 * drop / inlet_pressure;
}

double drop_with_factor(const ValveLaw& valve, double volume_flow, double density, double factor) {
  // 10 ft³/min are 74.81 gal/min; through a Cv of 74.81 water then loses 1 psi besides the fixed
  // drop.
  const double relative_flow = volume_flow * gallons_per_ft3 / (factor * valve.cv);
  return density / water_density * relative_flow * relative_flow + valve.fixed_drop;
}

bool is_fitted(const CircuitValve& valve) {
  if (valve.name.starts_with(no_valve) || valve.name.starts_with("NONE")) return false;
  // One constant is enough to count as fitted, but CalcValvePressureDrop needs both and otherwise
  // answers a drop of 0.
  return valve.law.cv != 0 || valve.law.expansion != 0;
}

double oil_density(const CircuitValve& valve, Int oil) {
  return caloric_oil_properties(oil, valve.oil_temperature).density * gallons_per_ft3;
}

}  // namespace

Status CalcValvePressureDrop(Phase phase, const ValveLaw& valve, double volume_flow, double density,
                             double inlet_pressure, double& drop) {
  drop = 0;
  if (inlet_pressure == 0 || valve.cv == 0 || valve.expansion == 0) return 0;
  double low = 0, high = inlet_pressure;
  // Beyond the inlet pressure the expansion factor turns negative, and its square offers a root that is none.
  double guess = std::min(drop_with_factor(valve, volume_flow, density, 1), inlet_pressure);
  for (int pass = 1; pass <= 51; ++pass) {
    // For a liquid the factor is 1, so the first pass confirms the guess unless that was cut to
    // the inlet pressure. For a gas, a guess of 10 psi with the factor 0.962 gives 10.8, so the
    // guess was too low.
    drop = drop_with_factor(valve, volume_flow, density, expansion_factor(phase, valve, inlet_pressure, guess));
    if (std::abs(drop - guess) <= 0.01) return 0;
    (drop >= guess ? low : high) = guess;
    guess = (low + high) / 2;
  }
  // The negated test also catches a drop that is not a number. `drop` keeps its computed value
  // here, and GasValveDrop and LiquidValveDrop hand it on without the status.
  if (!(drop <= inlet_pressure)) return rating_status::valve_drop_above_inlet;
  show_message("Warning from CalcValvePressureDrop", "Iterations exceed 50!");
  drop = 0;
  return rating_status::valve_drop_not_settled;
}

double GasValveDrop(const ValveLaw& valve, double volume_flow, double density, double inlet_pressure) {
  double drop = 0;
  CalcValvePressureDrop(Phase::gas, valve, volume_flow, density, inlet_pressure, drop);
  return drop;
}

double LiquidValveDrop(const ValveLaw& valve, double volume_flow, double density, double inlet_pressure) {
  double drop = 0;
  CalcValvePressureDrop(Phase::liquid, valve, volume_flow, density, inlet_pressure, drop);
  return drop;
}

double expansion_coefficient(double cv, double diameter) {
  return 891 * std::pow(diameter, 4) / (cv * cv);
}

double LiquidValveFlow(const ValveLaw& valve, double density, double drop) {
  if (drop < valve.fixed_drop) return 0;
  return valve.cv / gallons_per_ft3 * std::sqrt((drop - valve.fixed_drop) * water_density / density);
}

double GasValveFlow(const ValveLaw& valve, double density, double inlet_pressure, double drop) {
  return ValveFlow(Phase::gas, valve, density, inlet_pressure, drop);
}

double ValveFlow(Phase phase, const ValveLaw& valve, double density, double inlet_pressure, double drop) {
  return LiquidValveFlow(valve, density, drop) * expansion_factor(phase, valve, inlet_pressure, drop);
}

double LiquidValveCv(double mass_flow, double density, double drop) {
  // The fixed drop of a valve is not considered, and `drop` must be above 0.
  return mass_flow / density * std::sqrt(gallons_per_ft3 * density / (water_density * drop));
}

void CombineValves(ValveSet& set) {
  const ValveLaw &a = set.valves[0].law, &b = set.valves[1].law;
  set.combined.fixed_drop = a.fixed_drop + b.fixed_drop;
  set.combined.expansion = a.expansion + b.expansion;
  // At equal flow the drops add up, and with them 1/Cv²: 30 and 40 combine to 24. A Cv of 0 means
  // no valve, so the sum below is the Cv of the other one.
  if (a.cv > 0 && b.cv > 0)
    set.combined.cv = 1 / std::hypot(1 / a.cv, 1 / b.cv);
  else if (a.cv == 0 || b.cv == 0)
    set.combined.cv = a.cv + b.cv;
}

bool OilValveDrop(CircuitValve& valve, Int oil) {
  const bool works = valve.mass_flow != 0 && is_fitted(valve);
  valve.drop = valve.volume_flow = 0;
  if (works) {
    const double density = oil_density(valve, oil);
    valve.volume_flow = valve.mass_flow / density;
    valve.drop = LiquidValveDrop(valve.law, valve.volume_flow, density, valve.inlet_pressure);
  }
  // Set even without a valve or flow, so that the inlet pressure is passed on unchanged.
  valve.outlet_pressure = valve.inlet_pressure - valve.drop;
  return works;
}

bool OilValveFlow(CircuitValve& valve, Int oil) {
  valve.mass_flow = valve.volume_flow = 0;
  if (valve.outlet_pressure == 0 || valve.inlet_pressure == 0 || !is_fitted(valve)) return false;
  const double density = oil_density(valve, oil);
  // A drop below the fixed drop gives no flow but still answers true. When the function answers
  // false, `drop` keeps its old value.
  valve.drop = valve.inlet_pressure - valve.outlet_pressure;
  valve.volume_flow = LiquidValveFlow(valve.law, density, valve.drop);
  valve.mass_flow = valve.volume_flow * density;
  return true;
}

}  // namespace kesto
