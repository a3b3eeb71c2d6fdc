/*
 * Connects global hooks of the shared folders to the functions this library uses for them: the
 * opener of fluid files, the progress and trace displays, the second brand's rating and the plate
 * program. It has to run before the first call that goes through one of these hooks.
 */
#include "enginelib/library_steps.h"

#include "batch/batch_run.h"
#include "console/console_progress.h"
#include "enginelib/package_bridge.h"
#include "exchanger/outside/plate_library.h"
#include "hxplate/entry/hxplate.h"
#include "platform/process.h"
#include "records/progress.h"
#include "reffluid/common/fluid_file.h"
#include "refrig/common/reference_fluid_setup.h"

namespace enginelib {

void hand_in_library_steps() {
  platform::system_name = "WIN32-CONSOLE";
  reffluid::open_fluid_file = refrig::open_fluid_file;
  batch::hand_in_library_steps();
  records::progress_display = [](std::string_view text) { console::show_console_progress(text); };
  records::trace_display = console::show_console_trace;
  screw::second_brand_rating = rate_second_brand_as_package;
  // The entry finds the data folder as this library does.
  exchanger::run_plate_program = [](const std::string&) { return hxplate::hxplate() == 0; };
}

}  // namespace enginelib
