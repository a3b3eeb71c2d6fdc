/*
 * Balances heat and mass at one point of a condensing stream to find how warm the condensate's
 * surface is, iterating because the diffusing vapour depends on that surface. For one vapour among
 * inert gases, HumidGas first settles the stream's state, writes it to the side, and then solves
 * the surface from it. The next point's balance starts from what was written, so points must be
 * taken in ascending order. Other mixtures use a gas coefficient enlarged for latent heat and a
 * factor carried from point to point; there the side is only read.
 */
#include "hxplate/zones/gas_phase_condensation.h"

#include <cmath>
#include <optional>

#include "hxplate/types/numeric_helpers.h"
#include "hxplate/zones/point_state.h"

namespace hxplate {
namespace {

/// Damps a fixed-point iteration.
class Relaxation {
 public:
  explicit Relaxation(float start) : older_(start), last_(start) {}

  // The clamp comes last, so the result stays within the caller's range however far a proposal
  // overshoots.
  float step(float proposed, float lowest, float highest) {
    AdaptiveStep(factor_, 10, older_, last_, proposed);
    return std::clamp(proposed, lowest, highest);
  }

 private:
  float factor_ = 0, older_, last_;
};

/// A stream of one vapour, the last component, and inert gases.
class HumidGas {
 public:
  explicit HumidGas(V7SideData& side)
      : side_(side),
        profile_(side.stream.profile),
        vapour_(side.fluid.components.back()),
        flow_(side.stream.massFlow.value),
        pressure_(side.stream.EffectiveInletPressure()) {}

  void find_partial_pressure(int point, double surface) {
    float& partial = side_.vapourPartialPressure[point];
    // Behind an inlet that is not superheated the stream counts as saturated: its own temperature
    // gives the partial pressure and the profile stays as it is.
    if (!quality::is_superheated(side_.stream.inletQuality.value)) {
      partial = saturation(profile_.temperature[point]);
      return;
    }
    // Up to this point the partial pressure is still that at the dew temperature. The last point
    // keeps its temperature, and those between are rebuilt from their predecessor.
    if (point <= side_.stream.profileSplitOther)
      partial = saturation(side_.fluid.dewTemperature);
    else if (point == last_point)
      partial = saturation(profile_.temperature[point]);
    else
      rebuild_point(point, surface);
    // The inert gases must keep some pressure: 120000 Pa of vapour in a stream at 100000 Pa
    // becomes 99900.
    if (partial > pressure_) partial = 0.999 * pressure_;
  }

  /// Heat by convection and by the vapour that diffuses to the surface equals what goes on to the coolant.
  double surface_temperature(int point, double gas_alpha, Coolant coolant, double before) const {
    const double stream = profile_.temperature[point];
    // The surface may be no warmer than at the point before and must stay below the stream; once
    // condensing, it must stay below the dew temperature too.
    double highest = std::min(before, stream - 0.01);
    if (point >= side_.stream.profileSplit) highest = std::min(highest, side_.fluid.dewTemperature - 0.01);
    const double lowest = first_with_gas_left(coolant.temperature + 0.1, highest, 1);
    highest = first_with_gas_left(highest, lowest, -1);

    double surface = 0.2 * lowest + 0.8 * highest;
    // An empty bracket leaves nothing to iterate, so the weighted guess is the answer.
    if (highest <= lowest) return surface;
    const Phase gas = vapour_at(side_, point);
    const double inverse_lewis = profile_.diffusion[point] * gas.density * gas.specificHeat / gas.conductivity;
    // Kelvin of driving difference per unit of the logarithm. The power 2/3 turns the heat
    // coefficient into one for mass, and latent over specific heat turns that mass into a
    // temperature.
    const double kelvin_per_log = vapour_.molarMass() * std::pow(inverse_lewis, 2.0 / 3) * profile_.latentHeat[point] /
                                  (gas.specificHeat * profile_.molecularWeight[point]);
    const auto log_inert = [&](double partial) { return std::log(std::max(pressure_ - partial, 1.0)); };
    const double in_stream = log_inert(side_.vapourPartialPressure[point]);

    Relaxation relaxation(surface);
    for (int step = 0; step < 25; ++step) {
      // A colder surface holds less vapour, which raises this above the stream's temperature. At
      // 100000 Pa with 20000 Pa of vapour in the stream and 10000 at the surface, the logarithm is
      // ln(90/80) = 0.118.
      const double driving = stream + kelvin_per_log * (log_inert(saturation(surface)) - in_stream);
      const double next =
          (coolant.temperature / coolant.resistance + gas_alpha * driving) / (1 / coolant.resistance + gas_alpha);
      if (std::abs(next - surface) < 0.01) break;
      surface = relaxation.step(next, lowest, highest);
    }
    return surface;
  }

 private:
  struct State {
    double temperature, quality, partial;
  };

  double saturation(double temperature) const { return vapour_.vapourPressure(temperature); }

  /// From `start` towards `limit`, to 0.1 K, the first temperature at which the vapour leaves the gases some pressure.
  double first_with_gas_left(double start, double limit, double direction) const {
    const auto fits = [&](double temperature) {
      const double rest = pressure_ - saturation(temperature);
      return rest > 0.0001 && rest < 1e15;
    };
    const auto walk = [&](double from, double step) {
      while ((limit - from) * direction >= 0 && !fits(from)) from += step * direction;
      return from;
    };
    // Steps of 1 K find the first fit, then one step back and steps of 0.1 K refine it: from 100
    // downwards with a limit of fit at 97.35, the walk goes to 97, back to 98 and ends at 97.3.
    // Without any fit the result lies beyond `limit`, which the caller sees as an empty bracket.
    return fits(start) ? start : walk(walk(start, 1) - direction, 0.1);
  }

  /// The stream moves from the point before towards the state of the surface, until it has given off its zone's heat.
  std::optional<State> balance(int point, double surface) {
    const State from{profile_.temperature[point - 1], quality_at(side_, point - 1),
                     side_.vapourPartialPressure[point - 1]};
    // Pa of partial pressure lost per K of cooling on the straight line to saturation at
    // `temperature`. Without a temperature difference there is no such line, hence the substitute.
    const auto slope_towards = [&](double temperature, double otherwise) {
      const double fall = from.temperature - temperature;
      return std::abs(fall) > 1e-6 ? (from.partial - saturation(temperature)) / fall : otherwise;
    };
    const double inert = side_.fluid.inertMassFlow;
    // The mass of the inert gases if their moles weighed as much as the vapour's. Vapour mass
    // divided by it is the mole ratio of vapour to inert gas.
    const double inert_as_vapour = vapour_.molarMass() * side_.fluid.inertMolarFlow;
    const double heat = profile_.heatLoad[point] - profile_.heatLoad[point - 1];

    double slope = slope_towards(surface, 100);
    State now{profile_.temperature[point], 0, 0};
    for (int round = 0; round < 5; ++round) {
      const double guess = std::min(now.temperature, double{side_.fluid.dewTemperature});
      // Stored in each round, even if no balance is found in the end.
      const double latent = profile_.latentHeat[point] = vapour_.latentHeat(guess);
      const double capacity =
          flow_ * std::lerp(vapour_.specificHeat(guess), profile_.vapourSpecificHeat[point - 1], from.quality);
      // Heat given off is capacity times cooling plus latent heat times condensed mass. With
      // cooling written as pressure fall over slope, and pressure as a function of the remaining
      // vapour, this becomes a quadratic in the gas mass flow, whose larger root is taken below.
      const double left = (flow_ * from.quality * latent - heat) * slope + capacity * from.partial;
      const double half = ((capacity * pressure_ - left) / slope / latent + inert_as_vapour - inert) / 2;
      const double square =
          (left * (inert_as_vapour - inert) + pressure_ * capacity * inert) / slope / latent + half * half;
      now.quality = square > 0 ? (std::sqrt(square) - half) / flow_ : 0;

      // One mole of vapour to three of inert gas gives a load of 1/3 and a quarter of the total
      // pressure.
      const double load = (flow_ * now.quality - inert) / inert_as_vapour;
      now.partial = pressure_ * load / (load + 1);
      // At least 0.01 K, and at most half the absolute temperature of the last round, so a poor
      // slope cannot throw the iteration below absolute zero: from 27 °C the fall is at most 150
      // K.
      const double fall = std::min(std::max((from.partial - now.partial) / slope, 0.01), (now.temperature + 273) / 2);
      now.temperature = from.temperature - fall;

      // Vapour above its saturation pressure would form fog, so the next round heads for
      // saturation at the stream's own temperature instead of at the surface.
      const bool foggy = now.partial > saturation(now.temperature);
      slope = slope_towards(foggy ? now.temperature : surface, slope);
      // A first round is never accepted. After that the temperature must have settled and the
      // vapour may exceed saturation by 1% at most.
      if (round > 0 && std::abs(now.temperature - guess) <= 0.01 && 1.01 * saturation(now.temperature) >= now.partial &&
          now.temperature > -273)
        return now;
    }
    return std::nullopt;
  }

  void rebuild_point(int point, double surface) {
    const double upper = profile_.temperature[point - 1], lower = profile_.temperature[last_point];
    const State old{profile_.temperature[point], profile_.weightQuality[point],
                    saturation(profile_.temperature[point])};
    State now = balance(point, surface).value_or(old);
    // Temperatures must fall between the point before and the last point. A balance that leaves
    // this range gives way to the state the profile held before.
    if (now.temperature < lower || now.temperature > upper) {
      now = old;
      if (old.temperature <= lower || old.temperature >= upper) {
        const double share = (13 - point) / 11.0;
        now.temperature = std::lerp(upper, lower, share);
        now.quality = std::lerp(quality_at(side_, point - 1), quality_at(side_, last_point), share);
      }
    }
    profile_.temperature[point] = now.temperature;
    profile_.weightQuality[point] = now.quality;
    side_.vapourPartialPressure[point] = now.partial;
    set_composition(point);
  }

  void set_composition(int point) {
    SideFluid& fluid = side_.fluid;
    // Quality counts the inert gases as vapour, so their mass comes off first. Their moles stay
    // constant along the side; only the condensing component changes the fractions.
    const double vapour_moles = (flow_ * quality_at(side_, point) - fluid.inertMassFlow) / vapour_.molarMass();
    const double moles = vapour_moles + fluid.inertMolarFlow;
    for (int gas = 0; gas < fluid.inertCount; ++gas) fluid.y[point][gas] = fluid.MolarFlow(gas) / moles;
    fluid.y[point].back() = vapour_moles / moles;
    profile_.vapourFraction[point] = fluid.MolarFraction(profile_.weightQuality[point]);
    profile_.vapourSpecificHeat[point] =
        fluid.vapourSpecificHeat(profile_.temperature[point], profile_.pressure[point]);
  }

  V7SideData& side_;
  SideProfile& profile_;
  const Fluid& vapour_;
  double flow_, pressure_;
};

/// The gas film's coefficient for sensible and latent heat together, by how far gravity rules the flow.
double effective_gas_alpha(const V7SideData& side, int point, double gas_alpha) {
  const SideProfile& profile = side.stream.profile;
  const Phase vapour = vapour_at(side, point);
  const ChannelSet& channel = side.channel.for_prandtl(vapour.prandtl());
  const double quality = quality_at(side, point), diffusion = profile.diffusion[point];
  const double buoyancy = gravity * channel.hydraulicDiameter * (profile.liquidDensity[point] - vapour.density);
  // Gravity against the shear of the flow. Quality stands in the denominator, so the caller has to
  // turn away points without vapour first.
  const double stratification = std::sqrt(std::max(0.0, vapour.density * buoyancy * (1 - quality) / quality)) /
                                (side.flowPerChannel / channel.cross_section());
  const double sheared = 1.25 * diffusion, stratified = 0.9 * std::pow(diffusion, 0.9);
  // Up to 1.2 shear rules, from 1.6 gravity does, and between them the two are blended: at 1.4
  // with a diffusion of 1 the share is (1.25 + 0.9) / 2 = 1.075.
  const double latent_share = std::lerp(sheared, stratified, std::clamp((stratification - 1.2) / 0.4, 0.0, 1.0));
  return (latent_share / FloatOrDefault(profile.diffusionCorrection[point], 1) + 1) * gas_alpha;
}

}  // namespace

double MixtureFilmZone(const V7Runner& runner, V7SideData& side, int point, Coolant coolant, double surface) {
  side.fluid.point = point;
  HumidGas gas(side);
  // This comes first because it may change the temperature, quality and specific heat that the
  // film and the surface are computed from. It also runs for points that return early, as the next
  // balance needs their partial pressure.
  gas.find_partial_pressure(point, surface);
  if (point < side.stream.profileSplitOther) return side.stream.profile.temperature[point];
  return gas.surface_temperature(point, vapour_film(runner, side, point).alpha, coolant, surface);
}

double MixtureFilmStart(const V7Runner& runner, const V7SideData& side, int point, Coolant coolant, float& suction) {
  const SideProfile& profile = side.stream.profile;
  const double stream = profile.temperature[point], diffusion = profile.diffusion[point];
  // Without diffusion, before condensation starts or with hardly any vapour left, the stream
  // itself drives the heat.
  if (diffusion <= 1e-7 || point < side.stream.profileSplit || quality_at(side, point) < 0.00001) return stream;
  const double gas = std::min(stream, double{FloatOrDefault(side.fluid.dewTemperature, stream)});
  if (diffusion > 1e7) return gas;

  const double gas_alpha = vapour_film(runner, side, point).alpha;
  const double alpha = effective_gas_alpha(side, point, gas_alpha);
  // Reads `suction` by reference, so each call answers for the current factor.
  const auto surface = [&] {
    return (gas * alpha * suction + coolant.temperature / coolant.resistance) /
           (alpha * suction + 1 / coolant.resistance);
  };
  if (runner.item.resistanceProration) {
    suction = 1;
    return std::min(surface(), gas);
  }
  Relaxation relaxation(suction);
  for (int step = 0; step < 25; ++step) {
    const double condensing = alpha * suction * (gas - surface()) / profile.latentHeat[point];
    // The lower bound avoids 0 / 0 in the next line, where a tiny rate gives a factor of 1; a rate
    // of 1 gives 0.582.
    const double rate = std::clamp(condensing * profile.vapourSpecificHeat[point] / gas_alpha, 1e-8, 30.0);
    const double next = rate / std::expm1(rate);
    if (std::abs(next - suction) < 0.0001) break;
    suction = relaxation.step(next, 0, 1);
  }
  return std::min(surface(), gas);
}

}  // namespace hxplate
