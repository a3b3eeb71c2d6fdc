/*
 * Evaluates a `PropertyTable` at one state of the fluid. `EvaluateProps` does the vapour first,
 * which also writes the saturation temperature into the state, and then the liquid, whose
 * temperature is capped by that value. Two-phase fluids read fitted curves at the bubble or dew
 * point, mixtures interpolate their points over quality or temperature, and gases use the gas
 * curves alone. The free functions convert between saturation pressure and temperature and supply
 * vapour density and the homogeneous two-phase values.
 */
#include "hxcore/common/property_values.h"

namespace hxcore {
namespace {

constexpr double least_latent_heat = 100, inert_latent_heat = 1e15;  // J/kg
constexpr double highest_pressure = 1e6;                             // bar

// Call it after the other three values are final; it has to be repeated whenever one of them is
// blended or replaced.
void set_prandtl(PhaseProps& phase) {
  phase.prandtl = phase.heat_capacity * phase.viscosity / phase.conductivity;
}

void take_mixture_liquid(const MixtureTable& mixture, double temperature, LiquidProps& liquid) {
  const auto at = [&](const Points& column) {
    return InterpTable(Outside::hold, temperature, mixture.temperature, column);
  };
  const auto phase = [&](const MixtureTable::Liquid& rows) {
    PhaseProps part{at(rows.density), at(rows.heat_capacity), at(rows.conductivity), at(rows.viscosity)};
    set_prandtl(part);
    return part;
  };
  const auto &first_rows = mixture.liquid[0], &second_rows = mixture.liquid[1];
  const PhaseProps first = phase(first_rows);
  // Copies only the `PhaseProps` part, so the fields that `LiquidProps` adds keep their values.
  static_cast<PhaseProps&>(liquid) = first;
  liquid.flow_index = at(first_rows.flow_index);
  liquid.glide = first_rows.boiling_range;
  if (!mixture.has_two_liquids) return;

  const PhaseProps second = phase(second_rows);
  const double by_mass = at(mixture.first_liquid_share);
  // Volumes add up, not densities. With equal masses of 1000 and 800 kg/m³ the blend has 1 / (0.5
  // / 800 + 0.5 / 1000) = 889 kg/m³, and the first liquid's share by volume is 0.5 * 889 / 1000 =
  // 0.44. Heat capacity is weighted by mass, the transport values by volume.
  liquid.density = 1 / ((1 - by_mass) / second.density + by_mass / first.density);
  const double by_volume = by_mass * liquid.density / first.density;
  liquid.heat_capacity = std::lerp(second.heat_capacity, first.heat_capacity, by_mass);
  liquid.conductivity = std::lerp(second.conductivity, first.conductivity, by_volume);
  liquid.viscosity = std::lerp(second.viscosity, first.viscosity, by_volume);
  liquid.flow_index = std::lerp(at(second_rows.flow_index), liquid.flow_index, by_volume);
  liquid.glide = std::lerp(second_rows.boiling_range, liquid.glide, by_volume);
  liquid.first_share = by_volume;
  liquid.parts[0] = first;
  liquid.parts[1] = second;
}

/// True when the state lies outside the table. A liquid is never warmer than its bubble point.
bool EvalLiquid(const PropertyTable& table, const NodeState& state, LiquidProps& liquid) {
  double temperature = state.temperature;
  if (table.can_change_phase()) {
    // The saturation temperature in the state belongs to the current quality, so the glide passed
    // so far is taken off to reach the bubble point: 100 °C with a glide of 8 K at quality 0.25
    // caps the liquid at 98 °C.
    const double glide = table.glide(state.saturation_temperature) * state.quality;
    temperature = std::min(temperature, state.saturation_temperature - glide);
  }
  liquid = liquid_at(table, table.liquid_range.clamp(temperature), state.quality);
  // Tests the temperature before clamping; the clamped one would always pass.
  return !table.liquid_range.holds(temperature);
}

/// What the equation of state needs, and whether the state lies outside the table.
struct VapourState {
  double temperature, pressure, critical_temperature, molar_mass;
  bool off_limits;
};

void take_gas_rows(const PropertyTable& table, const VapourState& at, VapourProps& vapour) {
  vapour.heat_capacity = table.gas_heat_capacity(at.temperature, at.pressure);
  vapour.conductivity = table.gas_conductivity(at.temperature, at.pressure);
  vapour.viscosity = table.gas_viscosity(at.temperature, at.pressure);
}

// Works from three temperatures. With a bubble point of 60 °C, a constant glide of 10 K and
// quality 0.3, saturation is 63 °C and the dew point 63 + 0.7 * 10 = 70 °C. The vapour is never
// colder than the dew point, where its transport values are read, while the latent heat is read at
// the bubble point.
void take_saturation_rows(const PropertyTable& table, const NodeState& state, VapourState& at, VapourProps& vapour) {
  const double saturation = saturation_temperature(table, at.pressure, state.quality);
  const double glide = table.glide(saturation), dew_point = saturation + (1 - state.quality) * glide;
  at.off_limits = !table.vapour_range.holds(state.saturation_temperature);
  at.temperature = std::max(at.temperature, dew_point);
  vapour.saturation_temperature = saturation;
  vapour.surface_tension = table.surface_tension(dew_point);
  vapour.conductivity = table.vapour_conductivity(dew_point);
  vapour.viscosity = table.vapour_viscosity(dew_point);
  vapour.latent_heat = table.latent_heat(dew_point - glide);
  vapour.heat_capacity = at.temperature > dew_point ? table.gas_heat_capacity(at.temperature, at.pressure)
                                                    : table.vapour_heat_capacity(dew_point);
}

void take_mixture_vapour(const PropertyTable& table, const NodeState& state, VapourState& at, VapourProps& vapour) {
  const MixtureTable& mixture = table.mixture;
  const auto of = [&](const Points& column) {
    return InterpTable(Outside::hold, state.quality, mixture.quality, column);
  };
  const double saturation = saturation_temperature(table, at.pressure, state.quality);
  vapour.saturation_temperature = saturation;
  vapour.surface_tension = of(mixture.surface_tension);
  vapour.latent_heat = of(mixture.latent_heat);
  vapour.heat_capacity = of(mixture.heat_capacity);
  vapour.conductivity = of(mixture.conductivity);
  vapour.viscosity = of(mixture.viscosity);
  vapour.gas_resistance = of(mixture.gas_resistance);
  vapour.heat_ratio = of(mixture.heat_ratio);
  vapour.temperature_per_bar = of(mixture.temperature_per_bar);
  vapour.critical_pressure = of(mixture.critical_pressure);
  at.critical_temperature = of(mixture.critical_temperature);
  at.molar_mass = of(mixture.molar_mass);
  // Only superheated vapour uses the gas curve. Otherwise the interpolated heat capacity stays and
  // the temperature is raised to saturation, so that the density is calculated there.
  if (at.temperature > saturation)
    vapour.heat_capacity = table.gas_heat_capacity(at.temperature, at.pressure);
  else
    at.temperature = saturation;
  at.off_limits = !table.vapour_range.holds(saturation) || !table.gas_range.holds(at.temperature);
}

bool EvalVapour(const PropertyTable& table, NodeState& state, VapourProps& vapour) {
  VapourState at{table.gas_range.clamp(state.temperature), std::clamp(state.pressure, 0.0, highest_pressure),
                 table.critical_temperature, table.molar_mass, false};
  vapour.critical_pressure = table.critical_pressure;
  if (table.kind == TableKind::two_phase) {
    take_saturation_rows(table, state, at, vapour);
  } else if (table.kind == TableKind::mixture) {
    take_mixture_vapour(table, state, at, vapour);
  } else {
    // Clamping changed one of the values exactly when it lay outside its limits.
    at.off_limits = at.temperature != state.temperature || at.pressure != state.pressure;
    take_gas_rows(table, at, vapour);
  }
  // Zero conductivity and viscosity mark an inert gas: its properties come from the gas rows, the
  // huge latent heat makes `is_inert` true, and the state keeps the saturation temperature it came
  // with.
  if (vapour.conductivity == 0 && vapour.viscosity == 0) {
    take_gas_rows(table, at, vapour);
    vapour.latent_heat = inert_latent_heat;
    vapour.saturation_temperature = state.saturation_temperature;
  }
  vapour.density = at.critical_temperature;
  // The ideal gas law wants pascals, hence the division. The compressibility factor only needs the
  // ratio of two pressures, so both stay in bar.
  if (vapour.critical_pressure > 0)
    vapour.density = IdealGasDensity(at.temperature, at.pressure / bar_per_pascal, at.molar_mass) /
                     RedlichKwongZ(at.critical_temperature, vapour.critical_pressure, at.temperature, at.pressure);
  set_prandtl(vapour);
  // A fitted latent heat may fall to zero or below; the floor keeps it positive.
  vapour.latent_heat = std::max(vapour.latent_heat, least_latent_heat);
  // `EvalLiquid` relies on this value. For a plain gas it is whatever `vapour` held on entry,
  // which is `no_saturation` in a new object.
  state.saturation_temperature = vapour.saturation_temperature;
  return at.off_limits;
}

}  // namespace

double saturation_pressure(const PropertyTable& table, double temperature, double quality) {
  if (table.kind == TableKind::mixture) return table.mixture.dew_end_pressure;
  // The glide belongs to the bubble point, which depends on it but little.
  double bubble_point = temperature;
  // Solves bubble point + glide = temperature by repeated substitution. With a constant glide of
  // 10 K at quality 0.5, 70 °C gives 65 °C in the first round and stays there. The number of
  // rounds is fixed, without a test for convergence.
  for (int round = 0; round < 10; ++round) bubble_point = temperature - glide_so_far(table, bubble_point, quality);
  return table.vapour_pressure.pressure(bubble_point);
}

double saturation_temperature(const PropertyTable& table, double pressure, double quality) {
  // The pressure plays no part for a mixture. Unlike its properties, which hold their end values,
  // the temperature is extrapolated beyond the end points.
  if (table.kind == TableKind::mixture)
    return InterpTable(Outside::extrapolate, quality, table.mixture.quality, table.mixture.temperature);
  const double bubble_point = table.vapour_pressure.temperature(pressure);
  return bubble_point + glide_so_far(table, bubble_point, quality);
}

// `temperature` is the bubble point. An elevation curve takes precedence over the glide, and kinds
// other than two-phase answer 0.
double glide_so_far(const PropertyTable& table, double temperature, double quality) {
  if (table.kind != TableKind::two_phase) return 0;
  if (table.has_elevation()) return table.boiling_point_elevation(temperature, quality);
  return table.has_glide() ? quality * table.glide(temperature) : 0;
}

double superheat_enthalpy(const PropertyTable& table, double dew_point, double temperature, double pressure) {
  const auto at = [&](double t) { return table.gas_heat_capacity(t, pressure); };
  // Simpson's rule, exact for a heat capacity that is quadratic in temperature. From 100 to 140 °C
  // with 1000, 1100 and 1300 J/(kg K) at start, middle and end it gives 40 * 6700 / 6 = 44667
  // J/kg. Below the dew point the result is negative.
  return (temperature - dew_point) * (at(dew_point) + 4 * at(mean(dew_point, temperature)) + at(temperature)) / 6;
}

LiquidProps liquid_at(const PropertyTable& table, double temperature, double quality) {
  LiquidProps liquid;
  if (table.kind == TableKind::mixture) {
    take_mixture_liquid(table.mixture, temperature, liquid);
  } else {
    liquid.density = table.liquid_density(temperature, quality);
    liquid.heat_capacity = table.liquid_heat_capacity(temperature, quality);
    liquid.conductivity = table.liquid_conductivity(temperature, quality);
    liquid.viscosity = table.liquid_viscosity(temperature, quality);
    liquid.flow_index = table.flow_index(temperature, quality);
    liquid.glide = table.liquid_depends_on_quality ? 0 : table.glide(temperature);
  }
  liquid.exists = true;
  // Keeps the table's viscosity, as `viscosity` may later hold the apparent one.
  liquid.consistency = liquid.viscosity;
  // For two liquids this replaces the first liquid's Prandtl number with that of the blend.
  set_prandtl(liquid);
  return liquid;
}

double liquid_viscosity(const PropertyTable& table, double temperature, double quality) {
  // A mixture may have to blend two liquids, which only `liquid_at` does; other kinds need just
  // the one curve.
  return table.kind == TableKind::mixture ? liquid_at(table, temperature, quality).viscosity
                                          : table.liquid_viscosity(temperature, quality);
}

int EvaluateProps(const PropertyTable& table, NodeState& state, LiquidProps& liquid, VapourProps& vapour) {
  int off_limits = 0;
  // The order matters: the vapour sets the saturation temperature that limits the liquid.
  if (table.kind != TableKind::liquid) off_limits += EvalVapour(table, state, vapour);
  if (table.kind != TableKind::gas) off_limits += EvalLiquid(table, state, liquid);
  // A mixture whose vapour is at least as dense as its liquid answers 1, even with both phases
  // inside their ranges.
  return table.kind == TableKind::mixture && vapour.density >= liquid.density ? 1 : off_limits;
}

double RedlichKwongZ(double critical_temperature, double critical_pressure, double temperature, double pressure) {
  // Without usable critical data or pressure the vapour counts as an ideal gas.
  if (critical_temperature + zero_celsius <= 0 || critical_pressure <= 0 || pressure <= 0) return 1;
  const double t = (critical_temperature + zero_celsius) / (temperature + zero_celsius);
  const double a = 0.4278 * square(t) * std::sqrt(t) * pressure / critical_pressure;
  const double b = 0.08664 * t * pressure / critical_pressure;
  // The largest root of Z³ - Z² + (a - b - b²) Z - a b, after Cardano.
  const double linear = a - b - square(b), p = linear - 1.0 / 3, q = linear / 3 - a * b - 2.0 / 27;
  const double discriminant = p * p * p / 27 + square(q) / 4;
  double root;
  if (discriminant >= 0) {
    root = std::cbrt(-q / 2 + std::sqrt(discriminant)) + std::cbrt(-q / 2 - std::sqrt(discriminant));
  } else {
    const double radius = std::sqrt(-p / 3);
    // Three real roots: a third of the angle lies between 0 and 60 degrees, which selects the
    // largest. Rounding can push the argument just past 1, where `acos` would give NaN, hence the
    // clamp.
    root = 2 * radius * std::cos(std::acos(std::clamp(-q / (2 * radius * square(radius)), -1.0, 1.0)) / 3);
  }
  return std::clamp(root + 1.0 / 3, 0.3, 1.0);
}

double IdealGasDensity(double temperature, double pressure, double molar_mass) {
  constexpr double gas_constant = 8314;  // J/(kmol K)
  // The least pressure keeps the density above zero for a positive molar mass, since callers
  // divide by it.
  return molar_mass * std::max(pressure, 1e-6) / ((temperature + zero_celsius) * gas_constant);
}

Homogeneous homogeneous(double quality, const PhaseProps& liquid, const PhaseProps& vapour) {
  // The early answers at both ends also avoid dividing by the density of a phase that is not
  // there.
  if (quality <= 0) return {liquid.density, liquid.viscosity};
  if (quality >= 1) return {vapour.density, vapour.viscosity};
  const double liquid_volume = (1 - quality) / liquid.density, vapour_volume = quality / vapour.density;
  const double density = 1 / (liquid_volume + vapour_volume);
  // Density times a phase's volume per kilogram is its share by volume, which weights the
  // viscosities. At quality 0.1 with 1000 and 5 kg/m³ the volumes are 0.0009 and 0.02, so the
  // density is 47.8 and the vapour's share 0.96.
  return {density, density * (liquid_volume * liquid.viscosity + vapour_volume * vapour.viscosity)};
}

}  // namespace hxcore
