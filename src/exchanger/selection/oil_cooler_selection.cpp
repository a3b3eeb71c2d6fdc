/*
 * Looks for oil coolers, parallel or in series, that do a position's duty within the limits of the
 * request. select_oil_cooler first renews outdated type codes, then run_selection works on the
 * stored selection. check_duty fixes which quantity of each side is open, advance moves to a
 * longer train or the next model, and rate fills the shared duty record and judges messages,
 * capacity, pressure loss and coolant velocity in that order. For trains, keep and finish carry
 * the chosen train's first record into the list header.
 */
#include "exchanger/selection/oil_cooler_selection.h"

#include <algorithm>

#include "base/formatter.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/formulas.h"
#include "exchanger/single_phase/oil_cooler_train.h"
#include "exchanger/single_phase/oil_cooler_train_list.h"
#include "exchanger/single_phase/single_phase_engine.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/refrigerant_selection.h"
#include "records/stage_data.h"

namespace exchanger {

namespace {

namespace medium = records::medium;
namespace message = records::message;
using records::Messages;

enum : int { oil, coolant };  // the sides

const records::StageRecord& stage_record(Position position) {
  return records::stage_data.stage[stage_of(position)];
}

class OilCoolerSelection final : public CandidateSelection {
 public:
  // coolers_ is computed from in_series_, which therefore has to stay declared before it. A series
  // request for 1 cooler still starts with a train of 2, one for 4 with 4, until advance sets the
  // count back to 2 when there are several models.
  explicit OilCoolerSelection(const OilCoolerRequest& request)
      : CandidateSelection(request.position, rating_slot(request.position),
                           stage_record(request.position).oil_cooler_selection == records::selection::keep,
                           request.patterns),
        request_(request),
        duty_(*row().single_phase_duty),
        in_series_(stage_record(request.position).oil_coolers_in_series),
        coolers_(in_series_ ? std::max(request.coolers, 2) : request.coolers) {}

  bool is_for(const OilCoolerRequest& request) const { return request.position == position_; }

 private:
  Status check_duty() override {
    if (entry().type_code == types::liquid_plate_exchanger) return selection_status::none_found;
    for (const int side : {oil, coolant}) {
      // The pointers lead into the duty record, so that rate can reset the same quantities for
      // every candidate even after earlier ratings have filled them.
      open_[side] = find_open_quantity(side);
      if (!open_[side]) return selection_status::nothing_to_find;
    }
    return 0;
  }

  /// The one that the duty names, since a coolant may enter or leave at 0 °C; without a name the first that is 0.
  Real* find_open_quantity(int side) const {
    Real* const quantities[] = {&duty_.flow[side], &duty_.inlet_temperature[side], &duty_.outlet_temperature[side]};
    const Int named = duty_.rating_unknown[side];
    // The codes must run from flow to outlet in the order of the array. If inlet and outlet are
    // both 0 and the outlet is named, the outlet is open and the inlet stays a real 0 °C; a name
    // whose quantity is not 0 is passed over.
    if (named >= records::unknown::flow && named <= records::unknown::outlet && *quantities[named - 1] == 0)
      return quantities[named - 1];
    const auto open = std::ranges::find_if(quantities, [](const Real* quantity) { return *quantity == 0; });
    return open == std::end(quantities) ? nullptr : *open;
  }

  /// Trains of one model are tried from two coolers up.
  bool advance() override {
    // With at most 4 coolers and several models, the calls give 2, 3 and 4 coolers of the first
    // model, then 2 of the second. While index_ is below 0 no model is current, so the first call
    // must not lengthen a train. A single model keeps the count it began with.
    const bool longer_train = in_series_ && candidates_.size() > 1 && index_ >= 0 && coolers_ < request_.coolers;
    if (longer_train) {
      ++coolers_;
      return true;
    }
    if (in_series_ && candidates_.size() > 1) coolers_ = 2;
    return CandidateSelection::advance();
  }

  bool has_right_size() const override { return fits_size(entry().model, request_.size); }
  bool tells_user_of_single_candidate() const override { return false; }

  void rate() override {
    // The previous candidate's answer still stands here; without the reset it would pass for a
    // given value.
    for (Real* quantity : open_) *quantity = 0;
    duty_.number = Real(coolers_);
    Status status = 0;
    if (in_series_) {
      const Real coolant_outlet = duty_.outlet_temperature[coolant];
      rate_oil_cooler_train(coolers_, records::refrigerant_selection.code, position_, duty_, first_record_, status);
      // Unless the coolant outlet is the quantity sought, its given value is put back, so that the
      // next candidate starts from the same duty.
      if (open_[coolant] != &duty_.outlet_temperature[coolant]) duty_.outlet_temperature[coolant] = coolant_outlet;
    } else {
      SideVerdict verdict[2];
      rate_single_phase_exchanger(position_, duty_, verdict, status);
    }
    for (Real& velocity : duty_.velocity) velocity = std::min(velocity, 999.9f);
    duty_.pass_count = index_ + 1;
    if (has_newer_type()) clear_speed_messages();

    if (status != 0)
      reject(base::format_line("('rejected - computation error - cv1109=',I3.3)", {status}));
    else
      judge_refrigerant_states();
    judge_messages({message::subcooler::low_reynolds_in_tubes, message::subcooler::low_reynolds_in_shell,
                    message::subcooler::high_prandtl_in_tubes});
    if (!rejected_) judge_capacity();
    if (!rejected_) judge_pressure();
    if (!rejected_) judge_velocity();
  }

  /// Types that have taken the place of older ones.
  bool has_newer_type() const {
    return std::ranges::any_of(sister_types, [this](const SisterType& type) { return entry().type_code == type.code; });
  }
  void clear_speed_messages() const {
    const Messages messages{rating_slot_};
    messages.clear({message::subcooler::too_slow_in_tubes, message::subcooler::too_fast_in_tubes,
                    message::subcooler::too_slow_in_shell, message::subcooler::too_fast_in_shell,
                    message::subcooler::tubes_vibrate});
    messages.clear({message::subcooler::no_nozzle_velocities, message::subcooler::speeds_not_checked});
  }

  void judge_capacity() {
    // For 100 kW required, 99.6 kW passes and 99.4 kW is too small.
    constexpr Real tolerance = 0.5f;
    const bool too_small = request_.capacity - duty_.capacity > tolerance;
    Messages{records::stage_slot(stage_of(position_))}.raise_if(too_small && fixed_,
                                                                message::stage::kept_oil_cooler_too_small);
    if (too_small)
      reject(base::format_line("('capacity too low - actual/required : ',F6.1,'/',F6.1,' kW')",
                               {duty_.capacity, request_.capacity}));
  }

  void judge_pressure() {
    const bool in_pascals = records::poller_state.options.pressure_unit_switch == 1;
    // Half a metre of oil column either way: at 900 kg/m³ that is about 4.4 kPa, here compared in
    // Pa.
    const double tolerance = in_pascals ? 0.5 * gravity * duty_.density[oil] : 0.5;
    const Real drop =
        medium::is_refrigerant(duty_.medium[oil]) ? duty_.rated_pressure_drop(oil) : duty_.pressure_drop[oil];
    const Real limit = request_.pressure_limit;
    if (!(drop - limit > tolerance)) return;
    if (in_pascals) {
      reject(base::format_line("('pressure loss too high:',F6.1,' kPa (max. ',F6.1,')')",
                               {drop * 0.001f, limit * 0.001f}));
    } else {
      reject(base::format_line("('pressure loss too high:',F6.2,' m.b.g. (max. ',F4.1,')')", {drop, limit}));
    }
  }

  void judge_velocity() {
    if (entry().type_code == types::second_sea_water_oil_cooler) return;  // titanium stands any speed
    const auto& [smallest, largest] = records::exchanger_results.tube[result_index(position_)].tube_velocity;
    const Real velocity = duty_.velocity[coolant];
    if (velocity < smallest)
      reject(base::format_line("('Sec. velocity too low - ',F4.1,' m/s (min.= ',F3.1,')')", {velocity, smallest}));
    if (velocity > largest)
      reject(base::format_line("('Sec. velocity too high - ',F4.1,' m/s (max.= ',F3.1,')')", {velocity, largest}));
  }

  std::string praise(bool first) const override {
    return (first ? "chosen ! - capacity: act./wanted : " : "may be used - cap.:  act./wanted : ") +
           base::format_line("(F6.1,'/',F6.1,' kW')", {duty_.capacity, request_.capacity});
  }

  std::string separator() const override {
    if (!in_series_) return " : ";
    std::string count = base::format_value(coolers_, "I2");
    // The I2 format pads with a blank, so 3 becomes "-3:" and 12 becomes "12:".
    std::ranges::replace(count, ' ', '-');
    return count + ":";
  }

  // first_record_ belongs to the train rated last, so that of the kept one needs its own copy
  // until finish.
  void keep() override { chosen_first_record_ = first_record_; }
  /// The answer lists the shells of the chosen train.
  void finish() override {
    TrainHeader header;
    if (!in_series_ || read_train_header(position_, header) != 0) return;
    header.first_of_group = chosen_first_record_;
    write_train_header(position_, header);
  }

  const OilCoolerRequest request_;
  records::SinglePhaseDuty& duty_;
  const bool in_series_;
  Int coolers_;
  Real* open_[2] = {};                              // the quantity of each side that the rating finds
  Int first_record_ = 0, chosen_first_record_ = 0;  // of a train in its list
};

/// A resumable run rates one candidate a call, so the selection outlives the calls.
std::optional<OilCoolerSelection> selection;

}  // namespace

void select_oil_cooler(const OilCoolerRequest& request, Status& status) {
  // type_code is a reference, so the entry itself is changed before the selection is built or
  // continued. The position must have an entry.
  auto& type_code = find_position(request.position)->entry->type_code;
  for (const auto& type : sister_types)
    if (type_code == type.old_code) type_code = type.code;
  status = run_selection(selection, request);
}

void forget_oil_cooler_selection() {
  selection.reset();
}

}  // namespace exchanger
