/*
 * Leads a screw stage's oil cooling from the first checks to the selection routine for its cooling
 * mode. The first call runs begin(), which limits the numbers, opens the candidate file and checks
 * the load; a resumed call goes straight to go_on(), where choose_route() has to reach the same
 * routine again from the stage's records. A stage that begin() refuses is marked as done, so end()
 * runs for it as well as for a finished selection, clears the pending flag and fills in the result
 * text.
 */
#include "unit/equipment/oil_cooler.h"

#include <algorithm>
#include <string>

#include "base/formatter.h"
#include "base/one_of.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/positions.h"
#include "exchanger/outside/plate_and_shell_route.h"
#include "exchanger/outside/plate_oil_cooler.h"
#include "exchanger/selection/selection_files.h"
#include "platform/files.h"
#include "records/component_definitions.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"
#include "records/stage_view.h"
#include "records/unit_equipment.h"
#include "records/unit_results.h"
#include "records/unit_run_flags.h"
#include "screw/equipment/injection_valves.h"
#include "screw/equipment/plate_and_shell_oil_cooler.h"
#include "unit/equipment/candidate_file.h"
#include "unit/equipment/shell_and_tube_oil_cooler.h"
#include "unit/setup/setup_parts.h"

namespace unit {

namespace {

namespace selection = records::selection;
namespace oil_cooling = records::oil_cooling;
namespace message = records::message;
using records::Stage;
using records::unit_run_flags;

class OilCoolerStep {
 public:
  OilCoolerStep(Stage stage, Int number)
      : which_(stage),
        number_(number),
        stage_(records::stage_data.stage[which_]),
        compressor_(records::component_definitions.compressor[which_]),
        entry_(records::component_definitions.oil_cooler[which_]),
        messages_{records::message_slot::oil_cooler[which_]} {}

  /// False when the stage needs no oil cooler or can't have one.
  bool begin() {
    unit_run_flags.selection_pending = true;
    unit_run_flags.pending = false;
    messages_.clear({message::oil_cooler::not_needed, message::oil_cooler::no_oil_data});
    // Emptied here because end() fills in the model's name only where the text is still blank; an
    // old text would outlast the new selection.
    result_text() = "";
    limit_numbers();
    platform::delete_file(which_ == Stage::high ? "H_oilc_serial.tmp" : "L_oilc_serial.tmp");
    // At part load the cooler of the entry is rated again instead of a new one being chosen. The
    // test leaves none as it is, so a stage without oil cooler gets none here either.
    if (records::is_part_load(stage_.load) && stage_.oil_cooler_selection > selection::none)
      stage_.oil_cooler_selection = selection::keep;
    const bool takes_part =
        is_screw(which_) && stage_.oil_cooler_selection != selection::none && !compressor_.is_multiple();
    if (!takes_part) return false;
    open_candidate_file(which_, "OIL-C", number_);
    return check_load();
  }

  void go_on() const {
    messages_.raise_if(stage_.oil_cooler_selection == selection::keep, message::oil_cooler::model_is_fixed);
    choose_route();
  }

  void end() const {
    close_candidate_file();
    if (result_text().blank()) result_text() = entry_.model.view();
    unit_run_flags.selection_pending = false;
  }

 private:
  Text<12>& result_text() const { return exchanger::result_of(exchanger::oil_cooler_position(which_)).model_text; }

  void limit_numbers() const {
    // At least 1, so that the bounds of std::clamp stay in order. With two compressors, 3 coolers
    // become 2 and 0 becomes 1; water or brine coolers in series are not tied to the number of
    // compressors.
    const Real most = std::max(stage_.number_of_compressors, 1.0f);
    Real& coolers = records::stage_data.duty.oil_cooler[which_].number;
    if (!stage_.oil_coolers_in_series) coolers = std::clamp(coolers, 1.0f, most);
    Real& refrigerant_coolers = records::unit_equipment.oil_cooler[which_].number;
    refrigerant_coolers = std::clamp(refrigerant_coolers, 1.0f, most);
  }

  bool stop(const std::string& line) const {
    platform::write_line(exchanger::selection_log, line);
    return false;
  }

  bool check_load() const {
    if (stage_.load < 1) return stop("stopped compressor - no oil cooler computation");
    const Int oil = stage_.oil_number;
    constexpr Int last_oil = 999, first_oil = 301;
    // The oil's number may not go beyond 999, and for a low stage it also has to be 301 or more:
    // oil 250 passes in the high stage and stops the low one.
    if (oil > last_oil || (which_ == Stage::low && oil < first_oil)) {
      messages_.raise(message::oil_cooler::no_oil_data, Real(oil));
      return stop("none selected - no oil data (" + base::format_value(oil, "I4.4") + ")");
    }
    // The two loads are added, so a cooler that is needed at minimum load alone still counts: 0
    // and 20 go on, 0 and 0.05 stop.
    if (stage_.oil_cooler_capacity + stage_.oil_cooler_capacity_min_load < 0.1f) {
      messages_.raise(message::oil_cooler::not_needed);
      return stop("no oil cooler needed !");
    }
    messages_.raise_if(stage_.oil_cooler_capacity_min_load > stage_.oil_cooler_capacity &&
                           compressor_.load_form == records::LoadForm::part_load,
                       message::oil_cooler::minimum_load_counts);
    return true;
  }

  /// Routes 0 and 1 offer plate-and-shell coolers, when their maker's program is there.
  bool offers_plate_and_shell() const { return route_ < 2 && exchanger::plate_and_shell_available(); }

  bool has_alternative_series() const {
    const bool offered = (route_ == 1 && offers_plate_and_shell()) || (route_ == 3 && which_ == Stage::high);
    constexpr std::string_view types[] = {exchanger::types::alternative_oil_cooler,
                                          exchanger::types::alternative_sea_water_oil_cooler};
    // A cooler that is kept is rated with the series its type code belongs to, whatever route is
    // set now.
    return offered || (stage_.oil_cooler_selection == selection::keep && base::is_one_of(entry_.type_code, types));
  }

  bool has_plates() const {
    return stage_.oil_cooler_selection == records::selection::from_condenser ||
           (stage_.oil_cooler_selection == records::selection::keep &&
            entry_.construction == records::Construction::plate);
  }

  void choose_route() const {
    const bool plate_and_shell = compressor_.has_plate_equipment() && offers_plate_and_shell();
    Status status = 0;  // the messages tell
    switch (stage_.oil_cooling_mode) {
      case oil_cooling::injection:
        return screw::select_injection_cooling(records::refrigerant_selection.code, which_);
      case oil_cooling::water:
        // The order sets the precedence: plates that the stage asks for or keeps come before
        // plate-and-shell coolers, and these before the shell-and-tube series.
        if (has_plates()) return exchanger::select_plate_oil_cooler(which_);
        if (plate_and_shell) return screw::select_liquid_cooled_oil_cooler(which_, status);
        return (has_alternative_series() ? select_alternative_oil_cooler : select_standard_oil_cooler)(which_);
      case oil_cooling::refrigerant:
        if (plate_and_shell) return screw::select_refrigerant_cooled_oil_cooler(which_, status);
        return select_refrigerant_cooled_oil_cooler(which_);
      default:
        // No selection routine runs for other modes, so the flag is set here; without it the
        // caller would not reach end().
        unit_run_flags.oil_cooler_done[which_] = true;
    }
  }

  const Stage which_;
  const Int number_;
  const Int route_ = records::poller_state.options.oil_cooler_route;
  records::StageRecord& stage_;
  const records::CompressorDefinition& compressor_;
  const records::ExchangerEntry& entry_;
  const records::Messages messages_;
};

}  // namespace

void select_oil_cooler(Stage stage, Int compressor_number) {
  OilCoolerStep step(stage, compressor_number);
  // A reference, since the flag can change below during go_on() and is read again afterwards.
  Logical& done = unit_run_flags.oil_cooler_done[stage];
  const bool goes_on = unit_run_flags.resumable_run && unit_run_flags.selection_pending;
  if (goes_on || step.begin())
    step.go_on();
  else
    done = true;
  if (done) step.end();
}

}  // namespace unit
