/*
 * Moves the state of one side over an element and sorts the result into a flow region.
 * NodeEnergyBalance turns the gradient into a fall of pressure, and Balance spends the heat by the
 * formula of the region the side is in. FlowRegion then judges the new state against the wall
 * without changing anything, and RegionChange makes the temperatures fit when the region differs.
 * The order matters, because the balance trusts side.region and on a cooled side FlowRegion also
 * looks at the region before.
 */
#include "hxcore/march/energy_balance.h"

namespace hxcore {
namespace {

constexpr double least_pressure = 1e-6;  // bar
// The region tests compare strictly with 0 and 1 in places, so a fluid without a change of phase
// is put a little beyond them.
constexpr double just_outside = 1e-6;    // of the two-phase range

Region cooled_region(const SideNode& side) {
  const double x = side.state.working_quality, saturation = side.state.saturation_temperature;
  if (!has_saturation(saturation)) return x > 0 ? Region::cooled_vapour : Region::liquid;
  // A wall at or above saturation condenses nothing, so vapour only cools and a mixture stays
  // two-phase. Below it even superheated vapour, with x above 1, counts as condensing.
  if (saturation <= side.wall_temperature) return x > 1 ? Region::cooled_vapour : Region::two_phase;
  if (x < 0) return Region::liquid;
  if (x > 0) return side.region == Region::two_phase ? Region::two_phase : Region::condensing;
  // At exactly 0 the region before tells the direction: condensation has just ended in liquid,
  // while a liquid has come up to saturation, for example by a fall of pressure.
  if (side.region == Region::condensing) return Region::liquid;
  return side.region == Region::liquid ? Region::two_phase : side.region;
}

/// One side's step over an element, in the terms that all regions share.
class Balance {
 public:
  Balance(const SideChannel& channel, const ElementLoad& load, SideNode& side, double pressure_fall)
      : table_(*channel.table), side_(side), state_(side.state), gain_(channel.along * load.heat / channel.flow) {
    double cooling = 0;  // K by which the saturation temperature falls with the pressure
    if (table_.kind == TableKind::mixture) {
      cooling = pressure_fall * side.vapour.temperature_per_bar;
    } else if (table_.kind == TableKind::two_phase) {
      // Has to be read before the pressure is lowered, since saturation_at uses the pressure in
      // the state.
      const double before = saturation_at(state_.quality);
      state_.saturation_temperature = saturation_temperature(table_, state_.pressure - pressure_fall, state_.quality);
      cooling = before - state_.saturation_temperature;
    }
    state_.pressure -= pressure_fall;
    // What cools along with the saturation temperature gives its heat to evaporation. With 4000
    // J/(kg K), 0.5 K and a latent heat of 2000000 J/kg the quality grows by 0.001.
    flash_ = heat_capacity_of_both() * cooling / latent_heat();
  }

  void warm_liquid() {
    state_.working_quality += flash_ + gain_ / latent_heat();
    // Plain liquid may reach saturation but not pass it. Vapour appears only after FlowRegion has
    // put the side into another region.
    if (side_.region == Region::liquid) state_.working_quality = std::min(state_.working_quality, 0.0);
    state_.temperature += gain_ / side_.liquid.heat_capacity;
    state_.gas_temperature = state_.saturation_temperature;
    state_.liquid_temperature = state_.temperature;
  }

  void warm_vapour() {
    state_.working_quality += flash_ + gain_ / latent_heat();
    set_temperatures(state_.temperature + gain_ / side_.vapour.heat_capacity);
  }

  void warm_gas_with_liquid() {
    set_temperatures(state_.temperature + gain_ / heat_capacity_of_both());
    state_.saturation_temperature = state_.temperature;
    state_.working_quality = state_.quality;
  }

  void evaporate() {
    change_quality(gain_, heat_capacity_of_both(), 0);
    set_temperatures(state_.saturation_temperature);
    state_.gas_temperature -= glide_so_far(table_, state_.temperature, state_.quality);
    state_.working_quality = state_.quality;
  }

  /// The heat comes from the vapour that condenses and, as long as it is superheated, from the vapour that stays.
  void condense(bool subcools_condensate) {
    // The flow's enhancement field serves here as the ratio of sensible to latent heat. At 0.25 a
    // fifth of the gain goes to the vapour that stays and four fifths to condensation, where each
    // kg gives up its superheat, its latent heat and the subcooling of the film.
    constexpr double subcooled_share = 0.375;  // of the film's temperature difference, after Nusselt
    const double cp_liquid = side_.liquid.heat_capacity;
    const double saturation = state_.saturation_temperature, sensible_ratio = side_.flow.enhancement;
    const double subcooling = subcools_condensate ? subcooled_share * (saturation - side_.wall_temperature) : 0;
    const bool is_superheated = sensible_ratio > 0;
    const double sensible = is_superheated ? gain_ * sensible_ratio / (1 + sensible_ratio) : 0;
    change_quality(gain_ - sensible, is_superheated ? cp_liquid * (1 - state_.quality) : heat_capacity_of_both(),
                   subcooling * cp_liquid + superheat());
    state_.temperature = state_.saturation_temperature;
    state_.liquid_temperature = state_.temperature - subcooling;
    // The quality is the new one here, and without vapour there would be a division by zero.
    if (is_superheated && state_.quality > 0)
      state_.gas_temperature +=
          sensible / (table_.gas_heat_capacity(state_.gas_temperature, state_.pressure) * state_.quality);
    else
      state_.gas_temperature = state_.temperature;
    // Superheat counts as extra quality: 0.5 with a superheat of a tenth of the latent heat
    // becomes 0.55.
    state_.working_quality = state_.quality * (1 + superheat() / latent_heat());
  }

 private:
  /// J/kg by which the vapour above the film is superheated.
  double superheat() const {
    if (state_.gas_temperature <= state_.saturation_temperature) return 0;
    return superheat_enthalpy(table_, state_.saturation_temperature, state_.gas_temperature, state_.pressure);
  }
  double latent_heat() const { return side_.vapour.latent_heat; }
  double saturation_at(double quality) const { return saturation_temperature(table_, state_.pressure, quality); }
  double heat_capacity_of_both() const {
    return std::lerp(side_.liquid.heat_capacity, side_.vapour.heat_capacity, state_.quality);
  }
  void set_temperatures(double t) { state_.temperature = state_.gas_temperature = state_.liquid_temperature = t; }

  /// Each kg that changes phase takes the latent heat, `extra`, and what keeps the rest of a blend on its glide.
  void change_quality(double gain, double gliding_heat_capacity, double extra) {
    constexpr double step = 0.001;
    const bool glides = table_.kind == TableKind::mixture || table_.has_glide() || table_.has_elevation();
    // Kelvin per unit of quality. A rise of 0.005 K over the step gives 5 K, which at 3000 J/(kg
    // K) adds 15000 J/kg to the heat that each kg needs.
    const double slope = glides ? (saturation_at(state_.quality + step) - saturation_at(state_.quality)) / step : 0;
    const double heat_per_kg = latent_heat() + extra + gliding_heat_capacity * slope;
    state_.quality = limited_quality(state_.quality + flash_ + gain / heat_per_kg);
    if (glides) state_.saturation_temperature = saturation_at(state_.quality);
  }

  const PropertyTable& table_;
  const SideNode& side_;
  NodeState& state_;
  double gain_;   // J/kg in the direction of the march
  double flash_;  // the quality that the fall of pressure makes
};

}  // namespace

Region FlowRegion(const SideNode& side, double heating) {
  const NodeState& state = side.state;
  if (side.vapour.is_inert()) return Region::gas_with_liquid;
  if (heating < 0) return cooled_region(side);
  // Without a heat flow the wall says nothing, so the actual quality alone decides.
  if (heating == 0)
    return state.quality >= 1 ? Region::heated_vapour : state.quality > 0 ? Region::two_phase : Region::liquid;
  if (state.working_quality >= 1) return Region::heated_vapour;
  if (state.working_quality > 0)
    return state.working_quality > side.flow.dryout_quality ? Region::post_dryout : Region::two_phase;
  return state.saturation_temperature < side.wall_temperature ? Region::subcooled_boiling : Region::liquid;
}

void RegionChange(SideNode& side, Region region) {
  using enum Region;
  NodeState& state = side.state;
  const Region before = side.region;
  side.region = region;
  const auto borders_two_phase = [](Region r) { return r == liquid || r == subcooled_boiling || r == post_dryout; };
  if ((region == two_phase && borders_two_phase(before)) || (before == two_phase && borders_two_phase(region))) {
    state.temperature = state.saturation_temperature;
  } else if (region == condensing && (before == liquid || before == cooled_vapour)) {
    // The vapour's own temperature has to be kept before the next line replaces it with
    // saturation, or the superheat would be lost.
    state.gas_temperature = state.temperature;
    if (before == cooled_vapour) state.temperature = state.saturation_temperature;
  } else if (before == condensing && region == cooled_vapour) {
    state.temperature = state.gas_temperature;
  } else if (before == condensing && region == liquid) {
    state.temperature = state.liquid_temperature;
    // Restates the subcooling of the condensate as a negative quality: 5 K at 4000 J/(kg K) and a
    // latent heat of 2000000 J/kg give -0.01.
    state.working_quality =
        side.liquid.heat_capacity * (state.temperature - state.saturation_temperature) / side.vapour.latent_heat;
  }
}

bool NodeEnergyBalance(const SideChannel& channel, const ElementLoad& load, SideNode& side) {
  const double mean_gradient = side.gradient.total() + side.gradient_slope * load.length / 2;
  const double fall = mean_gradient * channel.along * load.length * bar_per_pascal;
  // A liquid starts at 0 bar, and a gas that runs out of pressure leaves its table.
  const bool is_used_up = channel.table->can_change_phase() && side.state.pressure - fall < least_pressure;
  // When the pressure runs out the step is still made, with a fall that ends at the least
  // pressure, and only the return value tells of it.
  Balance balance(channel, load, side, is_used_up ? side.state.pressure - least_pressure : fall);
  switch (side.region) {
    case Region::liquid:
    case Region::subcooled_boiling:
      balance.warm_liquid();
      break;
    case Region::two_phase:
    case Region::post_dryout:
      balance.evaporate();
      break;
    case Region::gas_with_liquid:
      balance.warm_gas_with_liquid();
      break;
    case Region::heated_vapour:
    case Region::cooled_vapour:
      balance.warm_vapour();
      break;
    case Region::condensing:
      balance.condense(load.subcools_condensate);
      break;
  }
  // Overwrites whatever the balance has made of the qualities, so that such a fluid stays on its
  // own side of the two-phase range.
  if (!channel.table->can_change_phase()) {
    const bool is_gas = channel.table->kind == TableKind::gas;
    side.state.quality = is_gas ? 1 : 0;
    side.state.working_quality = is_gas ? 1 + just_outside : -just_outside;
  }
  return !is_used_up;
}

}  // namespace hxcore
