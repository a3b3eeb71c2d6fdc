/*
 * Estimates boiling in tubes through which refrigerant rises by its own circulation. The
 * coefficient of the inner surface follows from reduced pressure and heat flux; the loss of the
 * circuit adds up friction, acceleration, inlet, outlet and the column of mixture. The two public
 * functions share no state and don't call each other. The losses are summed in Pa and become a
 * temperature only in the last step, through the slope of the saturation line.
 */
#include "exchanger/phase_change/reduced_pressure_boiling.h"

#include <cmath>

#include "exchanger/common/formulas.h"

namespace exchanger {
namespace {

/// Integral of the friction multiplier over the quality, from a lower limit that cancels out. `liquid_share` is the
/// friction of the liquid alone beside that of the vapour alone.
double friction_integral(double quality, double liquid_share) {
  // Integrates x³ + (1 - x)^(1/3) (s + 2 (1 - s) x) by parts, with s for the liquid share;
  // 0.6428571 is 0.75 · 2 · 3/7 from the second step. Only the difference of two results has a
  // meaning.
  const double rest = 1 - quality;
  return 0.25 * std::pow(quality, 4) -
         0.75 * std::pow(rest, 4.0 / 3) * (liquid_share + 2 * (1 - liquid_share) * quality) -
         0.6428571 * (1 - liquid_share) * std::pow(rest, 7.0 / 3);
}

}  // namespace

Real reduced_pressure_boiling_coefficient(Real pressure, Real critical_pressure, Real heat_flux) {
  if (!(pressure > 0 && critical_pressure > 0 && heat_flux > 0)) return 0;
  return Real(3.025 * (2.2 * pressure / critical_pressure + 0.14) * std::pow(double(heat_flux), 0.75));
}

Real circulation_temperature_change(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant) {
  const auto& states = refrigerant.states;
  const auto& definition = apparatus.definition;
  const double diameter = apparatus.tube.inner_diameter, length = apparatus.geometry.pass_length;
  const double tubes = apparatus.geometry.tube_count, passes = definition.passes;
  const double outlet_section = circle_area(definition.liquid_nozzle_diameter);
  const double inlet_section = circle_area(definition.tube_inlet_diameter);
  if (!(diameter > 0 && length > 0 && tubes > 0 && passes > 0 && outlet_section > 0 && inlet_section > 0 &&
        states.refrigerating_effect > 0 && states.evaporating_liquid_volume > 0 && states.suction_volume > 0 &&
        states.suction_viscosity > 0 && states.evaporating_liquid_viscosity > 0))
    return 0;

  const double liquid = 1.0 / states.evaporating_liquid_volume, gas = 1.0 / states.suction_volume;  // kg/m³
  const double liquid_viscosity = states.evaporating_liquid_viscosity, gas_viscosity = states.suction_viscosity;
  const double evaporated = double(refrigerant.capacity) / states.refrigerating_effect;  // kg/s
  // With 1.2 times the evaporated flow in circulation, 1 / 1.2 = 0.833 of it leaves as vapour.
  const double quality = 1 / natural_circulation;                                        // at the outlet
  // Each pass has tubes / passes tubes side by side: 40 tubes in 4 passes share the flow among 10.
  const double mass_flux = passes * evaporated * natural_circulation / (tubes * circle_area(diameter));

  // The liquid alone is laminar in narrow tubes.
  const double liquid_share = mass_flux * diameter >= 0.9
                                  ? gas / liquid * std::pow(liquid_viscosity / gas_viscosity, 0.25)
                                  : 202.2756 * liquid_viscosity * std::pow(gas_viscosity, -0.25) * gas / liquid *
                                        std::pow(mass_flux * diameter, -0.75);
  const double per_metre = evaporated * passes / (tubes * length);  // kg/(s m)
  // The division by quality^2.75 does two things: 1.75 turns the vapour flow into the whole flow,
  // and the remaining 1 makes the integral a mean over the quality.
  const double friction = 0.2414 * (friction_integral(quality, liquid_share) - friction_integral(0, liquid_share)) /
                          std::pow(quality, 2.75) * std::pow(per_metre, 1.75) * std::pow(gas_viscosity, 0.25) / gas *
                          std::pow(diameter, -4.75) * std::pow(length, 2.75);
  const double acceleration = mass_flux * mass_flux * ((1 - quality) / liquid + quality / gas - 1 / liquid);

  const double inlet_velocity = evaporated * natural_circulation / liquid / inlet_section;
  const double inlet = liquid * inlet_velocity * inlet_velocity / 2;
  const double liquid_flux = (1 - quality) * evaporated / outlet_section;
  const double gas_flux = quality * evaporated / outlet_section;
  const double liquid_head = 0.75 * liquid_flux * liquid_flux / liquid, gas_head = 0.75 * gas_flux * gas_flux / gas;
  // Equals (√liquid_head + √gas_head)²: heads of 100 and 400 Pa make 900 Pa, not 500.
  const double outlet = liquid_head + gas_head + 2 * std::sqrt(liquid_head * gas_head);
  const double column = (0.3 * liquid + 0.7 * gas) * gravity * definition.tube_length;
  return Real((friction + acceleration + inlet + outlet + column) * states.saturation_slope);
}

}  // namespace exchanger
