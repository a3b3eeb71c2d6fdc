/*
 * Finds heat transfer, friction factors and heads for a fluid inside tubes. `tube_coefficient`
 * checks its input, gathers the dimensionless numbers and takes either the law for enhanced tubes
 * or a turbulent value that `join_regimes` blends with laminar flow; measured tube types supply
 * that turbulent value themselves. `inner_finned_tube_coefficient` is a separate way with its own
 * bands of Reynolds numbers. Some laws leave a friction factor in `film`, others rely on
 * `tube_friction_factor`. `tube_head` expects that factor as input, so it has to be found first.
 */
#include "exchanger/convection/tube_flow.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/arithmetic.h"
#include "base/temperature.h"
#include "exchanger/common/formulas.h"
#include "exchanger/convection/film_coefficients.h"

namespace exchanger {
namespace {

using base::zero_celsius;

// Above this value `join_regimes` returns the turbulent value alone, without any effect of
// buoyancy or inclination.
constexpr double fully_turbulent = 30000;  // Reynolds number
// Lower bound of the laminar laws, reached in long tubes with slow flow.
constexpr double laminar_nusselt = 3.66;

/// The dimensionless numbers of a flow in tubes.
struct FlowNumbers {
  double reynolds, prandtl, grashof, graetz;
  double diameter_to_length;
  double sieder_tate;  // what the viscosity at the wall does to a laminar flow
  double wall_effect;  // what the wall does to a turbulent one

  // The Grashof number is built on the diameter; this brings in the length that the laws for
  // upright tubes need.
  double rayleigh_by_length() const { return grashof * prandtl * diameter_to_length; }
};

// The ratio is viscosity in the fluid over viscosity at the wall. A cooled liquid that is twice as
// viscous at the wall gets 0.5^0.25 = 0.84, a heated one half as viscous there 2^0.11 = 1.08.
double wall_effect(const TubeFlow& flow, double viscosity_ratio) {
  switch (flow.mode) {
    case TubeFlowMode::cooled_liquid:
      return std::pow(viscosity_ratio, 0.25);
    case TubeFlowMode::heated_liquid:
      return std::pow(viscosity_ratio, 0.11);
    case TubeFlowMode::cooled_gas:
      return 1;
    case TubeFlowMode::heated_gas:
      // The ratio needs absolute temperatures: a gas at 20 °C along a wall at 100 °C gets (293 /
      // 373)^0.47 = 0.89.
      return std::pow((flow.temperature + zero_celsius) / (flow.wall_temperature + zero_celsius), 0.47);
  }
  return 1;
}

FlowNumbers numbers_of(const TubeFlow& flow, double diameter) {
  const FluidProperties& fluid = flow.fluid;
  // A second length is optional. Where given, the geometric mean counts: 2 and 8 m act as 4 m.
  const double second = flow.second_length > 0 ? flow.second_length : flow.length;
  const double length = std::sqrt(flow.length * second);
  const double velocity = double(flow.volume_flow) / flow.section;
  const double viscosity_ratio = double(fluid.viscosity) / flow.wall.viscosity;
  // Stands for expansion coefficient times temperature difference in the Grashof number. Equal
  // densities at wall and in the fluid make that number exactly 0, which `tube_coefficient` tests
  // for.
  const double density_change = std::abs(double(fluid.density) / flow.wall.density - 1);
  FlowNumbers n;
  n.reynolds = fluid.density * velocity * diameter / fluid.viscosity;
  n.prandtl = prandtl_of(fluid);
  n.grashof = gravity * density_change * std::pow(diameter, 3) * square(double(fluid.density) / fluid.viscosity);
  n.diameter_to_length = diameter / length;
  n.graetz = std::numbers::pi / 4 * n.reynolds * n.prandtl * n.diameter_to_length;
  n.sieder_tate = std::pow(viscosity_ratio, 0.14);
  n.wall_effect = wall_effect(flow, viscosity_ratio);
  return n;
}

double laminar_value(const FlowNumbers& n, double driving) {
  // Opposing buoyancy can make `driving` negative, hence the absolute value. A driving value of
  // 1000 gives 1.5 · 10 = 15 before the wall effect, while 10 gives only 3.2 and ends at the lower
  // bound.
  return std::max(laminar_nusselt, 1.5 * std::cbrt(std::abs(driving)) * n.sieder_tate);
}

/// Laminar flow in an upright tube, where the heat taken up changes the buoyancy. 0 when no value settles.
double upright_laminar_value(const FlowNumbers& n, Buoyancy buoyancy) {
  // Anything other than `helps` counts as buoyancy against the flow.
  const double sign = buoyancy == Buoyancy::helps ? 1 : -1;
  const double lift = 0.0722 * std::pow(n.rayleigh_by_length(), 0.75);
  // The Nusselt number sets the heat taken up, that sets the share of the lift, and the share
  // changes the Nusselt number, so the loop repeats until they agree. With `last` at 0 the first
  // pass can't end it.
  double share = 0.385, last = 0;
  for (int pass = 0; pass < 50; ++pass) {
    const double nusselt = laminar_value(n, n.graetz + sign * share * lift);
    if (std::abs(nusselt - last) < 0.001 * nusselt) return nusselt;
    last = nusselt;
    // The limit keeps the value finite in very slow flow; the share is practically 0 long before
    // it.
    const double taken_up = std::min(200.0, std::numbers::pi * nusselt / n.graetz);
    // The two branches nearly meet at 2, with 0.385 and 0.389, so crossing the border does not
    // upset the iteration.
    share = taken_up < 2 ? 0.998 * std::exp(-0.4765 * taken_up) : 0.812 * std::exp(-0.3681 * taken_up);
  }
  return 0;
}

/// How much buoyancy raises or lowers the turbulent value in upright tubes.
double mixed_convection_factor(const FlowNumbers& n, Buoyancy buoyancy) {
  const double rayleigh = n.rayleigh_by_length();
  if (buoyancy == Buoyancy::helps) {
    const double strength = rayleigh / square(n.reynolds);
    // Helping buoyancy first weakens turbulent heat transfer. The branches meet at 0.0016 with a
    // factor of about 0.46, and only above a strength of about 0.016 does the factor exceed 1.
    return strength < 0.0016 ? 1 / (1 + 720 * strength) : 3.97 * std::cbrt(strength);
  }
  const double strength = rayleigh / n.reynolds;
  // The exponential makes a dip around 8, where the factor is 1.077 - 0.15 = 0.93; without
  // buoyancy it is 1.
  return std::cbrt(1 + 0.031 * strength) - 0.15 * std::exp(-2 * square(strength - 8));
}

/// Joins laminar and turbulent flow without a jump: fifth powers of both, the turbulent one fading in.
double blend(double laminar, double turbulent, double fading_in) {
  // The inner sum follows the smaller of `turbulent` and `fading_in`, the outer one the larger of
  // that and `laminar`. Values of 4, 40 and 4 give 3.98 inside and 4.58 in all.
  return std::pow(std::pow(laminar, 5) + std::pow(1 / square(turbulent) + 1 / square(fading_in), -2.5), 0.2);
}

/// Nusselt number of all flow regimes; 0 when the laminar value does not settle.
double join_regimes(const TubeFlow& flow, const FlowNumbers& n, double turbulent) {
  if (n.reynolds > fully_turbulent) return turbulent;
  const double upright = upright_laminar_value(n, flow.buoyancy);
  if (upright == 0) return 0;
  // Helping buoyancy delays the transition: a Grashof number of a million moves its start from
  // 1300 to about 1430.
  const double later = flow.buoyancy == Buoyancy::helps ? 1 + 0.000025 * std::pow(n.grashof, 0.6) : 1;
  // Equals the laminar value at the start and grows by a factor of e every 1400, so it soon
  // exceeds the turbulent value and no longer limits it.
  const double upright_start = upright * std::exp((n.reynolds - 1300 * later) / 1400);
  // In a level tube buoyancy stirs the flow whichever way the heat goes, so it is added without a
  // sign.
  const double level = laminar_value(n, n.graetz + 0.0083 * std::pow(n.grashof * n.prandtl, 0.75));
  const double level_start = level * std::exp((n.reynolds - 1300) / 1400);
  // Tubes at a slant are weighted by angle: 30° counts one third as upright and two thirds as
  // level.
  const double steepness = flow.inclination / 90;
  return steepness * blend(upright, turbulent * mixed_convection_factor(n, flow.buoyancy), upright_start) +
         (1 - steepness) * blend(level, turbulent, level_start);
}

/// Tube types 8 and 9. The status warns of the range.
double enhanced_nusselt(Int tube_type, const FlowNumbers& n, Status& status) {
  const double pr = n.prandtl, re = n.reynolds;
  const double factor = tube_type == inner_kind::enhanced_ribbed ? 0.04639094 / 1.465901 : 0.03938548 / 1.018239;
  const double laminar =
      std::max(laminar_nusselt, std::pow(49 + 4.1733 * re * pr * n.diameter_to_length, 0.3333)) * n.sieder_tate;
  const double turbulent =
      factor * std::pow(re, 0.78) * std::pow(pr, 0.542) * (1 + std::pow(n.diameter_to_length, 0.6667)) * n.wall_effect;
  // Reynolds number at which the flow counts as fully turbulent, about 9860 at a Prandtl number of
  // 5. The lower bound of 4000 keeps the divisor below positive.
  const double turbulent_from = std::max(4000.0, 10375 + pr * (-103.6 + pr * (0.15785 + pr * 0.001871)));
  // Both statuses are warnings and the value is still returned. A viscous fluid is reported as
  // such even when it also lies between the regimes.
  if (pr > 80) {
    status = tube_status::viscous;
  } else if (re > 2320 && re < 10000) {
    status = tube_status::between_regimes;
  }
  // Weight of the turbulent value: a Prandtl number of 5 and a Reynolds number of 6000 give 3680 /
  // 7541 = 0.49.
  const double z = std::clamp((re - 2320) / (turbulent_from - 2320), 0.0, 1.0);
  return (1 - z) * laminar + z * turbulent;
}

using TubeNusselt = Real (*)(const records::TubeRecord&, Real, Real, const FluidProperties&, TubeFilm&, Status&);

/// The tube types that were measured as a whole.
TubeNusselt measured_nusselt(Int tube_type) {
  // A null pointer sends the caller to the general law for turbulent flow.
  switch (tube_type) {
    case inner_kind::rough:
      return rough_tube_nusselt;
    case inner_kind::first_measured:
      return first_enhanced_tube_nusselt;
    case inner_kind::second_measured:
      return second_enhanced_tube_nusselt;
    default:
      return nullptr;
  }
}

constexpr Status outside_measurements = 2;  // of a tube type with a measured law

double turbulent_nusselt(const records::TubeRecord& tube, const TubeFlow& flow, const FlowNumbers& n, TubeFilm& film,
                         Status& status) {
  if (const auto measured = measured_nusselt(tube.tube_type)) {
    const double nusselt = measured(tube, flow.section, flow.volume_flow, flow.fluid, film, status);
    // Translates the status of the measured law into that of `tube_coefficient`, where the same
    // numbers have other meanings. Anything but 0 makes the caller return 0.
    if (status != 0)
      status = tube.tube_type == inner_kind::rough ? 7 : status == outside_measurements ? tube_status::not_measured : 2;
    return nusselt;
  }
  const double re = std::log(n.reynolds), pr = std::log(n.prandtl);
  // A power law written in logarithms, with an exponent of Prandtl that falls as Prandtl grows. At
  // 50000 and a Prandtl number of 1 it gives exp(4.806) = 122. Both numbers must be above 0, which
  // the checks in `tube_coefficient` ensure.
  return n.wall_effect * std::exp(-3.796 + 0.795 * re + 0.495 * pr - 0.0225 * pr * pr);
}

/// What all coefficients of a whole tube begin with.
struct MassFlow {
  double velocity, reynolds, prandtl;  // kg/(m² s)
};
bool find_mass_flow(const records::TubeRecord& tube, Real section, Real volume_flow, const FluidProperties& fluid,
                    MassFlow& flow) {
  if (!(section > 0) || !(fluid.viscosity > 0) || !(fluid.conductivity > 0)) return false;
  flow.velocity = double(volume_flow) * fluid.density / section;
  flow.reynolds = flow.velocity * tube.inner_diameter / fluid.viscosity;
  flow.prandtl = prandtl_of(fluid);
  // A resting fluid fails here, so the laws can divide by the Reynolds number and raise it to
  // negative powers.
  return flow.reynolds > 0;
}

/// The enhanced tubes were measured on their outer surface: this turns the value to the inner one.
double to_inner_surface(const records::TubeRecord& tube, double nusselt) {
  // The diameters change the reference length and the area ratio the surface. A value of 100 with
  // diameters of 16 and 20 mm and a ratio of 1.5 becomes 120.
  return nusselt * tube.inner_diameter / tube.outer_diameter * tube.area_ratio;
}

}  // namespace

Real tube_coefficient(const records::TubeRecord& tube, const TubeFlow& flow, TubeFilm& film, Status& status) {
  film = {};
  const FluidProperties& fluid = flow.fluid;
  status = 1;
  if (!all_positive(fluid.density, fluid.heat_capacity, fluid.conductivity, fluid.viscosity, flow.wall.density,
                    flow.wall.viscosity))
    return 0;
  status = 2;
  const double difference = std::abs(flow.temperature - flow.wall_temperature);
  if (flow.mode < TubeFlowMode::cooled_liquid || flow.mode > TubeFlowMode::heated_gas) return 0;
  // Fluid and wall at the same temperature are rejected as well, since the difference must be
  // above 0.
  if (!all_positive(flow.volume_flow, flow.section, difference, flow.length, tube.inner_diameter)) return 0;
  if (!(flow.inclination >= 0 && flow.inclination <= 90)) return 0;

  status = 0;
  const FlowNumbers numbers = numbers_of(flow, tube.inner_diameter);
  double nusselt;
  if (tube.tube_type == inner_kind::enhanced_ribbed || tube.tube_type == inner_kind::enhanced) {
    // A status from here is a warning, so the calculation goes on; in the other branch any status
    // ends it with 0.
    nusselt = enhanced_nusselt(tube.tube_type, numbers, status);
  } else {
    const double turbulent = turbulent_nusselt(tube, flow, numbers, film, status);
    if (status != 0) return 0;
    // Slow flow needs a density difference to tell how buoyancy acts, so equal densities count as
    // a missing property.
    if (numbers.reynolds < 2200 && numbers.grashof == 0) status = 1;
    nusselt = status == 0 ? join_regimes(flow, numbers, turbulent) : 0;
    if (nusselt == 0 && status == 0) status = 3;
    if (status != 0) return 0;
    if (tube.tube_type == inner_kind::ribbed)
      nusselt *= 1.03 + 1.8 * square(2 * tube.rib_height / tube.inner_diameter) * std::pow(numbers.reynolds, 0.63);
  }

  film.reynolds = Real(numbers.reynolds);
  film.nusselt = Real(nusselt);
  const double coefficient = nusselt * fluid.conductivity / tube.inner_diameter;
  if (tube.tube_type != inner_kind::finned) return Real(coefficient);
  Status fin_status;
  film.fin_efficiency = fin_efficiency(Real(coefficient), inner_fin(tube), fin_status);
  if (fin_status != 0) {
    status = 4;
    return 0;
  }
  // The fin efficiency depends on the unreduced coefficient, so it is applied last. `film.nusselt`
  // stays without it.
  return Real(coefficient * inner_surface_efficiency(tube, film.fin_efficiency));
}

Real inner_finned_tube_coefficient(const records::TubeRecord& tube, Real velocity, const FluidProperties& fluid,
                                   TubeFilm& film, Status& status) {
  // Colburn factor j = factor · Re^-exponent up to this Reynolds number.
  constexpr struct {
    double up_to, factor, exponent;
  } bands[] = {
      {100, 0.4251, 0.5237},   {1000, 0.2991, 0.4532},  {5000, 0.1996, 0.3924},
      {10000, 0.0585, 0.2461}, {20000, 0.0276, 0.1649},
  };
  film = {};
  status = 1;
  const double diameter = tube.inner_diameter;
  if (!(velocity > 0 && diameter > 0 && fluid.density > 0 && fluid.viscosity > 0 && fluid.conductivity > 0 &&
        fluid.heat_capacity > 0))
    return 0;
  const double reynolds = velocity * diameter * fluid.density / fluid.viscosity;
  const double prandtl = prandtl_of(fluid);
  film.reynolds = Real(reynolds);
  status = 2;
  // The bands ascend and include their upper limit, so the first match is the right one: 1000
  // belongs to the second band. Above 20000 there is none, and only the Reynolds number is
  // reported.
  const auto band = std::ranges::find_if(bands, [=](const auto& b) { return reynolds <= b.up_to; });
  if (band == std::end(bands)) return 0;

  // The Nusselt number is j · Re · Pr^(1/3), so the band's exponent is taken from 1. At 1000 this
  // gives 13.1 times the cube root of the Prandtl number.
  const double nusselt = band->factor * std::pow(reynolds, 1 - band->exponent) * std::cbrt(prandtl);
  film.nusselt = Real(nusselt);
  const double coefficient = nusselt * fluid.conductivity / diameter;
  film.fin_efficiency = fin_efficiency(Real(coefficient), inner_fin(tube), status);
  if (status != 0) {
    status = 3;
    return 0;
  }
  // The coefficient is still returned for so slow a flow, but the friction factor stays 0 and the
  // status says so.
  if (reynolds < 3) {
    status = finned_tube_status::too_slow;
  } else {
    film.friction_factor = Real(52.7 * std::pow(reynolds, -0.95304));
  }
  return Real(coefficient * inner_surface_efficiency(tube, film.fin_efficiency));
}

Real rough_tube_nusselt(const records::TubeRecord& tube, Real section, Real volume_flow, const FluidProperties& fluid,
                        TubeFilm& film, Status& status) {
  status = 1;
  MassFlow flow;
  if (!find_mass_flow(tube, section, volume_flow, fluid, flow)) return 0;
  const double depth = std::pow(7 / flow.reynolds, 0.65) - 0.0004;
  // The logarithm below must be negative for `shear` to be positive. This limits the law to
  // Reynolds numbers from about 7 to about 1.18 million.
  if (!(depth > 0 && depth < 1)) return 0;
  const double shear = -1 / (2.46 * std::log(depth));
  film.reynolds = Real(flow.reynolds);
  // At a Reynolds number of 100000 the depth is 0.0016, `shear` 0.063 and the factor 0.032.
  film.friction_factor = Real(8 * shear * shear);
  status = 0;
  const double resistance = 3.46 + 4.68 * std::pow(flow.reynolds * shear, 0.136) * std::sqrt(flow.prandtl);
  return Real(flow.reynolds * flow.prandtl * shear / resistance);
}

Real first_enhanced_tube_nusselt(const records::TubeRecord& tube, Real section, Real volume_flow,
                                 const FluidProperties& fluid, TubeFilm& film, Status& status) {
  constexpr double friction[] = {0.0975212062,   -2.65569828e-05, 6.54884417e-09, -7.54926059e-13,
                                 4.91271049e-17, -1.97726189e-21, 5.11427026e-26, -8.52761076e-31,
                                 8.8662967e-36,  -5.23069133e-41, 1.33744639e-46};
  status = 1;
  MassFlow flow;
  if (!(tube.outer_diameter > 0) || !find_mass_flow(tube, section, volume_flow, fluid, flow)) return 0;
  const double re = flow.reynolds, pr = flow.prandtl;
  film.reynolds = Real(re);
  film.friction_factor = Real(re < 2600 ? 108 / re : base::polynomial(friction, re));
  status = 0;
  // The lower limit rises with the Prandtl number, to about 7700 at 7. Slower flow falls through
  // to the next law.
  if (pr < 25 && re >= 5198.7 * std::pow(pr, 0.2019))
    return Real(to_inner_surface(tube, 0.027 * std::pow(re, 0.85) * std::pow(pr, 0.59)));
  // This law falls off above its range and ends at 0.
  constexpr double end_of_range = 18400;
  // The upper limit keeps the factor in brackets positive. Fluids with a Prandtl number from 25 to
  // 300 are covered only above a Reynolds number of 1000.
  if (re < end_of_range && (pr < 25 || (pr < 300 && re > 1000)))
    return Real(
        to_inner_surface(tube, 3.7814e-8 * std::pow(re, 2.4545) * (1 - re / end_of_range) * std::pow(pr, 0.4291)));
  status = outside_measurements;
  return 0;
}

Real second_enhanced_tube_nusselt(const records::TubeRecord& tube, Real section, Real volume_flow,
                                  const FluidProperties& fluid, TubeFilm& film, Status& status) {
  status = 1;
  MassFlow flow;
  if (!(tube.outer_diameter > 0) || !find_mass_flow(tube, section, volume_flow, fluid, flow)) return 0;
  film.reynolds = Real(flow.reynolds);
  // Set before the test, so slow flow returns with this status and a Reynolds number but no new
  // friction factor.
  status = outside_measurements;
  if (flow.reynolds <= 2000) return 0;
  film.friction_factor = Real(1.317372 * std::pow(flow.reynolds, -0.311776));
  status = 0;
  return Real(to_inner_surface(tube, 0.0424 * std::pow(flow.reynolds, 0.81) * std::pow(flow.prandtl, 0.45)));
}

Real tube_friction_factor(Real reynolds, Real diameter, Int roughness_class, Real rib_height, Int tube_type,
                          Status& status) {
  constexpr double roughness[] = {0.00005, 0.0000015, 0.0000015, 0.00005, 0.00005, 0.00025};  // m
  status = 1;
  if (!(reynolds > 0) || !(diameter > 0)) return 0;
  const double re = reynolds, d = diameter;
  if (tube_type != inner_kind::enhanced_ribbed) {
    status = 0;
    if (re <= 2000) return Real(64 / re);
    // A roughness class outside the table takes the nearest entry instead of reading past its end.
    const double relative = roughness[std::clamp(roughness_class, 0, 5)] / (3.7 * d);
    const double turbulent = 1 / square(1.8 * std::log10(std::pow(relative, 1.11) + 7.1 / re));
    // Between 2000 and 4000 the factor runs straight from 0.032, which is 64 / 2000, to the
    // turbulent value. At 3000 a turbulent 0.04 gives 0.036.
    return Real(re >= 4000 ? turbulent : (turbulent - 0.032) * (re / 2000 - 1) + 0.032);
  }

  const double free_diameter = d - 2.0 * rib_height;  // between the ribs
  if (!(rib_height > 0) || !(free_diameter > 0)) return 0;
  status = 0;
  // At the same volume flow the Reynolds number grows as the diameter shrinks: 10000 in a tube of
  // 0.02 m is 10526 between ribs of 0.0005 m.
  const double r = re * d / free_diameter;
  const double u = 0.3164 / std::pow(r, 0.25);
  const double smooth = 0.00164 + u * (0.1833 + u * (12.4387 + u * (596.1483 + u * 21750.44)));
  const double ribs = (0.1862 + 0.0252 * std::log(r)) * 0.57699645 * rib_height / free_diameter;
  const double turbulent = (smooth + ribs) * std::pow(free_diameter / 0.014, 0.1);
  if (r < 2320) return Real(64 / r);
  if (r > 10000) return Real(turbulent);
  const double turbulent_from = r * (19.312 + r * (-0.0043385 + r * (4.2761e-7 - r * 1.5096e-11))) - 22574;
  // The weight is 0 at 2320, where the laminar law takes over. At 5000 the turbulent limit is
  // about 9540 and the weight 0.37.
  const double z = (r - 2320) / (turbulent_from - 2320);
  return Real((1 - z) * 64 / r + z * turbulent);
}

Real tube_head(const records::TubeRecord& tube, Real friction_factor, Real pass_length, Int passes, Real velocity,
               Real reynolds, Status& status) {
  status = 1;
  const double diameter = tube.inner_diameter;
  if (!(diameter > 0) || !(velocity > 0)) return 0;
  const bool ribbed = tube.tube_type == inner_kind::ribbed || tube.tube_type == inner_kind::enhanced_ribbed;
  if (ribbed && !(tube.rib_height > 0)) return 0;
  status = 0;
  const double turns =
      tube.tube_type == inner_kind::smooth_turns ? 1 : 2;  // entrance, exit and turn of a pass, in velocity heads
  // Two passes of 5 m in a tube of 0.02 m with a factor of 0.02 at 1 m/s lose 2 · (5 + 2) = 14
  // velocity heads, about 0.71 m.
  const double head = passes * (friction_factor * pass_length / diameter + turns) * square(velocity) / (2 * gravity);
  if (!ribbed) return Real(head);
  const double rib = tube.rib_height / diameter;
  // Ribs of 0.0005 m in 0.02 m narrow the diameter to 0.95 of its size, so the head is divided by
  // 0.9025.
  if (tube.tube_type == inner_kind::enhanced_ribbed) return Real(head / square(1 - 2 * rib));
  double growth;
  if (reynolds < 2000) {
    growth = 0.2062;
  } else if (reynolds <= 2300) {
    // Joins the neighbouring branches: 0.2 · 1.0312 = 0.2062 at 2000 and 0.378 · 1.0312 = 0.39 at
    // 2300.
    growth = ((reynolds - 2000) / 300 * 0.178 + 0.2) * 1.0312;
  } else {
    growth = ((reynolds - 2300) * 5.0175e-06 * std::pow(rib, 0.112509) + 0.378) * 1.0312;
  }
  return Real(head * (1 + growth * std::pow(rib, 0.00613497)));
}

}  // namespace exchanger
