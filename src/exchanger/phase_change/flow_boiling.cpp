/*
 * Works out how well refrigerant evaporates inside tubes and how far its saturation temperature
 * falls on the way. The finned and plain variants turn capacity and tube layout into a stream per
 * tube, then apply laws in the liquid Reynolds number and a boiling number; the same stream gives
 * the pressure loss. Finned tubes weight the result with the fin efficiency, after a reduction for
 * gliding blends in one of the two variants. Inputs are tested before the stream is computed,
 * because that step divides without testing.
 */
#include "exchanger/phase_change/flow_boiling.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "exchanger/common/formulas.h"
#include "exchanger/convection/film_coefficients.h"
#include "records/medium_codes.h"
#include "refrig/mixtures/constants.h"

namespace exchanger {
namespace {

namespace medium = records::medium;

constexpr double boiling_metres = 102;  // 1 kJ/kg lifts its refrigerant so many metres: 1000 / 9.81

double passes_of(const Apparatus& apparatus) {
  return std::max(1, apparatus.definition.passes);
}

/// Mass flux, Reynolds number of the liquid and quality behind the expansion valve.
struct TubeStream {
  double mass_flux, reynolds, inlet_quality;
};
TubeStream stream_in_tubes(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant) {
  const auto& states = refrigerant.states;
  const auto& tube = apparatus.tube;
  const double mass_flow = double(refrigerant.capacity) / states.refrigerating_effect;
  TubeStream stream;
  stream.mass_flux = mass_flow * passes_of(apparatus) / (double(apparatus.geometry.tube_count) * tube.flow_section);
  stream.reynolds = stream.mass_flux * tube.inner_diameter / states.evaporating_liquid_viscosity;
  // The expansion valve keeps the enthalpy, so the distance to saturated vapour tells the quality:
  // vapour at 400, liquid at 240 and a latent heat of 200 kJ/kg give 1 - 160 / 200 = 0.2. Liquid
  // cold enough makes it negative.
  stream.inlet_quality = 1 - (double(states.evaporating_vapour_enthalpy) - states.liquid_enthalpy) / states.latent_heat;
  return stream;
}

/// Fall of the saturation temperature by friction, turns and acceleration; `boiling` is Pierre's boiling number.
double pierre_temperature_change(const Apparatus& apparatus, const records::CycleValues& states,
                                 const TubeStream& stream, double boiling, double length) {
  const double diameter = apparatus.tube.inner_diameter;
  const double friction = 0.03 * std::pow(boiling / stream.reynolds, 0.25);
  const double turns = passes_of(apparatus) * 4.4 * std::sqrt(std::sqrt(diameter) / length);
  // The term 1 - inlet_quality is acceleration, the part that still has to become vapour. The loss
  // comes out in Pa, so the slope must be in K per Pa.
  const double loss = stream.mass_flux * stream.mass_flux * states.evaporating_vapour_volume *
                      (1 - stream.inlet_quality + turns * (1 + friction * length / diameter));
  return loss * states.saturation_slope;
}

/// Pierre's Nusselt number: all refrigerant evaporates and leaves slightly superheated.
double pierre_nusselt(double reynolds, double boiling) {
  const double x = reynolds * reynolds * boiling;
  // The two laws meet at the limit, with 188.2 on the lower side and 188.4 on the upper; changing
  // the constants of one alone opens a jump.
  return x <= 1e11 ? 0.00115 * std::pow(x, 0.474) : 0.0075 * std::pow(x, 0.4);
}

GlidingFlow gliding_flow(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant, const TubeStream& stream) {
  const auto& states = refrigerant.states;
  const auto& tube = apparatus.tube;
  GlidingFlow flow;
  flow.mass_flow = Real(stream.mass_flux * tube.flow_section);
  flow.quality = Real(stream.inlet_quality);
  // The area ratio brings the flux from the outer to the inner surface: 40 kW on 20 m² with a
  // ratio of 3 are 6 kW/m².
  flow.heat_flux = refrigerant.capacity * tube.area_ratio / apparatus.geometry.transfer_area;
  flow.diameter = tube.inner_diameter;
  flow.section = tube.flow_section;
  flow.glide = std::max(0.0f, states.evaporating_dew - states.evaporating_bubble);
  flow.refrigerating_effect = states.refrigerating_effect;
  flow.latent_heat = states.latent_heat;
  flow.liquid_density = 1 / states.evaporating_liquid_volume;
  flow.liquid_viscosity = states.evaporating_liquid_viscosity;
  flow.vapour = {1 / states.evaporating_vapour_volume, states.suction_heat_capacity, states.suction_viscosity,
                 states.suction_conductivity};
  return flow;
}

/// Tubes with fins inside. `boiling_length` (m) of a pass makes the boiling number.
Real boil_in_finned_tubes(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant, double boiling_length,
                          bool can_be_blend, Real& temperature_change, Status& status) {
  const auto& states = refrigerant.states;
  const auto& tube = apparatus.tube;
  const double free_length = apparatus.geometry.pass_length - 0.1;  // m, without the ends in the tube sheets
  temperature_change = 0;
  status = 1;
  if (!all_positive(states.refrigerating_effect, states.evaporating_liquid_viscosity,
                    states.evaporating_liquid_conductivity, states.latent_heat))
    return 0;
  status = 2;
  // This also covers boiling_length, for which both callers pass free_length or more.
  if (!all_positive(free_length, apparatus.geometry.transfer_area, tube.inner_diameter, tube.flow_section,
                    apparatus.geometry.tube_count))
    return 0;

  TubeStream stream = stream_in_tubes(apparatus, refrigerant);
  const double boiling = boiling_metres * states.refrigerating_effect / (boiling_length * passes_of(apparatus));
  double coefficient =
      pierre_nusselt(stream.reynolds, boiling) * states.evaporating_liquid_conductivity / tube.inner_diameter;
  if (can_be_blend) {
    // A negative quality would be refused as out of range, and at exactly 0 the vapour term of the
    // correction would be 0 / 0. The raised value also enters the pressure loss below.
    stream.inlet_quality = std::max(stream.inlet_quality, 0.001);
    coefficient = correct_boiling_for_glide(Real(coefficient), gliding_flow(apparatus, refrigerant, stream), status);
    if (status != 0) return 0;
  }
  Status fin_status = 0;
  const double efficiency = fin_efficiency(Real(coefficient), inner_fin(tube), fin_status);
  if (fin_status != 0) return 0;
  status = 0;
  temperature_change = Real(pierre_temperature_change(apparatus, states, stream, boiling, free_length));
  return Real(coefficient * inner_surface_efficiency(tube, efficiency));
}

}  // namespace

// Only the length between the tube sheets counts as boiling here: a pass of 2.1 m enters the
// boiling number as 2 m.
Real finned_tube_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                     Real& temperature_change, Status& status) {
  return boil_in_finned_tubes(apparatus, refrigerant, apparatus.geometry.pass_length - 0.1, true, temperature_change,
                              status);
}

// The full pass makes the boiling number, while friction still uses the length less 0.1 m. A blend
// keeps its uncorrected coefficient.
Real inner_finned_tube_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                           Real& temperature_change, Status& status) {
  return boil_in_finned_tubes(apparatus, refrigerant, apparatus.geometry.pass_length, false, temperature_change,
                              status);
}

Real plain_tube_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                    Real& temperature_change, Status& status) {
  const auto& states = refrigerant.states;
  const auto& tube = apparatus.tube;
  const double length = apparatus.geometry.pass_length;
  temperature_change = 0;
  status = 1;
  if (!all_positive(length, tube.inner_diameter, tube.flow_section, apparatus.geometry.tube_count,
                    states.refrigerating_effect, states.evaporating_liquid_viscosity, states.latent_heat))
    return 0;
  status = 0;
  const TubeStream stream = stream_in_tubes(apparatus, refrigerant);
  const double boiling = 1000 * states.refrigerating_effect / length;
  temperature_change = Real(pierre_temperature_change(apparatus, states, stream, boiling, length));
  return Real(0.322 * std::pow(stream.reynolds, 0.8) * std::pow(boiling, -0.016) *
              states.evaporating_liquid_conductivity / tube.inner_diameter);
}

Real circulation_boiling_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                     Real circulation, Real& temperature_change, Status& status) {
  const auto& states = refrigerant.states;
  const double diameter = apparatus.tube.inner_diameter, length = apparatus.geometry.pass_length;
  const double tubes = apparatus.geometry.tube_count, passes = apparatus.definition.passes;
  temperature_change = 0;
  status = 1;
  if (!all_positive(states.refrigerating_effect, tubes, states.evaporating_liquid_viscosity, length, passes, diameter))
    return 0;
  const double rate = std::max(1.0f, circulation);
  const double section = circle_area(diameter);
  const double mass_flux =
      double(refrigerant.capacity) * rate * passes / (states.refrigerating_effect * tubes) / section;
  const double reynolds = mass_flux * diameter / states.evaporating_liquid_viscosity;
  // Surplus liquid spreads the heat over more refrigerant, so the boiling number falls with the
  // rate while the mass flux rises with it.
  const double boiling = boiling_metres * states.refrigerating_effect / (passes * length * rate);
  const Real coefficient = Real(circulation_boiling_factor(refrigerant.medium) * reynolds * std::sqrt(boiling) *
                                states.evaporating_liquid_conductivity / diameter);
  status = boiling > reynolds ? 2 : 0;
  if (status != 0) return coefficient;
  const double friction = 0.003 * std::pow(boiling / reynolds, 0.25);
  const double heads = (friction * length / diameter + 1) * passes / 2 + 1;
  temperature_change =
      Real(heads * mass_flux * mass_flux * states.evaporating_vapour_volume * states.saturation_slope / passes);
  return coefficient;
}

Real circulation_boiling_factor(Int medium) {
  constexpr Real light = 0.000754f, heavy = 0.0009f;  // up to 25 g/mol, above 30 g/mol
  if (medium == medium::r717) return light;
  if (medium == medium::r12 || medium == medium::r13 || medium == medium::r22 || medium == medium::r502) return heavy;
  Real molar_mass = 0;
  Status status = 0;
  refrig::find_molar_mass(medium, molar_mass, status);
  // Blends linearly between the limits: 28 g/mol gives a share of 0.6 and a factor of 0.6 · 0.0009
  // + 0.4 · 0.000754 = 0.00084. A molar mass left at 0 gives the light factor.
  const Real share = std::clamp((molar_mass - 25) / 5, 0.0f, 1.0f);
  return share * heavy + (1 - share) * light;
}

// The enhancement and suppression factors are those of J. C. Chen (1966).
Real correct_boiling_for_glide(Real coefficient, const GlidingFlow& flow, Status& status) {
  const FluidProperties& vapour = flow.vapour;
  status = 1;
  if (!all_positive(coefficient, flow.mass_flow, flow.heat_flux, flow.diameter, flow.section, flow.latent_heat,
                    flow.refrigerating_effect, flow.liquid_density, flow.liquid_viscosity, vapour.density,
                    vapour.heat_capacity, vapour.viscosity, vapour.conductivity))
    return 0;
  if (!(flow.glide >= 0) || !(flow.quality >= 0 && flow.quality <= 1)) return 0;
  status = 0;
  // Pure refrigerants leave here unchanged, but only after the tests above, so they too need
  // complete vapour properties.
  if (flow.glide < 0.1f) return coefficient;

  // Pure vapour would make quality / (1 - quality) infinite; 0.99 keeps a little liquid in the
  // tube.
  const double quality = flow.quality == 1 ? 0.99 : flow.quality;
  const double to_reynolds = flow.diameter / flow.section;
  const double vapour_flow = flow.mass_flow * quality, liquid_flow = flow.mass_flow - vapour_flow;
  const double warming = double(vapour.heat_capacity) * flow.glide / flow.refrigerating_effect;  // share of the heat
  const double glide_factor = 0.35 * std::pow(warming, 0.16) * std::pow(flow.glide, 0.21);
  const double density_ratio = double(flow.liquid_density) / vapour.density;
  const double martinelli = std::pow(quality / (1 - quality), 0.9) * std::sqrt(density_ratio) *
                            std::pow(double(vapour.viscosity) / flow.liquid_viscosity, 0.1);
  // At 0.1 the power law gives 0.9995, so it joins the constant 1 almost without a step.
  const double enhancement = martinelli > 0.1 ? 2.35 * std::pow(martinelli + 0.213, 0.736) : 1;
  const double liquid_reynolds = liquid_flow * to_reynolds / flow.liquid_viscosity;
  // Falls from 1 towards 0 as the flow gets faster: an enhancement of 1 and a liquid Reynolds
  // number of 100000 give 0.36.
  const double suppression = 1 / (1 + 2.53e-6 * std::pow(std::pow(enhancement, 1.25) * liquid_reynolds, 1.17));

  const double c = flow.heat_flux / (226 * flow.latent_heat);
  const double a1 = -1.8166 - 58 * c, a2 = 80 * c - 0.0566, a3 = 91 * c - 3.6503;
  const double d = 1 - 3.99 * suppression * (1 - suppression) * std::pow(1 / density_ratio, 0.052);
  const double angle = std::numbers::pi / 2 * suppression;
  // Weight of nucleate boiling: 0 at a suppression of 0, where both terms of the sum vanish, and 1
  // + a2 at a suppression of 1, unless the cap holds it to 1.
  const double nucleate =
      std::min(1.0, ((1 - (1 - suppression) * a1 + suppression * suppression * a2) * std::sin(angle) +
                     a3 * suppression * std::cos(angle)) /
                        d);
  // Glide slows only the nucleate part: a glide factor of 0.25 and a weight of 0.8 leave 1 - 0.2 ·
  // 0.8 = 0.84 of the coefficient.
  const double boiling = (1 - glide_factor / (glide_factor + 1) * nucleate) * coefficient;
  const double prandtl = prandtl_of(vapour);
  const double vapour_film = 0.023 * vapour.conductivity / flow.diameter *
                             std::pow(vapour_flow * to_reynolds / vapour.viscosity, 0.8) * std::pow(prandtl, 0.4);
  // Boiling and the warming of the vapour act as resistances in series, the second weighted by its
  // share of the heat: 4000 W/(m² K), quality · warming = 0.015 and a vapour film of 150 give 1 /
  // (0.00025 + 0.0001) = 2857.
  return Real(std::min(double(coefficient), 1 / (1 / boiling + quality * warming / vapour_film)));
}

}  // namespace exchanger
