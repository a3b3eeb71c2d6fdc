/*
 * Asks the property routines for refrigerant states and turns their failures into message boxes
 * and a status. `find_state` serves single questions, while `StateSequence` remembers its first
 * failure so that a chain of dependent states needs one test at its end. The two remaining
 * functions handle gas at or below its dew line, where the plain gas routines do not suffice.
 */
#include "kesto/rating_states.h"

#include "kesto/diagnostics.h"
#include "kesto/us_units.h"
#include "kestofluids/ruroduru_files.h"

namespace kesto {
namespace {

using kestofluids::try_state;

constexpr double end_of_equations = 1000;  // °F

Status complain(Status status, const Complaint& complaint) {
  if (status != 0) show_message(complaint.title, std::string(complaint.text) + std::to_string(status));
  return status;
}

// Only saturation and mixture questions are refused here, since there is no two-phase region above
// the critical point. Gas states pass, as gas can exist there.
bool asks_beyond_critical_point(Int refrigerant, Given given, const State& state) {
  if (given == Given::dew_t || given == Given::bubble_t)
    return state.t >= kestofluids::critical_constants(refrigerant).t;
  if (given == Given::dew_p || given == Given::bubble_p || given == Given::mixture_ph)
    return state.p >= kestofluids::critical_constants(refrigerant).p;
  return false;
}

}  // namespace

Status find_state(Int refrigerant, Given given, State& state, const Complaint& complaint) {
  return complain(try_state(refrigerant, given, state), complaint);
}

State StateSequence::find(std::string_view name, Given given, State state) {
  // The state comes back as it was given, so callers may go on to build later questions from it,
  // but must look at `status()` before they use the results.
  if (status_ != 0) return state;
  std::string reason;
  // The tests on the input come before the call, so the equations are not asked for states outside
  // their range. The test on the pressure needs the result and comes last; written with a negation
  // it also catches a pressure that is not a number.
  if (asks_beyond_critical_point(refrigerant_, given, state)) {
    status_ = rating_status::failed;
    reason = "it lies above the critical point";
  } else if (state.t > end_of_equations) {
    status_ = rating_status::failed;
    reason = "it is too hot for the equations";
  } else if ((status_ = try_state(refrigerant_, given, state)) != 0) {
    reason = status_ == kestofluids::state_status::not_superheated ? "it is not superheated"
                                                                   : "error #" + std::to_string(status_);
  } else if (!(state.p > 0)) {
    status_ = rating_status::failed;
    reason = "it has no pressure";
  }
  if (status_ != 0)
    show_values(title_, "The state of the " + std::string(name) + " cannot be computed: " + reason + ".",
                {{"T = ", state.t}, {"P = ", state.p}});
  return state;
}

Status find_isentropic_state(Int refrigerant, State& state, const Complaint& complaint) {
  const Status status = try_state(refrigerant, Given::gas_ps, state);
  // Success and other failures leave here. Only a wet end point goes on to the estimate from the
  // dew line.
  if (status != kestofluids::state_status::not_superheated) return complain(status, complaint);
  State dew{.p = state.p};
  if (const Status failure = find_state(refrigerant, Given::dew_p, dew, complaint)) return failure;
  state.t = dew.t;
  // At constant pressure in the wet region the enthalpy changes by absolute temperature times
  // entropy. With a dew point of 100 °F and an entropy 0.01 below that of the dew line, it lies
  // about 5.6 Btu/lbm below the dew enthalpy.
  state.h = dew.h - (dew.t + rankine_at_0_f) * (dew.s - state.s);
  return 0;
}

Status find_gas_properties(Int refrigerant, const State& gas, kestofluids::VapourProperties& properties) {
  // The states count as gas a little further below the dew line than the properties do.
  State dew{.p = gas.p};
  // If no dew point is found at this pressure, the gas is treated as superheated and no box is
  // shown for the dew point.
  const bool saturated = try_state(refrigerant, Given::dew_p, dew) == 0 && gas.t <= dew.t;
  const Status status = saturated ? kestofluids::dew_point_properties(refrigerant, dew.t, properties)
                                  : kestofluids::superheated_properties(refrigerant, gas.t, gas.p, properties);
  return complain(status, {"Error in ScrewCompRate_Ref", "RefPhysProp returned error #"});
}

}  // namespace kesto
