/*
 * Runs one whole calculation from a keyword file to a result file, and hooks the library's own
 * steps into the shared calculations. A batch clears what the last call left, finds its folders,
 * deletes the old result, defines the unit, computes it if the input was accepted, and writes a
 * result file in either case. The steps pass their data through the global plant records, so their
 * order counts: the reset comes before the input, and the input before the computation.
 */
#include "batch/batch_run.h"

#include <cstdio>
#include <optional>

#include "batch/input_file.h"
#include "batch/motor_check.h"
#include "batch/result_file.h"
#include "batch/unit_check.h"
#include "console/console_progress.h"
#include "exchanger/checks/tube_vibration.h"
#include "models/type_codes.h"
#include "olderdata/plate_and_shell_input.h"
#include "olderdata/tube_rows.h"
#include "piston/limits/limits_common.h"
#include "platform/folders.h"
#include "platform/registry.h"
#include "records/data_folder.h"
#include "records/instances.h"
#include "requests/cycle_step.h"
#include "screw/equipment/injection_valves.h"
#include "unit/equipment/stage_equipment.h"
#include "unit/run_state.h"
#include "unit/table/tabulation.h"

namespace batch {

namespace {

namespace type = models::type;

constexpr std::string_view product_key = "software\\VELD Vurozuderevev\\Calvera";

/// The library has injection valves for these compressors only.
constexpr screw::ValveGroups::Row valve_groups[] = {
    {type::nrv_110, 1}, {type::nrv_128, 2}, {type::nr3_128, 2}, {type::nr1_128, 2}, {type::nr2_128, 2},
    {type::nrv_163, 3}, {type::nr3_163, 3}, {type::nr1_110, 3}, {type::nr2_163, 3}, {type::nrv_202, 4},
};

/// Also when standard output is no terminal.
void tell_host(const char* line) {
  std::printf(" %s\n", line);
  std::fflush(stdout);
}

// A stored value wins. Otherwise the usual folder is created first and then stored, so a folder
// that can't be created doesn't get into the registry.
bool find_folder(std::string_view value_name, std::string_view usual, std::string& folder) {
  if (platform::read_registry(product_key, value_name, folder) == 0) return true;
  folder = usual;
  return platform::make_folder(folder) == 0 && platform::write_registry(product_key, value_name, folder) == 0;
}

/// A call that fails must not show what the last one has found.
void forget_last_call() {
  records::reset_plant_records();
  records::unit_run_flags = {};
  unit::forget_run_state();
  records::settle_data_folder();
  console::display_on = false;
}

std::optional<InputError> define_unit(std::string_view folder) {
  InputError error;
  if (set_batch_defaults() != 0 || read_batch_input(folder, error) != 0) return error;
  return std::nullopt;
}

void run_cycle_and_equipment() {
  auto& resume_point = records::unit_run_flags.resume_point;
  resume_point = unit::fresh_cycle;
  Status status = 0;
  requests::take_cycle_step(records::unit_loop_state.cycle_elapsed, status);
  if (status != 0) return;
  // The equipment passes start from the same mark as the cycle, whatever the cycle step has left
  // in it.
  resume_point = unit::fresh_cycle;
  // The run is not resumable, so each step is a whole pass.
  unit::EquipmentPasses passes;
  // Ends at the first step that fails, or when no further pass begins.
  while (passes.take_step() == 0 && passes.begin_next()) {
  }
}

}  // namespace

Status find_batch_folders(BatchFolders& folders) {
  const bool found = find_folder("batch_input", "C:\\WORK\\BATCHINPUT\\", folders.input) &&
                     find_folder("batch_output", "C:\\WORK\\BATCHOUTPUT\\", folders.output);
  return found ? 0 : 1;
}

void compute_batch_unit() {
  if (check_unit(unit::SetupStep::begin) == 0) run_cycle_and_equipment();
  // Runs even when the first check or the cycle has failed. The status is dropped, because the
  // findings stand in the register.
  check_unit(unit::SetupStep::finish);
}

void run_batch() {
  forget_last_call();
  BatchFolders folders;
  if (find_batch_folders(folders) != 0) return tell_host("QH1781-directory definition error - aborting !");
  // The old file goes before anything is read, so a host can't take an earlier result for this one
  // if the call ends early.
  delete_batch_results(folders.output);
  const auto error = define_unit(folders.input);
  // A refused input skips the computation, but the error still reaches the result file below.
  if (!error) compute_batch_unit();
  if (write_batch_results(folders.output, error) != 0) tell_host("QH1783-output write error !");
}

void hand_in_library_steps() {
  // One check serves both stages, when the last of them has its turn.
  unit::motor_step = [](records::Stage stage, Int, Status& status) {
    status = stage == records::lowest_stage() ? check_motors() : 0;
  };
  unit::tabulation_set_up = check_unit;
  exchanger::vibration_tube_rows = olderdata::find_vibration_rows;
  exchanger::plate_and_shell_files = olderdata::keyword_files;
  screw::injection_valve_groups = {valve_groups, 0};
  piston::every_refrigerant_has_pressure_limits = true;
}

}  // namespace batch
