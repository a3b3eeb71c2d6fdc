/*
 * Works out heat transfer and pressure loss of a refrigerant that boils dry inside tubes, in two
 * ways that don't depend on each other. The tabulated functions scale fits over the mass flux by
 * factors from a table of refrigerants. expansion_coefficient steps along the tube from the inlet
 * quality to nearly dry vapour, and expansion_temperature_change adds the losses of turns,
 * acceleration and friction, which small functions on ExpansionPath supply in Pa. Losses become a
 * fall of the saturation temperature through the slope of the saturation line.
 */
#include "exchanger/phase_change/expansion_in_tubes.h"

#include <algorithm>
#include <cmath>

#include "exchanger/common/formulas.h"
#include "records/medium_codes.h"

namespace exchanger {
namespace {

namespace medium = records::medium;

/// How a refrigerant does in these evaporators beside R134a; 0 = not measured.
struct MeasuredRefrigerant {
  Int code, twin;  // medium codes
  double transfer, loss;
};
// clang-format off
constexpr MeasuredRefrigerant measured[] = {
    // code twin  transfer  loss
    { 2,    2,    0.869,    0.7},
    { 6,    6,    1.02,     0.68},
    {14,   14,    1.0,      1.0},
    {16,   66,    0.7,      0.8},
    {11,   11,    1.07,     0.45},
    {18,   63,    1.4,      0.65},
    {15,   61,    1.07,     0.7},
    {17,   62,    1.1,      0.7},
    {31,   31,    1.0,      0},
    {19,   68,    1.0,      0},
    {35,   72,    1.0,      0},
};
// clang-format on

const MeasuredRefrigerant* find_measured(Int medium) {
  // A row fits by either of its codes: 66 leads to the row of 16. Without a row the callers report
  // status 1.
  const Int code = medium::own_code(medium);  // the same refrigerant as secondary medium
  const auto* found =
      std::ranges::find_if(measured, [code](const auto& row) { return row.code == code || row.twin == code; });
  return found == std::end(measured) ? nullptr : found;
}

/// The colder, the more of the tube stays dry.
double wetting(double celsius) {
  // The tests must run from cold to warm. The straight pieces nearly meet where they change: at
  // −14 °C both neighbours give 0.506.
  if (celsius <= -40) return 0.35;
  if (celsius <= -24) return 0.0033 * celsius + 0.48;
  if (celsius <= -14) return 0.0104 * celsius + 0.6516;
  if (celsius <= 2) return 0.0223 * celsius + 0.8182;
  return 0.862;
}

bool is_quality(double quality) {
  return quality >= 0 && quality <= 1;
}

double pass_section(const ExpansionPath& path, Real tubes) {
  return tubes * path.section;
}

}  // namespace

Real tabulated_expansion_coefficient(Int medium, Real mass_flux, Real saturation_temperature, Status& status) {
  const auto* refrigerant = find_measured(medium);
  status = refrigerant == nullptr ? 1 : 0;
  if (status != 0) return 0;
  const double g = mass_flux;
  // A warning: the fit is still evaluated outside its range.
  if (!(g >= 60 && g <= 300)) status = 3;
  const double celsius = saturation_temperature < -100 ? 0 : saturation_temperature;
  // For a transfer of 1, 200 kg/(m² s) and 2 °C: 8795 · 1.0117 · 0.3655 · 0.8628 ≈ 2806.
  const double coefficient = refrigerant->transfer * (2193.37 + g * (66.748 - g * 0.1687)) * (1 + 0.0058375 * celsius) *
                             0.5226 / 1.021 * 0.714 * wetting(celsius);
  // The fit peaks near 198 kg/(m² s) and falls below 0 from about 426 on; the floor of 1 keeps the
  // coefficient positive.
  return coefficient > 0 ? Real(coefficient) : 1.0f;
}

Real tabulated_expansion_temperature_change(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                                            Real mass_flow, Real mass_flux, Status& status) {
  const auto* row = find_measured(refrigerant.medium);
  // A loss of 0 in the table means not measured, so a refrigerant can have a coefficient and yet
  // no loss.
  status = row == nullptr || row->loss == 0 ? 1 : 0;
  if (status != 0) return 0;
  const auto& definition = apparatus.definition;
  const double g = mass_flux;
  const double nozzles = expansion_nozzle_loss(mass_flow, 1.0 / refrigerant.states.evaporating_vapour_volume,
                                               definition.liquid_nozzle_diameter,
                                               double(apparatus.geometry.tube_count) * apparatus.tube.flow_section);
  // With a loss factor of 1, 200 kg/(m² s) and two passes of 3 m: 6.087 / 1.457 · 6 / 100 = 0.25
  // bar.
  const double tubes = row->loss * (g * (0.00010701 * g + 0.01268) - 0.729) / 1.457 * definition.passes *
                       definition.tube_length / 100;                                         // bar
  const double distributor = (g * (0.003564385 * g + 0.14355347) - 3.2918484) * 0.1 / 1000;  // bar
  // Below the measured mass fluxes the fits fall under 0.
  return Real(std::max(0.0, nozzles + 1e5 * (tubes + distributor)) * refrigerant.states.saturation_slope);
}

double expansion_nozzle_loss(double mass_flow, double density, double nozzle_diameter, double tube_area) {
  const double area = circle_area(nozzle_diameter);
  if (!(area > 0 && density > 0 && tube_area > 0)) return 0;
  const double velocity = mass_flow / (area * density);
  const double widening = area / tube_area;
  // The factors apply to ρ w² of the nozzle, without the half of a velocity head. A nozzle with
  // half the area of the tubes gives 0.5 + 0.45 · 0.25 = 0.61.
  return density * velocity * velocity * (0.3 + 0.2 + 0.45 * widening * widening);
}

Real expansion_coefficient(const Apparatus& apparatus, const BoilingRefrigerant& refrigerant,
                           const ExpansionSurroundings& around, Real inlet_quality, Real mass_flux) {
  constexpr int steps = 20;
  const auto& states = refrigerant.states;
  const auto& tube = apparatus.tube;
  const double diameter = tube.inner_diameter, conductivity = states.evaporating_liquid_conductivity;
  const double heat = 1000.0 * mass_flux * tube.flow_section * states.refrigerating_effect;  // W, of one tube
  const double volume_ratio = double(states.evaporating_liquid_volume) / states.evaporating_vapour_volume;
  const double viscosity_ratio = double(states.evaporating_liquid_viscosity) / states.suction_viscosity;
  const double refrigerant_factor = refrigerant.medium == medium::r717 ? 1.3 : 1.0;

  double coefficient = 0;  // of the step before; at the start the film takes the whole temperature difference
  double weighted = 0, weights = 0;
  for (int i = 1; i <= steps; ++i) {
    // The added 0.1 ends the last step at 20 / 20.1 = 0.995, because 1 − quality is a divisor
    // below.
    const double share = i / (steps + 0.1);  // of the way to dry vapour
    const double quality = inlet_quality + (1 - inlet_quality) * share;
    // The refrigerant starts warmer by its loss in the pass before and comes down to the
    // saturation temperature at the end.
    const double boiling = refrigerant.saturation_temperature + (1 - share) * around.last_temperature_change;
    // Counterflow: the refrigerant's inlet faces the outlet of the secondary medium.
    const double secondary = around.outlet_temperature + share * (around.inlet_temperature - around.outlet_temperature);
    // Shares the whole difference between the film and the rest by means of the coefficient one
    // step back, so the steps must run in order. With 8 K, an area ratio of 1.2 and a rest of
    // 0.0002, the first step gets 8 / 1.2 = 6.7 K, and one after a coefficient of 2000 gets 8 /
    // 1.6 = 5 K. The floor keeps the base of the power below positive where the temperatures
    // cross.
    const double difference = std::max(
        1e-7, (secondary - boiling) / (around.rest_resistance * coefficient + tube.area_ratio));  // K, across the film
    const double heating = diameter * difference * conductivity / heat / (1 - quality);
    const double reynolds = reynolds_number(quality * mass_flux, diameter, states.suction_viscosity);
    const double martinelli =
        std::pow((1 - quality) / quality, 0.9) * std::sqrt(volume_ratio) * std::pow(viscosity_ratio, 0.1);
    if (!(heating > 0 && reynolds > 0 && martinelli > 0)) return 0;
    coefficient = 1.148 * refrigerant_factor * conductivity / diameter * std::pow(heating, 0.326) *
                  std::pow(reynolds, 0.965) * std::pow(martinelli, 0.592);
    // Weighted by the difference across the film, so that the mean coefficient times the mean
    // difference gives the mean heat flux.
    weighted += coefficient * difference;
    weights += difference;
  }
  return Real(weighted / weights);
}

Real expansion_temperature_change(const ExpansionPath& path, double mass_flux, double reynolds, double slope,
                                  double& outlet_velocity) {
  // Set first, so that the early return leaves a defined value too.
  outlet_velocity = 0;
  const auto passes = Int(path.pass_tubes.size());
  if (passes < 1 || !(path.vapour_density > 0)) return 0;
  const double outlet_section = pass_section(path, path.pass_tubes.back());
  if (outlet_section > 0) outlet_velocity = path.mass_flow / path.vapour_density / outlet_section;

  double turns = 0;
  // Turns lie between passes, so a single pass has none.
  for (Int pass = 1; pass < passes; ++pass) {
    // Whole-number division keeps the ends on tenths: 4 passes end at 0.3, 0.6 and 0.9, and 2
    // passes at 0.6. With 12 passes the last turn would lie at 1.1, hence the limit of 1 on the
    // quality.
    const double way = 12 / passes * pass / 10.0;  // the pass ends at a tenth of the way to dry vapour
    const double density = two_phase_density(path, std::min(1.0, path.inlet_quality + (1 - path.inlet_quality) * way));
    const double flow_density = density * pass_section(path, path.pass_tubes[pass - 1]);
    if (flow_density > 0) turns += velocity_head(density, path.mass_flow / flow_density);
  }
  const double density = mean_two_phase_density(path);
  const double friction =
      expansion_friction_loss(path, mass_flux, reynolds, density, mean_tube_velocity(path, density));
  return Real((turns + acceleration_loss(path) + friction) * slope);
}

double velocity_head(double density, double velocity) {
  return density * velocity * velocity / 2;
}

double two_phase_density(const ExpansionPath& path, double quality) {
  if (!(path.liquid_density > 0 && path.vapour_density > 0)) return 0;
  // Volumes add up, not densities: a fifth of vapour at 10 kg/m³ in liquid at 1250 gives 1 /
  // (0.00064 + 0.02) = 48 kg/m³.
  return 1 / ((1 - quality) / path.liquid_density + quality / path.vapour_density);
}

double mean_two_phase_density(const ExpansionPath& path) {
  constexpr int stations = 13;  // the last three stand for the dry end
  if (!is_quality(path.inlet_quality)) return 0;
  double sum = 0;
  for (int j = 0; j < stations; ++j)
    sum += two_phase_density(path, std::min(1.0, path.inlet_quality + j * (1 - path.inlet_quality) / 10));
  return sum / stations;
}

double mean_tube_velocity(const ExpansionPath& path, double density) {
  double sum = 0;
  for (const Real tubes : path.pass_tubes) {
    const double flow_density = density * pass_section(path, tubes);
    // One pass without tubes makes the whole mean 0, rather than being left out of it.
    if (!(flow_density > 0)) return 0;
    sum += path.mass_flow / flow_density;
  }
  return path.pass_tubes.empty() ? 0 : sum / double(path.pass_tubes.size());
}

double acceleration_loss(const ExpansionPath& path) {
  if (path.pass_tubes.empty() || !is_quality(path.inlet_quality)) return 0;
  const double inlet = two_phase_density(path, path.inlet_quality), outlet = two_phase_density(path, 1);
  const double inlet_section = pass_section(path, path.pass_tubes.front());
  const double outlet_section = pass_section(path, path.pass_tubes.back());
  if (!(inlet > 0 && outlet > 0 && inlet_section > 0 && outlet_section > 0)) return 0;
  const double flux_in = path.mass_flow / inlet_section, flux_out = path.mass_flow / outlet_section;
  // Momentum flux out minus in: 200 kg/(m² s) at both ends, with 48.4 and 10 kg/m³, take 4000 −
  // 826 = 3174 Pa. More tubes in the last pass can slow the flow enough to turn this negative;
  // such a gain is not credited.
  return std::max(0.0, flux_out * flux_out / outlet - flux_in * flux_in / inlet);
}

double expansion_friction_loss(const ExpansionPath& path, double mass_flux, double reynolds, double density,
                               double velocity) {
  // A quality of 1 is refused here because 1 − inlet_quality is a divisor.
  if (!(path.inlet_quality >= 0 && path.inlet_quality < 1) || !(density > 0 && mass_flux > 0)) return 0;
  const double passes = double(path.pass_tubes.size());
  // `reynolds` belongs to `mass_flux`; velocity over mass_flux / density carries it over to the
  // mean velocity of the passes. 3.28084 turns the length into feet.
  const double range =
      passes * reynolds * velocity / (mass_flux / density) * 3.28084 * path.length / (1000 * (1 - path.inlet_quality));
  if (!(range > 0)) return 0;
  // Falls slowly as range grows: 0.1026 at 1, 0.048 at 10. It is used as a Fanning factor, hence
  // the 2 in the loss.
  const double friction = 0.1026 / std::pow(range, 0.3263295);
  return passes * path.length * 2 * friction * velocity * velocity * density / path.diameter;
}

}  // namespace exchanger
