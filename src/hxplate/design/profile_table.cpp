/*
 * Turns one side of a calculated design into lists over its points and a tab-separated text table.
 * BuildProfileTable has point_lists derive loads, differences, fluxes and film coefficients and
 * stores them in the side's result, from which block_text reads them back, so that order matters.
 * Two TableBlock objects each lay out part of the points as rows. Stream values are indexed by the
 * side's own points, but zone values and resistances by place from the hot inlet; runner.position
 * translates between them.
 */
#include "hxplate/design/profile_table.h"

#include <algorithm>

#include "hxplate/types/calc_context.h"
#include "hxplate/types/number_text.h"

namespace hxplate {

namespace {

ResultProfile point_lists(const V7Runner& runner, const V7SideData& side) {
  const SideProfile& own = side.stream.profile;
  const Points &hot_stream = runner.side[hot].stream.profile.temperature,
               &cold_stream = runner.side[cold].stream.profile.temperature;
  // The hot side holds its total load at its last point, the cold side at its first, so the ratio
  // is 1 there.
  const float whole_load = own.heatLoad[side.index == hot ? last_point : 0];

  ResultProfile lists;
  lists.temperature = own.temperature;
  lists.quality = own.weightQuality;
  if (!side.two_phase())
    lists.quality.fill(side.fluid.flowType == FlowType::liquid ? subcooled_quality : superheated_quality);
  for (int point = 0; point < point_count; ++point) {
    // Here `position` turns the side's own point into a place; below it turns that place into the
    // cold side's point. So both streams are compared at the same place, whichever side is
    // described.
    const int place = runner.position(side.index, point);
    lists.heatLoad[point] = own.heatLoad[point] / whole_load;
    lists.temperatureDifference[point] = hot_stream[place] - cold_stream[runner.position(cold, place)];
    lists.heatFlux[point] = 1 / runner.zoneValue[place];
    lists.alpha[point] = 1 / side.resistance[place];
  }
  // At the inlet of a superheated vapour the film's resistance refers to the dew point. What the flux leaves of the
  // whole difference refers to the stream.
  if (side.index == hot && !runner.channelModelOn) {
    // zoneValue is the reciprocal of the flux, so its product with the difference is the total
    // resistance. With 20 K and 0.0001 the whole is 0.002; less 0.0001 for the wall and 0.0009 for
    // the cold film, 0.001 remains, a coefficient of 1000.
    const double whole = double(lists.temperatureDifference[0]) * runner.zoneValue[0];
    lists.alpha[0] = float(1 / (whole - runner.wallResistance - runner.side[cold].resistance[0]));
  }
  return lists;
}

/// The columns of some plate positions. Only the first block shows the units.
class TableBlock {
 public:
  TableBlock(const V7Runner& runner, int side, int first_place, int last_place)
      : context_(runner.context), first_(first_place == 0) {
    for (int place = first_place; place <= last_place; ++place) points_.push_back(runner.position(side, place));
  }

  bool first() const { return first_; }

  /// A row without any value is left out.
  void row(const std::string& label, const Points& values, Quantity quantity, ShortValue decimals = no_count) {
    AppendProfileRow(label, values, quantity, [&](float value) { return cell(value, quantity, decimals); });
  }

  void quality_row(const std::string& label, const Points& values) {
    AppendProfileRow(label, values, Quantity::dimensionless, [&](float value) -> std::string {
      // Both marks are constants stored in place of a quality, so an exact comparison finds them
      // before `cell` would print them as numbers.
      if (value == subcooled_quality) return "SubC";
      return value == superheated_quality ? "SuperH" : cell(value, Quantity::dimensionless, 4);
    });
  }

  std::string text;

 private:
  void AppendProfileRow(const std::string& label, const Points& values, Quantity quantity, const auto& cell_text) {
    // Only this block's points count, so a row can stand in one block and be absent from the
    // other.
    if (std::ranges::none_of(points_, [&](int point) { return given(values[point]); })) return;
    // The second block keeps an empty unit cell, or its values would move one column to the left.
    text += "\n" + label + "\t" + (first_ ? context_.UnitText(quantity) : "");
    for (const int point : points_) text += "\t" + cell_text(values[point]);
  }

  std::string cell(float value, Quantity quantity, ShortValue decimals) const {
    const std::string shown = context_.ValueText(quantity, value);
    // Given decimals bypass the size limit below. Without them the host's text is kept up to
    // 9000000, and anything larger becomes asterisks.
    if (given(decimals)) return FormatDecimals(float(leading_number(shown)), 8, decimals);
    return leading_number(shown) > 9000000 ? "*****" : shown;
  }

  const CalcContext& context_;
  bool first_;
  std::vector<int> points_;
};

void add_property_rows(TableBlock& block, const V7SideData& side) {
  using enum Quantity;
  const SideProfile& own = side.stream.profile;
  const bool two_phase = side.two_phase();
  const ShortValue decimals = two_phase ? 4 : no_count;
  if (two_phase) block.quality_row("Weight quality", own.weightQuality);
  // A side that is not two-phase, gas included, has its properties in the liquid columns; a
  // two-phase side shows its vapour.
  block.row("Density", two_phase ? own.vapourDensity : own.liquidDensity, density);
  block.row("Specific heat", two_phase ? own.vapourSpecificHeat : own.liquidSpecificHeat, specific_heat);
  block.row("Viscosity", two_phase ? own.vapourViscosity : own.liquidViscosity, viscosity, decimals);
  block.row("Thermal cond.", two_phase ? own.vapourConductivity : own.liquidConductivity, conductivity, decimals);
  // The same array holds a diffusivity with a unit or a plain number, depending on the flow type,
  // so label and quantity must change together.
  if (side.fluid.flowType == FlowType::condensable_with_gases) {
    block.row("Diffusivity", own.diffusion, diffusivity);
  } else {
    block.row("Diffusion function", own.diffusion, dimensionless);
  }
  if (side.fluid.flowType != FlowType::liquid) block.row("Molec. weight", own.molecularWeight, dimensionless);
  block.row("Critical temp.", own.criticalTemperature, temperature);
  block.row("Critical pressure", own.criticalPressure, pressure);
  if (two_phase) block.row("Latent heat", own.latentHeat, latent_heat);
}

void add_composition_rows(TableBlock& block, const SideFluid& fluid, const std::string& label,
                          const std::array<Composition, point_count>& fractions) {
  for (int i = 0; i < fluid.count(); ++i) {
    // Fractions are stored by point, then by component, while a row needs one component over all
    // points. The second block labels it by number, as in "Mole frac. v 2".
    Points values;
    std::ranges::transform(fractions, values.begin(), [i](const Composition& at_point) { return at_point[i]; });
    block.row(label + (block.first() ? fluid.components[i].name : std::to_string(i + 1)), values,
              Quantity::dimensionless, 4);
  }
}

std::string block_text(TableBlock block, const V7SideData& side) {
  using enum Quantity;
  const ResultProfile& lists = side.result.profile;
  block.row("HeatLoad", lists.heatLoad, percent);
  block.row("Temperature", lists.temperature, temperature);
  block.row("Wall Temperature", side.wallTemperature, temperature);
  block.row("Temp. difference", lists.temperatureDifference, temperature_difference);
  if (side.index == hot && given(side.vapourPartialPressure[0]))
    block.row("Vapour Pressure", side.vapourPartialPressure, pressure);
  add_property_rows(block, side);
  if (side.index == cold && side.two_phase()) {
    block.row("Heat transfer correct.", side.convectiveFactor, dimensionless);
    block.row("Pressure drop correct.", side.frictionMultiplier, dimensionless);
    block.row("Liquid volume fraction", side.holdup, dimensionless, 3);
  }
  block.row("Heat flux", lists.heatFlux, heat_flux);
  block.row("Heat coefficient", lists.alpha, heat_transfer_coefficient, 0);
  if (side.fluid.count() > 1) {
    add_composition_rows(block, side.fluid, "Mole frac. v ", side.fluid.y);
    add_composition_rows(block, side.fluid, "Mole frac. l ", side.fluid.x);
  }
  return block.text;
}

}  // namespace

void BuildProfileTable(const V7Runner& runner, const V7SideData& side) {
  side.result.profile = point_lists(runner, side);
  // The blocks hold points 0 to 4 and the rest. The six tabs between them make a line with as many
  // cells as a row of the first block: label, unit and five values.
  side.result.profileTable = std::string("Temperature Profile Curve and Physical Properties. ") +
                             (side.index == hot ? "Hot Side." : "Cold Side.") + side.fluid.name + "\n" +
                             block_text({runner, side.index, 0, 4}, side) + "\n\t\t\t\t\t\t" +
                             block_text({runner, side.index, 5, last_point}, side);
}

}  // namespace hxplate
