/*
 * Looks up engineering data by keys that already stand in the caller's record and copies the
 * matching row into it. Where several rows fit, the first one wins, so their order in a table
 * matters; only the shaft lookup gathers all its rows. The calls build on each other:
 * PackageDataBase writes the valve names that ValveDataBase reads, and GetCompGeom the names of
 * gear and bearings for their own lookups. Names are views, so the text behind the tables must
 * outlive the records.
 */
#include "kesto/package_tables.h"

#include <algorithm>

#include "kesto/diagnostics.h"
#include "kesto_tables.h"
#include "kestofluids/refrigerant_index.h"

namespace kesto {
namespace {

using rating_status::row_not_found;

// The result points into the table itself and is null when no row matches.
template <class Row>
const Row* first_row(std::span<const Row> rows, auto matches) {
  const auto row = std::ranges::find_if(rows, matches);
  return row == rows.end() ? nullptr : &*row;
}

template <class Row>
const Row* row_named(std::span<const Row> rows, std::string_view name) {
  return first_row(rows, [&](const Row& row) { return row.name == name; });
}

Status report_missing(std::string_view title, std::string_view text, std::string_view name) {
  show_message(title, std::string(text).append(name));
  return row_not_found;
}

// A leading blank is enough to count as no part. The test for an empty name comes first, since
// front() needs at least one character.
bool names_no_part(std::string_view name) {
  return name.empty() || name.front() == ' ' || name == "NA" || name == "NONE";
}

RefrigerantClass class_of(Int refrigerant) {
  return refrigerant == kestofluids::refrigerant::r717 ? RefrigerantClass::ammonia : RefrigerantClass::others;
}

// The first index of `options` is the option, the second the place in the row of valves: the
// second option gives valve 0 the name options[1][0]. Any other option than these three leaves the
// names as they are.
void name_valves(ValveSet& set, const std::array<StandardPackageRow::ValveNames, 2>& options) {
  for (std::size_t i = 0; i < set.valves.size(); ++i) {
    if (set.option == ValveOption::none) set.valves[i].name = no_valve;
    if (set.option == ValveOption::first) set.valves[i].name = options[0][i];
    if (set.option == ValveOption::second) set.valves[i].name = options[1][i];
  }
}

}  // namespace

const PackageTables& catalogue_tables() {
  // The spans not named here stay empty, so with these tables each search for a standard package
  // ends in row_not_found.
  static constexpr PackageTables tables{.compressors = catalogue::compressors,
                                        .orifices = catalogue::orifices,
                                        .gears = catalogue::gears,
                                        .shafts = catalogue::shafts};
  return tables;
}

Status PackageDataBase(const PackageTables& tables, PackageRecord& package) {
  // The refrigerant class must be equal here; a row marked `any` gets no special treatment, unlike
  // in GetOrificeSize. A row for one arrangement has to stand before the general one to take
  // precedence.
  const auto* row = first_row(tables.packages, [&](const StandardPackageRow& row) {
    return row.refrigerants == class_of(package.refrigerant) && row.index == package.index &&
           row.series == package.series &&
           (row.arrangement == package.arrangement || row.arrangement == Arrangement::any_for_package);
  });
  // Nothing has been written to the package up to here, so a failed search leaves it unchanged.
  if (!row) {
    show_values("Message from PackageDataBase", "Could not find a standard package for the given information!",
                {{"Package Index = ", double(package.index)},
                 {"Refrig Index = ", double(package.refrigerant)},
                 {"Suction Valve Option = ", double(package.suction_valves.option)}});
    return row_not_found;
  }
  package.family = row->family;
  package.model = row->model;
  package.poles = row->poles;
  package.oil_circuit_iteration = row->oil_circuit_iteration;
  package.oil_circuit_target = row->oil_circuit_target;
  package.regulated_oil_supply = row->regulated_oil_supply;
  package.oil_valve.name = row->oil_valve;
  package.relief_valve.name = row->relief_valve;
  package.relief_valve.setting = row->relief_setting;
  package.pump.rated_flow = row->pump_rated_flow;
  // The names follow the option in each set, which the caller must have chosen before.
  name_valves(package.suction_valves, row->suction_valves);
  name_valves(package.discharge_valves, row->discharge_valves);
  return 0;
}

Status ValveDataBase(const PackageTables& tables, ValveRecord& valve) {
  // A prefix test, so that "None" padded with blanks also counts as no valve.
  if (valve.name.starts_with(no_valve)) {
    valve.law = {};
    return 0;
  }
  const ValveRecord* row = row_named(tables.valves, valve.name);
  if (!row)
    return report_missing("Message from ValveDataBase",
                          "Could not find any information for the given valve!\rRequested Valve: ", valve.name);
  // For a valve of the oil circuit this replaces only name and law; its drop, flows and setting
  // stay.
  valve = *row;
  return 0;
}

Status GetCompGeom(const PackageTables& tables, CompressorRatingRecord& compressor) {
  const auto* row = first_row(tables.compressors, [&](const CompressorGeometry& row) {
    return row.family == compressor.family && row.model == compressor.model;
  });
  if (!row) {
    show_message("Message from GetCompGeom", "Unknown compresor index!");
    return rating_status::unknown_compressor;
  }
  compressor.geometry = *row;
  compressor.gear.name = row->gear;
  // Only name and count are taken over here; the bearing's numbers need GetBearingInfo.
  for (std::size_t place = 0; place < bearing::count; ++place) {
    compressor.bearings[place].name = row->bearings[place].name;
    compressor.bearings[place].count = row->bearings[place].count;
  }
  return 0;
}

CompressorIndex CompGeomByName(std::string_view name, const PackageTables& tables) {
  const CompressorGeometry* row = row_named(tables.compressors, without_padding(name));
  return row ? CompressorIndex{row->family, row->model} : CompressorIndex{};
}

Status GetOrificeSize(const PackageTables& tables, CompressorRatingRecord& compressor) {
  // A speed band excludes its lower end and includes its upper one, so bands that touch do not
  // overlap: 3550 belongs to 0 to 3550, not to 3550 to 4500. The drive speed must be known before
  // the call.
  const auto* row = first_row(tables.orifices, [&](const OrificeRow& row) {
    return row.family == compressor.family && row.model == compressor.model &&
           row.above_speed < compressor.drive_speed && compressor.drive_speed <= row.up_to_speed &&
           (row.arrangement == compressor.arrangement || row.arrangement == Arrangement::any_for_orifice) &&
           (row.refrigerants == class_of(compressor.refrigerant) || row.refrigerants == RefrigerantClass::any);
  });
  if (row) {
    compressor.orifice = row->orifice;
    return 0;
  }
  // The bore survives a failed search; all other values of the orifice go back to their defaults.
  compressor.orifice = {.bore = compressor.orifice.bore, .designation = "XXXXXXXXXXX"};
  show_values("GetOrificeSize",
              "Could not find main oil injection orifice for the given compressor!\rCompressor Family, Model Index: " +
                  std::to_string(compressor.family) + " " + std::to_string(compressor.model),
              {{"FluidIndex = ", double(compressor.refrigerant)}});
  return row_not_found;
}

Status GetGearInfo(const PackageTables& tables, GearRecord& gear) {
  if (names_no_part(gear.name)) {
    // Everything but the name returns to its default. The status differs from 0 although nothing
    // failed, so a caller must tell it from row_not_found.
    gear = {.name = gear.name};
    return rating_status::no_gear;
  }
  const GearRecord* row = row_named(tables.gears, gear.name);
  if (!row)
    return report_missing("Message from GetGearInfo",
                          "Could not find any information for the given gear!\rRequested Gear: ", gear.name);
  gear = *row;
  // The rows carry neither mean value nor ratio, so both are worked out after the copy, which
  // would overwrite them. With 40 driving and 25 driven teeth the ratio is 1.6; the cast prevents
  // a division in whole numbers.
  gear.mean_value = (gear.values[0] + gear.values[1]) / 2;
  gear.ratio = double(gear.driving_teeth) / gear.driven_teeth;
  return 0;
}

Status GetShaftInfo(const PackageTables& tables, std::string_view compressor, ShaftGeometry& shaft) {
  bool found = false;
  // Each row holds one position of one shaft end, so the search goes through the whole table.
  // Positions without a row keep what `shaft` held before.
  for (const ShaftRow& row : tables.shafts) {
    if (row.compressor != compressor) continue;
    ShaftGeometry::End& end = row.end == ShaftEnd::inlet ? shaft.inlet : shaft.outlet;
    // Rows are stored by position, the shaft by quantity. Positions count from 1, and a 0 would
    // index far outside the array.
    for (std::size_t quantity = 0; quantity < row.values.size(); ++quantity)
      end[quantity][row.position - 1] = row.values[quantity];
    found = true;
  }
  if (found) return 0;
  return report_missing(
      "Message from GetShaftInfo",
      "Could not find any shaft geometry information for the given Compressor!\rRequested Compressor: ", compressor);
}

Status GetBearingInfo(const PackageTables& tables, BearingSlot& slot) {
  if (names_no_part(slot.name)) {
    slot.data = {};
    return 0;
  }
  const BearingRow* row = row_named(tables.bearings, slot.name);
  if (!row)
    return report_missing("Message from GetBearingInfo",
                          "Could not find any information for the given bearing!\rRequested bearing: ", slot.name);
  // Column numbers count from 1, in the order in which the slot keeps them: its second value comes
  // from column 6. Columns 5, 7, 8, 9 and 11 are not used.
  constexpr std::size_t columns[] = {1, 6, 10, 12, 13, 14, 2, 3, 4, 15, 16};
  std::ranges::transform(columns, slot.data.begin(), [&](std::size_t column) { return row->values[column - 1]; });
  return 0;
}

}  // namespace kesto
