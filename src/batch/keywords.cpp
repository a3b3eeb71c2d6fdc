/*
 * Reads one line of the keyword file: it finds the label, cuts off the value in front of it, and
 * passes the value to the action that a table lists for that label. Values of a stage go into the
 * work copy of the reading; refrigerant, unit systems, compressors and interstage data go to
 * shared records. The order of lines counts, since a unit system applies to the lines behind it
 * and a designation decides which stage the following values belong to.
 */
#include "batch/keywords.h"

#include <string>
#include <variant>

#include "base/field_reader.h"
#include "base/keyword_text.h"
#include "base/quantity_units.h"
#include "batch/ranges.h"
#include "batch/units.h"
#include "records/component_definitions.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/refrigerant_selection.h"
#include "records/unit_definition.h"

namespace batch {

namespace {

namespace economizer = records::economizer;
namespace oil_cooling = records::oil_cooling;
using records::Stage;
using records::StageRecord;

// Text that is no number leaves the target as it was and gives false. A number out of range
// becomes the fallback and still counts as read.
bool read_whole(const Reading& reading, Range<Int> range, Int& target) {
  const auto value = base::read_fixed_field<Int>(reading.value.padded());
  if (value) target = range.admit(*value);
  return value.has_value();
}

// The member pointer names the field to fill, so one type serves several keywords and the table
// can stay constant.
struct WholeField {
  Int StageRecord::*field;
  Range<Int> range;

  bool operator()(Reading& reading) const { return read_whole(reading, range, reading.work.*field); }
};

struct RealField {
  Real StageRecord::*field;
  std::string_view unit_text;
  Range<Real> range;

  bool operator()(Reading& reading) const {
    const auto value = base::read_fixed_field<Real>(reading.value.padded());
    if (!value) return false;
    // Converted before the range is applied, because the limits are in internal units. The
    // fallback is an internal value too and is not converted.
    reading.work.*field = range.admit(unit_text == quantity::none ? *value : to_internal_unit(unit_text, *value));
    return true;
  }
};

// A difference from 0 to 100 is kept. One of 120 becomes the fallback, which is 10 for the
// economizer's leaving difference and 0 where none is given.
constexpr RealField difference(Real StageRecord::*field, Real fallback = 0) {
  return {field, quantity::difference, {0, 100, fallback}};
}

constexpr Range<Int> unit_system_range = {0, 2, 0};

bool read_input_system(Reading& reading) {
  if (!read_whole(reading, unit_system_range, unit_systems.input)) return false;
  // Takes effect from the next line on; values already read keep their conversion.
  base::active_unit_system = unit_systems.input;
  return true;
}

bool read_output_system(Reading& reading) {
  // Stored without being activated, since the remaining input lines still have to be converted
  // from the input system.
  return read_whole(reading, unit_system_range, unit_systems.output);
}

bool read_refrigerant(Reading& reading) {
  auto& refrigerant = records::refrigerant_selection;
  const Int code = records::medium_code(reading.value.characters(1, 4), records::MediumClass::refrigerants);
  // A code beyond the last refrigerant is replaced by R717.
  refrigerant.code = code > records::medium::last_refrigerant ? records::medium::r717 : code;
  std::string name = records::medium_name(refrigerant.code).str();
  std::erase(name, ' ');
  // The designation is kept without its "R": a name "R 717" loses its blank and ends as "717". The
  // head of the result file puts the letter back.
  refrigerant.designation = name.substr(name.starts_with('R') ? 1 : 0);
  return true;
}

/// "KRD 108SR", "KRD 108 SR" and "KRD,108,S,R" are the same.
void decode_designation(Text<20> text, records::CompressorDefinition& compressor) {
  base::turn_into_upper_case(text);
  Text<20> family, size, letters, rest;
  const base::TextSpan words[] = {family, size, letters, rest};
  base::split_words(text.padded(), words);
  // A word that is missing leaves its field alone, so family and model number can carry over from
  // before. The two letters can't, as they are cleared first.
  const auto take = [](auto& field, std::string_view given) {
    if (!without_padding(given).empty()) field = given;
  };
  compressor.length_letter = compressor.drive_letter = "";
  take(compressor.family_code, family.characters(1, 4));
  take(compressor.model_number, size.characters(1, 3));
  // In "KRD 108SR" the letters are columns 4 and 5 of the second word. In "KRD 108 SR" they are
  // the third word, and in "KRD,108,S,R" the third and fourth. Later words overrule earlier ones.
  take(compressor.length_letter, size.characters(4, 4));
  take(compressor.drive_letter, size.characters(5, 5));
  take(compressor.length_letter, letters.characters(1, 1));
  take(compressor.drive_letter, letters.characters(2, 2));
  take(compressor.drive_letter, rest.characters(1, 1));
  if (compressor.family_code == "NONE") compressor.family_code = "";
}

/// Begins the section of a stage; what has been read so far belongs to the other one.
struct Designation {
  Stage stage;

  bool operator()(Reading& reading) const {
    reading.stage = stage;
    // After a high stage section, a low stage designation stores the work copy as the high stage.
    // The copy is not cleared, so the low stage starts from the same values, and the end of the
    // file stores it in turn.
    records::stage_data.stage[stage == Stage::high ? Stage::low : Stage::high] = reading.work;
    decode_designation(reading.value, records::component_definitions.compressor[stage]);
    return true;
  }
};

bool read_oil(Reading& reading) {
  // The fallback is the oil number of a fresh stage record, so a number outside 301 to 399 gives
  // the default oil. The name is then looked up again to match the number.
  if (!read_whole(reading, {301, 399, StageRecord().oil_number}, reading.work.oil_number)) return false;
  records::component_definitions.compressor[reading.stage].oil_name = records::medium_name(reading.work.oil_number);
  return true;
}

bool read_economizer(Reading& reading) {
  Int& mode = reading.work.economizer_mode;
  if (base::is_numeric(reading.value.padded()))
    return read_whole(reading, {economizer::none, economizer::closed, economizer::none}, mode);
  const auto word = reading.value.view();
  // The line was turned into lower case, so small letters are compared. A word with another first
  // letter means no economizer.
  mode = word.starts_with('c') ? economizer::closed : word.starts_with('o') ? economizer::open : economizer::none;
  return true;
}

bool read_interstage_kind(Reading& reading) {
  using records::Interstage;
  // The kinds are capital letters, while the line is in lower case by now, so the letter is raised
  // before it is compared.
  const auto kind = Interstage(base::upper_case_letter(reading.value[0]));
  const bool offered = kind == Interstage::closed || kind == Interstage::booster;
  records::unit_definition.head.interstage_kind = offered ? kind : Interstage::open;
  return true;
}

bool read_interstage_approach(Reading& reading) {
  // The value goes into the liquid subcooling of the work copy as well. The result file shows that
  // field of the low stage as the interstage leaving difference.
  if (!difference(&StageRecord::liquid_subcooling)(reading)) return false;
  records::unit_definition.head.interstage_approach = reading.work.liquid_subcooling;
  return true;
}

struct Keyword {
  std::string_view label;
  std::variant<bool (*)(Reading&), Designation, WholeField, RealField> action;
};

// The ranges are {lowest, highest, fallback}, in internal units.
constexpr Keyword keywords[] = {
    {"input unit system", read_input_system},
    {"output unit system", read_output_system},
    {"refrigerant designation", read_refrigerant},
    {"high stage compressor designation", Designation{Stage::high}},
    {"low stage compressor designation", Designation{Stage::low}},
    {"number of compressors", RealField{&StageRecord::number_of_compressors, quantity::none, {0.1f, 100, 1}}},
    {"load percentage", RealField{&StageRecord::load, quantity::none, {1, 100, 100}}},
    {"drive shaft speed", RealField{&StageRecord::shaft_speed, quantity::speed, {1, 10000, 25}}},
    {"port number", WholeField{&StageRecord::port_number, {0, 5, 0}}},
    {"fixed volume ratio", RealField{&StageRecord::fixed_volume_ratio, quantity::none, {1, 10, 0}}},
    {"oil number", read_oil},
    {"oil cooling mode", WholeField{&StageRecord::oil_cooling_mode,
                                    {oil_cooling::injection, oil_cooling::refrigerant, oil_cooling::refrigerant}}},
    {"economizer mode", read_economizer},
    {"economizer leaving difference", difference(&StageRecord::economizer_approach, 10)},
    {"eco. to port pressure loss", difference(&StageRecord::economizer_port_loss, 1)},
    {"evaporating temperature",
     RealField{&StageRecord::evaporating_temperature, quantity::temperature, {-200, 200, -10}}},
    {"condensing temperature", RealField{&StageRecord::condensing_temperature, quantity::temperature, {-200, 300, 35}}},
    {"compressor suction line loss", difference(&StageRecord::suction_line_loss)},
    {"compressor discharge line loss", difference(&StageRecord::discharge_line_loss)},
    {"evaporator superheat", difference(&StageRecord::suction_superheat)},
    {"compressor suction line superheat", difference(&StageRecord::suction_line_superheat)},
    {"compressor liquid subcooling", difference(&StageRecord::liquid_subcooling)},
    {"side load capacity", RealField{&StageRecord::side_load_capacity, quantity::capacity, {0.1f, 10000, 0}}},
    {"side load suction superheat", difference(&StageRecord::side_load_superheat)},
    {"side load liquid subcooling", difference(&StageRecord::side_load_subcooling)},
    {"side load suction line loss", difference(&StageRecord::side_load_line_loss)},
    {"interstage cooling system", read_interstage_kind},
    {"closed interstage leaving difference", read_interstage_approach},
};

}  // namespace

bool read_keyword_line(Text<255> line, Reading& reading) {
  if (line.blank()) return true;
  base::turn_into_lower_case(line);
  reading.value = "";
  for (const Keyword& keyword : keywords) {
    // A label counts with the blanks that fill it up to 40 columns.
    const auto column = line.padded().find(Text<40>(keyword.label).padded());
    // A label in the first column leaves no room for a value, so it counts as not found and the
    // search goes on.
    if (column == std::string_view::npos || column == 0) continue;
    reading.value = line.padded().substr(0, column);
    // Blanks separate the words of a designation and must stay there. Elsewhere they go, so that a
    // value may stand anywhere in front of its label.
    if (!std::holds_alternative<Designation>(keyword.action)) base::remove_blanks(reading.value);
    // A blank value returns before the action runs: the field keeps what it had, and a blank
    // designation opens no section.
    return reading.value.blank() || std::visit([&](const auto& read) { return read(reading); }, keyword.action);
  }
  return true;
}

}  // namespace batch
