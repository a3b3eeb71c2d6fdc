/*
 * Turns the rows of a fluid card into a `PropertyTable` that can be evaluated between those rows.
 * `BuildPropertyTable` copies the head values first, then the card's kind decides what follows: a
 * two-phase fluid gets saturation, liquid and gas curves, a plain liquid or gas only its own, and
 * a mixture gets gas curves while its other columns are copied point by point for later
 * interpolation. The fits pick columns by fixed index and use three rows, or nine where a second
 * variable counts.
 */
#include "hxcore/common/property_tables.h"

#include <span>

namespace hxcore {
namespace {

using Rows = std::span<const CardRecord>;

// The columns of a fluid card.
constexpr int temperature = 1, second_variable = 2;
namespace head {
enum { critical_pressure = 2, critical_temperature, molar_mass, upper_margin = 8, lower_margin };
enum { first_boiling_range = 3, second_boiling_range };
}  // namespace head
namespace saturation {
enum { pressure = 3, surface_tension, latent_heat, heat_capacity, conductivity, viscosity, glide };
// A mixture reads the same saturation rows with another layout: column 3 is its molar mass where a
// two-phase card has the pressure, and columns 9 to 11 are read for mixtures only.
enum { molar_mass = 3, gas_resistance = 9, heat_ratio, temperature_per_bar };
}  // namespace saturation
namespace liquid {
enum { density = 3, heat_capacity, conductivity, viscosity, flow_index, elevation };
enum { share = 8, critical_temperature, critical_pressure };
}  // namespace liquid
namespace gas {
enum { heat_capacity = 3, conductivity, viscosity };
}

constexpr std::size_t rows_of_a_grid = 9;

// The length comes from the result type, so `rows` must hold at least that many records: the span
// is indexed without a check.
template <class Column>
Column column(Rows rows, int index) {
  Column values;
  for (std::size_t i = 0; i < values.size(); ++i) values[i] = rows[i][index];
  return values;
}

// Needs nine rows in three groups of three. Each group shares one value of the second variable,
// taken from its first row, so rows 0, 3 and 6 supply `second` while the temperature runs within a
// group.
Grid grid(Rows rows, int index) {
  Grid grid;
  for (int i = 0; i < 3; ++i) {
    const Rows three = rows.subspan(3 * i);
    grid.second[i] = three[0][second_variable];
    grid.x[i] = column<Three>(three, temperature);
    grid.y[i] = column<Three>(three, index);
  }
  return grid;
}

Parabola parabola(Rows rows, int index) {
  return FitQuadratic(column<Three>(rows, temperature), column<Three>(rows, index));
}

Surface surface(Rows rows, int index, bool is_grid) {
  return is_grid ? FitQuadratic2D(grid(rows, index)) : Surface(parabola(rows, index));
}

// A margin of 0 on the card means 50 K. Rows from 20 to 80 °C with a lower margin of 0 and an
// upper one of 10 give -30 to 90 °C. The rows may rise or fall in temperature.
Range range(const FluidCard& card, const CardRecord& first, const CardRecord& last) {
  const auto margin = [&](int index) { return card.head[index] == 0 ? 50 : card.head[index]; };
  return {std::min(first[temperature], last[temperature]) - margin(head::lower_margin),
          std::max(first[temperature], last[temperature]) + margin(head::upper_margin)};
}

void fit_saturation(const FluidCard& card, PropertyTable& table) {
  const Rows rows = card.saturation;
  const Three t = column<Three>(rows, temperature);
  table.vapour_range = range(card, rows[0], rows[2]);
  table.vapour_pressure = FitAntoine(t, column<Three>(rows, saturation::pressure));
  table.latent_heat = FitLatent(t, column<Three>(rows, saturation::latent_heat), table.critical_temperature);
  table.surface_tension = parabola(rows, saturation::surface_tension);
  table.vapour_heat_capacity = parabola(rows, saturation::heat_capacity);
  table.vapour_conductivity = parabola(rows, saturation::conductivity);
  table.vapour_viscosity = parabola(rows, saturation::viscosity);
  table.glide = parabola(rows, saturation::glide);
}

void fit_liquid(const FluidCard& card, PropertyTable& table) {
  const Rows rows = card.liquid;
  const bool is_grid = table.liquid_depends_on_quality = rows.size() == rows_of_a_grid;
  table.liquid_range = range(card, rows[0], rows[2]);
  table.liquid_density = surface(rows, liquid::density, is_grid);
  table.liquid_heat_capacity = surface(rows, liquid::heat_capacity, is_grid);
  table.liquid_conductivity = surface(rows, liquid::conductivity, is_grid);
  table.flow_index = surface(rows, liquid::flow_index, is_grid);
  table.boiling_point_elevation = surface(rows, liquid::elevation, is_grid);
  // Viscosity is fitted as an exponential rather than a parabola. With three rows only the first
  // curve is set; the others keep the values they had when the table was created.
  if (is_grid)
    table.liquid_viscosity = FitExp2D(grid(rows, liquid::viscosity));
  else
    table.liquid_viscosity.curves[0] = FitExp(column<Three>(rows, temperature), column<Three>(rows, liquid::viscosity));
}

void fit_gas(const FluidCard& card, PropertyTable& table) {
  const Rows rows = card.gas;
  // Nine rows with equal heat capacities in rows 0 and 3 count as independent of the second
  // variable, and only the first three are then fitted. The size is tested first because a card of
  // three rows has no row 3.
  const bool is_grid = rows.size() == rows_of_a_grid && rows[0][gas::heat_capacity] != rows[3][gas::heat_capacity];
  table.gas_range = range(card, rows[0], rows[2]);
  table.gas_heat_capacity = surface(rows, gas::heat_capacity, is_grid);
  table.gas_conductivity = surface(rows, gas::conductivity, is_grid);
  table.gas_viscosity = surface(rows, gas::viscosity, is_grid);
}

MixtureTable::Liquid mixture_liquid(Rows rows, double boiling_range) {
  return {column<Points>(rows, liquid::density),      column<Points>(rows, liquid::heat_capacity),
          column<Points>(rows, liquid::conductivity), column<Points>(rows, liquid::viscosity),
          column<Points>(rows, liquid::flow_index),   boiling_range};
}

/// The ratio of all heat to the vapour's sensible heat has no value where no vapour is left: it is taken halfway there.
void complete_heat_ratio(MixtureTable& m) {
  if (m.heat_ratio[9] != 0 && m.heat_ratio[10] != 0) return;
  // `dry` is the first of the last two points without a ratio, `wet` the one before it. If both
  // lack one, only point 9 is filled.
  const int wet = m.heat_ratio[9] == 0 ? 8 : 9, dry = wet + 1;
  if (m.quality[wet] <= 0 || m.temperature[dry] == m.temperature[wet]) return;
  // Half the quality of the wet point stands for the stretch between the two: 0.1 there gives
  // 0.05. The result is divided by it, hence the check for a positive quality above.
  const double quality = m.quality[wet] / 2;
  const double slope = (m.quality[dry] - m.quality[wet]) / (m.temperature[dry] - m.temperature[wet]);
  m.heat_ratio[dry] =
      (slope * m.latent_heat[dry] + m.liquid[0].heat_capacity[wet] * (1 - quality)) / (quality * m.heat_capacity[dry]);
}

void copy_mixture(const FluidCard& card, PropertyTable& table) {
  constexpr std::size_t points = std::tuple_size_v<Points>;
  constexpr double far_from_critical = -200;  // see `VapourProps::critical_pressure`
  const Rows vapour = card.saturation, liquids = card.liquid;
  table.vapour_range = table.liquid_range = range(card, vapour[0], vapour[points - 1]);
  MixtureTable& m = table.mixture;
  m.quality = column<Points>(vapour, second_variable);
  m.temperature = column<Points>(vapour, temperature);
  m.molar_mass = column<Points>(vapour, saturation::molar_mass);
  m.surface_tension = column<Points>(vapour, saturation::surface_tension);
  m.latent_heat = column<Points>(vapour, saturation::latent_heat);
  m.heat_capacity = column<Points>(vapour, saturation::heat_capacity);
  m.conductivity = column<Points>(vapour, saturation::conductivity);
  m.viscosity = column<Points>(vapour, saturation::viscosity);
  m.gas_resistance = column<Points>(vapour, saturation::gas_resistance);
  m.heat_ratio = column<Points>(vapour, saturation::heat_ratio);
  m.temperature_per_bar = column<Points>(vapour, saturation::temperature_per_bar);
  m.critical_temperature = column<Points>(liquids, liquid::critical_temperature);
  m.critical_pressure = column<Points>(liquids, liquid::critical_pressure);
  // Entries near zero become -200. `critical_pressure_at` then answers 200 times the pressure, 400
  // bar at 2 bar, and `EvalVapour` takes the density from the critical temperature column instead
  // of the equation of state.
  for (double& pressure : m.critical_pressure)
    if (std::abs(pressure) < 0.01) pressure = far_from_critical;
  m.liquid[0] = mixture_liquid(liquids, card.head[head::first_boiling_range]);
  m.first_liquid_share = column<Points>(liquids, liquid::share);
  // The second liquid's rows follow those of the first. The size must be tested before row
  // `points` is read, and a density of 0 there means that there is no second liquid.
  m.has_two_liquids = liquids.size() == 2 * points && liquids[points][liquid::density] != 0;
  if (m.has_two_liquids) m.liquid[1] = mixture_liquid(liquids.subspan(points), card.head[head::second_boiling_range]);
  m.dew_end_pressure = liquids[0][second_variable];
  m.bubble_end_pressure = liquids[points - 1][second_variable];
  complete_heat_ratio(m);
}

}  // namespace

PropertyTable BuildPropertyTable(const FluidCard& card) {
  PropertyTable table{};
  table.kind = card.kind;
  // The head values come before the fits because `fit_saturation` passes the critical temperature
  // on to the latent heat curve.
  table.critical_pressure = card.head[head::critical_pressure];
  table.critical_temperature = card.head[head::critical_temperature];
  table.molar_mass = card.head[head::molar_mass];
  if (card.kind == TableKind::two_phase) fit_saturation(card, table);
  if (card.kind == TableKind::two_phase || card.kind == TableKind::liquid) fit_liquid(card, table);
  // Two-phase fluids and mixtures need the gas curves too, for vapour that is warmer than its
  // saturation.
  if (card.kind != TableKind::liquid) fit_gas(card, table);
  if (card.kind == TableKind::mixture) copy_mixture(card, table);
  return table;
}

}  // namespace hxcore
