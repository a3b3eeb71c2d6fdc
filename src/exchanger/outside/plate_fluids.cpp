/*
 * Settles how a medium is named to the plate library: by the number of a record, or by the text of
 * a property file. A liquid is tried against the lists of records first and tabulated when none of
 * them fits; a boiling or condensing refrigerant goes the same way but also needs vapour,
 * saturation and critical data. Tables hold three temperatures: the ends and the middle of the
 * span asked for. A record of 0 in the result means that the text counts, an empty result that
 * properties were not found.
 */
#include "exchanger/outside/plate_fluids.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "auxfluids/brines.h"
#include "base/one_of.h"
#include "exchanger/common/refrigerant_values.h"
#include "exchanger/outside/plate_lines.h"
#include "records/medium_codes.h"
#include "records/refrigerant_selection.h"
#include "refrig/mixtures/constants.h"

namespace exchanger {
namespace {

namespace medium = records::medium;

// The records of catalogue/plate_fluids.txt, by medium code: 201 to 204 are the common brines, 255 is sea water, 256 to
// 260 are ready-made brines.
constexpr Int recorded_refrigerants[] = {
    medium::r22,   medium::r134a, medium::r404a, medium::r407c, medium::r507,  medium::r410a, medium::r290d,
    medium::r744d, medium::r717,  medium::r290l, medium::r744l, medium::r404l, medium::r507l, medium::r410l,
    medium::r407l, medium::r404n, medium::r507n, medium::r410n, medium::r407n, medium::r290,  medium::r744};
// The brines 201 to 204 are not listed here because their records count only within a range of
// concentration, see `recorded_brines`.
constexpr Int recorded_media[] = {medium::water, 255, 256, 257, 258, 259, 260, medium::air};

struct RecordedBrine {
  Int medium;
  Real weakest, strongest;  // %
};
// Both bounds belong to the range: 203 at 10 % goes by its record, at 25 % it is tabulated.
constexpr RecordedBrine recorded_brines[] = {{201, 14.6f, 30}, {202, 0, 60}, {203, 6, 23.2f}, {204, 0, 60}};

constexpr Int first_oil_record = 501;
// The position in this list is added to `first_oil_record`, so the order must stay: grade 68 is
// record 503.
constexpr double oil_grades[] = {32, 46, 68, 100, 150, 220};  // mm²/s at 40 °C

constexpr Real below_critical = 5;  // K; closer to it the property models fail

std::optional<PlateFluid> nearest_oil_grade(const PlateSide& side) {
  FluidProperties at_40;
  if (find_side_properties(side, 40, at_40) != 0) return {};
  const double grade = 1e6 * at_40.viscosity / at_40.density;
  // Distance is measured as a ratio, since the grades grow by steps of about one half: 56 mm²/s
  // goes to 68 (ln 0.194) and not to 46 (ln 0.197), although 46 is nearer by difference.
  const auto nearest =
      std::ranges::min_element(oil_grades, {}, [=](double g) { return std::abs(std::log(g / grade)); });
  return PlateFluid{first_oil_record + Int(nearest - oil_grades), {}, {}};
}

/// A medium at one temperature, in the units of the property file.
struct Row {
  using Value = std::optional<Real>;
  // Rows are filled by position, so the members must keep this order. An empty value is written as
  // the filler of `PlateLines::real`.
  Value temperature, density, heat_capacity, conductivity, viscosity;
  Value vapour_temperature = {}, vapour_heat_capacity = {}, vapour_conductivity = {}, vapour_viscosity = {};
  Value pressure = {}, latent_heat = {};
};

struct Constants {
  Real molar_mass, critical_pressure, critical_temperature;  // g/mol, bar, °C
};

// Writes quantity by quantity, each at all three temperatures: 5 leading lines, then 11 columns of
// 3 values. Without constants the file is marked as liquid only, and molar mass and critical data
// get the filler.
std::string property_file(std::string_view name, const std::array<Row, 3>& rows, std::optional<Constants> constants) {
  constexpr std::pair<Row::Value Row::*, std::string_view> columns[] = {
      {&Row::temperature, "liquid temperature, C"},
      {&Row::density, "liquid density, kg/m3"},
      {&Row::heat_capacity, "liquid specific heat, kJ/(kg K)"},
      {&Row::conductivity, "liquid conductivity, W/(m K)"},
      {&Row::viscosity, "liquid viscosity, mPa s"},
      {&Row::vapour_temperature, "vapour temperature, C"},
      {&Row::vapour_heat_capacity, "vapour specific heat, kJ/(kg K)"},
      {&Row::vapour_conductivity, "vapour conductivity, W/(m K)"},
      {&Row::vapour_viscosity, "vapour viscosity, mPa s"},
      {&Row::pressure, "saturation pressure, bar"},
      {&Row::latent_heat, "latent heat, kJ/kg"}};
  constexpr std::size_t name_columns = 18;
  const auto constant = [&](Real Constants::*value) {
    return constants ? Row::Value(*constants.*value) : std::nullopt;
  };
  PlateLines lines;
  lines.whole(constants ? 0 : 1, "liquid only");
  lines.quoted(name, "name", name_columns);
  lines.real(constant(&Constants::molar_mass), "molecular weight");
  lines.real(constant(&Constants::critical_pressure), "critical pressure, bar");
  lines.real(constant(&Constants::critical_temperature), "critical temperature, C");
  for (const auto& [column, column_name] : columns)
    for (const Row& row : rows) lines.real(row.*column, column_name);
  return lines.text();
}

std::array<Real, 3> three_temperatures(TemperatureSpan span) {
  return {span.lowest, (span.lowest + span.highest) / 2, span.highest};
}

std::optional<PlateFluid> tabulate_liquid(const PlateSide& side, TemperatureSpan span) {
  std::array<Row, 3> rows;
  auto row = rows.begin();
  for (const Real temperature : three_temperatures(span)) {
    FluidProperties fluid = side.fluid;
    Status ignored = 0;  // a brine below its freezing point has properties all the same
    // Of a stated medium, density, heat capacity and conductivity stay those at the mean
    // temperature; the viscosity alone is shifted, at 40 °C with a mean of 60 °C by -20 K.
    if (side.medium == medium::stated)
      fluid.viscosity = auxfluids::shifted_viscosity(fluid.viscosity, temperature - side.mean_temperature(), ignored);
    else
      ignored = find_side_properties(side, temperature, fluid);
    if (!(std::min({fluid.density, fluid.heat_capacity, fluid.conductivity, side.fluid.viscosity}) > 0)) return {};
    *row++ = {temperature, fluid.density, fluid.heat_capacity, fluid.conductivity, 1000 * fluid.viscosity};
  }
  return PlateFluid{0, {}, property_file("MEDIUM " + std::to_string(side.medium), rows, {})};
}

}  // namespace

std::optional<PlateFluid> describe_liquid(const PlateSide& side, TemperatureSpan span) {
  if (medium::is_refrigerant(side.medium) && base::is_one_of(medium::own_code(side.medium), recorded_refrigerants))
    return PlateFluid{medium::own_code(side.medium), {}, {}};
  if (base::is_one_of(side.medium, recorded_media)) return PlateFluid{side.medium, {}, {}};
  if (medium::is_oil(side.medium)) return nearest_oil_grade(side);
  for (const RecordedBrine& brine : recorded_brines)
    if (brine.medium == side.medium && side.companion >= brine.weakest && side.companion <= brine.strongest)
      return PlateFluid{side.medium, side.companion, {}};
  return tabulate_liquid(side, span);
}

std::optional<PlateFluid> describe_refrigerant(Int refrigerant, TemperatureSpan span) {
  if (base::is_one_of(refrigerant, recorded_refrigerants)) return PlateFluid{refrigerant, {}, {}};
  constexpr Real bar = 1e5f;
  const Real critical = refrig::critical_temperature(refrigerant);
  // The upper end is held back and the middle follows it. With a critical point of 101 °C, a span
  // of 20 to 110 °C is tabulated at 20, 58 and 96 °C.
  span.highest = std::min(span.highest, critical - below_critical);
  std::array<Row, 3> rows;
  auto row = rows.begin();
  for (const Real t : three_temperatures(span)) {
    records::CycleValues at;
    // One temperature for evaporation, liquid and suction gives both phases at saturation, so the
    // suction values are those of vapour without superheat.
    if (copy_cycle_values(refrigerant, {t, t, t}, at) != 0) return {};
    *row++ = {t,
              1 / at.evaporating_liquid_volume,
              at.evaporating_liquid_heat_capacity,
              at.evaporating_liquid_conductivity,
              1000 * at.evaporating_liquid_viscosity,
              t,
              at.suction_heat_capacity,
              at.suction_conductivity,
              1000 * at.suction_viscosity,
              at.evaporating_pressure / bar,
              at.evaporating_vapour_enthalpy - at.evaporating_liquid_enthalpy};
  }
  Constants constants{0, refrig::critical_pressure(refrigerant) / bar, critical};
  Status status = 0;
  refrig::find_molar_mass(refrigerant, constants.molar_mass, status);
  if (status != 0 || constants.critical_pressure <= 0) return {};
  return PlateFluid{0, {}, property_file("REFRIGERANT " + std::to_string(refrigerant), rows, constants)};
}

Status find_refrigerant_states(Real saturation, Real liquid, Real superheat, records::CycleValues& states) {
  const Int refrigerant = records::refrigerant_selection.code;
  // Saturation wins over the critical limit: with a critical point of 96 °C, liquid at 95 °C is
  // taken at 91 °C, but at a saturation of 93 °C it is taken at 93 °C.
  liquid = std::max(saturation, std::min(liquid, refrig::critical_temperature(refrigerant) - below_critical));
  return copy_cycle_values(refrigerant, {saturation, liquid, saturation + superheat}, states);
}

}  // namespace exchanger
