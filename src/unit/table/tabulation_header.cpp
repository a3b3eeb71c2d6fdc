/*
 * Writes the conditions that the points of a table share and builds the heading of its columns.
 * `write_operating_conditions` goes through the stages that have a compressor and then the two
 * exchangers, and sends each line through one `Lines` object, which counts it and remembers a
 * failure. Conditions that an axis varies are left out, since one value would not hold for the
 * whole table. `build_table_heading` starts from a fixed template and writes names and units over
 * it by position, following the same column choice as the rows.
 */
#include "unit/table/tabulation_header.h"

#include <algorithm>

#include "base/formatter.h"
#include "base/quantity_units.h"
#include "exchanger/common/position_driver.h"
#include "platform/channels.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/refrigerant_selection.h"
#include "records/stage_view.h"
#include "records/stored_compressors.h"
#include "records/unit_results.h"
#include "unit/table/tabulation_columns.h"

namespace unit {

namespace {

using records::Stage;
using records::StageView;

namespace economizer = records::economizer;
namespace oil_cooling = records::oil_cooling;
using exchanger::has_compressor;

// Conditions with the unit that their values have in the records
// clang-format off
constexpr std::string_view
    speed                 = "(10x, 'drive shaft speed         s-1 ' , f6.1)",
    suction_pressure      = "(10x, 'suction pressure          Pa  ' , f6.1)",
    evaporating           = "(10x, 'evaporating temperature deg.C ' , f6.1)",
    discharge_pressure    = "(10x, 'discharge pressure        Pa  ' , f6.1)",
    condensing            = "(10x, 'condensing  temperature deg.C ' , f6.1)",
    suction_loss          = "(10x, 'suction     line loss      K  ' , f6.1)",
    suction_drop          = "(10x, 'suction     line loss     P&a ' , f6.1)",
    discharge_loss        = "(10x, 'discharge   line loss      K  ' , f6.1)",
    discharge_drop        = "(10x, 'discharge   line loss     P&a ' , f6.1)",
    suction_superheat     = "(10x, 'total suction superheat    K  ' , f6.1)",
    line_superheat        = "(10x, 'suction line  superheat    K  ' , f6.1)",
    condenser_subcooling  = "(10x, 'condenser liquid subcool.  K  ' , f6.1)",
    high_stage_subcooling = "(10x, 'high stage liquid subcool. K  ' , f6.1)",
    intermediate_offset   = "(10x, 'intermed. temp. difference K  ' , f6.1)",
    fixed_intermediate    = "(10x, 'fixed interstage temp.  deg.C ' , f6.1)",
    medium_conditions[]   = {"(10x, 'brine inlet temp.       deg.C ' , f6.1)",
                             "(10x, 'brine outlet temp.      deg.C ' , f6.1)",
                             "(10x, 'brine flow rate          m3/s ' , f6.1)"};
// clang-format on

// By oil cooling mode and by economizer mode
constexpr records::PerStage<std::string_view[3]> oil_cooling_texts = {
    {"compr. injection", "   water cooling", " refrig. cooling"},
    {"disch. injection", "   water cooling", " refrig. cooling"},
};
// Indexed by the mode itself, whereas the oil cooling texts are indexed by the mode minus one.
constexpr std::string_view economizer_texts[] = {"none", "open", "closed"};

/// The lines of the list; none follows one that could not be written.
class Lines {
 public:
  explicit Lines(Int channel) : channel_(channel) {}

  // After a failure this does nothing, so the listing functions need not check for errors. The
  // shared line count grows by the lines really written and is not reset here.
  void add(std::string_view line) {
    if (failed_) return;
    failed_ = platform::write_line(channel_, line) != 0;
    if (!failed_) ++records::tabulation_settings.line_count;
  }
  void add_condition(std::string_view format, Real value) { add(in_user_units(format, value).line()); }
  void add_text(std::string_view label, std::string_view text) { add(base::format_line("(10X,A,A)", {label, text})); }
  bool failed() const { return failed_; }

 private:
  Int channel_;
  bool failed_ = false;
};

/// Family, size and letters. Compressors that differ have only the family in common.
std::string name_of(const records::CompressorDefinition& compressor, bool several) {
  // With several compressors the result ends after the family code and a space; the ranks listed
  // below it then give each full name.
  std::string name = compressor.family_code.str() + ' ';
  if (several) return name;
  name += compressor.model_number.blank() ? " " : compressor.model_number.str();
  name += ' ';
  name += compressor.length_letter[0];
  // The drive letter is added for drives other than the male rotor's; a male drive goes without a
  // letter.
  if (compressor.drive_class != records::DriveClass::male) name += compressor.drive_letter[0];
  return name;
}

// The order of the tests matters: a stage that isn't low is called high as soon as the low stage
// has a compressor, and compound or single stage otherwise.
std::string_view type_label(const StageView& s) {
  if (s.is_low()) return "Low Stage compressor type    ";
  if (has_compressor(Stage::low)) return "High Stage compressor type   ";
  return s.is_compound() ? "Compound compressor type     " : "Single Stage compressor type ";
}

void list_ranks(Lines& lines, const StageView& s) {
  const auto& order = records::unit_results.part_load[s.which].start_order;
  // The limit keeps the loop within nine ranks: a repeat count of 12 lists nine, a negative one
  // lists none.
  const int count = std::clamp(int(records::component_definitions.repeat_count[s.which]), 0, 9);
  for (int k = 0; k < count; ++k) {
    const auto name = name_of(records::stored_compressors[s.which][k].compressor, false);
    lines.add(base::format_line("(10X,'rank ',I2,' - ',A)", {order[k], name}));
  }
}

void list_build(Lines& lines, const StageView& s) {
  if (s.is_screw()) {
    // A fixed port without a number has no ratio to show and is listed as variable, like a sliding
    // one.
    if (s.compressor.port_mode == records::PortMode::fixed && s.record.port_number != 0) {
      lines.add(base::format_line("(10X,'port number                   ',I6)", {s.record.port_number}));
      lines.add(base::format_line("(10X,'internal volume ratio         ',F6.1)", {s.record.fixed_volume_ratio}));
    } else {
      lines.add_text("internal volume ratio        ", "variable");
    }
  }
  lines.add(base::format_line("(10X,'number of compressors         ',F6.2)", {s.record.number_of_compressors}));
}

/// Whether the stage's saturation temperature holds although there may be an exchanger: one that is to be designed for
/// it.
bool is_design_input(const records::ExchangerEntry& exchanger, const records::ExchangerRecord& record) {
  return exchanger.type_code.blank() || (record.selection_letter == records::PlateTask::design &&
                                         exchanger.construction == records::Construction::plate);
}

void list_saturation(Lines& lines, const StageView& s, bool pressures) {
  const auto evaporating_line = pressures ? suction_pressure : evaporating;
  const auto condensing_line = pressures ? discharge_pressure : condensing;
  const bool varied_evaporating = runs_over(Axis::evaporating) || runs_over(Axis::evaporator_medium);
  const bool varied_condensing = runs_over(Axis::condensing) || runs_over(Axis::condenser_medium);
  const auto& entries = records::component_definitions.exchanger;
  const auto& data = records::exchanger_data.position;
  // A low stage always takes its evaporating temperature as given. The other stage does so when no
  // low stage compressor works below it and the evaporator leaves the temperature open.
  const bool evaporates =
      s.is_low() || (!has_compressor(Stage::low) && is_design_input(entries.evaporator, data.evaporator));
  // If a high stage compressor follows, the low stage ends at the intermediate temperature, so no
  // condensing temperature is listed for it.
  const bool condenses = s.is_low() ? !has_compressor(Stage::high) : is_design_input(entries.condenser, data.condenser);
  if (evaporates && !varied_evaporating) lines.add_condition(evaporating_line, s.record.evaporating_temperature);
  if (condenses && !varied_condensing) lines.add_condition(condensing_line, s.record.condensing_temperature);
  // When both saturation axes run, the first column has no place for the condensing value. It is
  // therefore listed here with the current value of its axis, which means that this list is valid
  // for that one condensing value.
  if (!s.is_low() && runs_over(Axis::evaporating) && runs_over(Axis::condensing)) {
    lines.add_condition(condensing_line, settings_of(Axis::condensing).current_value);
  }
}

void list_stage(Lines& lines, const StageView& s) {
  // The empty line sets the low stage apart, and it counts as a line too.
  if (s.is_low()) lines.add("");
  lines.add_text(type_label(s), name_of(s.compressor, s.several()));
  if (s.several()) list_ranks(lines, s);
  if (!s.is_low()) {
    lines.add_text("refrigerant                  ", "R " + records::refrigerant_selection.designation.str());
  }
  if (!s.several()) list_build(lines, s);
  // With a load axis the load stands in the first column and changes from row to row.
  if (!runs_over(Axis::load)) {
    lines.add(base::format_line("(10X,'compressor load             % ',F6.1)", {s.record.load}));
  }
  // One speed is stated where it is fixed for the whole stage: not with a converter, and not for
  // several compressors.
  if (!s.compressor.has_converter() && !s.several()) lines.add_condition(speed, s.record.shaft_speed);

  const bool pressures = records::unit_results.switches.pressure_mode;
  list_saturation(lines, s, pressures);
  // The same field serves both modes. Pressure mode changes the label and the unit by which the
  // value is converted, not the value read.
  lines.add_condition(pressures ? suction_drop : suction_loss, s.record.suction_line_loss);
  lines.add_condition(pressures ? discharge_drop : discharge_loss, s.record.discharge_line_loss);
  lines.add_condition(suction_superheat, s.record.suction_superheat);
  lines.add_condition(line_superheat, s.record.suction_line_superheat);
  // One field has three meanings: the offset of the intermediate temperature for a low stage, the
  // high stage's liquid subcooling for a compound compressor, and the condenser's subcooling
  // otherwise.
  lines.add_condition(s.is_low()        ? intermediate_offset
                      : s.is_compound() ? high_stage_subcooling
                                        : condenser_subcooling,
                      s.record.liquid_subcooling);
  if (!s.is_low() && s.record.balance_by_load) {
    lines.add_condition(fixed_intermediate, s.record.fixed_intermediate_temperature);
  }

  if (!s.is_screw() || s.several()) return;
  const Int cooling = s.record.oil_cooling_mode, economizer = s.record.economizer_mode;
  // The range check also protects the index into the three texts. A mode outside it gives no line.
  if (cooling >= oil_cooling::injection && cooling <= oil_cooling::refrigerant)
    lines.add_text("oil cooling system  ", oil_cooling_texts[s.which][cooling - 1]);
  // Unlike a missing oil cooling, a missing economizer is stated, as "none".
  if (economizer >= economizer::none && economizer <= economizer::closed) {
    lines.add_text("economiser type               ", economizer_texts[economizer]);
  }
}

/// An exchanger with what is given of its secondary medium: neither what the table varies nor what a rating finds.
void list_exchanger(Lines& lines, std::string_view label, const records::ExchangerEntry& entry,
                    records::TwoPhaseDuty& duty, Axis axis) {
  if (entry.type_code.blank()) return;
  lines.add_text(label, base::format_line("(A,' ',A)", {entry.type_code, entry.model}));
  for (auto value : {MediumValue::inlet, MediumValue::outlet, MediumValue::flow}) {
    // If the rating finds the outlet temperature and the table varies the inlet temperature, the
    // flow alone is listed. Without a running axis, inlet temperature and flow both are.
    if (value == unknown_value(duty) || (runs_over(axis) && value == varied_value(axis))) continue;
    // The formats are picked by the number of the enumerator, so their order must stay that of
    // `MediumValue`.
    lines.add_condition(medium_conditions[int(value)], value_of(duty, value));
  }
}

/// The unit in its parentheses, as the format has it in its text.
std::string unit_in(std::string_view format) {
  // The zero is a dummy; what counts is the converted format. Searching from index 1 skips the
  // parenthesis that opens the format itself: in "('(kW)   ' , f6.1)" the unit is found at 2 to 5,
  // giving "(kW)". If no pair is found, the result is empty.
  const auto shown = in_user_units(format, 0).format;
  const auto open = shown.find('(', 1);
  const auto close = shown.find(')', 1);
  return open < close && close != shown.npos ? shown.substr(open, close - open + 1) : "";
}

/// Writes over what stands at `position`, counted from 1.
void put(Text<68>& heading, int position, std::string_view text) {
  // The end position is inclusive: four characters put at 18 fill 18 to 21.
  heading.put_characters(position, position + int(text.size()) - 1, text);
}

// Name and unit together fill ten places. At 26 the name takes 26 to 29 and the unit 30 to 35, so
// that the fourth column can begin at 36. Names must therefore keep four characters, and they
// stand in the order of `MediumValue`.
void put_medium(Text<68>& heading, int position, MediumValue value, std::string_view inlet) {
  const std::string_view names[] = {inlet, "Tout", "flow"};
  put(heading, position, names[int(value)]);
  // A short unit also covers the end of the longer one that stood there.
  put(heading, position + 4, Text<6>(unit_in(quantity_of(value))).padded());
}

}  // namespace

void write_operating_conditions(Int channel, Status& status) {
  Lines lines(channel);
  for (const Stage stage : records::both_stages) {
    if (has_compressor(stage)) list_stage(lines, StageView{stage});
  }
  const auto& entries = records::component_definitions.exchanger;
  auto& duties = records::unit_equipment;
  list_exchanger(lines, "Evaporator type              ", entries.evaporator, duties.evaporator,
                 Axis::evaporator_medium);
  list_exchanger(lines, "Condenser type               ", entries.condenser, duties.condenser, Axis::condenser_medium);
  // One check at the end is enough, because `Lines` keeps the first failure.
  status = lines.failed() ? 1 : 0;
}

void build_table_heading(Text<68>& heading, Text<68>& underline) {
  const bool medium = runs_over(Axis::evaporator_medium) || runs_over(Axis::condenser_medium);
  // Both templates have Qe at 16 and COP at 48; the positions used below depend on this spacing.
  heading = medium ? "               Qe(kW)    Tin (d.C) flow(m3/s)  COP   comm."
                   : "               Qe(kW)    N(kW)      Qc(kW)     COP   comm.";
  if (runs_over(Axis::load)) {
    put(heading, 1, "Part load(%)");
  } else {
    const bool pressures = lists_pressures();
    put(heading, 1, pressures ? "P-" : "T-");
    // Prefix, side and unit join without gaps: "T-" at 1, "evap." at 3 and the unit at 8 give
    // "T-evap.(d.C)".
    put(heading, 3, lists_condensing_side() ? "cond." : "evap.");
    constexpr Int metric = 0;
    put(heading, 8,
        !pressures                           ? unit_in(quantity::temperature)
        : base::active_unit_system == metric ? "(b_a)"
                                             : "(PSa)");
  }
  put(heading, 18, unit_in(quantity::capacity));

  const auto [third, fourth] = middle_columns();
  // With a load axis each middle column is decided on its own. If the unit has a condenser but no
  // evaporator, N with its unit stays and the condenser's medium covers Qc.
  if (third) {
    put_medium(heading, 26, third->value, medium ? "Tin " : "T-in");
  } else {
    put(heading, 27, unit_in(quantity::shaft_power));
  }
  if (fourth) {
    put_medium(heading, 36, fourth->value, "T-in");
  } else {
    put(heading, 39, unit_in(quantity::heat));
  }
  // This must come after the last change to the heading, whose length it copies.
  underline = std::string(heading.view().size(), '-');
}

}  // namespace unit
