#pragma once
#include <cstddef>
#include <type_traits>

#include "base/types.h"

// Nine fluids that are set up side by side. Callers set the current slot and put the old one back.

namespace records {

/// medium_slots.slot[9]
struct MediumSlot {
  Int table_size = 0;      // 100 reference fluids, 35 LPG
  Int max_components = 0;  // 5 or 15
  Int component_count = 0;
  Int phase_selector = 0;         // 1 vapour, 2 liquid, 3 two-phase
  Int component[15] = {};         // entry number, 0 = not found
  Int composition_kind = 0;       // 1 mole, 2 mass fractions
  Double composition[15] = {};    // fractions
  Real molar_mass = 0;            // g/mol
  Real critical_pressure = 0;     // Pa
  Real critical_temperature = 0;  // °C
  Real surface_tension = 0;       // N/m
  Real mole_percent[15] = {};
  Real mass_percent[15] = {};
  Real vapour_mole_percent[15] = {};
  Real liquid_mole_percent[15] = {};
  Real vapour_mass_percent[15] = {};
  Real liquid_mass_percent[15] = {};
  Logical bubble_side;  // true bubble, false dew side
  Logical slot_ready;   // set by `set_up_fluid`
  Logical model_loaded;
  Logical glide;
  Text<8> formula[15];
  Text<48> component_name[15];
  Text<64> reserved_1432;  // closes the record
};
static_assert(std::is_trivially_copyable_v<MediumSlot>);
static_assert(sizeof(MediumSlot) == 1496);
static_assert(offsetof(MediumSlot, mass_percent) == 276);
static_assert(offsetof(MediumSlot, reserved_1432) == 1432);

/// medium_slots
struct MediumSlots {
  MediumSlot slot[9];
  Int current_slot = 1;  // 1–9; callers save and restore it
  Int loaded_slot = -1;  // −1 none
};
static_assert(std::is_trivially_copyable_v<MediumSlots>);

extern MediumSlots medium_slots;

}  // namespace records
