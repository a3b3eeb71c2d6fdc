/*
 * Connects the plant's units and medium slot to a library of reference equations. Inputs in Pa and
 * per kilogram are turned into kPa and molar values, the library is run with the slot's
 * composition, and the results are converted back. Arguments are checked before a call, and after
 * it the error report is turned into a status and a shared message text. Saturation, single-phase
 * states, transport properties and full flashes all follow this path. The fluid must already be
 * loaded, since nothing here loads it.
 */
#include "refrig/mixtures/reference_fluid_bridge.h"

#include <numeric>
#include <string>

#include "base/temperature.h"
#include "records/unit_results.h"
#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/flash/flash_pressure_caloric.h"
#include "reffluid/flash/flash_temperature_pressure.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/transport/transport.h"
#include "refrig/common/family_patterns.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/reference_fluid_cycle.h"

namespace refrig {

using base::zero_celsius;

// Text of the most recent failure. A successful call does not clear it, so it means something only
// together with a failing status.
Text<255> REFLIB_MESSAGE;

namespace {

using reffluid::Composition;
using reffluid::ErrorReport;

// no_answer refuses an input, or a phase that does not exist at the state, without touching the
// message. equations_failed follows an error of the library and then comes with a new message.
enum : Status { no_answer = 1, equations_failed = 2 };

constexpr double pascal = 1000;          // of 1 kPa
constexpr double pascal_seconds = 1e-6;  // of 1 µPa s

// Anything that is not dew counts as liquid here, so callers taking a side from outside test it
// with known first.
Int phase_flag(SaturationSide side) {
  return side == SaturationSide::dew ? reffluid::vapour_phase : reffluid::liquid_phase;
}
Int phase_flag(SinglePhase phase) {
  return phase == SinglePhase::vapour ? reffluid::vapour_phase : reffluid::liquid_phase;
}
bool known(SaturationSide side) {
  return side == SaturationSide::dew || side == SaturationSide::bubble;
}

// Bounds the index of the last component in reference_composition, which needs at least one
// component and room for all of them.
bool composition_fits() {
  const Int count = current_slot().component_count;
  return count >= 1 && count <= reffluid::max_components;
}

/// The properties of a phase with the mole fractions `x` at its density in mol/L.
bool fill_phase(double kelvin, double density, const Composition& x, double molar_mass, std::string_view step,
                ReferencePhase& phase) {
  // Molar values divided by g/mol give values per gram, which equal kJ/kg: 20000 J/mol at 50 g/mol
  // is 400 kJ/kg. The volume works likewise, 1 / (20 mol/L · 50 g/mol) = 0.001 m³/kg. These fields
  // are already filled when the transport step fails and returns false.
  const reffluid::ThermalState state = reffluid::thermal_state(kelvin, density, x);
  phase.enthalpy = state.h / molar_mass;
  phase.entropy = state.s / molar_mass;
  phase.heat_capacity = state.cp / molar_mass;
  phase.volume = 1 / (density * molar_mass);
  return find_phase_transport(kelvin, density, x, step, phase.viscosity, phase.conductivity);
}

}  // namespace

Composition reference_composition() {
  const records::MediumSlot& slot = current_slot();
  // The zeros matter twice: they are the result for an unusable component count, and the sum below
  // runs over the unused places as well.
  Composition x{};
  if (!composition_fits()) return x;
  const auto count = std::size_t(slot.component_count);
  // Three components of 33.3 percent add up to 0.999, so the last one becomes 0.334.
  for (std::size_t i = 0; i < count; ++i) x[i] = slot.mole_percent[i] / 100.0;
  x[count - 1] += 1 - std::accumulate(x.begin(), x.end(), 0.0);  // the last component absorbs the rounding
  return x;
}

bool reference_failed(std::string_view step, const ErrorReport& report) {
  // Only positive numbers are failures; zero and negative ones leave the message alone.
  if (report.number <= 0) return false;
  REFLIB_MESSAGE = std::string(step) + " - " + std::string(report.message());
  return true;
}

void start_above_dew_point(double pressure, const Composition& x, double& kelvin, double& density) {
  reffluid::SaturationState dew;
  ErrorReport report;
  reffluid::find_saturation_at_pressure(pressure / pascal, x, reffluid::vapour_phase, dew, report);
  // Above the critical pressure it answers the critical point, which serves as well.
  if (!(dew.t > kelvin)) return;
  kelvin = dew.t;
  density = dew.d_vapour;
}

bool find_phase_transport(double kelvin, double density, const Composition& x, std::string_view step, double& viscosity,
                          double& conductivity) {
  ErrorReport report;
  reffluid::find_transport_properties(kelvin, density, x, viscosity, conductivity, report);
  // Has to be tested before the scaling below, which would change the marker value of the
  // viscosity.
  const bool missing = viscosity == reffluid::not_calculated || conductivity == reffluid::not_calculated;
  // A value that was not calculated may come without an error number; setting one makes
  // reference_failed treat it as a failure and keeps the library's text.
  if (missing && report.number <= 0) report.set(1, report.message());
  viscosity *= pascal_seconds;
  return !reference_failed(step, report);
}

Real reference_saturation_pressure(SaturationSide side, Real celsius, Status& status) {
  status = no_answer;
  // The status is already no_answer, so each refusal can simply return. The first comparison also
  // refuses a temperature that is not a number.
  if (!(celsius >= absolute_zero) || !known(side) || !composition_fits()) return 0;
  reffluid::SaturationState state;
  ErrorReport report;
  reffluid::find_saturation_at_temperature(celsius + zero_celsius, reference_composition(), phase_flag(side), state,
                                           report);
  status = reference_failed("QH1489-p=f(t)", report) ? equations_failed : 0;
  return status ? 0 : Real(state.p * pascal);
}

Real reference_saturation_temperature(SaturationSide side, Real pressure, Status& status) {
  status = no_answer;
  if (not_positive(pressure) || !known(side) || !composition_fits()) return 0;
  reffluid::SaturationState state;
  ErrorReport report;
  // The library works in kPa and kelvin, so the pressure is divided by 1000 and the temperature
  // shifted back to °C afterwards.
  reffluid::find_saturation_at_pressure(pressure / pascal, reference_composition(), phase_flag(side), state, report);
  status = reference_failed("QH1492", report) ? equations_failed : 0;
  return status ? 0 : Real(state.t - zero_celsius);
}

Real reference_temperature_from_enthalpy(Real pressure, Real enthalpy, Status& status) {
  const double molar_mass = current_slot().molar_mass;
  status = no_answer;
  // Comparing the enthalpy with itself detects a value that is not a number; negative enthalpies
  // are allowed.
  if (not_positive(pressure) || not_positive(molar_mass) || enthalpy != enthalpy) return 0;
  double p = pressure / pascal, h = enthalpy * molar_mass, kelvin;
  ErrorReport report;
  // With the switch set, the search stays in the vapour phase and starts from the cycle's stored
  // temperature and density, raised to the dew point if they lie below it. Otherwise a full flash
  // finds the phase and needs no start values.
  if (records::unit_results.switches.cycle_transfer) {
    double density = cycle_start.density;
    kelvin = cycle_start.temperature;
    start_above_dew_point(pressure, reference_composition(), kelvin, density);
    reffluid::flash_single_phase_ph(p, h, reference_composition(), reffluid::vapour_phase, kelvin, density, report);
  } else {
    reffluid::FlashState state;
    reffluid::flash_ph(p, h, reference_composition(), state, report);
    kelvin = state.t;
  }
  status = reference_failed("QH1490", report) ? equations_failed : 0;
  return status ? 0 : Real(kelvin - zero_celsius);
}

Status find_reference_state(SinglePhase phase, Real celsius, Real pressure, ReferenceState& state) {
  if (not_positive(pressure) || !(celsius > absolute_zero) || !composition_fits()) return no_answer;
  const double kelvin = celsius + zero_celsius, p = pressure / pascal;
  const double molar_mass = current_slot().molar_mass;
  const Composition x = reference_composition();
  const Int flag = phase_flag(phase);

  // The saturated phase at this pressure lies close enough for the search to find the root that is meant.
  reffluid::SaturationState saturation;
  ErrorReport report;
  reffluid::find_saturation_at_pressure(p, x, flag, saturation, report);
  double density = phase == SinglePhase::vapour ? saturation.d_vapour : saturation.d_liquid;
  // Without a saturation state there is no start density. Only with the cycle switch set does the
  // search go on, from the density stored for the cycle.
  if (report.number > 0) {
    if (!records::unit_results.switches.cycle_transfer) {
      // Called for the message alone; its result is already known to be true.
      reference_failed("QH1487(1)", report);
      return equations_failed;
    }
    density = cycle_start.density;
  }
  reffluid::find_phase_density(kelvin, p, x, flag, 1, density, report);
  if (reference_failed("QH1487(2)", report)) return equations_failed;
  const reffluid::HeatCapacities heat_capacity = reffluid::heat_capacities(kelvin, density, x);
  // Written only after each step has succeeded, so a failure leaves the caller's state as it was.
  state = {Real(reffluid::phase_enthalpy(kelvin, density, x) / molar_mass), Real(1 / (density * molar_mass)),
           Real(heat_capacity.cp / molar_mass), Real(heat_capacity.cv / molar_mass)};
  return 0;
}

Status find_reference_transport(SinglePhase phase, Real celsius, Real pressure, ReferenceTransport& state) {
  const bool vapour = phase == SinglePhase::vapour;
  if (!(pressure > 0.1f) || (!vapour && phase != SinglePhase::liquid) || !(celsius > absolute_zero)) return no_answer;
  if (!composition_fits()) return no_answer;
  const double kelvin = celsius + zero_celsius;
  const Composition x = reference_composition();
  reffluid::FlashState flash;
  ErrorReport report;
  reffluid::flash_tp(kelvin, pressure / pascal, x, flash, report);
  if (reference_failed("QH1488/flash", report)) return equations_failed;
  // The phase found must be the one asked for. At q = 0.5 a vapour request is answered with the
  // vapour density, while a liquid request gets no_answer.
  if (vapour != (flash.q > 0)) return no_answer;
  const double density = vapour ? flash.d_vapour : flash.d_liquid;
  double viscosity = 0, conductivity = 0;
  if (!find_phase_transport(kelvin, density, x, "QH1488/prop", viscosity, conductivity)) return equations_failed;
  state = {Real(viscosity), Real(conductivity), Real(1 / (density * current_slot().molar_mass))};
  return 0;
}

Status find_reference_saturation(SaturationGiven given, bool same_pressure, double pressure, double kelvin,
                                 ReferenceSaturation& state) {
  // Cleared before the checks, so a refused call leaves no values of an earlier one behind.
  state = {};
  const bool by_temperature = given == SaturationGiven::dew_temperature || given == SaturationGiven::bubble_temperature;
  const bool from_dew = given == SaturationGiven::dew_temperature || given == SaturationGiven::dew_pressure;
  // Relies on the order of the enumerators, with dew_temperature first and bubble_pressure last.
  if (given < SaturationGiven::dew_temperature || given > SaturationGiven::bubble_pressure) return no_answer;
  if (not_positive(by_temperature ? kelvin : pressure) || !composition_fits()) return no_answer;
  const Composition x = reference_composition();

  // Computes one saturation point, where the value is a temperature in K or a pressure in kPa
  // depending on the first argument. Each call has its own error report, so the step name in the
  // message tells which point failed.
  const auto saturate = [&x](bool at_temperature, double value, bool dew, std::string_view step,
                             reffluid::SaturationState& point) {
    const Int side = dew ? reffluid::vapour_phase : reffluid::liquid_phase;
    ErrorReport report;
    at_temperature ? reffluid::find_saturation_at_temperature(value, x, side, point, report)
                   : reffluid::find_saturation_at_pressure(value, x, side, point, report);
    return !reference_failed(step, report);
  };
  const std::string first_step = "QH1022-mode-" + std::to_string(Int(given));
  const std::string second_step =
      std::string(same_pressure ? "QH1022-mode-1" : "QH1022-mode-2") + (from_dew ? ",1" : ",2");
  reffluid::SaturationState first, second;
  if (!saturate(by_temperature, by_temperature ? kelvin : pressure / pascal, from_dew, first_step, first))
    return equations_failed;
  // The opposite side is found at the pressure or the temperature of the first point. Given a dew
  // temperature and same_pressure, the bubble point is taken at the dew pressure, which is already
  // in kPa and needs no conversion.
  if (!saturate(!same_pressure, same_pressure ? first.p : first.t, !from_dew, second_step, second))
    return equations_failed;

  const reffluid::SaturationState &dew = from_dew ? first : second, &bubble = from_dew ? second : first;
  state.dew_pressure = dew.p * pascal;
  state.bubble_pressure = bubble.p * pascal;
  state.dew_temperature = dew.t;
  state.bubble_temperature = bubble.t;
  const double molar_mass = current_slot().molar_mass;
  // Both phases are given the overall composition. If the vapour fails, the liquid is not tried
  // and stays empty.
  const bool filled = fill_phase(dew.t, dew.d_vapour, x, molar_mass, "QH1022-mydew", state.vapour) &&
                      fill_phase(bubble.t, bubble.d_liquid, x, molar_mass, "QH1022-mybub", state.liquid);
  return filled ? 0 : equations_failed;
}

// The state is both input and output: the pressure and the quantity named by the first argument
// must be set, and the rest is filled in. Temperatures are in K here, not °C.
Status flash_reference_fluid(FlashGiven given, ReferenceFlash& state) {
  if (not_positive(state.pressure) || !composition_fits()) return no_answer;
  state.vapour = state.liquid = {};
  const Composition x = reference_composition();
  const double molar_mass = current_slot().molar_mass;
  double p = state.pressure / pascal;  // the flashes change what they are given
  reffluid::FlashState flash;
  ErrorReport report;
  switch (given) {
    case FlashGiven::temperature:
      reffluid::flash_tp(state.temperature, p, x, flash, report);
      break;
    case FlashGiven::enthalpy: {
      double h = state.enthalpy * molar_mass;
      reffluid::flash_ph(p, h, x, flash, report);
      break;
    }
    case FlashGiven::entropy: {
      double s = state.entropy * molar_mass;
      reffluid::flash_ps(p, s, x, flash, report);
      break;
    }
    default:
      return equations_failed;
  }
  if (reference_failed("QH1021-mode-" + std::to_string(Int(given)) + ",1", report)) return equations_failed;

  const double q = flash.q;
  // The vapour fraction doubles as a phase code: 0.3 is two phases, 1 up to 998 is vapour, and
  // anything larger is supercritical.
  state.phase = q <= 0 ? liquid_phase : q < 1 ? two_phases : q <= 998 ? vapour_phase : supercritical_phase;
  // The quantity that was given is not overwritten, so the caller finds its input unchanged.
  if (given != FlashGiven::temperature) state.temperature = flash.t;
  if (given != FlashGiven::enthalpy) state.enthalpy = flash.h / molar_mass;
  if (given != FlashGiven::entropy) state.entropy = flash.s / molar_mass;
  state.vapour_mole = flash.x_vapour;
  state.liquid_mole = flash.x_liquid;
  // The conversion fills the mass fractions and returns the molar mass of the phase, which is used
  // in the two steps below.
  const double vapour_mass = reffluid::convert_to_mass_fractions(flash.x_vapour, state.vapour_mass);
  const double liquid_mass = reffluid::convert_to_mass_fractions(flash.x_liquid, state.liquid_mass);
  state.vapour_fraction = q;
  // Turns the molar fraction into one by mass. With q = 0.5 and 40 and 60 g/mol for vapour and
  // liquid it is 20 / (20 + 30) = 0.4. A q outside 0 to 1 is not limited and passes through the
  // same formula.
  state.vapour_mass_fraction = vapour_mass * q / (vapour_mass * q + liquid_mass * (1 - q));

  // A supercritical state is reported in the vapour fields, and its liquid fields stay empty.
  const bool has_vapour = state.phase != liquid_phase;
  const bool has_liquid = state.phase == liquid_phase || state.phase == two_phases;
  // The phases of a boiling blend have compositions of their own; only these belong to their densities.
  if (has_vapour && !fill_phase(flash.t, flash.d_vapour, flash.x_vapour, vapour_mass, "QH1021-transpd", state.vapour))
    return equations_failed;
  if (has_liquid && !fill_phase(flash.t, flash.d_liquid, flash.x_liquid, liquid_mass, "QH1021-transpl", state.liquid))
    return equations_failed;
  return 0;
}

}  // namespace refrig
