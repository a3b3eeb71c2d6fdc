/*
 * Leads a request for a fluid's state to the library named in its record and, if asked, adds the
 * physical properties. The state comes first because the property routines start from its
 * temperature, and for superheated vapour also from its pressure. The kind of given values then
 * decides between the vapour set and the liquid set.
 */
#include "kestofluids/fluid_dispatch.h"

#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_properties.h"

namespace kestofluids {
namespace {

constexpr const char* unknown_library_text = "Unknown fluid library designation.";

/// The liquid from its volume: a type that has physical properties, although RurodUru finds no state for it.
constexpr auto bubble_v = Given(110);

Status add_vapour_set(Int refrigerant, bool saturated, ExtendedState& state) {
  VapourProperties vapour;
  const Status status = saturated ? dew_point_properties(refrigerant, state.t, vapour)
                                  : superheated_properties(refrigerant, state.t, state.p, vapour);
  // The results go through a local record, so a failure leaves the earlier properties in `state`
  // untouched.
  if (status != 0) return status;
  state.cp = vapour.cp;
  state.viscosity = vapour.viscosity;
  state.conductivity = vapour.conductivity;
  state.speed_of_sound = vapour.speed_of_sound;
  state.cp_cv = vapour.cp_cv;
  state.gas_x = vapour.x;
  state.gas_y = vapour.y;
  state.gas_z = vapour.z;
  return 0;
}

Status add_liquid_set(Int refrigerant, ExtendedState& state) {
  LiquidProperties liquid;
  if (const Status status = bubble_point_properties(refrigerant, state.t, liquid)) return status;
  state.cp = liquid.cp;
  state.viscosity = liquid.viscosity;
  state.conductivity = liquid.conductivity;
  state.surface_tension = liquid.surface_tension;
  return 0;
}

Status add_physical_properties(Int refrigerant, Given given, ExtendedState& state) {
  using enum Given;
  if (given == dew_t || given == dew_p || given == dew_v) return add_vapour_set(refrigerant, true, state);
  if (given == bubble_t || given == bubble_p || given == bubble_v) return add_liquid_set(refrigerant, state);
  // This range test relies on the order of the enumerators from `gas_tp` to `gas_vs`.
  if (given >= gas_tp && given <= gas_vs) return add_vapour_set(refrigerant, false, state);
  return 0;
}

}  // namespace

Status fluid_state(const FluidRecord& fluid, Given given, RurodUruState& state) {
  if (fluid.library == ruroduru_library) return complete_state(fluid.refrigerant, given, state);
  show_message("Message from FluidProp", unknown_library_text);
  return unknown_library;
}

Status fluid_properties(const FluidRecord& fluid, Given given, ExtendedState& state) {
  const Status of_state = fluid_state(fluid, given, state);
  if (fluid.library != ruroduru_library) {
    // The second box for the same cause, as fluid_state has already shown its own.
    show_message("Message from FluidProp_All", unknown_library_text);
    return unknown_library;
  }
  // Runs even after a failed state: with `bubble_v` the liquid properties still follow from the
  // temperature in `state`.
  const Status of_properties = add_physical_properties(fluid.refrigerant, given, state);
  state.cv = state.cp_cv != 0 ? state.cp / state.cp_cv : 0;
  return of_state != 0 ? of_state : of_properties;
}

Status complete_record(FluidRecord& fluid, Given given) {
  // The record is read and written at once, which works because only its refrigerant and library
  // are read beside the state.
  return fluid_properties(fluid, given, fluid.state);
}

}  // namespace kestofluids
