#include "requests/exchanger_selection.h"

#include <algorithm>
#include <string>
#include <vector>

#include "base/formatter.h"
#include "exchanger/catalogue/model_lists.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/common/formulas.h"
#include "exchanger/common/positions.h"
#include "exchanger/outside/plate_duty.h"
#include "platform/channels.h"
#include "platform/files.h"
#include "records/exchanger_data.h"
#include "records/exchanger_results.h"
#include "records/exchanger_type_lists.h"
#include "records/medium_codes.h"
#include "records/message_register.h"
#include "records/message_report.h"
#include "records/poller_state.h"
#include "records/progress.h"
#include "records/refrigerant_selection.h"
#include "records/selection_files.h"
#include "records/stage_data.h"
#include "records/unit_equipment.h"
#include "records/unit_order_link.h"
#include "records/unit_run_flags.h"
#include "refrig/mixtures/constants.h"
#include "requests/cycle_step.h"
#include "requests/selection_list.h"
#include "unit/cycle/plant_cycle.h"
#include "unit/setup/exchanger_check.h"
#include "unit/setup/unit_setup.h"

namespace requests {

namespace {

namespace defined_by = records::defined_by;
namespace flow_kind = records::flow_kind;
namespace unknown = records::unknown;
using exchanger::Position;
using records::EvaporatorForm;
using records::PlateTask;
using records::Route;

constexpr Int list_channel = 21, total_channel = 22;
constexpr Real dry_superheat = 5.0f;  // K

struct Selection {
  Position kind;
  const bool evaporator = kind == Position::evaporator;
  const exchanger::PositionRow& place =
      *exchanger::find_position(evaporator ? Position::evaporator : Position::condenser);
  records::ExchangerSelectionRequest& request =
      records::unit_order_link.exchanger_request[evaporator ? records::evaporator_side : records::condenser_side];
  Text<20> class_code = {};
  std::vector<Text<6>> models = {};
  Int reason_slot = place.message_slot;  // whose messages tell why nothing could be rated
  bool is_unsuitable = false;            // no exchanger of this class stands the refrigerant, or boils it
  Real coldest = 999, warmest = -999;    // °C, saturation temperatures of all that converged
  bool list_is_whole = true;             // as far as it could be written

  bool any_converged() const { return coldest <= warmest; }
  records::TwoPhaseDuty& duty() const { return *place.two_phase_duty; }
};

bool within(Real value, Real low, Real high) {
  return value >= low && (high == 0 || value <= high);
}

/// Leaves nothing in the unit but what is selected.
void empty_unit() {
  auto& definitions = records::component_definitions;
  definitions.compressor = {};
  definitions.exchanger = {};
  records::unit_equipment.evaporator = {};
  records::unit_equipment.condenser = {};
}

void open_lists() {
  open_list(list_channel, records::selection_files.exchanger_list,
            " Name/type         No.     te/tc    dP-sec.      remark (truncated)");
  open_list(total_channel, records::selection_files.exchanger_totals,
            " Name               No.   Te/Tc       MTD     dP     cv0285");
}

/// The duty as the request gives it. Each candidate starts from it, for a rating changes its record.
void fill_duty(const Selection& s, Int number) {
  const auto& request = s.request;
  auto& duty = s.duty();
  duty = {};
  duty.number = Real(number);
  duty.medium = request.medium;
  duty.fouling = request.fouling;
  duty.capacity = request.capacity;
  duty.flow_kind = request.flow_kind == flow_kind::mass ? flow_kind::mass : flow_kind::volume;
  duty.flow = request.flow;
  duty.inlet_temperature = request.inlet_temperature;
  duty.outlet_temperature = request.outlet_temperature;
  duty.saturation_temperature = request.saturation_temperature;
  const bool any_other = request.rating_unknown < unknown::flow || request.rating_unknown > unknown::outlet;
  duty.rating_unknown = any_other ? unknown::capacity : request.rating_unknown;
  duty.definition_selector = request.definition_selector;
  (request.definition_selector == defined_by::companion ? duty.companion_value : duty.reference_temperature) =
      request.definition_selector == defined_by::companion ? request.concentration : request.reference_temperature;

  auto& stage = records::stage_data.stage.high;
  if (s.evaporator) {
    stage.evaporating_temperature = request.saturation_temperature;
    duty.superheat = records::class_marks(s.class_code).is_dry_expansion() ? dry_superheat : 0.0f;
    duty.liquid_temperature = stage.condensing_temperature - stage.liquid_subcooling;
    // The cycle takes the wanted superheat from the stage.
    stage.suction_line_superheat = 0;
    stage.suction_superheat = duty.superheat;
  } else {
    stage.condensing_temperature = request.saturation_temperature;
  }
}

/// Loads a model and fills the unit with it. False when it has no geometry.
bool take_candidate(Selection& s, const Text<6>& model, Int number) {
  exchanger::LoadFailure detail{};
  Status status = 0;
  exchanger::load_model(s.place.position, s.request.type_code.characters(1, 4), model, s.class_code, detail, status);
  if (status != 0) return false;
  auto& entry = *s.place.entry;
  entry = {};
  entry.type_code = s.request.type_code.characters(1, 4);
  entry.model = model;
  records::put_class_code(entry, s.class_code);
  const bool plate = entry.route == Route::plate || entry.route == Route::plate_and_shell;
  s.place.record->selection_letter = plate ? PlateTask::design : PlateTask::rating;
  fill_duty(s, number);
  remember_brine_strengths();
  records::clear_messages(records::ClearOperation::whole_register, 0, 0, 0);
  auto& flags = records::unit_run_flags;
  flags.cycle_done = false;
  flags.pending = true;
  flags.resume_point = -1;
  return true;
}

/// Offers count on liquid as from a condenser in summer, but above its critical temperature a refrigerant is none.
void limit_liquid_temperature(const Selection& s) {
  constexpr Real below_critical = 10.0f;  // K
  Real& liquid = s.duty().liquid_temperature;
  liquid = std::min(liquid, refrig::critical_temperature(s.request.refrigerant_code) - below_critical);
}

/// Plates are designed, and a design that did not know the window would end beyond it.
void limit_pressure_loss(const Selection& s) {
  Real& head = s.place.record->max_pressure_loss[s.evaporator ? 0 : 1];  // m, of the secondary medium
  head = s.request.max_pressure_loss;
  if (records::poller_state.options.pressure_unit_switch != 1) return;
  exchanger::PlateDuty duty;
  Status status = 0;
  exchanger::find_plate_duty(s.place.position, false, duty, status);
  if (status == 0) head /= Real(duty.side[exchanger::plate_side::secondary].fluid.density * exchanger::gravity);
}

std::string_view remark_of(const Selection& s) {
  report_brine_strengths();
  const bool plate_warnings = s.place.entry->route == Route::plate && s.place.record->warning_count > 0;
  return find_remark(s.place.message_slot, plate_warnings).text;
}

/// Secondary pressure drop as the lists show it.
Real shown_drop(const Selection& s) {
  const Real drop = std::max(s.duty().pressure_drop, 0.001f);
  return records::poller_state.options.pressure_unit_switch == 1 ? drop / 1000 : drop;
}

void write_total(const Selection& s, Status status) {
  const auto& entry = *s.place.entry;
  const auto& duty = s.duty();
  const auto line = base::format_line("(1X,A4,1X,A6,2X,I4,2X,F8.1,2X,F8.1,2X,F8.1,2X,I3)",
                                      {entry.type_code, entry.model, Int(duty.number), duty.saturation_temperature,
                                       duty.mean_temperature_difference, shown_drop(s), status});
  if (platform::write_line(total_channel, line) != 0) platform::write_line(total_channel, "file write error");
}

/// Computes the candidate. True when it does its duty.
bool rate(Selection& s) {
  Status status = 0;
  const auto& flags = records::unit_run_flags;
  do {
    unit::balance_plant(false, status);
    write_total(s, status);
  } while (status == 0 && !flags.cycle_done && flags.pending);
  return status == 0 && flags.cycle_done;
}

/// Ammonia eats the copper of tubes and of brazed plates. The model must be loaded.
bool is_attacked(const Selection& s) {
  const Int roughness_class =
      records::exchanger_results.tube[exchanger::result_index(s.place.position)].roughness_class;
  return s.request.refrigerant_code == records::medium::r717 && (roughness_class == 1 || roughness_class == 2);
}

bool fits(const Selection& s) {
  constexpr Real largest_drop = 999.9f;  // that the list can show
  const auto& r = s.request;
  const int index = exchanger::result_index(s.place.position);
  const auto& definition = records::exchanger_results.definition[index];
  const Real temperature = s.duty().saturation_temperature;
  return shown_drop(s) <= largest_drop && temperature >= r.lower_temperature && temperature <= r.upper_temperature &&
         within(definition.tube_length, r.min_length, r.max_length) &&
         within(definition.shell_diameter, r.min_diameter, r.max_diameter) &&
         within(std::max(s.duty().pressure_drop, 0.001f), r.min_pressure_loss, r.max_pressure_loss);
}

void list(Selection& s) {
  const auto& entry = *s.place.entry;
  const auto& duty = s.duty();
  // Each brine is as strong as its exchanger needs it, and flows accordingly.
  const auto line = base::format_line(
      "(1X,A4,A1,A7,A1,I2,A1,F5.1,A1,F5.1,A1,A64,A1,F12.8)",
      {entry.type_code, "\t", Text<7>(entry.model.view()), "\t", Int(duty.number), "\t", duty.saturation_temperature,
       "\t", shown_drop(s), "\t", Text<64>(remark_of(s)), "\t", duty.flow});
  if (platform::write_line(list_channel, line) != 0) {
    s.list_is_whole = false;
    return;
  }
  auto& count = records::unit_order_link.exchanger_result_count;
  if (++count > 1) return;
  // The answer names the duty once, for all exchangers.
  s.request.capacity = duty.capacity;
  s.request.flow = duty.flow;
  s.request.inlet_temperature = duty.inlet_temperature;
  s.request.outlet_temperature = duty.outlet_temperature;
  records::exchanger_type_lists.answer_group[s.evaporator ? 0 : 1][2] = Int(duty.capacity);
}

/// Whether exchangers of this class evaporate or condense at all.
bool serves_as(Position kind, const Text<20>& class_code) {
  const auto marks = records::class_marks(class_code);
  if (kind == Position::evaporator) {
    return marks.is_flooded() || marks.is_dry_expansion() || marks.is_cascade();
  }
  return marks.condensing_form == records::Service::condensing && marks.evaporator_form == EvaporatorForm::condenser;
}

/// Nothing is listed: the limits are too narrow, or nothing could be rated and the messages say why.
void write_reasons(const Selection& s) {
  if (s.any_converged()) {
    const auto found =
        base::format_line("(A3,F5.1,A4,F5.1)", {s.evaporator ? "TE " : "TC ", s.coldest, " to ", s.warmest});
    platform::write_line(list_channel, " ERROR - none within the limits: " + found + " deg C !");
    return;
  }
  if (s.is_unsuitable) {
    platform::write_line(list_channel, " ERROR - chosen exchanger cannot be used for this refrigerant !");
    return;
  }
  records::report_messages(records::message_slot::all, records::ReportOption::errors_only);
  for (const auto& text : records::slot_record(s.reason_slot).free_text) {
    if (!text.blank()) platform::write_line(list_channel, " " + text.str());
  }
}

/// Sets up the media of the first candidate, which are those of all. Only then it is known whether the refrigerant
/// glides. False when exchangers of this class can't be rated with it.
bool set_up_media(Selection& s) {
  if (!unit::set_up_media()) {
    s.reason_slot = records::message_slot::unit;
    return false;
  }
  s.is_unsuitable = unit::check_exchanger_refrigerant(s.kind) == unit::exchanger_use::wrong_evaporation;
  return !s.is_unsuitable;
}

/// Rates the candidates and lists those that fit. False when the user stops it.
bool rate_candidates(Selection& s, const ActionField& action) {
  RequestMessages messages;
  bool media_ready = false;
  const auto request = s.request;  // the answer's duty is written over it while candidates still need it
  for (const auto& model : s.models) {
    for (Int number = 1; number <= std::max(request.max_number, 1); ++number) {
      if (messages.stop_requested()) return false;
      const auto answer = s.request;
      s.request = request;
      const bool loaded = take_candidate(s, model, number);
      s.request = answer;
      if (!loaded) {
        action.show("Geometry error: " + s.request.type_code.str() + " - " + std::string(model.characters(1, 5)));
        break;
      }
      if (is_attacked(s)) break;
      if (!media_ready && !set_up_media(s)) return true;
      media_ready = true;
      if (s.evaporator) limit_liquid_temperature(s);
      if (s.place.entry->route == records::Route::plate) limit_pressure_loss(s);
      if (!rate(s)) continue;
      s.coldest = std::min(s.coldest, s.duty().saturation_temperature);
      s.warmest = std::max(s.warmest, s.duty().saturation_temperature);
      if (fits(s)) list(s);
    }
  }
  return true;
}

}  // namespace

Status select_exchangers(Position kind, const ActionField& action) {
  if (kind != Position::evaporator && kind != Position::condenser) return 2;
  Selection s{kind};
  records::message_register.current_message_slot = s.place.message_slot;
  records::unit_order_link.exchanger_result_count = 0;
  const auto type = exchanger::find_type(s.request.type_code.characters(1, 4));
  if (!type || !serves_as(kind, type->class_code)) {
    action.show("Error getting exchanger type list - (2)");
    return 2;
  }
  s.class_code = type->class_code;
  s.models = type->models;
  action.show("selecting from " + base::format_value(Int(s.models.size()), "I3") + " types");

  empty_unit();
  records::refrigerant_selection.code = s.request.refrigerant_code;
  open_lists();
  records::report_progress(-1);
  // Copper tubes don't stand ammonia.
  s.is_unsuitable =
      !records::class_marks(s.class_code).stands_ammonia() && s.request.refrigerant_code == records::medium::r717;
  const bool stopped = !s.is_unsuitable && !rate_candidates(s, action);
  if (records::unit_order_link.exchanger_result_count == 0) write_reasons(s);
  records::report_progress(-2);
  // What was written may still wait for its place on the disk.
  if (platform::close_channel(list_channel) != 0) s.list_is_whole = false;
  platform::close_channel(total_channel);
  return stopped ? 1 : s.list_is_whole ? 0 : 3;
}

}  // namespace requests
