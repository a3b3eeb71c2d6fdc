/*
 * Shows how far a computation has come: a bar for each component, temperatures or loads beside
 * some of them, and the time since the dialog was opened. Opening sets the start time, clears the
 * counts and marks the components that the unit has. A step then finds its label and bar in a
 * table, moves the bar to a count kept by code, and refreshes its texts from the shared records.
 * Counts and start time last between calls, so the opening code has to come before the first step.
 */
#include "poller/windows/progress_dialog.h"

#include <algorithm>
#include <string>

#include "base/date_time.h"
#include "base/formatter.h"
#include "platform/dialogs.h"
#include "poller/windows/window_geometry.h"
#include "records/component_definitions.h"
#include "records/stage_data.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"

namespace poller {

namespace {

using records::has_compressor;

using platform::FieldKind;
using records::component_definitions;
using records::Stage;
using records::stage_data;

constexpr Int progress_dialog = 13650;
constexpr Int first_label = 1001, first_bar = 1100;
constexpr Int last_bar = 1112;
constexpr Int bar_steps = 10;

/// Texts beside the bars.
enum TextField : Int {
  high_first = 1200,  // evaporating temperature or load
  high_second = 1201,
  low = 1202,
  evaporator = 1204,
  condenser = 1205,
  elapsed = 1206,
};

// number, kind                     x    y   width height  text
constexpr platform::FieldDescription fields[] = {
    {1001, FieldKind::label, 8, 8, 84, 8, "High stage"},
    {1002, FieldKind::label, 8, 22, 84, 8, "Low stage"},
    {1003, FieldKind::label, 8, 36, 84, 8, "Evaporator"},
    {1004, FieldKind::label, 8, 50, 84, 8, "Condenser"},
    {1005, FieldKind::label, 8, 64, 84, 8, "Liquid subcooler"},
    {1006, FieldKind::label, 8, 78, 84, 8, "Desuperheater"},
    {1007, FieldKind::label, 8, 92, 84, 8, "High stage superheater"},
    {1008, FieldKind::label, 8, 106, 84, 8, "Low stage superheater"},
    {1009, FieldKind::label, 8, 120, 84, 8, "High stage economizer"},
    {1010, FieldKind::label, 8, 134, 84, 8, "Low stage economizer"},
    {1011, FieldKind::label, 8, 148, 84, 8, "High stage oil cooler"},
    {1012, FieldKind::label, 8, 162, 84, 8, "Low stage oil cooler"},
    {1013, FieldKind::label, 8, 176, 84, 8, "Other steps"},
    {1100, FieldKind::progress_bar, 96, 7, 90, 10},
    {1101, FieldKind::progress_bar, 96, 21, 90, 10},
    {1102, FieldKind::progress_bar, 96, 35, 90, 10},
    {1103, FieldKind::progress_bar, 96, 49, 90, 10},
    {1104, FieldKind::progress_bar, 96, 63, 90, 10},
    {1105, FieldKind::progress_bar, 96, 77, 90, 10},
    {1106, FieldKind::progress_bar, 96, 91, 90, 10},
    {1107, FieldKind::progress_bar, 96, 105, 90, 10},
    {1108, FieldKind::progress_bar, 96, 119, 90, 10},
    {1109, FieldKind::progress_bar, 96, 133, 90, 10},
    {1110, FieldKind::progress_bar, 96, 147, 90, 10},
    {1111, FieldKind::progress_bar, 96, 161, 90, 10},
    {1112, FieldKind::progress_bar, 96, 175, 90, 10},
    {high_first, FieldKind::label, 192, 8, 52, 8},
    {high_second, FieldKind::label, 246, 8, 50, 8},
    {low, FieldKind::label, 192, 22, 52, 8},
    {evaporator, FieldKind::label, 192, 36, 52, 8},
    {condenser, FieldKind::label, 192, 50, 52, 8},
    {elapsed, FieldKind::label, 192, 176, 100, 8},
};
constexpr platform::DialogDescription dialog = {progress_dialog, 300, 192, "Computing", fields};

/// What a step shows. The codes that are not here move the last bar.
struct Step {
  Int code, label, bar;
};
// Several codes may lead to one bar, as 9, 10 and 14 do to 1102. In each row the bar is the label
// plus 99, the same pairing by which open_dialog finds the label of a bar.
constexpr Step steps[] = {
    {1, 1001, 1100},  {2, 1001, 1100},  {3, 1001, 1100},  {4, 1001, 1100},  {5, 1001, 1100},
    {6, 1007, 1106},  {7, 1002, 1101},  {8, 1008, 1107},  {9, 1003, 1102},  {10, 1003, 1102},
    {11, 1006, 1105}, {12, 1004, 1103}, {13, 1005, 1104}, {14, 1003, 1102}, {15, 1004, 1103},
    {16, 1005, 1104}, {51, 1009, 1108}, {52, 1010, 1109}, {53, 1011, 1110}, {54, 1012, 1111},
};

Real start_time = 0;  // s since midnight
// Pixels on the screen, set by place_window at each opening.
Int place_x = 0, place_y = 0;
// Entry 0 stays unused, as count_step keeps its index within 1 to 99.
Int counters[100] = {};  // by code, from 1

bool is_present(const records::ExchangerEntry& entry) {
  return !entry.type_code.blank();
}

// The compressor's presence is asked first, so the definition of a stage without one isn't
// consulted.
bool is_screw(Stage stage) {
  return has_compressor(stage) && component_definitions.compressor[stage].is_screw();
}

// An ice machine with a blank type code still counts if the first two characters of its model
// aren't both blank.
bool has_ice_machine() {
  const auto& entry = component_definitions.exchanger.ice_machine;
  return is_present(entry) || entry.model.characters(1, 2) != "  ";
}

/// Whether the unit has what a label names; labels count from 0 as in the table above.
bool has_component(int label) {
  const auto& entries = component_definitions.exchanger;
  const auto has_economizer = [](Stage stage) {
    return is_screw(stage) && stage_data.stage[stage].economizer_mode > records::economizer::none;
  };
  const auto cools_oil = [](Stage stage) { return is_screw(stage) && stage_data.stage[stage].oil_cooling_mode > 0; };
  // The order must be that of the labels 1001 to 1012, because the index is the distance from the
  // first label. An entry out of place would mark the wrong component.
  const bool present[] = {has_compressor(Stage::high),
                          has_compressor(Stage::low),
                          is_present(entries.evaporator) || has_ice_machine(),
                          is_present(entries.condenser),
                          is_present(entries.subcooler),
                          is_present(entries.desuperheater),
                          is_present(entries.superheater.high),
                          is_present(entries.superheater.low),
                          has_economizer(Stage::high),
                          has_economizer(Stage::low),
                          cools_oil(Stage::high),
                          cools_oil(Stage::low)};
  // The list has entries 0 to 11. Label 12, "Other steps", lies beyond them and so counts as
  // present.
  return label >= std::ssize(present) || present[label];
}

void open_dialog() {
  start_time = base::seconds_of_day();
  platform::register_dialog(dialog);
  platform::WDialogLoad(progress_dialog);
  Int width = platform::dialog_information(platform::DialogInformation::width);
  Int height = platform::dialog_information(platform::DialogInformation::height);
  // Code 1 asks for the centre of the main window, in screen pixels. The size must have been read
  // from the loaded dialog by then.
  place_window(1, width, height, place_x, place_y);
  std::fill(std::begin(counters), std::end(counters), 0);
  for (Int bar = first_bar; bar <= last_bar; ++bar) {
    platform::WDialogRangeProgressBar(bar, 0, bar_steps);
    // Bar 1106, for example, gives label 1007 and entry 6, the high stage superheater. What the
    // unit lacks gets state 0.
    platform::WDialogFieldState(first_label + bar - first_bar, has_component(bar - first_bar) ? 1 : 0);
  }
  platform::WDialogShow(place_x, place_y, 1, platform::ShowKind::modeless);
}

// The limits keep the number within the six places of F6.1, which -999.0 fills exactly.
std::string evaporating_text(Real celsius) {
  return base::format_line("('te=',F6.1,' C')", {std::clamp(celsius, -999.0f, 999.0f)});
}

// There are five places here, one less than for the evaporating temperature, so the lower limit is
// -99.0.
std::string condensing_text(Real celsius) {
  return base::format_line("('tc=',F5.1,' C')", {std::clamp(celsius, -99.0f, 999.0f)});
}

// A full load is written as "100." and takes up all four places of F4.0.
std::string load_text(Stage stage) {
  const Real load = std::clamp(records::unit_results.part_load[stage].load, 0.0f, 100.0f);
  return base::format_line("('load=',F4.0,' %')", {load});
}

// Codes without a branch here, such as 6 or 51, move their bar but change no temperature or load.
void show_state(Int code) {
  using platform::WDialogPutString;
  const bool shows_load = records::unit_run_flags.load_display;
  const auto& stage = stage_data.stage;
  if (code >= 1 && code <= 5) {
    if (!shows_load) WDialogPutString(high_first, evaporating_text(stage.high.evaporating_temperature));
    // With a compressor in the low stage too, the high stage's load isn't written here but at step
    // 7, together with the low stage's.
    if (shows_load && !has_compressor(Stage::low)) WDialogPutString(high_first, load_text(Stage::high));
    WDialogPutString(high_second, condensing_text(stage.high.condensing_temperature));
  } else if (code == 7) {
    WDialogPutString(low, shows_load ? load_text(Stage::low) : evaporating_text(stage.low.evaporating_temperature));
    if (shows_load && has_compressor(Stage::high)) WDialogPutString(high_first, load_text(Stage::high));
  } else if (code == 10) {
    // The ice machine uses the evaporator's text field, but its temperature comes from a different
    // record.
    WDialogPutString(evaporator, evaporating_text(records::unit_order_link.ice_machine.evaporating_temperature));
  } else if (code == 9 || code == 14) {
    WDialogPutString(evaporator, evaporating_text(records::unit_equipment.evaporator.saturation_temperature));
  } else if (code == 12 || code == 15) {
    WDialogPutString(condenser, condensing_text(records::unit_equipment.condenser.saturation_temperature));
  }
}

/// Counts the step and answers where its bar stands. Codes 1 and 2 share their count.
Int count_step(Int code) {
  // Codes beyond the array are counted at its ends, 0 with code 1 and 120 with code 99, so the
  // index stays valid.
  const Int counter = std::clamp<Int>(code, 1, 99);
  // After 10 comes 1 and not 0, so a bar that has moved once doesn't fall back to empty.
  const auto raise = [](Int& count) { count = count >= bar_steps ? 1 : count + 1; };
  raise(counters[counter]);
  // The codes 1, 2, 1 give 1, 2, 3: entry 2 is raised by either code, and the next line copies it
  // to entry 1. For other codes the copy changes nothing, since the two are equal already.
  if (counter == 1) raise(counters[2]);
  counters[1] = counters[2];
  return counters[counter];
}

void show_step(Int code) {
  constexpr Real longest = 9999, day = 86400;
  Real seconds = base::seconds_of_day() - start_time;
  // The clock starts again at midnight: from 86390 to 5 the difference is -86385, and a day more
  // makes it 15 seconds.
  if (seconds < 0) seconds += day;
  // F6.1 has room for 9999.0 at most. A longer time is shown as 0.0.
  if (seconds > longest) seconds = 0;
  platform::WDialogSelect(progress_dialog);
  platform::WDialogPutString(elapsed, base::format_line("('time: ',F6.1,' sec.')", {seconds}));
  const Int position = count_step(code);
  const auto step = std::find_if(std::begin(steps), std::end(steps), [&](const Step& s) { return s.code == code; });
  // A component that reports a step gets its label set to state 1, even if has_component found it
  // absent at the opening.
  if (step != std::end(steps)) platform::WDialogFieldState(step->label, 1);
  platform::WDialogPutProgressBar(step != std::end(steps) ? step->bar : last_bar, position);
  show_state(code);
}

}  // namespace

// Steps select the dialog by its number before they write, so it must have been loaded with -1 and
// not yet closed with -2.
Status show_progress_dialog(Int code) {
  if (code == -1) {
    open_dialog();
  } else if (code == -2) {
    // The unload names no dialog, so the right one has to be selected first.
    platform::WDialogSelect(progress_dialog);
    platform::WDialogUnload();
  } else {
    show_step(code);
  }
  return 0;
}

}  // namespace poller
