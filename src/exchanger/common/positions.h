#pragma once
#include "base/types.h"
#include "records/component_definitions.h"
#include "records/exchanger_data.h"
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
    {Position::ice_machine,       &records::component_definitions.exchanger[1],      nullptr,                      nullptr,                      nullptr,                              nullptr,                              5},
    {Position::evaporator,        &records::component_definitions.exchanger[0],      &records::unit_equipment[0],  nullptr,                      &records::unit_definition.cascade[0], &records::exchanger_data.position[0], 4},
    {Position::condenser,         &records::component_definitions.exchanger[2],      &records::unit_equipment[1],  nullptr,                      &records::unit_definition.cascade[1], &records::exchanger_data.position[1], 6},
    {Position::subcooler,         &records::component_definitions.exchanger[3],      nullptr,                      &records::stage_data.duty[0], nullptr,                              &records::exchanger_data.position[2], 7},
    {Position::high_superheater,  &records::component_definitions.exchanger[5],      nullptr,                      &records::stage_data.duty[2], nullptr,                              &records::exchanger_data.position[3], 9},
    {Position::low_superheater,   &records::component_definitions.exchanger[6],      nullptr,                      &records::stage_data.duty[3], nullptr,                              &records::exchanger_data.position[4], 10},
    {Position::desuperheater,     &records::component_definitions.exchanger[4],      nullptr,                      &records::stage_data.duty[1], nullptr,                              &records::exchanger_data.position[5], 8},
    {Position::high_oil_cooler,   &records::component_definitions.oil_cooler[0],     &records::unit_equipment[4],  &records::stage_data.duty[4], nullptr,                              &records::exchanger_data.position[6], 11},
    {Position::low_oil_cooler,    &records::component_definitions.oil_cooler[1],     &records::unit_equipment[5],  &records::stage_data.duty[5], nullptr,                              &records::exchanger_data.position[7], 12},
    {Position::high_economizer,   &records::component_definitions.economizer[0],     &records::unit_equipment[2],  nullptr,                      nullptr,                              &records::exchanger_data.position[8], 13},
    {Position::low_economizer,    &records::component_definitions.economizer[1],     &records::unit_equipment[3],  nullptr,                      nullptr,                              &records::exchanger_data.position[8], 14},
    {Position::interstage_cooler, &records::component_definitions.interstage_cooler, nullptr,                      nullptr,                      &records::unit_definition.cascade[2], nullptr,                              15},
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

/// Copies a class code into the characters of an entry that hold it.
inline void put_class_code(const Text<20>& class_code, records::ExchangerEntry& entry) {
  constexpr auto first = offsetof(records::ExchangerEntry, list_mark);
  std::memcpy(reinterpret_cast<char*>(&entry) + first, class_code.bytes, sizeof class_code);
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
