#pragma once
#include <initializer_list>

#include "base/temperature.h"
#include "exchanger/two_phase/secondary_medium.h"
#include "exchanger/two_phase/tube_side.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "records/component_definitions.h"
#include "records/messages.h"
#include "records/slot_scope.h"

namespace exchanger {

/// Why a rating fails: errors of the exchanger's message table.
enum class RatingError : Int {
  oil_without_inlet = records::message::evaporator::oil_without_inlet.number,
  tube_out_of_range = records::message::evaporator::tube_out_of_range.number,
  tube_data = records::message::evaporator::tube_data.number,
  circulation = records::message::evaporator::circulation.number,
  medium_data = records::message::evaporator::medium_data.number,
  medium_limits = records::message::evaporator::medium_limits.number,
  medium_properties = records::message::evaporator::medium_properties.number,
  unknown_solution = records::message::evaporator::unknown_solution.number,
  input = records::message::evaporator::input.number,
  iteration = records::message::evaporator::iteration.number,
  transfer = records::message::evaporator::transfer.number,
  no_design_flow = records::message::evaporator::no_design_flow.number,
  tube_for_refrigerant = records::message::evaporator::tube_for_refrigerant.number,
  undefined_solution = records::message::evaporator::undefined_solution.number,
  too_small = records::message::evaporator::too_small.number,
  refrigerant = records::message::evaporator::refrigerant.number,
  weak_brine = records::message::evaporator::weak_brine.number,
};
constexpr records::Message message_of(RatingError error) {
  return {records::MessageKind::error, Int(error)};
}

/// The rating of one exchanger in which a refrigerant boils or condenses. Its passes go from a saturation temperature
/// to the one that the surface needs for the duty, until both agree.
class TwoPhaseRating {
 public:
  /// `duty` is that of one unit. The refrigerant's medium slot must be the current one.
  TwoPhaseRating(Position position, const Apparatus& apparatus, const records::ExchangerEntry& entry, Int message_slot,
                 const records::TwoPhaseDuty& duty, Real offset);

  /// Statuses as `rate_two_phase_exchanger`; the messages of a failure are set.
  Status run();

  Apparatus apparatus;
  records::ExchangerEntry entry;  // with the class code of `apparatus`
  records::TwoPhaseDuty duty;     // what is given, and what the passes have found so far
  const bool condensing;          // else boiling
  TubeSidePass at;                // where the pass stands
  SecondaryMedium medium;
  double refrigerant_loss = 0;  // Pa in the tubes
  double refrigerant_head = 0;  // the same in m of the secondary medium; -1 unknown
  double inlet_difference = 0;  // K between the medium's inlet and the refrigerant
  Real secondary_head = 0;      // m
  bool medium_changes_phase = false;

  /// kJ/kg that the refrigerant takes up or gives off, from the liquid that enters or leaves to the vapour.
  double enthalpy_difference() const;
  bool medium_in_tubes() const { return apparatus.definition.construction_code == tube_model::single_phase; }
  /// Makes the secondary medium's own slot the current one.
  records::SlotScope medium_slot() const;
  /// The medium leaves its limits: sets the messages and answers the status.
  Status report_limits() const;

 private:
  Status fail(std::initializer_list<RatingError> errors, Status status = engine_status::failed) const;
  Status explain_missing_solution() const;

  Status check_flow();
  Status settle_solution();
  void choose_first_temperatures();

  Status pass();
  Status update_medium();
  bool balance_heat();
  void choose_start_temperature();
  Status update_refrigerant();
  Status rate_sides();
  double overall_coefficient() const;
  Status find_refrigerant_temperature();
  Real coldest_wall() const;
  void find_wall_temperature();
  bool has_settled();
  void prepare_next_pass();
  void limit_brine();
  void finish();

  /// Designs with a rule of their own for the mean temperature difference.
  bool is_dry_r717() const { return entry.route == records::Route::dry_r717; }
  bool is_dry_halocarbon() const { return entry.route == records::Route::dry_halocarbon; }
  double sign() const { return condensing ? 1 : -1; }  // of the medium's change of temperature

  Position position_;
  records::TwoPhaseDuty given_;
  Real offset_;
  records::Messages messages_;
  Real records::TwoPhaseDuty::*unknown_ = nullptr;
  TubeSideResistance tubes_;
  Real shell_fouling_ = 0;
  double overall_ = 0;  // W/(m² K)
  Real last_property_temperature_ = base::absolute_zero;
  int passes_ = 0;
  bool wall_has_moved_ = false;
};

/// Drops the properties that a series of ratings at one temperature would use again.
void forget_last_refrigerant();

}  // namespace exchanger
