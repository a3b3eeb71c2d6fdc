/*
 * Selects, checks or draws the oil separator of a compressor stage from two tables, one for heat
 * pumps and one for the other piston compressors. Both entry points clear old results, look for
 * the row of the machine, raise a message when there is none, and pass the row to the step that
 * the mode names. Selecting writes the designation into the shared results of the stage, checking
 * reads it from there, and drawing puts border lines and labels into the stage's limit diagram.
 * Checking therefore needs a designation that was set beforehand.
 */
#include "piston/equipment/oil_separators.h"

#include <algorithm>
#include <span>
#include <string>

#include "base/text.h"
#include "exchanger/catalogue/type_tables.h"
#include "models/type_codes.h"
#include "piston/rating/machines.h"
#include "records/component_definitions.h"
#include "records/envelope.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_definition.h"
#include "records/unit_results.h"

namespace piston {
namespace {

namespace message = records::message;
using records::Stage;
using records::TemperaturePair;

/// A line in the diagram of evaporating and condensing temperature (°C).
struct Border {
  // The two points only fix the line. For {5, 58.77} and {-41.1, -30} the slope is 88.77 / 46.1 =
  // 1.926, so at an evaporating temperature of -10 the border lies at about 29.9.
  TemperaturePair first, second;
  Real tc_at(Real te) const { return records::line_through(first, second).tc_at(te); }
};

/// Separators of a heat pump from the largest to the smallest. Each line parts one from the next: operating points on
/// or above it take the smaller one.
struct HeatPumpRow {
  std::string_view family, model;
  Int refrigerant;
  std::string_view names[4];
  Border lines[3];

  // A row with three names has two lines. The unused places of both arrays stay empty or zero, so
  // the names must be filled from the front without gaps, or a zero line would be taken for a
  // border.
  int line_count() const {
    return int(std::ranges::count_if(names, [](auto name) { return !name.empty(); })) - 1;
  }
};

// clang-format off
constexpr HeatPumpRow heat_pump_rows[] = {
    {"GZA", "24",   medium::r410n, {"TRZN 3207HP", "TRZN 2106HP"},                               {{{5, 58.77}, {-41.1, -30}}}},
    {"GZA", "24",   medium::r744,  {"TRZN 3207HP"},                                              {}},
    {"GZA", "24",   medium::r717,  {"TRZN 2106HP"},                                              {}},
    {"GZA", "26",   medium::r410n, {"TRZN 4107HP", "TRZN 3207HP", "TRZN 2106HP"},                {{{14.13, 58}, {-11, 0}}, {{-6.89, 58}, {-46, -30}}}},
    {"GZA", "26",   medium::r744,  {"TRZN 4107HP", "TRZN 3207HP"},                               {{{-29, 10}, {-50, -40}}}},
    {"GZA", "26",   medium::r717,  {"TRZN 2106HP"},                                              {}},
    {"GZA", "28",   medium::r410n, {"TRZN 4107HP", "TRZN 3207HP", "TRZN 2106HP"},                {{{6.107, 58}, {-22, -5}}, {{-13.87, 58}, {-56.5, -40}}}},
    {"GZA", "28",   medium::r744,  {"TRZN 4107HP", "TRZN 3207HP"},                               {{{-35, 10}, {-57, -40}}}},
    {"GZA", "28",   medium::r717,  {"TRZN 2106HP"},                                              {}},
    {"GZE", "104S", medium::r410n, {"TRZN 4107HP", "TRZN 3207HP", "TRZN 2106HP"},                {{{5.612, 58}, {-25, -11}}, {{-12.37, 58}, {-55, -40}}}},
    {"GZE", "104S", medium::r744,  {"TRZN 5008HP", "TRZN 4107HP", "TRZN 3207HP"},                {{{-21, 10}, {-42.5, -40}}, {{-35.5, 10}, {-57.5, -40}}}},
    {"GZE", "104S", medium::r717,  {"TRZN 3207HP"},                                              {}},
    {"GZE", "106S", medium::r410n, {"TRZN 5008HP", "TRZN 4107HP", "TRZN 3207HP"},                {{{9.122, 58}, {-15, 3}}, {{-3.87, 58}, {-42, -30}}}},
    {"GZE", "106S", medium::r744,  {"TRZN 5008HP", "TRZN 4107HP"},                               {{{-32.5, 10}, {-54, -40}}}},
    {"GZE", "106S", medium::r717,  {"TRZN 4107HP"},                                              {}},
    {"GZE", "108S", medium::r410n, {"TRZN 6006HP", "TRZN 5008HP", "TRZN 4107HP", "TRZN 3207HP"}, {{{12, 58}, {-15, -5}}, {{1, 58}, {-34, -25}}, {{-10, 58}, {-51, -35}}}},
    {"GZE", "108S", medium::r744,  {"TRZN 6006HP", "TRZN 5008HP", "TRZN 4107HP"},                {{{-30, 10}, {-51, -40}}, {{-39.5, 10}, {-60.5, -40}}}},
    {"GZE", "108S", medium::r717,  {"TRZN 5008HP"},                                              {}},
};

/// Separators of the other compressors from the smallest to the largest. Above each evaporating temperature (°C) the
/// next one is needed.
struct PistonRow {
  // The models are words parted by blanks, each with its length letter where the family has one.
  // Where thresholds decide, a row needs one name more than it has thresholds, since the number of
  // thresholds passed is the place of the name.
  std::string_view family, models;
  std::span<const Real> thresholds;
  std::string_view names[3];
};
// The rows below keep only spans of these arrays, so the arrays must live as long as the table and
// can't become temporaries inside it.
constexpr Real krd_106e[] = {15}, krd_108e[] = {5}, krd_112e[] = {10}, krd_116e[] = {0, 20}, vln_38[] = {-15};
constexpr PistonRow piston_rows[] = {
    {"KRD",  "104S 104L 104E 106S 106L 108S 108L", {},       {"TRZN 3206D"}},
    {"KRD",  "106E",                               krd_106e, {"TRZN 3206D", "TRZN 4107D"}},
    {"KRD",  "108E",                               krd_108e, {"TRZN 3206D", "TRZN 4107D"}},
    {"KRD",  "112S 112L 116S 116L",                {},       {"TRZN 4107D"}},
    {"KRD",  "112E",                               krd_112e, {"TRZN 4107D", "TRZN 5008HP"}},
    {"KRD",  "116E",                               krd_116e, {"TRZN 4107D", "TRZN 5008HP", "TRZN 6006D"}},
    // Two-stage compressors: the second name is that of a unit with an open interstage cooler.
    {"TKRD", "108S 108L 108E",                     {},       {"TRZN 2106D", "TRZN 2106D/3206D"}},
    {"TKRD", "116S 116L 116E",                     {},       {"TRZN 3206D", "TRZN 3206D/4107D"}},
    {"VLN",  "24 26 28 34 36",                     {},       {"TRZN 2106D"}},
    {"VLN",  "38",                                 vln_38,   {"TRZN 2106D", "TRZN 3206D"}},
};
// clang-format on

constexpr std::string_view combined_separator = "TRKH-VLN";

/// What the catalogue says of a separator size.
struct SizeValues {
  // Sought as a part of the designation, so that endings such as D or HP make no difference.
  std::string_view size;
  Real values[2];
};
constexpr SizeValues size_values[] = {{"3206", {81, 0.476f}}, {"4107", {165, 0.566f}}, {"5008", {170, 0.653f}}};

// Joins the view of a stage with the separator result of the same stage. The base is set up before
// the reference, which takes its index from there. Through the reference even a const object
// changes the shared results.
struct SeparatorStage : records::StageView {
  records::OilSeparatorResult& separator = records::oil_equipment_results.separator[which];

  explicit SeparatorStage(Stage stage) : StageView{stage} {}

  std::string family() const { return base::upper_case(compressor.family_code.view()); }
  std::string model() const { return base::upper_case(records::size_and_length(compressor)); }
  void set_fits(bool fits) const { records::oil_equipment_results.separator_fits[which] = fits; }

  Text<16>* blank_labels() const {
    // All labels are emptied first, because a row with fewer names would otherwise leave some of
    // the last drawing behind.
    auto& labels = records::oil_equipment_results.candidates[which].designation;
    std::ranges::fill(labels, Text<16>());
    return labels;
  }
};

/// Lines 7 to 9 of the limit diagram belong to the separators.
void draw(records::OperatingLimits& diagram, int separator_line, const TemperaturePair& start,
          const TemperaturePair& end) {
  const int number = 7 + separator_line;
  records::draw_line(diagram, number, number, start, end);
}

constexpr Int packaged_chiller = records::unit_kind::meqt;

/// Gives the unit the name of the packaged chiller when it has its exchangers.
void name_packaged_chiller() {
  // Both exchangers must be of the chiller's types; with only one of them the unit keeps its kind
  // and name. The name is built from the compressor of the high stage, whichever stage is being
  // worked on, and the padded parts keep its letters at fixed places.
  const auto& unit = records::component_definitions;
  if (unit.exchanger.evaporator.type_code != exchanger::types::meqt_evaporator ||
      unit.exchanger.condenser.type_code != exchanger::types::meqt_condenser)
    return;
  const auto& compressor = unit.compressor.high;
  records::unit_results.plant.unit_kind = packaged_chiller;
  records::unit_results.plant.unit_name = "MEQT" + std::string(compressor.model_number.padded()) +
                                          std::string(compressor.length_letter.padded()) +
                                          std::string(compressor.drive_letter.padded());
}

void choose(const SeparatorStage& stage, const HeatPumpRow& row) {
  const double te = stage.record.evaporating_temperature, tc = stage.record.condensing_temperature;
  auto& separator = stage.separator;
  separator.oversize = separator.number_of_separators = 0;
  // This table gives no load, gas flow or carry-over, so -1 replaces whatever an earlier selection
  // left in these fields.
  separator.maximum_gas_flow = separator.load = separator.reserved_36 = separator.vessel_count = -1;
  std::ranges::fill(separator.carry_over, -1.0f);
  std::ranges::fill(separator.carry_over_rate, -1.0f);
  // Starts with the largest separator and moves on for each border at or below the operating
  // point; the last such border decides, so a row must list its lines from the lowest upwards. For
  // GZE 108S on r410n at -20 / 20 °C the borders lie at about -16.7, 8.2 and 35.3: the first two
  // are passed, which gives the third name, TRZN 4107HP.
  separator.designation = row.names[0];
  for (int i = 0; i < row.line_count(); ++i)
    if (row.lines[i].tc_at(te) <= tc) separator.designation = row.names[i + 1];

  // Both messages are cleared before the test of the unit kind, so that a unit that is no packaged
  // chiller doesn't keep one from an earlier run.
  stage.messages().clear(message::stage::oil_separator_not_required);
  stage.messages().clear(message::stage::oil_separator_required);
  if (records::unit_results.plant.unit_kind != packaged_chiller) return;
  constexpr Real highest_te = -15;  // °C, up to which the packaged chiller needs a separator
  // At exactly -15 no separator is needed. The designation chosen above is then blanked again, and
  // the message carries the limit in either case.
  const bool needed = te < highest_te;
  if (!needed) separator.designation = "";
  stage.messages().raise(needed ? message::stage::oil_separator_required : message::stage::oil_separator_not_required,
                         highest_te);
}

void check(const SeparatorStage& stage, const HeatPumpRow& row) {
  const auto found = std::ranges::find(row.names, stage.separator.designation.view());
  // The unused places of a row are empty, so a blank designation could be found there; it is
  // turned away before the place is used.
  if (stage.separator.designation.blank() || found == std::end(row.names)) return;
  const auto line = found - row.names;
  // The smallest separator has no line above it.
  if (line == row.line_count() ||
      row.lines[line].tc_at(stage.record.evaporating_temperature) >= stage.record.condensing_temperature)
    stage.set_fits(true);
}

void draw_ranges(const SeparatorStage& stage, const HeatPumpRow& row) {
  auto& limits = records::operating_limits;
  // The stored diagram is loaded into the working copy, completed and stored again, so what was
  // drawn in it before is kept.
  limits.work = limits.store[stage.which];
  for (int i = 0; i < row.line_count(); ++i) draw(limits.work, i, row.lines[i].second, row.lines[i].first);
  std::ranges::copy(row.names, stage.blank_labels());
  limits.store[stage.which] = limits.work;
}

/// Place of the separator that the stage needs, from 0.
int needed_size(const SeparatorStage& stage, const PistonRow& row, Real te) {
  // A compound compressor ignores the temperature: an open interstage cooler takes the second
  // name, any other kind the first.
  if (stage.compressor.is_compound())
    return records::unit_definition.head.interstage_kind == records::Interstage::open ? 1 : 0;
  // The number of thresholds passed is the place of the name. KRD 116E at 10 °C has passed 0 but
  // not 20, so it gets place 1, TRZN 5008HP; at exactly 0 it still gets the smaller TRZN 4107D.
  return int(std::ranges::count_if(row.thresholds, [&](Real threshold) { return te > threshold; }));
}

void choose(const SeparatorStage& stage, const PistonRow& row, Real te) {
  auto& separator = stage.separator;
  separator.designation = row.names[needed_size(stage, row, te)];
  const Int refrigerant = medium::filed_refrigerant(records::refrigerant_selection.code);
  // This family keeps the separator of its row only on the two refrigerants named here; on others
  // the combined one replaces it whatever the temperature.
  if (row.family == "VLN" && refrigerant != medium::r410n && refrigerant != medium::r717)
    separator.designation = combined_separator;
  // Zeros remain for a size that isn't listed, such as TRZN 6006D or the combined separator,
  // instead of the values of the last selection.
  std::ranges::fill(separator.catalogue_value, 0.0f);
  for (const auto& [size, values] : size_values)
    if (separator.designation.view().find(size) != std::string_view::npos) {
      // The first size found ends the search, so the order of the list matters for double names:
      // TRZN 3206D/4107D takes 81 and 0.476.
      std::ranges::copy(values, separator.catalogue_value);
      return;
    }
}

void check(const SeparatorStage& stage, const PistonRow& row, Real te) {
  const auto found = std::ranges::find(row.names, stage.separator.designation.view());
  if (stage.separator.designation.blank() || found == std::end(row.names)) return;
  const auto size = std::size_t(found - row.names);
  // A separator fits up to and including the threshold at its own place, and a larger one than
  // needed fits too. For KRD 116E at 15 °C the TRZN 5008HP fits, as its limit is 20, but the TRZN
  // 4107D with its limit of 0 doesn't. The last name has no threshold and so no limit.
  if (size >= row.thresholds.size() || te <= row.thresholds[size]) stage.set_fits(true);
}

void draw_ranges(const SeparatorStage& stage, const PistonRow& row) {
  constexpr Real lowest_tc = -20, highest_tc = 55;
  auto& limits = records::operating_limits;
  // The borders are upright lines at fixed evaporating temperatures. They are drawn from the
  // highest down, and the labels below run from the largest separator to the smallest, so both
  // follow the same order as for heat pumps: KRD 116E gets lines at 20 and 0 and the labels 6006D,
  // 5008HP, 4107D.
  int line = 0;
  for (auto i = row.thresholds.size(); i-- > 0; ++line)
    draw(limits.work, line, {row.thresholds[i], lowest_tc}, {row.thresholds[i], highest_tc});
  Text<16>* label = stage.blank_labels();
  for (auto i = std::size(row.names); i-- > 0;)
    if (!row.names[i].empty()) *label++ = row.names[i];
  limits.store[stage.which] = limits.work;
}

}  // namespace

void select_heat_pump_separator(SeparatorMode mode, Stage which) {
  const SeparatorStage stage(which);
  stage.messages().clear(message::stage::no_oil_separator);
  // Done before the early returns, so that a stage without a compressor or a row ends with a blank
  // designation or a failed check, not with an old result. Drawing changes neither.
  if (mode == SeparatorMode::select) stage.separator.designation = "";
  if (mode == SeparatorMode::check) stage.set_fits(false);
  // A missing compressor or a screw is no error here and leaves without a message.
  if (stage.compressor.family_code.blank() || stage.compressor.is_screw()) return;

  const Int refrigerant = medium::filed_refrigerant(records::refrigerant_of(which));
  const std::string family = stage.family(), model = stage.model();
  const auto row = std::ranges::find_if(heat_pump_rows, [&](const HeatPumpRow& candidate) {
    return candidate.family == family && candidate.model == model && candidate.refrigerant == refrigerant;
  });
  if (row == std::end(heat_pump_rows)) return stage.messages().raise(message::stage::no_oil_separator);
  // Has to run before the selection, which reads the unit kind set here to decide whether a
  // separator is needed at all.
  name_packaged_chiller();
  if (mode == SeparatorMode::select) choose(stage, *row);
  if (mode == SeparatorMode::check) check(stage, *row);
  if (mode == SeparatorMode::draw) draw_ranges(stage, *row);
}

void select_piston_separator(SeparatorMode mode, Stage which) {
  const SeparatorStage stage(which);
  if (mode == SeparatorMode::select)
    stage.separator.designation = "";
  else
    stage.set_fits(false);
  stage.messages().clear(message::stage::no_oil_separator);
  if (stage.compressor.family_code.blank() || !stage.compressor.is_piston()) return;

  const std::string family = stage.family(), model = stage.model();
  const auto row = std::ranges::find_if(piston_rows, [&](const PistonRow& candidate) {
    return candidate.family == family && models::holds_word(candidate.models, model);
  });
  if (row == std::end(piston_rows)) return stage.messages().raise(message::stage::no_oil_separator);
  // The thresholds apply to the evaporating temperature less the loss of the suction line. KRD
  // 116E at 2 °C with a loss of 3 counts as -1, stays below the threshold of 0 and keeps the TRZN
  // 4107D.
  const Real te = stage.record.evaporating_temperature - stage.record.suction_line_loss;
  if (mode == SeparatorMode::select) choose(stage, *row, te);
  if (mode == SeparatorMode::check) check(stage, *row, te);
  if (mode == SeparatorMode::draw) draw_ranges(stage, *row);
}

}  // namespace piston
