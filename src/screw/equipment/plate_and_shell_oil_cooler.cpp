/*
 * Picks a plate-and-shell cooler for the oil of one stage by rating candidate sizes one after the
 * other and keeping the first acceptable one. The class works through references into the shared
 * records, because the rating routes are called with a position and exchange their input and
 * results there. Each candidate starts from the same snapshot, gets its duty for one unit, is
 * rated, scaled back to all units, judged and written to the candidate file. At the end the
 * snapshot of the chosen candidate is put back over whatever the last rating left.
 */
#include "screw/equipment/plate_and_shell_oil_cooler.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <vector>

#include "base/formatter.h"
#include "base/text.h"
#include "exchanger/catalogue/model_loading.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/media.h"
#include "exchanger/common/positions.h"
#include "exchanger/outside/plate_and_shell_route.h"
#include "exchanger/selection/selection_files.h"
#include "records/medium_codes.h"
#include "records/medium_names.h"
#include "records/messages.h"
#include "records/oil_equipment_results.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/unit_run_flags.h"
#include "screw/common/oil_cooler_sides.h"

namespace screw {
namespace {

namespace medium = records::medium;
namespace unknown = records::unknown;
namespace selection = records::selection;
namespace message = records::message;
using exchanger::log_candidate;
using exchanger::Position;
using exchanger::write_candidate;
using exchanger::write_last_record;
using records::Messages;
using records::Stage;

// A non-zero status ends the loop over the sizes. After `not_stored` the records stay as the last
// candidate left them; after the others select() still settles the entry and the message.
constexpr Status no_coolers = 1, not_stored = 3, impossible_temperatures = 4;

/// Everything that the rating of a candidate changes.
struct CoolerState {
  // Held by value, so a snapshot stays unchanged while the next rating writes through the
  // references. The message slots belong to it because a candidate's warnings must vanish or
  // return together with its numbers.
  records::ExchangerEntry entry;
  records::SinglePhaseDuty duty;
  records::TwoPhaseDuty refrigerant_duty;
  records::ExchangerRecord record;
  records::PositionResult result;
  records::MessageSlot messages, route_messages;
};

/// Fouling of the oil side in m² K/W, which the plate type decides.
Real oil_fouling(char plate_type) {
  // The character is the first of the model, which rate() takes from the thousands digit of the
  // size. A type outside '2' to '5' counts as clean, with no fouling.
  return plate_type >= '2' && plate_type <= '4' ? 9.8e-5f : plate_type == '5' ? 6.8e-4f : 0;
}

class OilCoolerSelection {
 public:
  // Members are initialised in the order of their declaration: position_ needs which_, row_ needs
  // position_, and the record references need row_, so the fields can't be reordered freely. The
  // position must have a row whose entry, duties and record are set, since they are dereferenced
  // here.
  OilCoolerSelection(Stage stage, bool by_refrigerant)
      : by_refrigerant_(by_refrigerant),
        which_(stage),
        position_(exchanger::oil_cooler_position(stage)),
        row_(*exchanger::find_position(position_)),
        stage_(records::stage_data.stage[which_]),
        cycle_(records::stage_data.cycle[which_]),
        entry_(*row_.entry),
        duty_(*row_.single_phase_duty),
        refrigerant_duty_(*row_.two_phase_duty),
        record_(*row_.record),
        result_(records::oil_equipment_results.position[exchanger::result_index(position_)]),
        slot_(row_.message_slot),
        route_slot_(by_refrigerant ? records::message_slot::oil_cooler_by_refrigerant[which_]
                                   : records::message_slot::oil_cooler_by_water[which_]) {}

  Status run() {
    const Status status = select();
    // The record number and the flag are written whatever the status is, even when no candidate
    // was rated.
    write_last_record(last_record_);
    records::unit_run_flags.oil_cooler_done[which_] = true;
    return status;
  }

 private:
  bool given() const { return stage_.oil_cooler_selection == selection::keep; }
  records::MessageSlot& messages(Int slot) const { return records::slot_record(slot); }

  CoolerState state() const {
    return {entry_, duty_, refrigerant_duty_, record_, result_, messages(slot_), messages(route_slot_)};
  }
  // Writes through the references into the shared records, so the next route sees the restored
  // data. Both message slots are replaced as a whole; a message raised since the snapshot is lost
  // unless it is raised again afterwards.
  void restore(const CoolerState& state) {
    entry_ = state.entry;
    duty_ = state.duty;
    refrigerant_duty_ = state.refrigerant_duty;
    record_ = state.record;
    result_ = state.result;
    messages(slot_) = state.messages;
    messages(route_slot_) = state.route_messages;
  }

  Status select() {
    Messages{slot_}.clear({message::oil_cooler::coolant_cools_down, message::oil_cooler::coolant_too_warm,
                           message::oil_cooler::coolant_above_gas});
    // Oil may lose more pressure when the compressor offers more: a difference of 9 bar (900000
    // Pa) allows 15 m, one of 7.5 bar allows 10 m.
    pressure_limit_ = cycle_.discharge_pressure - cycle_.suction_pressure >= 800000 ? 15 : 10;
    std::vector<Int> sizes;
    Status status = find_sizes(sizes) ? 0 : no_coolers;
    // Taken after find_sizes(), whose messages about the preselection and the non-standard sizes
    // must survive each restore below.
    const CoolerState start = state();
    std::optional<CoolerState> chosen;
    for (const Int size : sizes) {
      restore(start);  // no candidate profits or suffers from the one before
      status = rate(size, chosen);
      // The loop goes on after a cooler has been chosen, so that further fitting sizes reach the
      // log and the file too; a status alone stops it.
      if (status != 0) break;
    }
    if (status == not_stored) return status;
    if (chosen) {
      // The records hold the candidate rated last, which need not be the chosen one.
      restore(*chosen);
    } else {
      entry_.type_code = "";
      entry_.model = "";
    }
    // Has to follow the restore, which overwrites this slot.
    Messages{slot_}.raise_if(!chosen, message::oil_cooler::none_fits);
    return status;
  }

  /// Sizes to try, as plate type and number of plates in three digits. False: no such coolers for this compressor.
  bool find_sizes(std::vector<Int>& sizes) {
    const auto& compressor = records::component_definitions.compressor[which_];
    // Both parts keep their padding, so the text matches the table only if the table's compressor
    // column has the same blanks. No match means status 1.
    const std::string model =
        base::upper_case(compressor.model_number.padded()) + " " + base::upper_case(compressor.length_letter.padded());
    const auto& rows = exchanger::plate_and_shell_rows;
    const auto own = std::ranges::find(rows, model, &exchanger::PlateAndShellRow::compressor);
    if (own == rows.end()) return false;
    if (given()) {
      const bool named = !entry_.type_code.blank() && !entry_.model.blank();
      if (named) {
        Messages{slot_}.clear(message::oil_cooler::none_preselected);
        // Rebuilds the size code from the given cooler: model "3" with 40 channels gives 1000 * 3
        // + 2 * 40 = 3080, which rate() takes apart again. The model must start with a digit.
        sizes.push_back(1000 * (entry_.model[0] - '0') + 2 * record_.channel_number[0]);
      } else {
        Messages{slot_}.raise(message::oil_cooler::none_preselected);
      }
      // Without a named cooler the list stays empty but the status is 0; the messages tell the
      // user instead.
      return true;
    }
    // Skips sizes already listed, since several compressors may share one. The first occurrence
    // keeps its place, and the order matters because the first fitting size wins.
    const auto add = [&sizes](const std::array<Int, 2>& choices) {
      for (const Int size : choices)
        if (std::ranges::find(sizes, size) == sizes.end()) sizes.push_back(size);
    };
    const bool every_size = stage_.oil_cooler_selection == selection::also_select;
    Messages{slot_}.raise_if(every_size, message::oil_cooler::not_standard);
    if (!every_size) {
      add(own->sizes[which_]);
      return true;
    }
    // Here the order of the table rows, high stage before low within a row, decides which fitting
    // size is met first.
    for (const auto& row : rows) {
      add(row.sizes.high);
      add(row.sizes.low);
    }
    return true;
  }

  /// Rates one size and keeps its state in `chosen` when it is the first that does.
  Status rate(Int size, std::optional<CoolerState>& chosen) {
    // Always four digits with leading zeros, because the first one is the plate type: 3080 is type
    // "3" with 80 plates.
    const std::string size_text = base::format_value(size, "I4.4");
    const int plates = size % 1000;
    if (!given()) {
      entry_.type_code =
          by_refrigerant_ ? exchanger::types::plate_and_shell_evaporator : exchanger::types::liquid_plate_and_shell;
      entry_.model = size_text.substr(0, 1);
    }
    for (int side = 0; side < 2; ++side) {
      // Integer division: 80 plates give 40 channels on each side, and an odd plate would be
      // dropped.
      record_.channel_number[side] = plates / 2;
      record_.pass_number[side] = 1;
    }
    record_.max_pressure_loss[oil_side] = by_refrigerant_ ? 10 : pressure_limit_;
    record_.max_pressure_loss[coolant_side] = coolant_pressure_limit;
    record_.selection_letter = records::PlateTask::rating;

    Text<20> class_code;
    exchanger::LoadFailure detail;
    Status load_status = 0, rating_status = 0;
    // A failed load doesn't stop the candidate; its status goes to report_failures(), which logs
    // and rejects it. The entry must carry type and model by now.
    exchanger::load_model(position_, entry_.type_code, entry_.model, class_code, detail, load_status);
    if (load_status == 0) records::put_class_code(entry_, class_code);
    // Needs the plate type in the entry for the fouling. A refusal leaves before the rating, so
    // this candidate gets no verdict and no record.
    const Status refused = by_refrigerant_ ? prepare_refrigerant_duty() : prepare_liquid_duty();
    if (refused != 0) return refused;
    (by_refrigerant_ ? exchanger::rate_plate_and_shell : exchanger::rate_liquid_plate_and_shell)(position_,
                                                                                                 rating_status);
    // Before store(), so that the file shows the totals of all units instead of those of one.
    finish_duty();

    prefix_ = std::string(entry_.type_code.padded()) + "-" + size_text + " : ";
    bool rejected = report_failures(load_status, rating_status);
    // Cleared after report_failures() has searched the messages, so a high loss can still count
    // there; pressure_verdict() then judges it with its own limits.
    Messages{slot_}.clear(message::oil_cooler::high_pressure_loss);
    std::string verdict = pressure_verdict();
    rejected = rejected || !verdict.empty();
    // An accepted candidate gets a text as well, so an empty verdict can't stand for acceptance
    // here and `rejected` is returned separately.
    if (!rejected) verdict = temperature_verdict(chosen.has_value(), rejected);
    if (!verdict.empty()) {
      log_candidate(prefix_, verdict);
      if (given()) records::edit_free_texts(records::FreeTextOperation::add, slot_, prefix_ + "  " + verdict);
    }
    if (given()) log_candidate(prefix_, "exchanger fixed !");
    // Rejected candidates are stored too.
    if (store(size_text) != 0) return not_stored;
    // The snapshot follows the scaling and the clearing of messages, so restoring it needs no
    // further work.
    if (!rejected && !chosen) chosen = state();
    return 0;
  }

  /// The candidate goes into the file as it was rated.
  Status store(const std::string& size_text) {
    const Text<6> size = size_text;
    const auto& messages_of_route = messages(route_slot_);
    const auto& own_messages = messages(slot_);
    // Counts up before writing; as the counter starts at 1, the first candidate becomes record 2.
    ++last_record_;
    return by_refrigerant_ ? write_candidate(last_record_, entry_.type_code, size, entry_, refrigerant_duty_, record_,
                                             result_, messages_of_route, own_messages)
                           : write_candidate(last_record_, entry_.type_code, size, entry_, duty_, record_, result_,
                                             messages_of_route, own_messages);
  }

  // A number below 1, such as an unset 0, counts as one cooler, which also keeps the divisions by
  // it defined.
  double units() const { return std::max(by_refrigerant_ ? refrigerant_duty_.number : duty_.number, 1.0f); }
  /// m³/s for each cooler; the stage's record tells what one compressor needs.
  double oil_flow() const { return stage_.oil_flow * std::max(stage_.number_of_compressors, 1.0f) / units(); }
  // The larger of the two loads is the one to design for; prepare_liquid_duty() takes the gas
  // temperature that belongs to it. With 120 kW at full load and 150 kW at minimum load, 150 kW
  // counts.
  double load() const { return std::max(stage_.oil_cooler_capacity, stage_.oil_cooler_capacity_min_load); }

  Status prepare_liquid_duty() {
    // Stored back so that finish_duty() multiplies by the very number used for dividing here, even
    // if the record held 0.
    duty_.number = Real(units());
    duty_.capacity = Real(load() / units());
    const bool hot_at_min_load = stage_.oil_cooler_capacity < stage_.oil_cooler_capacity_min_load;
    duty_.flow[oil_side] = Real(oil_flow());
    duty_.inlet_temperature[oil_side] =
        hot_at_min_load ? cycle_.discharge_temperature_min_load : cycle_.discharge_temperature;
    duty_.rating_unknown[oil_side] = unknown::outlet;
    duty_.outlet_temperature[oil_side] = 0;
    duty_.fouling[oil_side] = oil_fouling(entry_.model[0]);
    duty_.fouling[coolant_side] = 0;
    if (duty_.link_mode == records::water_link::series) {  // the condenser's water
      const auto& condenser = records::unit_equipment.condenser;
      duty_.medium[coolant_side] = condenser.medium;
      duty_.inlet_temperature[coolant_side] = condenser.inlet_temperature;
      duty_.outlet_temperature[coolant_side] = condenser.outlet_temperature;
      duty_.companion_value[coolant_side] = condenser.companion_value;
      duty_.rating_unknown[coolant_side] = unknown::flow;
    }
    const Int unknown = duty_.rating_unknown[coolant_side];
    // Clears the value that the rating has to find, so that no leftover of an earlier run is taken
    // for an input. The flow is then brought from all units to one; a cleared flow stays 0.
    if (unknown == unknown::flow) duty_.flow[coolant_side] = 0;
    if (unknown == unknown::inlet) duty_.inlet_temperature[coolant_side] = 0;
    if (unknown == unknown::outlet) duty_.outlet_temperature[coolant_side] = 0;
    duty_.flow[coolant_side] = Real(duty_.flow[coolant_side] / units());

    entry_.medium_name_1 = records::medium_name(stage_.oil_number);
    entry_.medium_name_2 = records::medium_name(duty_.medium[coolant_side]);
    // An asterisk as the 16th character marks a medium without a name; the coolant is then rated
    // as water.
    if (entry_.medium_name_2[15] == '*') {  // unknown
      duty_.medium[coolant_side] = medium::water;
      entry_.medium_name_2 = "WATER";
    }
    // For the time of the rating; finish_duty() puts the oil's number back.
    duty_.medium[oil_side] = medium::stated;

    const Real inlet = duty_.inlet_temperature[coolant_side], outlet = duty_.outlet_temperature[coolant_side];
    const Real hottest = std::max(cycle_.discharge_temperature, cycle_.discharge_temperature_min_load);
    std::optional<records::Message> warning;
    // The first condition that holds gives the message, and each one leaves out the value that was
    // cleared as unknown. Equal temperatures are refused in the first two: oil wanted at 30 °C
    // can't be reached with coolant entering at 30 °C.
    if (unknown == unknown::flow && outlet <= inlet)
      warning = message::oil_cooler::coolant_cools_down;
    else if (unknown != unknown::inlet && stage_.oil_inlet_temperature <= inlet)
      warning = message::oil_cooler::coolant_too_warm;
    else if (unknown != unknown::outlet && hottest < outlet)
      warning = message::oil_cooler::coolant_above_gas;
    if (!warning) return 0;
    Messages{slot_}.raise(*warning);
    return impossible_temperatures;
  }

  Status prepare_refrigerant_duty() {
    const auto& high = records::stage_data.stage.high;
    const bool with_high_stage = !records::component_definitions.compressor.high.family_code.blank();
    // The high stage's condensing temperature serves whenever a high stage exists; a single low
    // stage takes the coolant inlet of its liquid duty record. Kept in a member because the route
    // changes the saturation temperature in the duty.
    boiling_ =
        which_ == Stage::high || with_high_stage ? high.condensing_bubble : duty_.inlet_temperature[coolant_side];
    auto& duty = refrigerant_duty_;
    duty.number = Real(units());
    duty.medium = medium::stated;
    duty.fouling = oil_fouling(entry_.model[0]);
    duty.capacity = Real(load() / units());
    duty.flow_kind = records::flow_kind::mass;
    constexpr int oil = 1;  // the stage's rating leaves its data there when refrigerant cools the oil
    // Volume flow becomes mass flow here: 0.002 m³/s at 850 kg/m³ are 1.7 kg/s.
    duty.flow = Real(oil_flow() * duty_.density[oil]);
    duty.inlet_temperature = 0;
    duty.outlet_temperature = stage_.oil_inlet_temperature;
    duty.rating_unknown = unknown::inlet;
    duty.definition_selector = records::defined_by::companion;
    duty.saturation_temperature = boiling_;
    duty.density = duty_.density[oil];
    duty.heat_capacity = duty_.heat_capacity[oil];
    duty.conductivity = duty_.conductivity[oil];
    duty.viscosity = duty_.viscosity[oil];
    // The refrigerant comes first and the oil second, the reverse of the liquid-cooled entry.
    entry_.medium_name_1 = records::medium_name(records::refrigerant_selection.code + 100);
    entry_.medium_name_2 = records::medium_name(stage_.oil_number);
    return 0;
  }

  /// From one unit back to all of them.
  void finish_duty() {
    // Undoes the division by the number of units and so may run just once per rating.
    if (by_refrigerant_) {
      refrigerant_duty_.capacity *= refrigerant_duty_.number;
      refrigerant_duty_.flow *= refrigerant_duty_.number;
      return;
    }
    duty_.medium[oil_side] = stage_.oil_number;
    duty_.capacity *= duty_.number;
    for (Real& flow : duty_.flow) flow *= duty_.number;
  }

  /// Each failure has a line of its own.
  bool report_failures(Status load_status, Status rating_status) {
    bool failed = false;
    // Logs with prefix_, which must be set before the call. Failures are collected without
    // stopping at the first.
    const auto fail = [&](const std::string& text) {
      log_candidate(prefix_, text);
      failed = true;
    };
    // Unlike the impossible temperatures of the liquid route, this is found after the rating, so
    // the candidate still gets its record.
    if (by_refrigerant_ && stage_.oil_inlet_temperature <= stage_.condensing_bubble)
      fail("oil temp. < condensing temp. - impossible");
    if (load_status != 0) fail("geometry error - cv1345 = " + base::format_value(load_status, "I3.3"));
    if (rating_status != 0)
      fail((by_refrigerant_ ? "computation error - cv0787 = " : "computation error - cv1058 = ") +
           base::format_value(rating_status, "I3.3"));
    Logical errors, warnings, notes;
    const Status search = records::find_messages(by_refrigerant_ ? route_slot_ : slot_, 0, errors, warnings, notes);
    // Notes alone don't reject a candidate, but a failed search does.
    if (search != 0 || errors || warnings) fail("errors/warnings found - rejected");
    return failed;
  }

  /// Head in m of liquid.
  static Real head(Real drop, Real density) {
    // With switch 1 the drop is in Pa: 98100 Pa at 1000 kg/m³ are 10 m. Otherwise it is taken as
    // metres already.
    return records::poller_state.options.pressure_unit_switch == 1 ? drop / (density * 9.81f) : drop;
  }

  std::string pressure_verdict() const {
    // Boiling refrigerant has no coolant loss to judge, and the 0 lets the first test pass.
    const Real coolant = by_refrigerant_ ? 0 : head(duty_.pressure_drop[coolant_side], duty_.density[coolant_side]);
    const Real oil = by_refrigerant_ ? head(refrigerant_duty_.pressure_drop, refrigerant_duty_.density)
                                     : head(duty_.pressure_drop[oil_side], duty_.density[oil_side]);
    constexpr std::string_view format = "(A,F5.1,' (',F5.1,') m.b.g')";
    if (coolant > coolant_pressure_limit)
      return base::format_line(format, {"sec. side pressure loss too high - ", coolant, coolant_pressure_limit});
    if (oil > pressure_limit_)
      return base::format_line(
          format, {by_refrigerant_ ? "oil side pressure loss too high  - " : "oil  side pressure loss too high - ", oil,
                   pressure_limit_});
    return {};
  }

  std::string temperature_verdict(bool another_chosen, bool& rejected) const {
    Real outlet = duty_.outlet_temperature[oil_side];
    if (by_refrigerant_) {
      // The route finds the boiling temperature that the wanted outlet would need.
      const auto& duty = refrigerant_duty_;
      // Each kelvin by which the needed boiling temperature lies below the real one makes the oil
      // a kelvin warmer: wanted 45, needed 32, real 35 °C give 45 - (32 - 35) = 48 °C, too warm.
      // The result is capped at 1 K below the oil inlet, since the oil can't leave hotter than it
      // came.
      outlet = std::min(duty.outlet_temperature - (duty.saturation_temperature - boiling_), duty.inlet_temperature - 1);
    }
    const Real wanted = stage_.oil_inlet_temperature;
    rejected = outlet > wanted;
    if (rejected)
      return base::format_line("('oil temp.- out higher than wanted - ',F5.1,' (',F5.1,') deg.C')", {outlet, wanted});
    // rate() logs a line of its own for a fixed cooler.
    if (given()) return {};
    return base::format_line("(A,' - oil temp-out (appr.) =',I5,' deg.C')",
                             {another_chosen ? "may be used" : "chosen !   ", std::lround(outlet)});
  }

  static constexpr Real coolant_pressure_limit = 12;  // m of liquid

  const bool by_refrigerant_;
  const Stage which_;
  const Position position_;
  const exchanger::PositionRow& row_;
  const records::StageRecord& stage_;
  const records::StageCycleRecord& cycle_;
  records::ExchangerEntry& entry_;
  records::SinglePhaseDuty& duty_;           // side 1 oil, side 2 coolant
  records::TwoPhaseDuty& refrigerant_duty_;  // the refrigerant-cooled cooler; the oil is its secondary side
  records::ExchangerRecord& record_;
  records::PositionResult& result_;
  const Int slot_, route_slot_;  // of the selection and of the rating route
  Real pressure_limit_ = 10;     // of the oil, m of liquid
  Real boiling_ = 0;             // °C
  Int last_record_ = 1;
  std::string prefix_;  // of the log lines
};

}  // namespace

void select_liquid_cooled_oil_cooler(Stage stage, Status& status) {
  status = OilCoolerSelection(stage, false).run();
}
void select_refrigerant_cooled_oil_cooler(Stage stage, Status& status) {
  status = OilCoolerSelection(stage, true).run();
}

}  // namespace screw
