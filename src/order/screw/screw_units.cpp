/*
 * Turns a screw unit's size, variant, drive and equipment into order codes made of a letter and a
 * number, and adds a line for each. Three paths cover three groups of sizes. A helper that finds
 * no matching entry reports it to its caller, which refuses the order; lines added before that
 * aren't taken back here. The oil separator, the messages and the flag for high discharge pressure
 * come from shared records, which must be filled before these functions run.
 */
#include "order/screw/screw_units.h"

#include <algorithm>

#include "drives/motors.h"
#include "exchanger/catalogue/type_tables.h"
#include "models/type_codes.h"
#include "order/input/header_items.h"
#include "order/input/reasons.h"
#include "order/items/order_lines.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/unit_results.h"

namespace order {

namespace {

namespace oil_cooling = records::oil_cooling;
namespace types = exchanger::types;

void add(const OrderedUnit& unit, char letter, Int number) {
  add_order_line(unit.code(option_code(letter, number)), unit.stage);
}

bool has_economizer(const OrderedUnit& unit) {
  return unit.record.economizer_mode > records::economizer::none;
}

// --- 110 to 202 ---

/// False when the volume ratio is neither automatic nor manual.
bool add_unit_code(const OrderedUnit& unit) {
  // The flags are Int because they are added as 0 or 1 into the code numbers below.
  const Int female = unit.drive == records::drive::female, shorter = unit.variant == length::short_build;
  const bool has_drive = female || unit.drive == records::drive::male;
  const bool has_code = has_drive && (shorter || unit.variant == length::long_build);
  if (unit.size == "110") {
    const Int second = !has_economizer(unit) && unit.record.oil_cooling_mode != oil_cooling::injection;
    // Each combination has its own number from 101 to 108: a short build with female drive, no
    // economizer and a mode other than injection gives 101 + 4 + 2 + 1 = 108.
    if (has_code) add(unit, 'U', 101 + 4 * shorter + 2 * female + second);
    return true;
  }
  if (unit.size == "128") {
    if (has_drive) add(unit, 'U', 109 + female);
    return true;
  }
  // Sizes 110 and 128 have returned by now, so they need no choice of volume control in the
  // header.
  const auto choice = chosen_text(header_item::volume_control, unit.stage);
  const Int manual = choice == control::manual_ratio;
  if (!manual && choice != control::automatic_ratio) return false;
  // Size 163 is not split by build: a manual ratio with female drive gives 111 + 2 + 1 = 114. Size
  // 202 counts the build too and runs from 116 to 123.
  if (unit.size == "163" && has_drive) add(unit, 'U', 111 + 2 * manual + female);
  if (unit.size == "202" && has_code) add(unit, 'U', 116 + 4 * shorter + 2 * female + manual);
  // Automatic control adds a second line of its own, while a manual ratio shows only in the unit's
  // number.
  if (!manual) add(unit, 'U', unit.size == "163" ? 115 : 124);
  return true;
}

struct SeparatorRow {
  std::string_view size, separator;
  std::string_view builds;  // variant and drive; blank = any
  Int on_ammonia, on_others;
};
// clang-format off
constexpr SeparatorRow separators[] = {
    {"110", "TRK 3015D1",      "",      101, 102},
    {"128", "TRK 4119D1",      "",      103, 104},
    {"163", "TRK 4123/2716D1", "",      105, 106},
    {"202", "TRK 4131/3226D1", "SM",    107, 107},
    {"202", "TRK 4131/3226D2", "SF LF", 108, 109},
    {"202", "TRK 4131/3226D2", "SM",    110, 112},
    {"202", "TRK 4131/3226D2", "LM",    111, 112},
    {"202", "TRK 6031/3226D2", "SF LF", 113, 114},
    {"202", "TRK 6031/3226D2", "SM LM", 113, 115},
};
// clang-format on

bool add_separator(const OrderedUnit& unit) {
  // Variant and drive together form the word sought in the builds, such as SM. The separator
  // selected for the stage must match a row by its full name, or the unit has no code.
  const std::string build = std::string(unit.variant).append(unit.drive);
  const auto row = std::ranges::find_if(separators, [&](const SeparatorRow& r) {
    return r.size == unit.size && records::oil_equipment_results.separator[unit.stage].designation == r.separator &&
           (r.builds.empty() || models::holds_word(r.builds, build));
  });
  if (row == std::end(separators)) return false;
  add(unit, 'S', unit.on_ammonia() ? row->on_ammonia : row->on_others);
  // The row found above limits the sizes to those of the table, so 103 is left for size 202.
  if (unit.record.motor_defined && unit.size != "110") {
    add(unit, 'M', unit.size == "128" ? 101 : unit.size == "163" ? 102 : 103);
  }
  return true;
}

// --- 120 to 355 ---

/// The last digit of the variant's codes; 0 when the size has no such variant.
Int variant_digit(const OrderedUnit& unit) {
  constexpr std::pair<std::string_view, std::string_view> variants[] = {
      {"120", "S L E M"}, {"151", "S L E M"}, {"193", "S L"}, {"233", "S L E"}, {"283", "S L E X"}, {"355", "S L E X"}};
  const auto row = std::ranges::find_if(variants, [&](const auto& r) { return r.first == unit.size; });
  if (row == std::end(variants) || !models::holds_word(row->second, unit.variant)) return 0;
  // S gives 1, L 2, E 3, M 4 and X 5. The table test has to come first, because a letter missing
  // from this string has no position to count from.
  return Int(std::string_view("SLEMX").find(unit.variant)) + 1;
}

// --- 109 to 159 ---

bool add_unit_with_motor(const OrderedUnit& unit) {
  // A motor's place in this table becomes part of its code, so inserting or moving a row there
  // changes the codes of the motors behind it.
  const auto motors = drives::small_screw_motors;
  const auto motor = std::ranges::find_if(motors, [&](const drives::SmallScrewMotor& m) {
    return m.size == unit.size && m.variant == unit.variant && m.power == unit.rated_power();
  });
  // The volume ratios to which the slide is set; the first and the third share a code, and so do the others.
  constexpr Real ratios[] = {1.9f, 2.6f, 3.2f, 4.8f};
  const auto ratio = std::ranges::find(ratios, unit.record.fixed_volume_ratio);
  // The ratio must equal a listed one exactly; nothing is rounded. 2.6 stands at place 1, so the
  // third motor of the table gets 201 + 2 = 203, while with 1.9 or 3.2 it gets 103.
  const bool second = (ratio - ratios) % 2 == 1;
  // The motor is tested against the end first, so that its flag is read only from a row that was
  // found.
  if (motor == motors.end() || ratio == std::end(ratios) || (second && motor->odd_ports_only)) return false;
  add(unit, 'U', (second ? 201 : 101) + Int(motor - motors.begin()));
  return true;
}

// Injection is accepted for size 159 alone, where it takes 104 like any mode that is neither water
// nor refrigerant.
bool add_oil_cooling(const OrderedUnit& unit) {
  const Int mode = unit.record.oil_cooling_mode;
  if (mode == oil_cooling::injection && unit.size != "159") return false;
  add(unit, 'O', mode == oil_cooling::water ? 101 : mode == oil_cooling::refrigerant ? 102 : 104);
  return true;
}

bool add_economizer(const OrderedUnit& unit) {
  struct Series {
    std::string_view type;
    bool on_ammonia;
    Int first_code;
    std::vector<std::string_view> models;
  };
  // The order of the models is part of the codes: 211860 on ammonia is third in its series and
  // gives 111 + 2 = 113.
  const Series all_series[] = {
      {types::separator_vessel, true, 101, {"271000", "411200", "511500", "711800", "912200"}},
      {types::economizer_r717, true, 111, {"161260", "161860", "211860", "212460"}},
      {types::economizer, false, 121, {"161860", "211840", "212440"}},
  };
  if (!has_economizer(unit)) {
    add(unit, 'F', 900);
    return true;
  }
  for (const auto& [type, on_ammonia, first_code, models] : all_series) {
    const auto model = std::ranges::find(models, unit.economizer.model.view());
    if (unit.economizer.type_code != type || on_ammonia != unit.on_ammonia() || model == models.end()) continue;
    // The series for other refrigerants has codes for size 133 only; another size runs out of the
    // loop and is reported as having none.
    if (!on_ammonia && unit.size != "133") continue;
    const Int code = first_code + Int(model - models.begin());
    add(unit, 'F', unit.size == "159" && code == 105 ? 104 : code);  // its two largest vessels share a code
    return true;
  }
  return false;
}

}  // namespace

void add_unit_110_to_202(const OrderedUnit& unit) {
  if (unit.compressor.has_converter()) return;
  if (!add_unit_code(unit) || !add_separator(unit)) refuse(645, {Reason::selection_error});
}

void add_unit_120_to_355(const OrderedUnit& unit) {
  const Int digit = variant_digit(unit);
  if (digit == 0) return refuse(646, {Reason::version_not_included});
  // Only the place of the booster line depends on the size: a 120 of variant L gives W 202, V 102,
  // W 102, a 283 of the same variant V 102, W 102, W 202.
  const bool booster_first =
      is_one_of(unit.size, {"120", "151", "193"}) || (unit.size == "233" && unit.variant == length::extra_long);
  if (unit.is_booster() && booster_first) add(unit, 'W', 200 + digit);
  add(unit, 'V', 100 + digit);
  add(unit, 'W', 100 + digit);
  if (unit.is_booster() && !booster_first) add(unit, 'W', 200 + digit);
}

void add_low_oil_pressure_line(const OrderedUnit& unit) {
  const bool high_pressure = records::unit_results.high_discharge_pressure;
  // The flag of the unit results tells only of the stage that was rated last.
  const records::Messages messages{records::stage_slot(unit.stage)};
  const bool needs_pump = messages.has(records::message::stage::oil_pump_must_run);
  const bool has_pump_code = is_one_of(unit.size, {"193", "233", "283"});
  const bool is_checked = has_pump_code || (unit.size == "355" && unit.variant != length::longest);
  if (!is_checked || !(high_pressure || needs_pump)) return;
  // A pump line is possible only when the discharge pressure isn't high as well. Size 355 has no
  // pump code, so either condition refuses it.
  if (has_pump_code && !high_pressure) return add(unit, 'P', 100 + variant_digit(unit));
  refuse(1888, {Reason::unit_not_supported, Reason::return_to_selection, Reason::oil_cooler_not_present});
}

void add_unit_109_to_159(const OrderedUnit& unit) {
  if (unit.variant == length::short_build) return refuse(1754, {Reason::not_supported});
  if (!add_unit_with_motor(unit) || !add_oil_cooling(unit)) refuse(1754, {Reason::data_error});
  // Tested even after a refusal above, so one unit can be refused for both reasons.
  if (!add_economizer(unit)) refuse(1754, {Reason::no_economizer});
}

}  // namespace order
