/*
 * Computes the states around a refrigeration cycle from the reference equations and writes them
 * into the shared `cycle_state.value`. `compute_reference_cycle` checks the temperatures, loads
 * the fluid and hands over to `ReferenceCycle::fill`, which works out suction pressure, evaporator
 * outlet, suction gas and condensing side, then the parts the mode asks for. The order is fixed,
 * since each step uses densities, pressures or enthalpies left by earlier ones. A transfer
 * computation takes the same path with pressures given in place of saturation temperatures.
 * Results go out as they are found, so a failure leaves the earlier ones in place.
 */
#include "refrig/mixtures/reference_fluid_cycle.h"

#include <algorithm>

#include "base/temperature.h"
#include "records/cycle_statuses.h"
#include "records/unit_results.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/flash/flash_pressure_caloric.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/common/reference_fluid_setup.h"
#include "refrig/mixtures/reference_fluid_bridge.h"

namespace refrig {

using base::zero_celsius;

// Outlives the computation: `fill_condensing` sets the density, in a transfer computation only,
// and `fill_suction` sets the temperature whenever the suction part is asked for.
CycleStart cycle_start;

namespace {

using records::cycle_state;
using reffluid::liquid_phase;
using reffluid::SaturationState;
using reffluid::vapour_phase;

enum : Status { done = 0, out_of_range = 1, no_fluid = 2, equations_failed = 10 };

// The equations work in kPa, the cycle values in Pa: a `dew.p` of 200 is stored as 200000.
constexpr double pascal = 1000;  // of 1 kPa
constexpr Real not_available = -999;

// Lives for one computation. It refers to the caller's input and to the shared cycle values, but
// copies composition and molar mass from the slot, so the fluid must be loaded before the object
// is made.
class ReferenceCycle {
 public:
  ReferenceCycle(const CycleInput& cycle, bool transfer)
      : in(cycle), transfer(transfer), x(reference_composition()), molar_mass(current_slot().molar_mass) {}

  Status fill();

 private:
  // Every step is false when the equations failed.
  bool find_suction_pressure();
  bool find_evaporator_outlet();
  bool find_suction_gas();
  bool fill_condensing();
  bool fill_suction();
  bool fill_compression();
  Status fill_evaporating();

  // `side` says whether `x` is the composition of the vapour (dew point) or of the liquid (bubble
  // point). For a blend the two give different pressures at one temperature.
  bool saturate_at(double celsius, Int side, const char* step, SaturationState& state) const {
    reffluid::ErrorReport report;
    reffluid::find_saturation_at_temperature(celsius + zero_celsius, x, side, state, report);
    return !reference_failed(step, report);
  }
  bool saturate_at_pressure(double pressure, Int side, const char* step, SaturationState& state) const {
    reffluid::ErrorReport report;
    reffluid::find_saturation_at_pressure(pressure / pascal, x, side, state, report);
    return !reference_failed(step, report);
  }
  /// A `density` above 0 starts the search.
  bool find_density(double celsius, double pressure, Int phase, const char* step, double& density) const {
    reffluid::ErrorReport report;
    // `density` carries the guess in and the result out; at 0 the flag tells the search that there
    // is no guess.
    reffluid::find_phase_density(celsius + zero_celsius, pressure / pascal, x, phase, density > 0, density, report);
    return !reference_failed(step, report);
  }
  bool find_transport(double celsius, double density, const char* step, Real& conductivity, Real& viscosity) const {
    double eta = 0, lambda = 0;
    const bool found = find_phase_transport(celsius + zero_celsius, density, x, step, eta, lambda);
    conductivity = Real(lambda);
    viscosity = Real(eta);
    return found;
  }
  Real enthalpy(double celsius, double density) const {
    // J/mol over g/mol is J/g, the same number as kJ/kg: 40000 J/mol at 100 g/mol are 400 kJ/kg.
    return Real(reffluid::phase_enthalpy(celsius + zero_celsius, density, x) / molar_mass);
  }
  Real heat_capacity(double celsius, double density) const {
    return Real(reffluid::heat_capacities(celsius + zero_celsius, density, x).cp / molar_mass);
  }
  // mol/L times g/mol is kg/m³: 0.2 mol/L at 100 g/mol make 20 kg/m³, so 0.05 m³/kg.
  Real volume(double density) const { return Real(1 / (density * molar_mass)); }

  const CycleInput& in;
  const bool transfer;
  const reffluid::Composition x;
  const double molar_mass;
  records::CycleValues& value = cycle_state.value;
  double suction_density = 0;  // mol/L, of the saturated vapour; in a transfer computation of the suction gas
  double gas_density = 0;      // mol/L, of the suction gas
  double outlet_enthalpy = 0;  // kJ/kg, at the evaporator outlet
};

// The suction pressure is the dew pressure at the suction saturation temperature. The bubble
// temperature is then sought at that same pressure, so the two evaporating temperatures differ by
// the glide. The density of the dew vapour is kept as the guess for the vapour searches that
// follow. In a transfer computation `te` already is the pressure.
bool ReferenceCycle::find_suction_pressure() {
  if (transfer) {
    value.suction_pressure = in.te;
    value.evaporating_bubble = value.evaporating_dew = not_available;
    value.evaporating_bubble_copy = 0;
    return true;
  }
  SaturationState dew, bubble;
  value.evaporating_dew = in.suction_saturation();
  if (!saturate_at(value.evaporating_dew, vapour_phase, "point p1", dew)) return false;
  value.suction_pressure = Real(dew.p * pascal);
  suction_density = dew.d_vapour;
  if (!saturate_at_pressure(value.suction_pressure, liquid_phase, "point tebub", bubble)) return false;
  value.evaporating_bubble = Real(bubble.t - zero_celsius);
  value.evaporating_bubble_copy = value.evaporating_bubble + in.suction_line_drop;
  return true;
}

bool ReferenceCycle::find_evaporator_outlet() {
  // At least 0.1 K above `te` keeps the gas off the saturation line: with both `te` and the outlet
  // at -10 °C the state is computed at -9.9 °C.
  const Real celsius = transfer ? in.suction : std::max(in.te + 0.1f, in.evaporator_outlet());
  double density = suction_density;
  if (!find_density(celsius, value.suction_pressure, vapour_phase, "evaporator outlet", density)) return false;
  outlet_enthalpy = enthalpy(celsius, density);
  // In a transfer computation the density was still 0 up to here, so the search ran without a
  // guess. Its result now starts `find_suction_gas` and is scaled in `fill_condensing`.
  if (transfer) suction_density = density;
  return true;
}

bool ReferenceCycle::fill_condensing() {
  if (transfer) {
    value.condensing_pressure = value.condensing_pressure_copy = in.tc;
    value.liquid_volume = value.liquid_enthalpy = 0;
    value.refrigerating_effect = not_available;
    // At one temperature the density of a gas grows roughly with its pressure: 0.15 mol/L at
    // 300000 Pa gives 0.6 mol/L as the start for 1200000 Pa.
    cycle_start.density = Real(suction_density * in.tc / in.te);
    return true;
  }
  SaturationState condensing, liquid_line;
  if (!saturate_at(in.tc, liquid_phase, "point pc", condensing)) return false;
  value.condensing_pressure = value.condensing_pressure_copy = Real(condensing.p * pascal);
  value.condensing_liquid_enthalpy = enthalpy(in.tc - 0.1, condensing.d_liquid);

  double pressure = value.condensing_pressure, density = condensing.d_liquid;
  if (in.liquid > in.tc) {  // it would boil at the condensing pressure
    // Liquid at 45 °C with `tc` at 40 °C gets the bubble pressure of 45 °C, and the density found
    // there replaces the guess from `tc`.
    if (!saturate_at(in.liquid, liquid_phase, "point t3", liquid_line)) return false;
    pressure = liquid_line.p * pascal;
    density = liquid_line.d_liquid;
  }
  if (!find_density(in.liquid, pressure, liquid_phase, "point rho3", density)) return false;
  value.liquid_volume = volume(density);
  value.liquid_enthalpy = enthalpy(in.liquid, density);
  value.liquid_heat_capacity = heat_capacity(in.liquid, density);
  if (!find_transport(in.liquid, density, "point lam3", value.liquid_conductivity, value.liquid_viscosity))
    return false;
  // Needs `find_evaporator_outlet` to have run. An effect of 0 or less, or NaN, makes this step
  // false although the searches succeeded.
  value.refrigerating_effect = Real(outlet_enthalpy - value.liquid_enthalpy);
  return value.refrigerating_effect > 0;
}

/// What the compression starts from: needed whatever part of the cycle is asked for.
bool ReferenceCycle::find_suction_gas() {
  // The guess is the dew vapour or, in a transfer computation, the gas found at the outlet.
  // `fill_compression` later reads the volume and entropy from the cycle values.
  gas_density = suction_density;
  if (!find_density(in.suction, value.suction_pressure, vapour_phase, "point t1", gas_density)) return false;
  value.suction_volume = volume(gas_density);
  value.suction_entropy = Real(reffluid::phase_entropy(in.suction + zero_celsius, gas_density, x) / molar_mass);
  return true;
}

// The evaporating pressure set here is provisional: `fill_evaporating` runs later and replaces it
// with the dew pressure at `te`. The start temperature is four times the Celsius value above zero
// and the value itself below: 20 °C gives 80 °C, -20 °C stays.
bool ReferenceCycle::fill_suction() {
  value.evaporating_pressure = value.suction_pressure;
  value.suction_enthalpy = enthalpy(in.suction, gas_density);
  value.suction_heat_capacity = heat_capacity(in.suction, gas_density);
  // Hot enough for the gas at the end of a compression.
  cycle_start.temperature = Real(std::max(in.suction, 4 * in.suction) + zero_celsius);
  return find_transport(in.suction, gas_density, "point lam1", value.suction_conductivity, value.suction_viscosity);
}

// Finds the end of an isentropic compression, the vapour at discharge pressure with the entropy of
// the suction gas. Without transfer the search starts at the dew point of that pressure, otherwise
// from a rough guess.
bool ReferenceCycle::fill_compression() {
  double kelvin, density;  // where the search for the end of the compression starts
  double dew_density = 0;
  if (transfer) {
    value.condensing_bubble = value.condensing_dew = value.condensing_vapour_enthalpy = not_available;
    value.discharge_pressure = in.tc;
    kelvin = in.suction + zero_celsius + 10;
    // The product is the inverse of the molar density, so this is twice the suction density: 0.05
    // m³/kg at 100 g/mol gives 0.4 mol/L.
    density = 2 / (value.suction_volume * molar_mass);
    start_above_dew_point(value.discharge_pressure, x, kelvin, density);
  } else {
    SaturationState bubble, dew;
    value.condensing_bubble = in.discharge_saturation();
    if (!saturate_at(value.condensing_bubble, liquid_phase, "point p2", bubble)) return false;
    value.discharge_pressure = Real(bubble.p * pascal);
    dew_density = bubble.d_vapour;
    if (!saturate_at_pressure(value.discharge_pressure, vapour_phase, "point tcdew", dew)) return false;
    value.condensing_dew = Real(dew.t - zero_celsius);
    value.condensing_vapour_enthalpy = enthalpy(value.condensing_dew + 0.1, dew_density);
    kelvin = dew.t;
    density = dew.d_vapour;
  }
  reffluid::ErrorReport report;
  // The entropy was stored per mass and goes back to per mole. `kelvin` and `density` enter as the
  // guess and return as the end point.
  reffluid::flash_single_phase_ps(value.discharge_pressure / pascal, value.suction_entropy * molar_mass, x,
                                  vapour_phase, kelvin, density, report);
  // The status of the discharge point makes the caller ask for another superheat.
  if (reference_failed("point t2s", report)) {
    constexpr int isentropic_search = 7;
    // A saturation point that fails above leaves this row alone, so `compute_cycle_properties` can
    // tell a failed end point from other failures.
    statuses_of(records::CyclePoint::discharge)[isentropic_search] = equations_failed;
    return false;
  }
  const double celsius = kelvin - zero_celsius;
  value.isentropic_temperature = Real(celsius);
  value.isentropic_volume = volume(density);
  value.isentropic_enthalpy = enthalpy(celsius, density);
  value.discharge_heat_capacity = heat_capacity(celsius, density);
  return find_transport(celsius, density, "point lam2s", value.discharge_conductivity, value.discharge_viscosity);
}

// Vapour values come from the dew point and liquid values from the bubble point at the same `te`;
// the latent heat is the difference of their enthalpies.
Status ReferenceCycle::fill_evaporating() {
  SaturationState dew, bubble, above, below;
  if (!saturate_at(in.te, vapour_phase, "point pe", dew)) return equations_failed;
  value.evaporating_pressure = Real(dew.p * pascal);
  value.evaporating_vapour_volume = volume(dew.d_vapour);
  value.evaporating_vapour_enthalpy = enthalpy(in.te, dew.d_vapour);
  // The first drop at the dew point has another composition than the fluid.
  if (!saturate_at(in.te, liquid_phase, "point pe", bubble)) return equations_failed;
  value.evaporating_liquid_volume = volume(bubble.d_liquid);
  value.evaporating_liquid_heat_capacity = heat_capacity(in.te, bubble.d_liquid);
  value.evaporating_liquid_enthalpy = enthalpy(in.te, bubble.d_liquid);
  if (!find_transport(in.te, bubble.d_liquid, "point lam4m", value.evaporating_liquid_conductivity,
                      value.evaporating_liquid_viscosity))
    return equations_failed;
  if (!saturate_at(in.te + 0.5, vapour_phase, "point pe+", above) ||
      !saturate_at(in.te - 0.5, vapour_phase, "point pe-", below))
    return equations_failed;
  // The two dew points lie 1 K apart, so the slope is in K/Pa: 305 against 295 kPa gives 1 / 10000
  // = 0.0001. Equal pressures must leave first, as they would divide by zero.
  if (above.p == below.p) return out_of_range;
  value.saturation_slope = Real(1 / ((above.p - below.p) * pascal));
  value.latent_heat = value.evaporating_vapour_enthalpy - value.evaporating_liquid_enthalpy;
  return value.latent_heat > 0 ? done : no_fluid;
}

Status ReferenceCycle::fill() {
  if (!find_suction_pressure() || !find_evaporator_outlet() || !find_suction_gas() || !fill_condensing())
    return equations_failed;
  if (in.wants(CycleMode::suction) && !fill_suction()) return equations_failed;
  if (in.wants(CycleMode::compression) && !fill_compression()) return equations_failed;
  if (in.wants(CycleMode::evaporating) && !transfer) {
    const Status status = fill_evaporating();
    if (status) return status;
  }
  // Share of vapour after throttling to the evaporator: liquid at 250, evaporating liquid at 200
  // and a latent heat of 200 kJ/kg give 0.25. It needs results of both the condensing and the
  // evaporating step.
  value.flash_fraction = in.mode == CycleMode::everything && !transfer
                             ? (value.liquid_enthalpy - value.evaporating_liquid_enthalpy) / value.latent_heat
                             : 0;
  return done;
}

}  // namespace

Status compute_reference_cycle(const CycleInput& cycle, Real& limit) {
  limit = 0;
  REFLIB_MESSAGE = "";
  const bool transfer = records::unit_results.switches.cycle_transfer;
  // Both tests are negated so that NaN is refused too. They are skipped in a transfer computation,
  // where `te` and `tc` are pressures.
  if (!transfer && !(cycle.coldest() >= base::absolute_zero)) return limit = base::absolute_zero, out_of_range;
  if (!transfer && !(cycle.warmest() <= 999)) return limit = 999, out_of_range;
  if (load_reference_fluid() != 0) return no_fluid;
  return ReferenceCycle(cycle, transfer).fill();
}

}  // namespace refrig
