#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
#include "records/oil_equipment_results.h"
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
  records::TwoPhaseDuty* two_phase_duty;
  records::SinglePhaseDuty* single_phase_duty;
  records::CascadeDuty* cascade_duty;
  records::ExchangerRecord* record;
  Int message_slot;
};

// clang-format off
// position                     entry                                              two-phase duty                single-phase duty             cascade duty                          exchanger record                       slot
inline constexpr PositionRow position_table[] = {
    {Position::ice_machine,       &records::component_definitions.exchanger.ice_machine,      nullptr,                      nullptr,                      nullptr,                              nullptr,                              5},
    {Position::evaporator,        &records::component_definitions.exchanger.evaporator,      &records::unit_equipment.evaporator,  nullptr,                      &records::unit_definition.cascade.evaporator, &records::exchanger_data.position.evaporator, 4},
    {Position::condenser,         &records::component_definitions.exchanger.condenser,      &records::unit_equipment.condenser,  nullptr,                      &records::unit_definition.cascade.condenser, &records::exchanger_data.position.condenser, 6},
    {Position::subcooler,         &records::component_definitions.exchanger.subcooler,      nullptr,                      &records::stage_data.duty.subcooler, nullptr,                              &records::exchanger_data.position.subcooler, 7},
    {Position::high_superheater,  &records::component_definitions.exchanger.superheater.high,      nullptr,                      &records::stage_data.duty.superheater.high, nullptr,                              &records::exchanger_data.position.superheater.high, 9},
    {Position::low_superheater,   &records::component_definitions.exchanger.superheater.low,      nullptr,                      &records::stage_data.duty.superheater.low, nullptr,                              &records::exchanger_data.position.superheater.low, 10},
    {Position::desuperheater,     &records::component_definitions.exchanger.desuperheater,      nullptr,                      &records::stage_data.duty.desuperheater, nullptr,                              &records::exchanger_data.position.desuperheater, 8},
    {Position::high_oil_cooler,   &records::component_definitions.oil_cooler.high,     &records::unit_equipment.oil_cooler.high,  &records::stage_data.duty.oil_cooler.high, nullptr,                              &records::exchanger_data.position.oil_cooler.high, 11},
    {Position::low_oil_cooler,    &records::component_definitions.oil_cooler.low,     &records::unit_equipment.oil_cooler.low,  &records::stage_data.duty.oil_cooler.low, nullptr,                              &records::exchanger_data.position.oil_cooler.low, 12},
    {Position::high_economizer,   &records::component_definitions.economizer.high,     &records::unit_equipment.economizer.high,  nullptr,                      nullptr,                              &records::exchanger_data.position.economizer, 13},
    {Position::low_economizer,    &records::component_definitions.economizer.low,     &records::unit_equipment.economizer.low,  nullptr,                      nullptr,                              &records::exchanger_data.position.economizer, 14},
    {Position::interstage_cooler, &records::component_definitions.interstage_cooler, nullptr,                      nullptr,                      &records::unit_definition.cascade.interstage, nullptr,                              15},
};
// clang-format on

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

/// The stage that `position` belongs to: 1 for the equipment of the low stage, else 0.
constexpr int stage_of(Position position) {
  return position == Position::low_superheater || position == Position::low_oil_cooler ||
                 position == Position::low_economizer
             ? 1
             : 0;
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
