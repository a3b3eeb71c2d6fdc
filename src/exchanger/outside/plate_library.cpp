/*
 * Carries one question to the plate library and its answer back through files in the current
 * folder. The property files and the input are written and the old report is deleted first; then
 * an answer remembered for the same files is used, or else the program runs and its answer is
 * remembered. In both cases the report is read from its file and checked against the question. A
 * step that fails ends the call with a `PlateFault`.
 */
#include "exchanger/outside/plate_library.h"

#include <algorithm>
#include <cmath>

#include "base/whole_file.h"
#include "exchanger/outside/outside_program.h"
#include "exchanger/outside/remembered_answers.h"
#include "platform/files.h"
#include "platform/paths.h"
#include "platform/programs.h"
#include "records/data_folder.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"

namespace exchanger {
namespace {

constexpr const char* report_file = "HXRATE.OUT";

// An empty path stops before anything is started; the start and the program's exit code must both
// report 0.
bool start_launcher(const std::string& data_folder) {
  platform::ProgramCall call;
  call.path = find_outside_program("qh0980");
  call.arguments = {data_folder};
  call.time_limit = longest_outside_run;
  Int exit_code = 0;
  return !call.path.empty() && platform::run_program(call, exit_code) == 0 && exit_code == 0;
}

std::string data_folder() {
  const auto& settled = records::poller_state.data_path;
  return settled.blank() ? records::find_data_folder() : settled.str();
}

/// Both streams and the wall between them lie within this span. A search for the refrigerant's temperature needs room.
TemperatureSpan span_of(const PlateQuestion& question) {
  const PlateDuty& duty = question.duty;
  const PlateSide &first = question.liquid(hot_side), &second = question.liquid(cold_side);
  const Real reach = duty.service == PlateService::condenser ? 10 : -10;
  // In a rating the refrigerant's temperature is still sought, so it is guessed 10 K beyond the
  // medium's outlet: water cooled from 12 to 7 °C gives -3 °C and a span of -8 to 17 °C. Two
  // liquids repeat an inlet, which widens nothing.
  const Real refrigerant = duty.sides() == 2 ? first.inlet
                           : question.design ? duty.saturation_temperature
                                             : first.outlet + reach;
  const auto [lowest, highest] = std::minmax({first.inlet, first.outlet, second.inlet, second.outlet, refrigerant});
  return {lowest - 5, highest + 5};
}

PlateFault write_question(const PlateQuestion& question) {
  PlateFluid fluids[2];
  for (const int index : {hot_side, cold_side}) {
    const auto fluid = index == question.refrigerant_side()
                           ? describe_refrigerant(records::refrigerant_selection.code, span_of(question))
                           : describe_liquid(question.liquid(index), span_of(question));
    if (!fluid) return PlateFault::no_properties;
    fluids[index] = *fluid;
    if (fluid->record == 0 && platform::write_whole_file(plate_property_files[index], fluid->property_file) != 0)
      return PlateFault::input_not_written;
  }
  platform::delete_file(report_file);
  platform::delete_file(plate_input_file);
  // A report that could not be deleted ends the question here, as it would be read as the new
  // answer.
  const bool written = !platform::file_exists(report_file) &&
                       platform::write_whole_file(plate_input_file, plate_input_text(question, fluids)) == 0;
  return written ? PlateFault::none : PlateFault::input_not_written;
}

bool answers(const PlateReport& report, const PlateQuestion& question) {
  const int refrigerant = question.refrigerant_side();
  // At 100 kW a report of 99.6 kW passes and one of 99 kW fails, as does a load that is not a
  // number.
  return std::abs(report.heat_load / question.duty.capacity - 1) <= 0.005f &&
         (refrigerant < 0 || std::isfinite(report.side[refrigerant].dew_point));
}

}  // namespace

bool (*run_plate_program)(const std::string&) = start_launcher;

PlateAnswer ask_plate_library(const PlateQuestion& question) {
  if (const PlateFault fault = write_question(question); fault != PlateFault::none) return {fault};
  const FileQuestion asked({plate_input_file, plate_property_files[hot_side], plate_property_files[cold_side]},
                           {report_file});
  if (!asked.answer_again()) {
    if (!run_plate_program(data_folder()))
      return {PlateFault::program_failed, "the plate program qh0980 did not start, or did not come to its end"};
    // Reached only after a run that came to its end, so a failed one is not remembered.
    asked.remember();
  }

  const auto text = base::read_whole_file(platform::host_path(report_file));
  if (!text) return {PlateFault::no_report};
  const PlateAnswer answer = read_plate_report(*text);
  return answer.rated() && !answers(answer.report, question) ? PlateAnswer{PlateFault::broken_report} : answer;
}

}  // namespace exchanger
