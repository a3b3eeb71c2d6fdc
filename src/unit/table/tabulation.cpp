/*
 * Computes the unit over a grid of operating points and writes a table row and an export record
 * for them. The condensing side is the outer axis, the evaporating side the middle one and the
 * load the inner one. For each point the project is read afresh, the grid values are put in, and
 * the unit is set up and balanced. Progress lives in one file-level table and in the shared run
 * flags, so a resumable run can return to its caller in the midst of a point and go on at the next
 * call.
 */
#include "unit/table/tabulation.h"

#include <algorithm>
#include <cmath>

#include "base/quantity_units.h"
#include "exchanger/common/position_driver.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "records/component_definitions.h"
#include "records/message_report.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/stage_data.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/setup/unit_setup.h"
#include "unit/table/tabulation_columns.h"
#include "unit/table/tabulation_header.h"
#include "unit/table/tabulation_rows.h"

namespace unit {

namespace {

namespace message = records::message;
using exchanger::has_compressor;

constexpr Int table_channel = 85, export_channel = 90;
// These codes choose the message at the end; the first also covers a unit that can't be set up and
// a run that can't be resumed.
constexpr Status not_read = 1, not_written = 2;

/// The values of one axis, one after the other.
struct Values {
  Real start = 0, step = 0;
  Int count = 1, index = 0;

  // Computed from the index and not by repeated adding, so rounding errors do not pile up along
  // the axis.
  Real now() const { return start + Real(index) * step; }
};

// Far from any load in the table, so the first load at new temperatures does not pass for a
// repeat.
constexpr Real no_row = -99;

/// The table that is being made. A resumable run leaves in the midst of a point and comes back.
struct Table {
  Values outer, middle, load;  // condensing side, evaporating side, %
  bool in_point = false;
  Real last_load = no_row, last_capacity = no_row;  // of the same temperatures
};
Table table;

/// The stage that the condenser, or the evaporator, works with.
records::StageRecord& condensing_stage() {
  return records::stage_data.stage[records::highest_stage()];
}
records::StageRecord& evaporating_stage() {
  return records::stage_data.stage[records::lowest_stage()];
}

bool write(Int channel, std::string_view line) {
  if (platform::write_line(channel, line) != 0) return false;
  // Export records are not counted; the count describes the table file alone.
  if (channel == table_channel) ++records::tabulation_settings.line_count;
  return true;
}

bool open_afresh(Int channel, std::string_view name) {
  // The results of closing and deleting are ignored, since there may be nothing to close or
  // delete. Only the opening decides.
  platform::close_channel(channel, platform::Closing::discard);
  platform::delete_file(name);
  return platform::open_channel(channel, name, platform::Opening::fresh) == 0;
}

// --- The grid ---

Values values_of(Axis saturation, Axis medium, Real otherwise) {
  // If both axes are set, the saturation temperature wins over the medium. If neither is, the axis
  // has the single value `otherwise`.
  for (Axis axis : {saturation, medium}) {
    const auto& settings = settings_of(axis);
    if (runs_over(axis)) return {settings.start, settings.step, settings.count};
  }
  return {otherwise, 0, 1};
}

Values load_values() {
  if (!runs_over(Axis::load)) return {evaporating_stage().load, 0, 1};
  const Real step = std::fabs(settings_of(Axis::load).step);
  // Loads fall from 100 whatever the sign of the step. The 99 keeps 0 % out: a step of 25 gives 1
  // + 3 = 4 loads, 100 to 25. The lower limit of 1 prevents a division by zero and holds the count
  // to 100.
  return {100, -step, 1 + Int(99 / std::max(1.0f, step))};
}

void set_up_grid() {
  table = {};
  table.outer = values_of(Axis::condensing, Axis::condenser_medium, condensing_stage().condensing_temperature);
  table.middle = values_of(Axis::evaporating, Axis::evaporator_medium, evaporating_stage().evaporating_temperature);
  table.load = load_values();
  settings_of(Axis::condensing).current_value = table.outer.start;
  // The first point is still to come.
  table.outer.index = -1;
  table.middle.index = table.middle.count;
  table.load.index = table.load.count;
}

/// The line that names the outer value of a block, when both sides vary.
std::string block_title() {
  constexpr std::string_view medium_titles[] = {"(10x,'T-cond.- Brine inlet temp.(deg.C) =',f6.1)",
                                                "(10x,'T-cond.- Brine outlet emp.(deg.C) =',f6.1)",
                                                "(10x,'T-cond.- Brine flow rate  (m3/s)  =',f6.1)"};
  std::string_view title;
  if (runs_over(Axis::evaporating) && runs_over(Axis::condensing)) {
    title = lists_pressures() ? "(10x,'P-cond.   (Pa) = ',f6.1)" : "(10x,'T-cond.(deg.C) = ',f6.1)";
  } else if (runs_over(Axis::evaporator_medium) && runs_over(Axis::condenser_medium)) {
    title = medium_titles[int(varied_value(Axis::condenser_medium))];
  }
  // When only one side varies there is no title, which write_block_heading() takes as a sign to
  // let the rows run on.
  return title.empty() ? "" : in_user_units(title, table.outer.now()).line();
}

bool write_block_heading() {
  const auto title = block_title();
  const bool first = table.outer.index == 0;
  // Later blocks without a title follow directly under the first heading.
  if (!first && title.empty()) return true;
  Text<68> heading, underline;
  build_table_heading(heading, underline);
  const std::string margin(10, ' ');
  // The chain stops at the first line that can't be written.
  const bool written = write(table_channel, "") && (title.empty() || write(table_channel, title)) &&
                       write(table_channel, margin + heading.str()) && write(table_channel, margin + underline.str());
  auto& settings = records::tabulation_settings;
  if (first) settings.first_block_line_count = settings.line_count;
  return written;
}

/// No machine works between temperatures that are this close.
bool is_too_close() {
  constexpr Real least_difference = 9.9f;
  // Condensing at 20 with evaporating at 12 is left out, at 5 it is computed. A grid that varies
  // only media is not thinned out.
  return (runs_over(Axis::evaporating) || runs_over(Axis::condensing)) &&
         table.outer.now() - table.middle.now() < least_difference;
}

enum class Next { point, end, line_lost };

// Counts like an odometer: load first, then the evaporating side, then the condensing side. Each
// new outer value writes its heading before its points.
Next go_to_next_point() {
  auto& [outer, middle, load, in_point, last_load, last_capacity] = table;
  if (++load.index < load.count) return Next::point;
  load.index = 0;
  // Rows are compared only at the same temperatures, so the memory of the last row ends here.
  last_load = last_capacity = no_row;
  for (++middle.index;; ++middle.index) {
    if (middle.index >= middle.count) {
      if (++outer.index >= outer.count) return Next::end;
      // The loop's increment turns this into 0, so the first middle value is tested for closeness
      // as well.
      middle.index = -1;
      settings_of(Axis::condensing).current_value = outer.now();
      if (!write_block_heading()) return Next::line_lost;
    } else if (!is_too_close()) {
      return Next::point;
    }
  }
}

// --- A point ---

void vary(Axis axis, const Values& values) {
  if (!runs_over(axis)) return;
  auto& duty = axis == Axis::evaporator_medium ? records::unit_equipment.evaporator : records::unit_equipment.condenser;
  constexpr Real stated_zero = 1e-10f;  // an exact 0 stands for "to be found"
  value_of(duty, varied_value(axis)) = values.now() == 0 ? stated_zero : values.now();
}

// Writes only the axes that vary; everything else keeps the value just read from the project. It
// must therefore run after the reload and before the set-up, which checks these values.
void put_in_values() {
  if (runs_over(Axis::condensing)) condensing_stage().condensing_temperature = table.outer.now();
  if (runs_over(Axis::evaporating)) evaporating_stage().evaporating_temperature = table.middle.now();
  vary(Axis::condenser_medium, table.outer);
  vary(Axis::evaporator_medium, table.middle);
  if (runs_over(Axis::load)) records::unit_results.part_load[records::lowest_stage()].load = table.load.now();
  auto& stage = evaporating_stage();
  stage.limit_value_1 = stage.limit_value_2 = stage.speed_limit_value = 0;
}

/// The unit as its project has it, with the values of the point. False when the project can't be read or set up.
bool begin_point(Status& cycle_status) {
  // A project file knows neither this table's progress nor how many compressors are stored.
  const auto settings = records::tabulation_settings;
  // Copied before the reload, which overwrites the records; of the definitions only the repeat
  // switch and count are put back.
  const auto definitions = records::component_definitions;
  if (reload_project() != 0) return false;
  records::tabulation_settings = settings;
  records::component_definitions.repeat_switch = definitions.repeat_switch;
  records::component_definitions.repeat_count = definitions.repeat_count;

  put_in_values();
  if (tabulation_set_up(SetupStep::begin) != 0) return false;
  // A failure of the media does not end the table: the point is written with this status. The name
  // before `::` is looked up as a namespace or type, so the parameter does not hide it.
  cycle_status = set_up_media() ? 0 : cycle_status::iteration;
  records::unit_run_flags.resume_point = -1;
  records::unit_run_flags.pending = false;
  return true;
}

/// Compressors that can't go down to a load give the row before it again.
bool repeats_last_row(const TablePoint& point) {
  // Points that failed are always written and do not change what the next row is compared with.
  if (!runs_over(Axis::load) || point.cycle_status != 0) return false;
  const Real capacity = cooling_capacity_of_unit();
  // Either match is enough. If compressors stop at 50 %, the request for 25 % yields the same
  // capacity and its row is dropped.
  const bool same = std::fabs(point.load - table.last_load) < 0.1f || std::fabs(capacity - table.last_capacity) < 0.1f;
  table.last_load = point.load;
  table.last_capacity = capacity;
  return same;
}

bool write_point(Status cycle_status) {
  TablePoint point{cycle_status, table.outer.now(), table.middle.now(), table.load.now()};
  const auto& stage = evaporating_stage();
  const bool alone =
      !records::component_definitions.repeat_switch[records::lowest_stage()] && stage.number_of_compressors == 1;
  // A single compressor shows the load it really reached: 25 asked and 40 reached gives 40.
  if (alone && cycle_status == 0) point.load = std::max(point.load, stage.load);
  // A dropped row counts as success, so the run goes on.
  if (repeats_last_row(point)) return true;
  // Flushing after each point puts finished rows into the files even if the run ends early.
  return write(table_channel, table_row(point)) && write(export_channel, export_record(point)) &&
         platform::flush_channel(table_channel) == 0 && platform::flush_channel(export_channel) == 0;
}

// --- The run ---

Status start() {
  base::active_unit_system = records::poller_state.options.tabulation_unit_system;
  records::tabulation_settings.line_count = 0;
  if (!open_afresh(table_channel, "tabulat.tmp") || !open_afresh(export_channel, "tab_export.tmp")) return not_written;
  set_up_grid();
  Status status = 0;
  write_operating_conditions(table_channel, status);
  return status != 0 ? not_written : 0;
}

/// One step of the cycle of the current point, or the whole cycle.
Status take_step(bool full_load) {
  auto& flags = records::unit_run_flags;
  Status cycle_status = 0;
  // Skipped when a resumable run comes back to a point that is already set up.
  if (!table.in_point) {
    switch (go_to_next_point()) {
      case Next::end:
        flags.cycle_done = true;
        return 0;
      case Next::line_lost:
        return not_written;
      case Next::point:
        if (!begin_point(cycle_status)) return not_read;
        table.in_point = true;
    }
  }
  // A status set by begin_point() skips the balance, and the point goes straight to its row.
  if (cycle_status == 0) {
    balance_plant(full_load, cycle_status);
    // The cycle needs further steps: in_point stays set, so the next call continues this point.
    if (cycle_status == 0 && !flags.cycle_done) return 0;
  }
  table.in_point = false;
  // The flag ends a single cycle here but the whole table in tabulate_unit(); left set, it would
  // stop the table after this point.
  flags.cycle_done = false;
  flags.resume_point = Int(exchanger::PlantStep::unit_pass);
  if (!write_point(cycle_status)) return not_written;
  records::report_messages(records::message_slot::all, records::ReportOption::all_messages);
  if (answer_point) answer_point();
  return 0;
}

}  // namespace

// Must be replaced before tabulating: this default reports failure, and the table then ends as not
// read.
Status (*reload_project)() = [] { return Status(2); };
Status (*tabulation_set_up)(SetupStep) = set_up_unit;
void (*answer_point)() = nullptr;

void tabulate_unit(bool full_load, Status& status) {
  auto& flags = records::unit_run_flags;
  // A new table starts unless a resumable run has a positive resume point. The flag cycle_done has
  // to be unset on entry, as start() does not reset it.
  const bool goes_on = flags.resumable_run && flags.resume_point > 0;
  status = !goes_on ? start() : flags.resume_point <= Int(exchanger::PlantStep::deferred_subcooler) ? 0 : not_read;
  while (status == 0 && !flags.cycle_done) {
    status = take_step(full_load);
    // Leaves both files open for the next call.
    if (status == 0 && !flags.cycle_done && flags.resumable_run) return;
  }
  bool written = true;
  // The `&=` does not short-circuit, so the second channel is closed even if the first fails.
  for (Int channel : {table_channel, export_channel}) written &= platform::close_channel(channel) == 0;
  // An earlier failure keeps its own status and message.
  if (status == 0 && !written) status = not_written;
  if (status == 0) return;
  records::unit_messages.raise(status == not_read ? message::unit::table_not_read : message::unit::table_not_written);
}

bool has_tabulation() {
  for (int axis = 0; axis < 6; ++axis) {
    if (runs_over(Axis(axis))) return true;
  }
  return false;
}

void forget_table() {
  // Forgets the progress only; files still open are closed by the next start().
  table = {};
}

}  // namespace unit
