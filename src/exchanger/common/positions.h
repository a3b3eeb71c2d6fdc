#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/oil_equipment_results.h"
#include "records/stage.h"
#include "records/stage_data.h"
#include "records/unit_definition.h"
#include "records/unit_equipment.h"

// The places that an exchanger can take in a unit, and where the records of each place lie.
// Other counts of the same exchangers (entries of the unit, kinds of the input panel) are converted here and nowhere
// else.

namespace exchanger {

enum class Position : Int {
  ice_machine = 0,  // has an entry and a message slot only
  evaporator = 1,
  condenser = 2,
  subcooler = 3,
  high_superheater = 4,
  low_superheater = 5,
  desuperheater = 6,
  high_oil_cooler = 7,
  low_oil_cooler = 8,
  high_economizer = 9,
  low_economizer = 10,
  interstage_cooler = 11,
  // Oil rectifiers share one work place: definition, tubes and geometry only.
  evaporator_rectifier = 91,
  condenser_rectifier = 92,
  interstage_rectifier = 93,
  oil_rectifier = 99,
};

constexpr bool is_oil_rectifier(Position position) {
  return (position >= Position::evaporator_rectifier && position <= Position::interstage_rectifier) ||
         position == Position::oil_rectifier;
}

/// The records of one position; those that it does not have are null.
struct PositionRow {
  Position position;
  records::ExchangerEntry* entry;
  records::TwoPhaseDuty* two_phase_duty = nullptr;
  records::SinglePhaseDuty* single_phase_duty = nullptr;
  records::CascadeDuty* cascade_duty = nullptr;
  records::ExchangerRecord* record = nullptr;
  Int message_slot;
};

inline constexpr PositionRow position_table[] = {
    {.position = Position::ice_machine,
     .entry = &records::component_definitions.exchanger.ice_machine,
     .message_slot = records::message_slot::ice_machine},
    {.position = Position::evaporator,
     .entry = &records::component_definitions.exchanger.evaporator,
     .two_phase_duty = &records::unit_equipment.evaporator,
     .cascade_duty = &records::unit_definition.cascade.evaporator,
     .record = &records::exchanger_data.position.evaporator,
     .message_slot = records::message_slot::evaporator},
    {.position = Position::condenser,
     .entry = &records::component_definitions.exchanger.condenser,
     .two_phase_duty = &records::unit_equipment.condenser,
     .cascade_duty = &records::unit_definition.cascade.condenser,
     .record = &records::exchanger_data.position.condenser,
     .message_slot = records::message_slot::condenser},
    {.position = Position::subcooler,
     .entry = &records::component_definitions.exchanger.subcooler,
     .single_phase_duty = &records::stage_data.duty.subcooler,
     .record = &records::exchanger_data.position.subcooler,
     .message_slot = records::message_slot::subcooler},
    {.position = Position::high_superheater,
     .entry = &records::component_definitions.exchanger.superheater.high,
     .single_phase_duty = &records::stage_data.duty.superheater.high,
     .record = &records::exchanger_data.position.superheater.high,
     .message_slot = records::message_slot::high_stage_superheater},
    {.position = Position::low_superheater,
     .entry = &records::component_definitions.exchanger.superheater.low,
     .single_phase_duty = &records::stage_data.duty.superheater.low,
     .record = &records::exchanger_data.position.superheater.low,
     .message_slot = records::message_slot::low_stage_superheater},
    {.position = Position::desuperheater,
     .entry = &records::component_definitions.exchanger.desuperheater,
     .single_phase_duty = &records::stage_data.duty.desuperheater,
     .record = &records::exchanger_data.position.desuperheater,
     .message_slot = records::message_slot::desuperheater},
    {.position = Position::high_oil_cooler,
     .entry = &records::component_definitions.oil_cooler.high,
     .two_phase_duty = &records::unit_equipment.oil_cooler.high,
     .single_phase_duty = &records::stage_data.duty.oil_cooler.high,
     .record = &records::exchanger_data.position.oil_cooler.high,
     .message_slot = records::message_slot::high_stage_oil_cooler},
    {.position = Position::low_oil_cooler,
     .entry = &records::component_definitions.oil_cooler.low,
     .two_phase_duty = &records::unit_equipment.oil_cooler.low,
     .single_phase_duty = &records::stage_data.duty.oil_cooler.low,
     .record = &records::exchanger_data.position.oil_cooler.low,
     .message_slot = records::message_slot::low_stage_oil_cooler},
    {.position = Position::high_economizer,
     .entry = &records::component_definitions.economizer.high,
     .two_phase_duty = &records::unit_equipment.economizer.high,
     .record = &records::exchanger_data.position.economizer,
     .message_slot = records::message_slot::high_stage_economizer},
    {.position = Position::low_economizer,
     .entry = &records::component_definitions.economizer.low,
     .two_phase_duty = &records::unit_equipment.economizer.low,
     .record = &records::exchanger_data.position.economizer,
     .message_slot = records::message_slot::low_stage_economizer},
    {.position = Position::interstage_cooler,
     .entry = &records::component_definitions.interstage_cooler,
     .cascade_duty = &records::unit_definition.cascade.interstage,
     .message_slot = records::message_slot::interstage_cooler},
};

/// The records of `position`; null for the oil rectifier's work place and for numbers that are no position.
constexpr const PositionRow* find_position(Position position) {
  const auto index = Int(position);
  return index >= 0 && index <= 11 ? &position_table[index] : nullptr;
}

/// The unit's entry of `position`, which must have one (all but oil rectifiers).
inline records::ExchangerEntry& entry_of(Position position) {
  return *find_position(position)->entry;
}

/// The duty of the evaporator, the condenser, an economizer or an oil cooler.
inline records::TwoPhaseDuty& two_phase_duty_of(Position position) {
  return *find_position(position)->two_phase_duty;
}

/// What the last rating has left for `position`, which must have a place there (evaporator to interstage cooler).
inline records::PositionResult& result_of(Position position) {
  return records::oil_equipment_results.position[Int(position) - 1];
}

inline void clear_pressure_drops(records::PositionResult& result) {
  for (const int side : {0, 1}) result.pressure_head[side] = result.pressure_drop[side] = 0;
}

/// The stage that `position` belongs to; the high one for what belongs to none.
constexpr records::Stage stage_of(Position position) {
  const bool low = position == Position::low_superheater || position == Position::low_oil_cooler ||
                   position == Position::low_economizer;
  return low ? records::Stage::low : records::Stage::high;
}

// The positions that each stage has.
constexpr Position superheater_position(records::Stage stage) {
  return stage == records::Stage::high ? Position::high_superheater : Position::low_superheater;
}
constexpr Position oil_cooler_position(records::Stage stage) {
  return stage == records::Stage::high ? Position::high_oil_cooler : Position::low_oil_cooler;
}
constexpr Position economizer_position(records::Stage stage) {
  return stage == records::Stage::high ? Position::high_economizer : Position::low_economizer;
}

/// Whether the unit has an exchanger at `position`.
inline bool has_exchanger(Position position) {
  const PositionRow* row = find_position(position);
  return row && !row->entry->type_code.blank();
}

/// Index of `position` in the arrays of `exchanger_results` (definition, tube, geometry, layout); −1 when it has no
/// place there.
constexpr int result_index(Position position) {
  if (is_oil_rectifier(position)) return 11;
  const auto number = Int(position);
  return number >= 1 && number <= 11 ? number - 1 : -1;
}

/// The six positions in the order in which the input panels count them (kind 1 to 6).
inline constexpr Position panel_positions[] = {Position::evaporator,       Position::condenser,
                                               Position::subcooler,        Position::desuperheater,
                                               Position::high_superheater, Position::low_superheater};

}  // namespace exchanger
