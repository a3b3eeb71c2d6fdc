/*
 * Finds the coefficient of a flooded bundle by balancing the circulation of liquid through it
 * against the heat that it takes up. find_bundle_boiling checks the measures, puts pool boiling
 * down as the answer to fall back on, and lets find_exit_quality search for the vapour share at
 * which Circulation::excess is zero. A trial share gives a mass flux, and this gives both the
 * coefficient needed and the one that bubbles and flow supply. excess leaves the needed
 * coefficient and the pool boiling of its last trial in the object, so they are read after the
 * search.
 */
#include "exchanger/phase_change/bundle_boiling.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

#include "base/root_finder.h"
#include "exchanger/common/formulas.h"
#include "records/medium_slots.h"
#include "refrig/properties/liquid.h"

namespace exchanger {
namespace {

constexpr double rounded_gravity = 9.81;  // m/s²
// Neither end may reach its limit: at 0 the lift vanishes and flow_group gives no flow, at 1 no
// liquid is left and section_coefficient would divide by 0.
constexpr double lowest_quality = 0.0005, highest_quality = 0.99;
constexpr double tolerance = 0.01;  // W/(m² K)

/// The liquid that circulates through a bundle, as a function of the vapour share that it leaves with.
class Circulation {
 public:
  Circulation(const FloodedBundle& bundle, const PoolBoiling& boiling, double driving_difference)
      : bundle_(bundle), boiling_(boiling), driving_(driving_difference) {
    const auto& v = boiling.saturated;
    liquid_ = {Real(1 / v.evaporating_liquid_volume), v.evaporating_liquid_heat_capacity,
               v.evaporating_liquid_viscosity, v.evaporating_liquid_conductivity};
    liquid_density_ = 1.0 / v.evaporating_liquid_volume;
    vapour_density_ = 1.0 / v.evaporating_vapour_volume;
    latent_heat_ = v.latent_heat * 1000.0;

    const double d = bundle.tube_diameter, pitch = bundle.pitch, height = bundle.diameter;
    const bool in_line = bundle.pattern == tube_pattern::in_line;
    const double friction = in_line ? 0.061 : 0.45;
    friction_exponent_ = in_line ? 0.088 : 0.267;
    // 1.273 is 4/π for a square cell, 1.103 is 2√3/π for a triangular one. Staggered tubes of 19
    // mm at a pitch of 24 mm give 1.103 · 576 / 19 − 19 = 14.4 mm.
    const double gap = (in_line ? 1.273 : 1.103) * pitch * pitch / d - d;  // equivalent diameter between the tubes
    const double resistance = friction * d * height * gap / std::pow(pitch - d, 3);
    // The friction factor falls with Re^-e, so the loss grows with velocity^(2 − e); the power 2 /
    // (2 − e) solves this for the square of the velocity.
    friction_ = std::pow(resistance, 2 / (2 - friction_exponent_));
    buoyancy_ = square(liquid_density_ * d / liquid_.viscosity) * rounded_gravity * height;
    const double flashing = (liquid_density_ - vapour_density_) / (latent_heat_ * vapour_density_);
    // By Clausius and Clapeyron this is the vapour volume, in the measure of y in excess, to which
    // saturated liquid would flash on losing the static head of one bundle height. Its ratio to y
    // later tells how much of the height stays free of vapour.
    head_ = (boiling.saturation_temperature + 273) * v.evaporating_liquid_heat_capacity * 1000.0 * rounded_gravity *
            height * square(flashing);
  }

  /// Coefficient from bubbles and flow minus the one that the duty needs, both from the secondary medium on. Fails with
  /// a status of `find_bundle_boiling`.
  double excess(double quality, Status& status) {
    // Stands for the early return without circulation; after that the pool boiling call has to set
    // it to 0.
    status = 2;
    const double y = (liquid_density_ - vapour_density_) * quality / vapour_density_;
    const double z = flow_group(y);
    if (!(z > 0)) return 0;
    const double mass_flux = liquid_density_ * std::sqrt(rounded_gravity * bundle_.diameter * z);
    // The vapour leaves through the mean width π/4 · diameter times the length, and its heat comes
    // from the surface π · tube diameter · length · tubes. π and the length cancel, which leaves
    // the 4.
    needed_ =
        quality * mass_flux * bundle_.diameter * latent_heat_ / (4 * driving_ * bundle_.tubes * bundle_.tube_diameter);

    PoolBoiling load = boiling_;
    // Bubbles depend on the load, so pool boiling is worked out anew for the heat of this trial,
    // in kW, and not for that of the caller.
    load.capacity = Real(std::max(0.0, needed_ * boiling_.area * driving_ / 1000));
    pool_ = pool_boiling_coefficient(outer_kind::plain, plain_tube(), load, status);
    if (status != 0) {
      status = 5;
      return 0;
    }
    const std::optional<Real> wall_viscosity = find_wall_viscosity(load.capacity);
    if (!wall_viscosity) {
      status = 4;
      return 0;
    }
    const double vapour_free = head_ / (head_ + y);
    // The share at half height, if it grows evenly above the vapour-free part: with vapour_free
    // 0.2 it is 0.3 / 0.8 = 0.375 of the exit quality. Where liquid alone reaches half height it
    // is 0.
    const double middle = vapour_free <= 0.5 ? (0.5 - vapour_free) / (1 - vapour_free) * quality : 0;
    double sum = 0;
    const struct { double quality, weight; } sections[] = {{0, 1}, {middle, 2}, {quality, 1}};
    for (const auto& section : sections) {
      sum += section.weight * section_coefficient(section.quality, mass_flux, *wall_viscosity, status);
      if (status != 0) return 0;
    }
    return sum / 4 - needed_;
  }

  double needed() const { return needed_; }
  Real pool() const { return pool_; }
  /// The wall was as cold as the boiling liquid: the value there says little.
  bool wall_was_held() const { return wall_was_held_; }

 private:
  /// Balance of lift, friction and acceleration for the vapour volume `y`.
  double flow_group(double y) const {
    // Everything is measured in columns of the liquid beside the bundle, which drives with 1. The
    // boiling part weighs log(1 + y) / sum against it, the vapour-free part head_ / sum: for head_
    // 1 and y 9, 1 − 0.23 − 0.1 = 0.67 is left for friction and for the acceleration y.
    const double e = friction_exponent_, sum = head_ + y;
    const double friction =
        2 * friction_ * (y * y / (2 * sum) + 1) * std::pow((4 * sum / (y * y) + y) / buoyancy_, e / (2 - e));
    return (1 - std::log(1 + y) / sum - head_ / sum) / (friction + y);
  }

  records::TubeRecord plain_tube() const {
    records::TubeRecord tube;
    tube.outer_diameter = tube.root_diameter = bundle_.tube_diameter;
    return tube;
  }

  // The wall is colder than the secondary medium by the drop through the tubes. Boiling at 2 °C
  // with a driving difference of 6 K, 8000 W/m² and a conductance of 2000 put it at 8 − 4 = 4 °C.
  // With 16000 W/m² it would come to 0 °C, below boiling, and is held at 7.999 °C instead.
  std::optional<Real> find_wall_viscosity(double capacity) {
    const double boiling = boiling_.saturation_temperature;
    const double through_tubes = capacity * 1000 / (boiling_.area * double(bundle_.tube_conductance));
    double wall = boiling + driving_ - through_tubes;
    wall_was_held_ = !(wall > boiling);
    if (wall_was_held_) wall = boiling + driving_ - 0.001;
    Status status, member;
    const Real viscosity = refrig::liquid_viscosity(boiling_.refrigerant, Real(wall), status, member);
    return status == 0 ? std::optional(viscosity) : std::nullopt;
  }

  /// From the secondary medium to the refrigerant, where the flow holds this share of vapour.
  double section_coefficient(double quality, double mass_flux, Real wall_viscosity, Status& status) const {
    double vapour_share = 0;  // of the volume
    if (quality > 0) {
      // Vapour runs faster than liquid and so fills less room than its volume flow suggests. With
      // a density ratio of 100 and a quality of 0.1 the slip is 3.3 and the share 0.77; a quality
      // of 0 is kept out because it would be a divisor.
      const double slip = std::sqrt(quality * liquid_density_ / vapour_density_ + 1 - quality);
      vapour_share = 1 / ((1 - quality) * slip * vapour_density_ / (quality * liquid_density_) + 1);
    }
    const double liquid_flow =
        (1 - quality) * mass_flux * std::numbers::pi / 4 * bundle_.diameter * double(bundle_.length);
    // The film is that of the liquid part flowing alone; the division by the liquid's share of the
    // volume raises it, 4.4 times for a vapour share of 0.77.
    const double flow_film = bundle_film_coefficient(Real(liquid_flow), bundle_.shell_diameter * bundle_.length,
                                                     bundle_, liquid_, wall_viscosity, status) /
                             (1 - vapour_share);
    if (status != 0) status = 2;
    // Uses pool_, which excess sets before. Flow 300 and bubbles 400 combine to 500, and behind a
    // tube conductance of 2000 that leaves 1 / (0.0005 + 0.002) = 400.
    return 1 / (1.0 / bundle_.tube_conductance + 1 / std::hypot(flow_film, pool_));
  }

  // Held by reference, so both must outlive this object.
  const FloodedBundle& bundle_;
  const PoolBoiling& boiling_;
  double driving_;
  FluidProperties liquid_;
  double liquid_density_, vapour_density_, latent_heat_;
  double friction_, friction_exponent_, buoyancy_, head_;
  double needed_ = 0;
  Real pool_ = 0;
  bool wall_was_held_ = false;
};

/// Secants first; where they don't get on, the bracket from end to end is halved.
Status find_exit_quality(Circulation& circulation, double& quality) {
  constexpr int most_passes = 100, most_secants = 50;
  base::SecantSearch secants{.x_prev = 0.02f,
                             .x_curr = 0.03f,
                             .x_high = Real(highest_quality),
                             .x_low = Real(lowest_quality),
                             .x_tol = 0.0004f,
                             .f_tol = Real(tolerance)};
  Status status = 0;
  secants.f_prev = Real(circulation.excess(secants.x_prev, status));
  int pass = 1;
  for (; pass < most_secants && status == 0; ++pass) {
    quality = secants.x_curr;
    secants.f_curr = Real(circulation.excess(quality, status));
    if (status != 0) break;
    const Real root = base::take_secant_step(secants);
    constexpr Status converged = 2, flat = 1;
    if (secants.status == flat) break;
    // A root found while the wall was held rests on a made-up wall temperature, so the search goes
    // on from it.
    if (secants.status != converged || circulation.wall_was_held()) continue;
    quality = root;
    return 0;
  }

  // Reached when the secants go flat, fail or use up their passes; pass runs on, so the halvings
  // share the limit of 100. Without a change of sign between the ends, a creeps up to
  // highest_quality and the outcome is 3, unless a value falls below the tolerance on the way.
  RootBracket bracket{lowest_quality, 0, highest_quality, 0};
  bracket.value_a = circulation.excess(bracket.a, status);
  if (status != 0) return status;
  bracket.value_b = circulation.excess(bracket.b, status);
  if (status != 0) return status;
  for (; pass < most_passes; ++pass) {
    quality = (bracket.a + bracket.b) / 2;
    const double value = circulation.excess(quality, status);
    if (status != 0) return status;
    if (narrow_bracket(bracket, quality, value, tolerance)) return 0;
  }
  return 3;
}

}  // namespace

FloodedBundle flooded_bundle(const Apparatus& apparatus, Real tube_conductance) {
  const auto& [definition, tube, geometry] = apparatus;
  FloodedBundle bundle;
  bundle.tubes = Real(geometry.tube_count);
  // The clearance lies on both sides: a shell of 0.6 m with 0.02 m leaves 0.56 m.
  bundle.diameter = definition.shell_diameter - 2 * definition.bundle_clearance;
  bundle.tube_diameter = tube.outer_diameter;
  bundle.pitch = std::hypot(geometry.pitch[pitch::across], geometry.pitch[pitch::along]);
  bundle.pattern = geometry.layout;
  bundle.length = geometry.pass_length;
  bundle.shell_diameter = definition.shell_diameter;
  bundle.tube_conductance = tube_conductance;
  return bundle;
}

void find_bundle_boiling(const FloodedBundle& bundle, const PoolBoiling& boiling, Real driving_difference,
                         Real mean_difference, BundleBoiling& result, Status& status) {
  result = {};
  const double d = bundle.tube_diameter;
  const bool known_pattern = bundle.pattern == tube_pattern::staggered || bundle.pattern == tube_pattern::in_line;
  const auto& slot = records::medium_slots.slot[records::medium_slots.current_slot - 1];
  status = 1;
  // The negated comparisons also turn away a measure that is not a number. The result then stays
  // all zero.
  if (!known_pattern || !(bundle.pitch > d) || !(bundle.shell_diameter > bundle.diameter) || slot.glide) return;

  records::TubeRecord tube;
  tube.outer_diameter = tube.root_diameter = bundle.tube_diameter;
  const Real pool = pool_boiling_coefficient(outer_kind::plain, tube, boiling, status);
  result.coefficient = result.pool_coefficient = pool;
  if (status != 0) {
    status = 5;
    return;
  }
  const bool modelled = bundle.tube_conductance >= 5 && bundle.length >= 0.5f && d >= 0.007 && bundle.tubes >= 10 &&
                        bundle.diameter >= 0.25f;
  // No error: status is still 0, pool boiling alone is the answer and exit_quality stays 0.
  if (!modelled) return;

  // A bundle does not stop circulating where the model ends: with pool boiling alone the coefficient would fall by 40 %
  // from one duty to the next, and plants near there would have no balance.
  constexpr Real largest_difference = 25;  // K, for which the model was confirmed
  Circulation circulation(bundle, boiling, std::min(driving_difference, largest_difference));
  double quality = 0;
  status = find_exit_quality(circulation, quality);
  if (status != 0) return;
  // The model was confirmed up to this multiple of pool boiling.
  const double difference = mean_difference >= 0.1f && mean_difference <= 100 ? mean_difference : 5;
  // The limit is 2 up to 10 K, 1.8 at 11 K and 1.6 from 12 K on. An unknown mean difference counts
  // as 5 K and so gives 2.
  const double most = std::min(2.0, difference <= 12 ? 4 - 0.2 * difference : 1.6);
  // Takes the tubes' own resistance out again: needed 400 with a conductance of 2000 gives 500 on
  // the outer surface. If needed reaches the conductance, this is not a positive finite number and
  // the limit is used.
  const double found = 1 / (1 / circulation.needed() - 1.0 / bundle.tube_conductance);
  result.coefficient = Real(found > 0 && found < most * pool ? found : most * pool);
  result.pool_coefficient = circulation.pool();
  result.exit_quality = Real(quality);
}

Real bundle_film_coefficient(Real mass_flow, Real section, const FloodedBundle& bundle, const FluidProperties& fluid,
                             Real wall_viscosity, Status& status) {
  struct Band {
    double from, factor, exponent;  // Colburn factor = factor · Re^-exponent
  };
  // The search below takes the first band whose start is not above the Reynolds number, so the
  // starts must fall, and the last must be 0 for a band to be found at all.
  constexpr Band staggered[] = {{39000, 0.051, 0.2}, {260, 0.38, 0.39}, {145, 0.1, 0.15}, {0, 0.895, 0.59}};
  constexpr Band in_line[] = {{2600, 0.101, 0.256}, {1300, 1.03, 0.55}, {340, 0.02, 0}, {0, 0.785, 0.63}};
  status = 1;
  const double d = bundle.tube_diameter, pitch = bundle.pitch, viscosity = fluid.viscosity;
  if (!all_positive(mass_flow, section, d, pitch, viscosity, wall_viscosity, fluid.heat_capacity, fluid.conductivity))
    return 0;
  const bool lined_up = bundle.pattern == tube_pattern::in_line;
  // The share of the space that the tubes leave free. In line, 19 mm at a pitch of 25 mm gives 1 −
  // 0.785 · 0.5776 = 0.547; it must be positive, being a divisor and the base of a power.
  const double open = 1 - (lined_up ? 0.785 : 0.90275) * square(d / pitch);
  if (!(open > 0)) return 0;
  const double mass_flux = double(mass_flow) / section;
  const double reynolds = mass_flux * d / (open * viscosity);
  const double prandtl = viscosity * 1000.0 * fluid.heat_capacity / fluid.conductivity;
  const double narrowing = lined_up && reynolds < 1200 ? 1.1 : 1.75 * std::pow(reynolds, -0.07);
  const auto& bands = lined_up ? in_line : staggered;
  const Band& band = *std::ranges::find_if(bands, [=](const Band& b) { return reynolds >= b.from; });
  const double colburn = band.factor * std::pow(reynolds, -band.exponent) / std::pow(open, 1.3 * narrowing);
  // The mass flux below is that without tubes, as their narrowing is already in the Colburn
  // factor; a wall that makes the liquid more viscous lowers the result.
  status = 0;
  return Real(colburn * fluid.heat_capacity * 1000 * mass_flux * std::pow(prandtl, -2.0 / 3) *
              std::pow(viscosity / wall_viscosity, 0.14));
}

bool narrow_bracket(RootBracket& bracket, double x, double value, double tolerance) {
  if (std::abs(value) < tolerance) return true;
  // value_a keeps its sign through all halvings, so a root between the ends stays between them.
  // With +300 at a and −900 at b, a value of −400 moves b. Which end is the larger does not
  // matter.
  if ((value > 0) != (bracket.value_a > 0)) {
    bracket.b = x;
    bracket.value_b = value;
  } else {
    bracket.a = x;
    bracket.value_a = value;
  }
  return false;
}

}  // namespace exchanger
