/*
 * Builds the properties of one phase per kilogram: the departures found by the cubic equation are
 * added to the ideal gas and to the components' own zero points. thermal_state does this and
 * lpg_state adds viscosity and conductivity; both need a loaded mixture. The entries for the slot
 * go through find_slot_state, which loads the mixture, converts °C and Pa to K and atm and refuses
 * unusable results. find_isentropic_exponent loads it too, but takes its composition from the
 * caller and needs only the thermal part.
 */
#include "lpg/phase_state.h"

#include <cmath>

#include "lpg/cubic_equation.h"
#include "lpg/mixing.h"
#include "lpg/phase_tools.h"
#include "lpg/transport.h"
#include "records/find_slot.h"

namespace lpg {
namespace {

/// Loads the slot's mixture and finds its state. False: bad input or mixture, or no such phase. Above the critical
/// pressure there is one phase, which answers to both names.
bool find_slot_state(PhaseType phase, Real celsius, Real pressure, LpgState& state) {
  Fractions x;
  // The order counts: mole_fractions reads the model that load_mixture fills. The negated
  // comparisons refuse NaN.
  if (!(celsius > -zero_celsius) || !(pressure > 0) || load_mixture(SetupOption::load) != 0 ||
      !mole_fractions(slot_feed(), x))
    return false;
  state = lpg_state(phase, celsius + zero_celsius, pressure / pascals_per_atmosphere, x);
  // The slot needs no null test, as load_mixture has already failed without one.
  if (state.is_other && pressure < records::find_slot(records::medium_slots.current_slot)->critical_pressure)
    return false;
  return std::isfinite(state.enthalpy) && std::isfinite(state.viscosity) && state.volume > 0;
}

}  // namespace

LpgState thermal_state(PhaseType type, double kelvin, double atmospheres, const Fractions& x) {
  auto& model = LPG_MODEL_WORK;
  CubicPhase phase;
  // These settings live in the shared model and aren't put back afterwards, so each user of
  // solve_phase has to set its own.
  model.fugacity_level = 1;
  model.derivative_level = 2;
  solve_phase(type, kelvin, atmospheres, x, phase);

  constexpr double gas_constant = 82.06;  // cm³ atm/(mol K)
  double molar_mass = 1;
  find_mean_molar_mass(x, molar_mass);
  double volume = gas_constant * phase.compressibility * kelvin / atmospheres, compressibility;
  // The cubic's volume is corrected before it is stored; the other terms use the uncorrected
  // phase.
  translate_volume(atmospheres, kelvin, x, volume, compressibility);

  std::array<double, 4> coefficients;
  IdealGas gas;
  find_heat_capacity_coefficients(x, coefficients);
  find_ideal_gas_properties(kelvin, coefficients, gas);
  // J/(g K) equals kJ/(kg K), so no factor is needed: 44 g/mol gives 8.314 / 44 = 0.189.
  const double r = times_gas_constant(1) / molar_mass;  // kJ/(kg K)
  // The ideal gas entropy holds for 1 atm, where this logarithm is 0; the loop adds the entropy of
  // mixing.
  double entropy = gas.entropy - std::log(atmospheres) + phase.entropy, enthalpy_zero = 0, entropy_zero = 0;
  for (int i = 0; i < model.count; ++i) {
    // A fraction of 0 contributes nothing in the limit, but its logarithm would turn the sum into
    // NaN.
    if (x[i] > 0) entropy -= x[i] * std::log(x[i]);
    const double mass_fraction = x[i] * model.molar_mass[i] / molar_mass;
    enthalpy_zero += mass_fraction * model.enthalpy[i];
    entropy_zero += mass_fraction * model.entropy[i];
  }

  LpgState state;
  // For stable_root the kind of phase is known only from the indicator, after the equation is
  // solved.
  state.liquid = type == liquid_root || (type == stable_root && phase.indicator == 2);
  state.is_other = phase.indicator == -1;
  state.volume = 0.001 * volume / molar_mass;
  state.enthalpy = r * (gas.enthalpy + phase.enthalpy) + enthalpy_zero;
  state.entropy = r * entropy + entropy_zero;
  state.heat_capacity = r * (gas.heat_capacity + phase.heat_capacity);
  // In a stable phase the pressure falls as the volume grows, so the added term is negative and cv
  // comes out below cp.
  state.isochoric_heat_capacity = state.heat_capacity + r * phase.pressure_by_temperature *
                                                            phase.pressure_by_temperature / phase.pressure_by_volume;
  return state;
}

LpgState lpg_state(PhaseType type, double kelvin, double atmospheres, const Fractions& x) {
  LpgState state = thermal_state(type, kelvin, atmospheres, x);
  double viscosity, conductivity;
  // Needs state.liquid from thermal_state to pick the side of saturation.
  find_transport_properties(x, kelvin, atmospheres, state.liquid ? Side::liquid : Side::vapour, viscosity,
                            conductivity);
  state.viscosity = viscosity_in_pascal_seconds(viscosity);
  state.conductivity = conductivity_in_watts(conductivity);
  return state;
}

Status find_phase_state(Side phase, Real celsius, Real pressure, PhaseProperties& properties) {
  // Cleared first, so that after a failure the caller reads zeros; vapour_enthalpy and
  // liquid_viscosity then return 0 beside status 1.
  properties = {};
  LpgState state;
  if (!find_slot_state(phase == Side::liquid ? liquid_root : vapour_root, celsius, pressure, state)) return 1;
  properties = {Real(state.enthalpy), Real(state.volume), Real(state.heat_capacity), Real(state.conductivity),
                Real(state.viscosity)};
  return 0;
}

Real vapour_enthalpy(Real pressure, Real celsius, Status& status) {
  PhaseProperties state;
  // Takes temperature before pressure, the reverse of this function's own parameters. Both are
  // Real, so the compiler would not notice a mix-up.
  status = find_phase_state(Side::vapour, celsius, pressure, state);
  return state.enthalpy;
}

Real liquid_viscosity(Real pressure, Real celsius, Status& status) {
  PhaseProperties state;
  status = find_phase_state(Side::liquid, celsius, pressure, state);
  return state.viscosity;
}

void find_isentropic_exponent(const Feed& feed, Side phase, double kelvin, double pressure, double& exponent) {
  // Set before any test, so that each early return leaves the answer at 1.
  exponent = 1;
  Fractions x;
  if (!(kelvin > 0) || !(pressure > 0) || load_mixture(SetupOption::load) != 0 || !mole_fractions(feed, x)) return;
  const PhaseType type = phase == Side::liquid ? liquid_root : vapour_root;
  const LpgState state = thermal_state(type, kelvin, pressure / pascals_per_atmosphere, x);
  if (state.isochoric_heat_capacity > 0) exponent = state.heat_capacity / state.isochoric_heat_capacity;
}

}  // namespace lpg
