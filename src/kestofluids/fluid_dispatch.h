#pragma once
#include "kestofluids/ruroduru_states.h"

// The way of the engineering routines to a fluid's properties, whichever library has them. Only one is known.

namespace kestofluids {

constexpr Int ruroduru_library = 1;
constexpr Status unknown_library = 1;

/// A state with its physical properties, in the US units of ruroduru_properties.h.
struct ExtendedState : RurodUruState {
  double cp = 0, cv = 0, cp_cv = 0;
  double viscosity = 0, conductivity = 0;
  double surface_tension = 0;                                  // of a liquid only
  double speed_of_sound = 0, gas_x = 0, gas_y = 0, gas_z = 0;  // of a vapour only, as is cp_cv
};

struct FluidRecord {
  Int refrigerant = 0;  // index 1 to 35
  Int library = ruroduru_library;
  ExtendedState state;
};

/// `complete_state` of the fluid's library.
Status fluid_state(const FluidRecord& fluid, Given given, RurodUruState& state);
constexpr auto FLUIDDYNPROP = fluid_state;

/// The same with the physical properties of that kind of state; a mixture has none. Those of the other kind stay. It
/// takes every step whatever the one before it reported, and answers the first failure.
Status fluid_properties(const FluidRecord& fluid, Given given, ExtendedState& state);
constexpr auto FLUIDPROP = fluid_properties;

/// `fluid_properties` on the record's own state.
Status complete_record(FluidRecord& fluid, Given given);
constexpr auto FLUIDSTATE = complete_record;

}  // namespace kestofluids
