/*
 * Computes the cycle properties of a medium by picking the model for its code, then derives what
 * is common to the fluids. `compute_cycle_properties` adjusts the superheat, clears the member
 * statuses and calls `compute`; on success `complete` finishes the shared values, otherwise a
 * limit is chosen for the caller. The models' own status numbers are translated on the way.
 */
#include "refrig/properties/cycle_properties.h"

#include <algorithm>
#include <iterator>

#include "lpg/cycle.h"
#include "records/cycle_statuses.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/unit_results.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/families/family_cycles.h"
#include "refrig/mixtures/blend_cycle.h"
#include "refrig/mixtures/constants.h"
#include "refrig/mixtures/reference_fluid_cycle.h"

namespace refrig {
namespace {

namespace medium = records::medium;
using records::cycle_state;
using records::CycleValues;

using namespace cycle_status;
constexpr Status done = 0;

Status compute_hydrocarbon_cycle(Int medium, const CycleInput& cycle, Real& limit) {
  const Status status = lpg::compute_cycle(medium, cycle, limit);
  // Indexed by the status of `lpg::compute_cycle`, so the order matters: 2 becomes `out_of_range`,
  // and a number outside 0 to 5 becomes `member_failed`.
  constexpr Status meaning[] = {done, no_mixture, out_of_range, member_failed, no_model, no_suction_point};
  return status >= 0 && status < std::ssize(meaning) ? meaning[status] : member_failed;
}

Status compute(Int medium, const CycleInput& cycle, Real& limit) {
  // These four have models of their own and must be caught before the range tests on the code
  // below.
  switch (medium) {
    case medium::r23:
      return compute_r23_cycle(cycle, limit);
    case medium::r13b1:
      return compute_r13b1_cycle(cycle, limit);
    case medium::r134a:
      return compute_r134a_cycle(cycle, limit);
    case medium::r717:
      return compute_r717_cycle(cycle, limit);
  }
  if (medium < medium::r13b1) return compute_cfc_cycle(medium, cycle, limit);
  if (!medium::uses_slot(medium)) {
    const Status status = compute_blend_cycle(medium, cycle, limit);
    constexpr Status no_fits = 2;
    return status == no_fits ? no_model : status;
  }
  if (medium < medium::reference_mixture) return compute_hydrocarbon_cycle(medium, cycle, limit);
  if (medium > medium::last_refrigerant) return no_model;
  const Status status = compute_reference_cycle(cycle, limit);
  // An unloadable fluid (2) and failed equations (10) both end as `member_failed`; the discharge
  // row keeps them apart where needed.
  return status == out_of_range || status == done ? status : member_failed;
}

/// What follows for every fluid from the values that its model has filled in.
void complete(Int medium, const CycleInput& cycle, bool transfer) {
  CycleValues& value = cycle_state.value;
  if (medium < medium::r404a || medium == medium::r717) {  // no glide
    value.evaporating_bubble = value.evaporating_dew = cycle.te;
    value.condensing_bubble = value.condensing_dew = cycle.tc;
    value.condensing_pressure_copy = value.condensing_pressure;
  }
  if (transfer) {
    current_slot().surface_tension = value.flash_fraction = -999;
    return;
  }
  current_slot().surface_tension = surface_tension(medium, cycle.te, value.evaporating_liquid_volume);
  if (cycle.wants(CycleMode::evaporating) && value.latent_heat > 0)
    value.flash_fraction = (value.liquid_enthalpy - value.evaporating_liquid_enthalpy) / value.latent_heat;
  // Liquid colder than the evaporating liquid gives a negative share, such as (190 - 200) / 200 =
  // -0.05, which becomes 0.
  value.flash_fraction = std::max(value.flash_fraction, Real(0));
}

/// The discharge point fails when the isentropic end point lies outside the model: the user can move it.
bool discharge_failed() {
  return records::any_failed(statuses_of(records::CyclePoint::discharge));
}

}  // namespace

void compute_cycle_properties(Int medium, CycleInput cycle, Real& limit, Status& status) {
  const bool transfer = records::unit_results.switches.cycle_transfer;
  const Real saturation = cycle.suction_saturation();
  // Some superheat keeps the suction gas off its saturation line.
  if (!transfer && cycle.suction - saturation < 0.1f) cycle.suction = saturation + 0.1f;
  // A failure left from an earlier computation would otherwise make `discharge_failed` true.
  for (auto& row : cycle_state.member_status) std::fill(std::begin(row), std::end(row), 0);

  limit = 0;
  const bool known_mode = cycle.mode >= CycleMode::common && cycle.mode <= CycleMode::evaporating;
  status = known_mode ? compute(medium, cycle, limit) : unknown_mode;
  if (!status) return complete(medium, cycle, transfer);
  if (status == member_failed && discharge_failed()) {
    records::stage_messages.raise(records::message::stage::wet_discharge);
    limit = cycle.discharge_saturation();
  }
  // 0 stands for a limit that nobody has set.
  if (limit == 0) limit = saturation;
}

}  // namespace refrig
