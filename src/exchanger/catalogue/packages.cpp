/*
 * Matches the plant's compressor, evaporator and condenser against two compiled tables to
 * recognise a package, and takes its measures from PACKAGES.XML. `identify_package` has to run
 * first, because it leaves the kind in `unit_results.plant` by which `find_package_data` searches.
 * The writing functions calculate nothing: they put out what the plant record and the exchanger
 * entries hold at that moment. The file is not cached but read anew by both functions that need
 * it.
 */
#include "exchanger/catalogue/packages.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/one_of.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/element_file.h"
#include "exchanger/common/positions.h"
#include "records/exchanger_results.h"
#include "records/poller_state.h"
#include "records/unit_results.h"

namespace exchanger {
namespace {

using records::component_definitions;

namespace unit_kind = records::unit_kind;

/// The plate of a compressor's packages. A blank model number fits all of the family.
struct StandardPlate {
  // The rows are tried from top to bottom and the first fit wins, so a row for a whole family
  // would have to stand behind the rows for its single models.
  std::string_view family, model_number, plate;
};
/// Packages with exchangers of these types. A blank plate fits any evaporator model.
struct PackageKind {
  std::string_view evaporator, condenser, plate;
  Int kind;
  std::string_view name;
};

// clang-format off
constexpr StandardPlate standard_plates[] = {
    {"KRD", "",    "SW315"},
    {"NRV", "120", "SW315"},
    {"NRV", "128", "SW315"},
    {"NRV", "151", "SW315"},
    {"NRV", "163", "SW315"},
    {"NRV", "193", "SW315"},
    {"NRV", "233", "SW480"},
    {"NRV", "283", "SW480"},
    {"NRV", "355", "SW800"},
    {"VLN", "",    "SW155"},
    {"GZA", "",    "GX155"},
    {"GZE", "",    "GX155"},
};

// Four kinds share the same evaporator and condenser types, and only the plate tells them apart. A
// new row must not fit a combination that an earlier row already covers, or it is never reached.
constexpr PackageKind package_kinds[] = {
    {types::glc_evaporator,             types::glc_condenser,             "SW155", unit_kind::glc_76,      "GLC_76"},
    {types::glc_evaporator,             types::glc_condenser,             "SW315", unit_kind::glc_100,     "GLC_100"},
    {types::glc_evaporator,             types::glc_condenser,             "SW480", unit_kind::glc_150,     "GLC_150"},
    {types::glc_evaporator,             types::glc_condenser,             "SW800", unit_kind::glc_200,     "GLC_200"},
    {types::glacorin_evaporator,        types::glacorin_condenser,        "",      unit_kind::glacorin,    "Glacorin"},
    {types::second_glacorin_evaporator, types::second_glacorin_condenser, "",      unit_kind::glacorin,    "Glacorin"},
    {types::glacorin_evaporator,        types::lp_glacorin_condenser,     "",      unit_kind::lp_glacorin, "LP-Glacorin"},
    {types::second_glacorin_evaporator, types::lp_glacorin_condenser,     "",      unit_kind::lp_glacorin, "LP-Glacorin"},
    {types::meqt_evaporator,            types::meqt_condenser,            "",      unit_kind::meqt,        "MEQT"},
};
// clang-format on

/// One package of the data folder.
struct PackageData {
  // Tags that are absent from the file leave these zeros in place.
  Int kind = 0;
  // Family code and model number behind each other, as `find_package_data` joins them.
  Text<7> compressor;  // "?" fits any character
  Real length = 0, width = 0, height = 0, weight = 0;
  Int dampers = 0;
  Real charge = 0;
};

// The table binds each tag to the field it fills. An unknown tag changes nothing, so the file may
// hold further elements.
void read_element(std::string_view tag, std::string_view line, PackageData& package) {
  const struct {
    std::string_view tag;
    Real& value;
  } reals[] = {{"length", package.length},
               {"width", package.width},
               {"height", package.height},
               {"weight", package.weight},
               {"charge", package.charge}};
  for (const auto& real : reals)
    if (tag == real.tag) real.value = elements::read_real(line);
  if (tag == "kind") package.kind = elements::read_integer(line);
  if (tag == "dampers") package.dampers = elements::read_integer(line);
  if (tag == "compressor") package.compressor = elements::read_text(line);
}

/// The packages in file order; none when the file cannot be read.
std::vector<PackageData> read_packages() {
  std::vector<PackageData> packages;
  // The file name is joined directly to the path, which must therefore end with its separator.
  read_elements(records::poller_state.data_path.str() + "PACKAGES.XML",
                [&packages](std::string_view tag, std::string_view line) {
                  // A "package" line with the start mark opens a new record, and other "package"
                  // lines are passed over. All other elements belong to the record opened last;
                  // those before the first package have no owner and are dropped.
                  if (tag != "package") {
                    if (!packages.empty()) read_element(tag, line, packages.back());
                  } else if (elements::read_text(line) == "*start*") {
                    packages.emplace_back();
                  }
                });
  return packages;
}

bool fits(const Text<7>& pattern, std::string_view compressor) {
  return std::ranges::equal(pattern.padded(), compressor, [](char p, char c) { return p == '?' || p == c; });
}

// Answers a pointer into the constant table, or null when the two types and the plate fit no row.
// The plate is compared only for rows that name one.
const PackageKind* find_kind(const Text<6>& plate) {
  const auto& evaporator = entry_of(Position::evaporator).type_code;
  const auto& condenser = entry_of(Position::condenser).type_code;
  const auto kind = std::ranges::find_if(package_kinds, [&](const PackageKind& k) {
    return evaporator == k.evaporator && condenser == k.condenser && (k.plate.empty() || plate == k.plate);
  });
  return kind == std::end(package_kinds) ? nullptr : kind;
}

}  // namespace

// For example, "NRV" with "233" gives "SW480", and "KRD" gives "SW315" with whatever number. An
// "NRV" number that is not in the table gives a blank text.
Text<6> standard_plate(const records::CompressorDefinition& compressor) {
  for (const StandardPlate& row : standard_plates)
    if (compressor.family_code == row.family &&
        (row.model_number.empty() || compressor.model_number == row.model_number))
      return row.plate;
  return {};
}

void identify_package(Status& status) {
  status = 0;
  const auto& compressor = component_definitions.compressor.high;
  // Without a compressor there is no package to recognise; this is no error, so the status stays
  // 0.
  if (compressor.family_code.blank()) return;
  const Text<6>& model = entry_of(Position::evaporator).model;
  const Text<6> standard = standard_plate(compressor);
  // While the model is only a family such as "SW####", the plate is not chosen yet and the
  // compressor's standard plate stands in for it. With compressor "NRV" "233" and the GLC types,
  // the search then runs with "SW480" and finds GLC_150.
  const bool plates_open = is_plate_family(model);
  const PackageKind* kind = find_kind(plates_open ? standard : model);
  if (!kind) return;

  auto& plant = records::unit_results.plant;
  plant.unit_kind = kind->kind;
  plant.unit_name = std::string(kind->name) + " " + compressor.family_code.str() + compressor.model_number.str() +
                    compressor.length_letter.str();
  const bool has_plates = base::is_one_of(entry_of(Position::evaporator).type_code, package_plate_types);
  auto& results = records::exchanger_results;
  // The evaporator counts as standard when its type has no package plates, when the plates are
  // still open, or when the model is the compressor's standard plate.
  results.package_standard = !has_plates || plates_open || model == standard;
  // The packages are read only to learn whether there are any; an empty file counts as unreadable
  // too.
  const bool readable = !read_packages().empty();
  results.package_failed = results.package_handled = !readable;
  if (readable) return;
  // The negative sign keeps the recognised kind while marking that its data are missing. The name
  // written above stays.
  plant.unit_kind = -kind->kind;
  status = 1;
}

void find_package_data(Status& status) {
  const auto& compressor = component_definitions.compressor.high;
  // Both parts keep their padding, so that the model number starts at the same column as in the
  // patterns of the file.
  const std::string name = std::string(compressor.family_code.padded()) + std::string(compressor.model_number.padded());
  auto& plant = records::unit_results.plant;
  PackageData found;
  status = 1;
  for (const PackageData& package : read_packages()) {
    // The first fit in file order wins, so a package for one compressor must stand before one with
    // "?" that covers it too.
    if (package.kind != plant.unit_kind || !fits(package.compressor, name)) continue;
    found = package;
    status = 0;
    break;
  }
  // Written without a fit as well: `found` then holds zeros, which replace the measures of an
  // earlier package.
  plant.length = found.length;
  plant.width = found.width;
  plant.height = found.height;
  plant.weight = found.weight;
  plant.vibration_dampers = found.dampers;
  plant.charge[0] = found.charge;
}

void write_package_details() {
  // Appending keeps what the document already holds.
  const elements::ElementTarget document{elements::ElementMode::append};
  const auto& plant = records::unit_results.plant;
  elements::open_section(document, "package_details");
  elements::write_text(document, "name", plant.unit_name);
  elements::write_real(document, "length", plant.length);
  elements::write_real(document, "width", plant.width);
  elements::write_real(document, "height", plant.height);
  elements::write_real(document, "weight", plant.weight);
  // Called before the section is closed, so that the exchangers stand inside the package details.
  write_package_exchangers();
  elements::close_section(document, "package_details");
}

void write_package_exchangers() {
  constexpr struct {
    Position position;
    std::string_view section;
  } exchangers[] = {{Position::evaporator, "evaporator"},      {Position::condenser, "condenser"},
                    {Position::subcooler, "subcooler"},        {Position::desuperheater, "desuperheater"},
                    {Position::high_oil_cooler, "oil_cooler"}, {Position::high_economizer, "economizer"}};
  const elements::ElementTarget document{elements::ElementMode::append};
  for (const auto& exchanger : exchangers) {
    const auto& entry = entry_of(exchanger.position);
    // A blank type means that the unit has no such exchanger, and its section is left out
    // entirely.
    if (entry.type_code.blank()) continue;
    elements::open_section(document, exchanger.section);
    // The element "name" carries the type code and "type" the model.
    elements::write_text(document, "name", entry.type_code);
    elements::write_text(document, "type", entry.model);
    elements::close_section(document, exchanger.section);
  }
}

}  // namespace exchanger
