/*
 * Builds the result file as a list of lines in memory and then writes it out in one go. The entry
 * function switches to the output units, fills the page with the input error or with a head and a
 * section for each compressor stage, appends the messages and stores the page. The section writers
 * read the shared plant records and format through two page methods, which keep the columns alike.
 * The order of the calls is the order of the lines, and the unit system must be set before the
 * first number is written.
 */
#include "batch/result_file.h"

#include <algorithm>
#include <set>
#include <string>
#include <vector>

#include "base/date_time.h"
#include "base/formatter.h"
#include "base/keyword_text.h"
#include "base/quantity_units.h"
#include "batch/cooling_texts.h"
#include "batch/units.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "records/component_definitions.h"
#include "records/message_report.h"
#include "records/oil_equipment_results.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_results.h"
#include "unit/equipment/remarks.h"

namespace batch {

namespace {

using records::has_compressor;
using records::Stage;

constexpr Int result_channel = 121;
constexpr std::string_view library_version = "      1.40";

// Deleting and storing both take the path from here, so they mean the same file.
std::string result_path(std::string_view folder) {
  return Text<255>(std::string(folder) + "DRAV1_BATCH.OUT").str();
}

/// The lines of the file. Hosts read them by their columns, so every field keeps its trailing blanks.
struct Page {
  /// `value` stands at the right end of `width` columns.
  void text(std::string_view label, std::string_view value, std::size_t width = 20) {
    // A longer value loses its right end. The cut also keeps the subtraction below from going
    // under zero, which would wrap round to a huge count of blanks.
    value = value.substr(0, width);
    // With the usual 20 columns for the value, the label fills columns 24 to 53.
    lines.push_back(
        std::string(width - value.size(), ' ').append(value).append("   ").append(Text<30>(label).padded()));
  }

  void number(std::string_view label, Real value, std::string_view unit_text = quantity::none, int decimals = 1) {
    const bool has_unit = unit_text != quantity::none;
    // A number without a unit is shown as it is, and its line ends with the label.
    const ShownValue shown = has_unit ? to_shown_unit(unit_text, value) : ShownValue{value, ""};
    // The format is 20 columns wide like the value field: two decimals give "F20.2".
    text(label, base::format_value(shown.value, "F20." + std::to_string(decimals)));
    // Extends the line that text() has just added, so it has to come after that call.
    if (has_unit) lines.back().append("  ").append(Text<20>(shown.unit).padded());
  }

  std::vector<std::string> lines;
};

void write_head(Page& page) {
  Text<10> date;
  Text<8> time;
  base::write_date_and_time(date, time);
  page.lines.push_back("DRAV1_Batch version:" + std::string(library_version));
  page.lines.push_back(date.str() + " - " + time.str());
  const std::string designation = base::upper_case(records::refrigerant_selection.designation.padded());
  // The input stores the designation without its "R", so "717" is shown as "R717". A designation
  // that already has the letter keeps it as it is.
  page.text("refrigerant", designation.starts_with('R') ? designation : "R" + designation);
}

void write_compressor(Page& page, Stage which) {
  const auto& compressor = records::component_definitions.compressor[which];
  const auto& stage = records::stage_data.stage[which];
  page.text(which == Stage::high ? "HP compressor" : "LP compressor",
            base::format_line("(A,1X,3A)", {compressor.family_code, compressor.model_number, compressor.length_letter,
                                            compressor.drive_letter}));
  // Volume ratio and port are shown for a screw whose port mode is not single.
  if (compressor.is_screw() && compressor.port_mode != records::PortMode::single) {
    page.number("Vi - fixed", stage.fixed_volume_ratio);
    page.text("Port number", std::to_string(stage.port_number));
  }
  page.number("number of compressors", stage.number_of_compressors);
  page.number("load %", stage.load);
  page.number("speed", stage.shaft_speed, quantity::speed);
  page.number("cooling capacity", stage.cooling_capacity, quantity::capacity);
  page.number("power consumption", stage.shaft_power, quantity::shaft_power);
  page.number("heating capacity", stage.condenser_duty, quantity::heat_flow);
  page.number("COP", stage.cop, quantity::none, 2);
}

void write_conditions(Page& page, Stage which) {
  const auto& stage = records::stage_data.stage[which];
  page.number("evaporating temperature", stage.evaporating_temperature, quantity::temperature);
  page.number("condensing  temperature", stage.condensing_temperature, quantity::temperature);
  page.number("suction line loss", stage.suction_line_loss, quantity::difference);
  page.number("discharge line loss", stage.discharge_line_loss, quantity::difference);
  // One field with two meanings: for the low stage the liquid subcooling holds the interstage
  // leaving difference.
  page.number(which == Stage::high ? "liquid subcooling" : "interstage leaving difference", stage.liquid_subcooling,
              quantity::difference);
  // The stage record holds the whole superheat since the input was completed, so the line's part
  // is taken off again: 8 less 3 shows the 5 of the input.
  page.number("evaporator superheat", stage.suction_superheat - stage.suction_line_superheat, quantity::difference);
  page.number("suction line superheat", stage.suction_line_superheat, quantity::difference);
}

void write_interstage_kind(Page& page) {
  using enum records::Interstage;
  const auto kind = records::unit_definition.head.interstage_kind;
  // The booster kind appears as "Injection", and any kind other than booster and closed as "Open".
  page.text("interstage cooling system", kind == booster ? "Injection" : kind == closed ? "Closed" : "Open");
}

void write_oil_system(Page& page, Stage which) {
  const auto& stage = records::stage_data.stage[which];
  // A copy, so that aligning it leaves the record unchanged. The padded text brings its own
  // trailing blanks, so text() alone would not move the name to the right end.
  auto separator = records::oil_equipment_results.separator[which].designation;
  base::align_right(separator);
  page.text("oil separator", separator.padded());
  const auto& name = records::component_definitions.compressor[which].oil_name;
  Text<20> oil = name.padded().substr(base::leading_blanks(name));
  // The last three of the 20 columns take the oil number, with leading zeros where it is short. A
  // name of more than 17 characters is overwritten there.
  oil.put_characters(18, 20, base::format_value(stage.oil_number, "I3.3"));
  page.text("oil specification", oil.padded());
  // This value is left-aligned in 36 columns instead of 20, so its label starts at column 40.
  page.text("oil cooling system", Text<36>(find_oil_cooling_text(stage.oil_cooling_mode, which)).padded(), 36);
  page.number("oil cooling load - current", stage.oil_cooler_capacity, quantity::heat_flow);
  page.number("oil cooling load - min.", stage.oil_cooler_capacity_min_load, quantity::heat_flow);
  page.number("oil inlet temperature", stage.oil_inlet_temperature, quantity::temperature);
  page.number("oil flow", stage.oil_flow, quantity::volume_flow);
}

void write_side_load(Page& page, Stage which) {
  const auto& stage = records::stage_data.stage[which];
  page.number("side load capacity", stage.side_load_capacity, quantity::capacity);
  // Up to 0.1 in internal units counts as no side load, and the capacity is then the one line of
  // this section.
  if (stage.side_load_capacity <= 0.1f) return;
  page.number("side load temp. (min.)", records::unit_results.rating_result[which].side_load_saturation,
              quantity::temperature);
  page.number("side load line loss", stage.side_load_line_loss, quantity::difference);
  page.number("side load suction superheat", stage.side_load_superheat, quantity::difference);
  page.number("side load liquid subcooling", stage.side_load_subcooling, quantity::difference);
  page.number("side load mass flow", stage.side_load_flow, quantity::mass_flow);
}

void write_economizer(Page& page, Stage which) {
  const auto& stage = records::stage_data.stage[which];
  // Without an economizer the section is left out altogether.
  if (stage.economizer_mode == records::economizer::none) return;
  page.text("economizer type", stage.economizer_mode == records::economizer::open ? "Open" : "Closed");
  page.number("economizer capacity", stage.economizer_capacity, quantity::capacity);
  page.number("economizer leaving difference", stage.economizer_approach, quantity::difference);
  page.number("economizer evaporating temp.", stage.economizer_temperature, quantity::temperature);
  // The liquid leaves warmer than the economizer evaporates, by the leaving difference: 0 °C and a
  // difference of 5 give 5 °C.
  page.number("liquid temperature after eco.", stage.economizer_temperature + stage.economizer_approach,
              quantity::temperature);
  page.number("economizer line loss", stage.economizer_port_loss, quantity::difference);
  page.number("economizer flash gas flow", stage.economizer_port_flow, quantity::mass_flow,
              which == Stage::low ? 5 : 1);
}

void write_head_cooling(Page& page, Stage which) {
  const auto& stage = records::stage_data.stage[which];
  const auto texts = find_head_cooling_texts(stage.cover_cooling_mode, stage.recip_oil_cooling_mode);
  // Takes the text padded to 28 columns, so it stands at the left and its label starts at column
  // 32.
  const auto write = [&page](std::string_view label, Text<28> text) { page.text(label, text.padded(), 28); };
  write("cover cooling - top", texts.top);
  write("cover cooling - side", texts.side);
  for (std::size_t i = 0; i < texts.crankcase.size(); ++i) {
    // Crankcase lines without text are left out, so there are one to three of them. The side
    // cover's line above is written although it is blank.
    if (!texts.crankcase[i].empty()) write("crankcase oil cooling - " + std::to_string(i + 1), texts.crankcase[i]);
  }
}

void write_states(Page& page, Stage which, bool screw) {
  const auto& cycle = records::stage_data.cycle[which];
  page.number("suction pressure", cycle.suction_pressure, quantity::pressure, 2);
  page.number("discharge pressure", cycle.discharge_pressure, quantity::pressure, 2);
  page.number("suction temperature", cycle.suction_temperature, quantity::temperature);
  page.number("discharge temperature", cycle.discharge_temperature, quantity::temperature);
  // The discharge temperature at minimum load is shown for compressors other than screws.
  if (!screw) page.number("disch. temp. at min. load", cycle.discharge_temperature_min_load, quantity::temperature);
  page.number("suction specific volume", cycle.suction_volume, quantity::specific_volume, 5);
  page.number("discharge specific volume", cycle.discharge_volume, quantity::specific_volume, 5);
  page.number("suction side mass flow", cycle.mass_flow, quantity::mass_flow, 5);
  page.number("enthalpy change (evap)", cycle.refrigerating_effect, quantity::enthalpy, 2);
  page.number("pressure ratio", cycle.pressure_ratio, quantity::none, 2);
}

void write_stage(Page& page, Stage which) {
  const auto& compressor = records::component_definitions.compressor[which];
  // A compound machine is reported under the high stage, and its low part has its values in the
  // low stage's record. That is why its leaving difference and its second block of states are read
  // from there.
  const bool compound = which == Stage::high && compressor.is_compound();
  write_compressor(page, which);
  write_conditions(page, which);
  if (compound || which == Stage::low) write_interstage_kind(page);
  if (compound)
    page.number("interstage leaving difference", records::stage_data.stage.low.liquid_subcooling, quantity::difference);
  if (compressor.is_screw()) {
    write_oil_system(page, which);
    write_side_load(page, which);
    write_economizer(page, which);
  } else {
    write_head_cooling(page, which);
  }
  write_states(page, which, compressor.is_screw());
  if (!compound) return;
  page.text("LP part of compound compr.", "");
  write_states(page, Stage::low, false);
}

/// What concerns the whole unit is filed under every component, and is written once. A low stage has its own say.
void write_messages(Page& page) {
  // Reports and remarks must be collected before the loop below reads the register, or their texts
  // would be missing from the file.
  records::report_messages(records::message_slot::all, records::ReportOption::all_messages);
  unit::collect_remarks();
  const auto& high_stage = records::slot_record(records::message_slot::high_stage);
  const auto& low_stage = records::slot_record(records::message_slot::low_stage);
  const auto holds = [](const records::MessageSlot& slot, std::string_view text) {
    return std::ranges::any_of(slot.free_text, [text](const auto& own) { return own.view() == text; });
  };
  // Holds views into the register's texts, not copies, so the register must not change while the
  // loop runs.
  std::set<std::string_view> written;
  for (const auto& slot : records::message_register.slot) {
    for (const auto& text : slot.free_text) {
      if (text.blank()) continue;
      // True for a text of the low stage that the high stage has too. A text filed under both
      // stages and another component is thus written twice: at its first place and again for the
      // low stage.
      const bool of_both_stages = &slot == &low_stage && has_compressor(Stage::low) && holds(high_stage, text.view());
      if (written.insert(text.view()).second || of_both_stages) page.lines.emplace_back(text.padded());
    }
  }
}

Status store(const Page& page, std::string_view folder) {
  // The caller learns of a file that can't be opened from status 1, and the batch run then tells
  // the host on standard output.
  if (platform::open_channel(result_channel, result_path(folder), platform::Opening::any) != 0) return 1;
  for (const auto& line : page.lines) platform::write_padded_line(result_channel, line);
  if (platform::flush_channel(result_channel) != 0) platform::write_line(result_channel, "write error !");
  return platform::close_channel(result_channel);
}

}  // namespace

Status write_batch_results(std::string_view folder, const std::optional<InputError>& error) {
  // The input system has been active up to here; from now on the numbers are converted for output.
  base::active_unit_system = unit_systems.output;
  Page page;
  if (error) {
    for (const auto& text : {error->text, error->line}) {
      // A blank text gets no line. Both are blank when the defaults were refused, and the reason
      // then stands among the messages.
      if (!text.empty()) page.lines.emplace_back(without_padding(text));
    }
  } else {
    write_head(page);
    for (const Stage stage : records::both_stages) {
      if (has_compressor(stage)) write_stage(page, stage);
    }
  }
  // Written after an input error too, because a refused default compressor is reported through the
  // register alone.
  write_messages(page);
  return store(page, folder);
}

void delete_batch_results(std::string_view folder) {
  platform::delete_file(result_path(folder));
}

}  // namespace batch
