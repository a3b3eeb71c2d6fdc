#pragma once
#include <initializer_list>

#include "exchanger/common/slot_messages.h"
#include "exchanger/two_phase/secondary_medium.h"
#include "exchanger/two_phase/tube_side.h"
#include "exchanger/two_phase/two_phase_engine.h"
#include "records/component_definitions.h"
#include "records/slot_scope.h"

namespace exchanger {

/// Why a rating fails: errors of the exchanger's message table.
enum class RatingError : Int {
  oil_without_inlet = 2,
  tube_out_of_range = 17,
  tube_data = 18,
  circulation = 19,
  medium_data = 21,
  medium_limits = 22,
  medium_properties = 23,
  unknown_solution = 24,
  input = 25,
  iteration = 26,
  transfer = 27,
  no_design_flow = 28,
  tube_for_refrigerant = 29,
  undefined_solution = 30,
  too_small = 31,
  refrigerant = 32,
  weak_brine = 44,
};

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
  bool medium_in_tubes() const { return apparatus.definition.construction_code == single_phase_in_tubes; }
  /// Makes the secondary medium's own slot the current one.
  records::SlotScope medium_slot() const;
  /// The medium leaves its limits: sets the messages and answers the status.
  Status report_limits() const;

 private:
  Status fail(std::initializer_list<RatingError> errors, Status status = engine_status::failed) const;
  Status explain_missing_solution() const;

  Status check_flow();
  Status settle_solution();
  bool find_unknown();
  void choose_first_temperatures();

  Status pass();
  Status update_medium();
  bool balance_heat();
  void choose_start_temperature();
  Status update_refrigerant();
  Status rate_sides();
  double overall_coefficient() const;
  Status find_refrigerant_temperature();
  void find_wall_temperature();
  bool has_settled();
  void prepare_next_pass();
  void limit_brine();
  void finish();

  /// Designs with a rule of their own for the mean temperature difference.
  bool is_variant(char route) const { return entry.route[0] == route; }
  double sign() const { return condensing ? 1 : -1; }  // of the medium's change of temperature

  Position position_;
  records::TwoPhaseDuty given_;
  Real offset_;
  SlotMessages messages_;
  Real records::TwoPhaseDuty::*unknown_ = nullptr;
  TubeSideResistance tubes_;
  Real shell_fouling_ = 0;
  double overall_ = 0;  // W/(m² K)
  Real last_property_temperature_ = -273.15f;
  int passes_ = 0;
  bool wall_has_moved_ = false;
};

}  // namespace exchanger
