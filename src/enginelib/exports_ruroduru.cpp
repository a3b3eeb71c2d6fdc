/*
 * Lets callers with 4-byte floats use property routines that reckon in doubles. A list of the
 * caller's addresses is the link: take_in reads through it into a set of doubles, a kestofluids
 * routine works on the set, and store rounds the doubles back through such a list. The list must
 * follow the order of the doubles in the set, because a bit_cast turns the one into the other.
 * After a failure most routines leave the caller's values alone, but FLUIDPROP and FLUIDSTATE
 * write them back whatever the status.
 */
#include <array>
#include <bit>
#include <cstddef>

#include "enginelib/qhcalc.h"
#include "kestofluids/fluid_dispatch.h"
#include "kestofluids/message_box.h"
#include "kestofluids/ruroduru_files.h"
#include "kestofluids/ruroduru_properties.h"
#include "kestofluids/ruroduru_saturation.h"

// The second brand's properties in the calling form of other programs: 4-byte reals, everything by address.

static_assert(offsetof(FluidRecord, library) == 304 && offsetof(FluidRecord, extended) == 308 &&
              sizeof(FluidRecord) == 392);

namespace {

using kestofluids::Given;

/// Where the caller has the values of `Set`, which consists of doubles, in their order.
template <class Set>
using Places = std::array<float*, sizeof(Set) / sizeof(double)>;
template <class Set>
using Values = std::array<double, sizeof(Set) / sizeof(double)>;

// Reads through every address in the list, also those of values still to be found, so all must be
// valid and hold a readable float. The bit_cast compiles only if both sides have the same size:
// seven doubles are 56 bytes.
template <class Set>
Set take_in(const Places<Set>& places) {
  Values<Set> values;
  std::ranges::transform(places, values.begin(), [](const float* place) { return *place; });
  return std::bit_cast<Set>(values);
}

template <class Set>
void store(const Set& set, const Places<Set>& places) {
  const auto values = std::bit_cast<Values<Set>>(set);
  for (std::size_t i = 0; i < places.size(); ++i) *places[i] = float(values[i]);
}

/// Only after a success.
template <class Set>
Status hand_out(Status status, const Set& set, const Places<Set>& places) {
  if (status == 0) store(set, places);
  return status;
}

using StatePlaces = Places<kestofluids::RurodUruState>;

StatePlaces places_of(RurodUruState& r) {
  return {&r.t, &r.p, &r.v, &r.h, &r.u, &r.s, &r.x};
}

// Seven state values and ten more, 17 in all, in the order of the doubles in
// kestofluids::ExtendedState. If that set grew by one double, this list would still compile but
// end in a null pointer, which take_in and store would follow.
Places<kestofluids::ExtendedState> places_of(ExtendedState& e) {
  RurodUruState& r = e.state;
  return {&r.t,
          &r.p,
          &r.v,
          &r.h,
          &r.u,
          &r.s,
          &r.x,
          &e.cp,
          &e.cv,
          &e.cp_cv,
          &e.viscosity,
          &e.conductivity,
          &e.surface_tension,
          &e.speed_of_sound,
          &e.x,
          &e.y,
          &e.z};
}

template <class Routine, class Fluid>
Status complete(Routine routine, const Fluid& fluid, Int type, const StatePlaces& places) {
  auto state = take_in<kestofluids::RurodUruState>(places);
  return hand_out(routine(fluid, Given(type), state), state, places);
}

// Takes over the index and the library only; the third member starts empty at each call. The state
// values travel through the address list instead.
kestofluids::FluidRecord fluid_of(const FluidRecord& record) {
  return {record.index, record.library, {}};
}

}  // namespace

void TURNMESSAGESOFF() {
  kestofluids::messages_on = false;
}
// rate_stage_as_package clears the same flag and leaves it cleared, so a caller who wants messages
// after a package rating has to call this again.
void TURNMESSAGESON() {
  kestofluids::messages_on = true;
}

Int RURPROP(const Int* index, const Int* type, RurodUruState* state) {
  return complete(kestofluids::complete_state, *index, *type, places_of(*state));
}
Int RURPROP_M(const Int* index, const Int* type, RurodUruState* state) {
  return complete(kestofluids::complete_metric_state, *index, *type, places_of(*state));
}
// Works as RURPROP does, with seven separate addresses in place of a struct. All seven are read
// whatever the type says is given, so the unknown ones need some value too.
Int RURPROP_L(const Int* index, const Int* type, float* t, float* p, float* v, float* h, float* u, float* s, float* x) {
  return complete(kestofluids::complete_state, *index, *type, {t, p, v, h, u, s, x});
}
Int RURPROP_LM(const Int* index, const Int* type, float* t, float* p, float* v, float* h, float* u, float* s,
               float* x) {
  return complete(kestofluids::complete_metric_state, *index, *type, {t, p, v, h, u, s, x});
}
// There is no status to wait for, so the three values are stored unconditionally.
void CRITICALCONSTANTS(const Int* index, float* t, float* p, float* v) {
  store(kestofluids::critical_constants(*index), {t, p, v});
}

float XFTH(const float* t, const float* h) {
  return float(kestofluids::quality_of_th(*t, *h));
}
float DPDT(const float* t) {
  return float(kestofluids::saturation_slope(*t));
}
float DPDTB(const float* t) {
  return float(kestofluids::bubble_curve_slope(*t));
}

Int REFPHYSPROP_SUPERHEAT(const Int* index, const float* t, const float* p, float* cp, float* viscosity,
                          float* conductivity, float* speed_of_sound, float* cp_cv, float* x, float* y, float* z) {
  kestofluids::VapourProperties set;
  // The order is that of VapourProperties, where cp_cv follows the speed of sound; in the list for
  // ExtendedState it stands before the viscosity.
  return hand_out(kestofluids::superheated_properties(*index, *t, *p, set), set,
                  {cp, viscosity, conductivity, speed_of_sound, cp_cv, x, y, z});
}
Int REFPHYSPROP_SUPERHEAT_M(const Int* index, const float* t, const float* p, float* cp, float* viscosity,
                            float* conductivity, float* speed_of_sound, float* cp_cv, float* x, float* y, float* z) {
  kestofluids::VapourProperties set;
  return hand_out(kestofluids::metric_superheated_properties(*index, *t, *p, set), set,
                  {cp, viscosity, conductivity, speed_of_sound, cp_cv, x, y, z});
}
Int REFPHYSPROP_DEWPOINT(const Int* index, const float* t, float* cp, float* viscosity, float* conductivity,
                         float* speed_of_sound, float* cp_cv, float* x, float* y, float* z) {
  kestofluids::VapourProperties set;
  return hand_out(kestofluids::dew_point_properties(*index, *t, set), set,
                  {cp, viscosity, conductivity, speed_of_sound, cp_cv, x, y, z});
}
Int REFPHYSPROP_DEWPOINT_M(const Int* index, const float* t, float* cp, float* viscosity, float* conductivity,
                           float* speed_of_sound, float* cp_cv, float* x, float* y, float* z) {
  kestofluids::VapourProperties set;
  return hand_out(kestofluids::metric_dew_point_properties(*index, *t, set), set,
                  {cp, viscosity, conductivity, speed_of_sound, cp_cv, x, y, z});
}
Int REFPHYSPROP_BUBBLEPOINT(const Int* index, const float* t, float* cp, float* viscosity, float* conductivity,
                            float* surface_tension) {
  kestofluids::LiquidProperties set;
  return hand_out(kestofluids::bubble_point_properties(*index, *t, set), set,
                  {cp, viscosity, conductivity, surface_tension});
}
Int REFPHYSPROP_BUBBLEPOINT_M(const Int* index, const float* t, float* cp, float* viscosity, float* conductivity,
                              float* surface_tension) {
  kestofluids::LiquidProperties set;
  return hand_out(kestofluids::metric_bubble_point_properties(*index, *t, set), set,
                  {cp, viscosity, conductivity, surface_tension});
}

Int FLUIDDYNPROP(const FluidRecord* fluid, const Int* type, RurodUruState* state) {
  return complete(kestofluids::fluid_state, fluid_of(*fluid), *type, places_of(*state));
}
Int FLUIDPROP(const FluidRecord* fluid, const Int* type, ExtendedState* extended) {
  auto state = take_in<kestofluids::ExtendedState>(places_of(*extended));
  const Status status = kestofluids::fluid_properties(fluid_of(*fluid), Given(*type), state);
  // Stored without a look at the status: after a failure the caller's struct holds what
  // fluid_properties left in the set, so the status must be checked before the values are used.
  store(state, places_of(*extended));
  return status;
}
// The record is input and result at once: its index and library choose the fluid, and its own
// extended part is read and then overwritten.
Int FLUIDSTATE(FluidRecord* fluid, const Int* type) {
  return FLUIDPROP(fluid, type, &fluid->extended);
}
