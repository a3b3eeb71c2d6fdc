#include "exchanger/selection/shell_and_tube_selection.h"

#include <algorithm>

#include "base/formatter.h"
#include "base/one_of.h"
#include "base/text.h"
#include "exchanger/catalogue/type_tables.h"
#include "exchanger/common/formulas.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "records/exchanger_engine_settings.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/poller_state.h"
#include "records/stage_data.h"

namespace exchanger {

namespace {

namespace medium = records::medium;
namespace message = records::message;
using records::Messages;

/// Warnings that explain a rejection: flow around and in the tubes too slow for the correlations.
constexpr std::initializer_list<records::Message> telling_warnings = {message::evaporator::low_reynolds_in_shell,
                                                                      message::evaporator::low_reynolds_in_tubes};

bool is_economizer(Position position) {
  return position == Position::high_economizer || position == Position::low_economizer;
}
Int slot_of(Position position) {
  using namespace records::message_slot;
  return (is_economizer(position) ? economizer_rating : oil_cooler_by_refrigerant)[stage_of(position)];
}
bool is_fixed(Position position) {
  const auto& stage = records::stage_data.stage[stage_of(position)];
  return (is_economizer(position) ? stage.economizer_selection : stage.oil_cooler_selection) ==
         records::selection::keep;
}

/// Short ratings that start at the wanted temperature. The settings of the caller come back.
class QuickRating {
 public:
  explicit QuickRating(Real start_temperature) {
    records::exchanger_engine_settings = {
        .iteration_limit = 10, .start_temperature = start_temperature, .refresh_mode = 1, .brine_mode = 1};
  }
  ~QuickRating() { records::exchanger_engine_settings = before_; }
  QuickRating(const QuickRating&) = delete;
  QuickRating& operator=(const QuickRating&) = delete;

 private:
  const records::ExchangerEngineSettings before_ = records::exchanger_engine_settings;
};

class ShellAndTubeSelection final : public CandidateSelection {
 public:
  explicit ShellAndTubeSelection(const ShellAndTubeRequest& request)
      : CandidateSelection(request.position, slot_of(request.position), is_fixed(request.position), request.patterns),
        request_(request),
        duty_(*row().two_phase_duty) {}

  bool is_for(const ShellAndTubeRequest& request) const { return request.position == position_; }

 private:
  Status check_duty() override {
    const bool flow_given = duty_.flow != 0;
    open_ = flow_given && duty_.inlet_temperature == 0    ? &duty_.inlet_temperature
            : flow_given && duty_.outlet_temperature == 0 ? &duty_.outlet_temperature
            : duty_.capacity == 0                         ? &duty_.capacity
            : flow_given                                  ? nullptr
                                                          : &duty_.flow;
    return open_ ? 0 : selection_status::nothing_to_find;
  }

  bool has_right_size() const override { return fits_size(entry().model, request_.size); }

  void rate() override {
    *open_ = 0;
    Status status = 0;
    MediumLimits limits;
    {
      const QuickRating settings(request_.wanted_temperature);
      constexpr Real no_offset = 0;
      rate_two_phase_exchanger(position_, duty_, no_offset, limits, status);
    }
    const bool thermosiphon = base::is_one_of(entry().type_code, refrigerant_oil_cooler_types);
    if (thermosiphon) clear_speed_messages();
    if (thermosiphon || valve_has_its_difference())
      Messages{rating_slot_}.clear(message::evaporator::valve_difference_below_10);
    if (duty_.companion_value < 1) {
      duty_.companion_value = 100;
      duty_.reference_temperature = duty_.saturation_temperature;
    }
    if (status != 0)
      reject(base::format_line("('computation error - cv0211,kom3,kom2 = ',I3.3,'/000/000')", {status}));
    else
      judge_refrigerant_states();
    judge_messages(telling_warnings);
    const Real drop = pressure_drop(limits);
    if (!rejected_) judge_temperature();
    if (!rejected_) judge_pressure(drop);
    judge_phase(drop);
  }

  /// The speeds of the oil are not those that the tubes are made for.
  void clear_speed_messages() const {
    const Messages messages{rating_slot_};
    messages.clear({message::evaporator::too_slow_in_tubes, message::evaporator::too_fast_in_tubes,
                    message::evaporator::too_slow_in_shell, message::evaporator::too_fast_in_shell,
                    message::evaporator::tubes_vibrate});
    messages.clear({message::evaporator::no_nozzle_velocities, message::evaporator::speeds_not_checked});
  }

  /// The rating judges the valve at the warmest boiling temperature that does the duty: the larger the exchanger, the
  /// nearer that comes to the liquid. An economizer really boils at the wanted temperature, and an oil cooler at that
  /// of the condenser, without a valve.
  bool valve_has_its_difference() const {
    constexpr Real needed_difference = 10;  // K
    return is_economizer(position_) && duty_.inlet_temperature - request_.wanted_temperature >= needed_difference;
  }

  /// In m of the secondary liquid, in K of a refrigerant.
  Real pressure_drop(const MediumLimits& limits) const {
    if (in_pascals()) return Real(duty_.pressure_drop / (duty_.density * gravity));
    return medium::is_refrigerant(duty_.medium) ? limits.highest : duty_.pressure_drop;
  }
  static bool in_pascals() { return records::poller_state.options.pressure_unit_switch == 1; }

  /// K by which the refrigerant boils above what is wanted.
  Real reserve() const { return duty_.saturation_temperature - request_.wanted_temperature; }
  Real approach() const { return duty_.outlet_temperature - duty_.saturation_temperature; }
  /// Outlet temperature of the oil at the wanted boiling temperature, roughly.
  Int oil_outlet() const {
    const Real celsius = std::min(duty_.inlet_temperature - 1, duty_.outlet_temperature - reserve());
    return celsius > -999 && celsius < 9999 ? Int(celsius) : 9999;
  }

  void judge_temperature() {
    constexpr Real tolerance = 0.2f;
    const bool too_small = reserve() < -tolerance;
    if (!is_economizer(position_)) {
      const Messages stage{records::stage_slot(stage_of(position_))};
      stage.raise_if(too_small && fixed_, message::stage::kept_oil_cooler_too_small);
    }
    if (!too_small) return;
    if (is_economizer(position_)) {
      reject(base::format_line("('cap. too low - approx. approach =',F5.1,' K')", {approach()}));
    } else {
      reject(base::format_line("('cap. too low - oil temp-out (appr.) =',I4,' deg.C')", {oil_outlet()}));
    }
  }

  void judge_pressure(Real drop) {
    constexpr Real tolerance = 0.5f;
    const Real limit = request_.pressure_limit;
    if (!(drop - limit > tolerance)) return;
    if (in_pascals()) {
      reject(base::format_line("('pressure loss too high:',F7.1,' kPa (max.',F7.1,')')",
                               {duty_.pressure_drop * 0.001f, Real(limit * duty_.density * gravity * 0.001)}));
    } else {
      reject(base::format_line("('pressure loss too high:',F6.2,' m.b.g. (max. ',F4.1,')')", {drop, limit}));
    }
  }

  /// A liquid that loses pressure boils at a lower temperature, a brine may freeze.
  void judge_phase(Real drop) {
    if (in_pascals()) return;
    constexpr Real margin = 5;
    const Real reference = duty_.reference_temperature, border = reference - drop;
    const bool above = duty_.inlet_temperature > reference && border > duty_.outlet_temperature - margin;
    const bool below = duty_.inlet_temperature < reference && border < duty_.outlet_temperature + margin;
    if ((above && !rejected_) || below) reject("freezing point violation or phase change");
  }

  std::string praise(bool first) const override {
    const std::string text = first ? "chosen ! - " : "may be used - ";
    return is_economizer(position_)
               ? text + base::format_line("('approx. approach =',F5.1,' K')", {approach()})
               : text + base::format_line("('oil temp-out (appr.) =',I4,' deg.C')", {oil_outlet()});
  }

  const ShellAndTubeRequest request_;
  records::TwoPhaseDuty& duty_;
  Real* open_ = nullptr;  // the quantity of the duty that the rating finds
};

/// A resumable run rates one candidate a call, so the selection outlives the calls.
std::optional<ShellAndTubeSelection> selection;

}  // namespace

void select_shell_and_tube(const ShellAndTubeRequest& request, Status& status) {
  status = run_selection(selection, request);
}

void forget_shell_and_tube_selection() {
  selection.reset();
}

}  // namespace exchanger
