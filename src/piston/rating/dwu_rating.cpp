/*
 * Rates one stage of a DWU compressor: the first character of the model number picks the cylinder
 * data, then come the temperatures, the cycle states and the two efficiencies, which
 * `rate_all_cylinders` turns into the result. The efficiencies come from the reference data if the
 * stage has a reference level above zero, otherwise from the curves. Defaults are written straight
 * into the caller's stage record, so they stay there even when a later step fails.
 */
#include "piston/rating/dwu_rating.h"

#include <algorithm>

#include "piston/rating/efficiency_fits.h"
#include "piston/rating/machines.h"
#include "piston/rating/rating_steps.h"
#include "piston/rating/reference_compressor.h"
#include "records/medium_codes.h"
#include "records/messages.h"
#include "records/refrigerant_selection.h"
#include "refrig/properties/saturation_sides.h"

namespace piston {
namespace {

namespace message = records::message;
using records::stage_messages;

struct Size {
  char model;
  Machine machine;
};

// model            cylinders  bore, stroke in m
constexpr Size sizes[] = {
    {'3', {.cylinders = 2, .bore = 0.055, .stroke = 0.049}},
    {'4', {.cylinders = 4, .bore = 0.055, .stroke = 0.049}},
    {'5', {.cylinders = 4, .bore = 0.07, .stroke = 0.055}},
};

/// The curves go down to the lowest condensing temperature that the operating limits allow. A booster below it takes
/// their values there, at its own pressure ratio.
Status find_own_efficiencies(const PointTemperatures& at, Real discharge_pressure, Efficiencies& found) {
  // The refrigerant comes from the shared selection, not from an argument, so it must be set
  // before a stage is rated.
  const Int medium = records::refrigerant_selection.code;
  const Real coldest = medium == records::medium::r22 ? 20 : 10;  // °C
  if (at.tc_compressor >= coldest) return find_dwu_efficiencies(at.te, at.tc_compressor, medium, found);
  const auto evaporating = refrig::pressure_at(refrig::Side::dew, medium, at.te);
  const auto discharge = refrig::pressure_at(refrig::Side::bubble, medium, coldest);
  if (!evaporating || !discharge) return fit_status::not_served;
  // Scales the suction pressure so that the ratio stays the same at the edge of the curve. With 2
  // bar evaporating, 5 bar discharge and 10 bar at `coldest`, the curve is read at 2 / 5 * 10 = 4
  // bar, again a ratio of 2.5. `discharge_pressure` must therefore be in the unit of
  // `pressure_at`.
  const auto te = refrig::temperature_at(refrig::Side::dew, medium, *evaporating / discharge_pressure * *discharge);
  return te ? find_dwu_efficiencies(*te, coldest, medium, found) : fit_status::not_served;
}

}  // namespace

Status rate_dwu(StagePart part, Real line_drop, const records::CompressorDefinition& compressor,
                records::StageRecord& stage, records::StageCycleRecord& cycle,
                const records::StageAuxRecord& reference) {
  const auto size = std::ranges::find(sizes, compressor.model_number[0], &Size::model);
  if (size == std::end(sizes)) return refuse_compressor();
  stage.load = 100;
  stage.minimum_load = 100;
  stage.cooling_capacity_min_load = 1;  // a fraction here
  stage.active_cylinders = size->machine.cylinders;
  // A factor of zero counts as not given. Left at zero it would wipe out the efficiency in the
  // product below.
  if (stage.volumetric_correction == 0) stage.volumetric_correction = 1;
  if (stage.isentropic_correction == 0) stage.isentropic_correction = 1;
  const bool corrected = stage.volumetric_correction != 1 || stage.isentropic_correction != 1;
  const bool referred = stage.efficiency_reference_level > 0;
  // Cleared first, so that a stage rated without corrections doesn't keep the message of an
  // earlier rating.
  stage_messages.clear(message::stage::efficiencies_corrected);
  if (corrected)
    stage_messages.raise(message::stage::efficiencies_corrected,
                         {stage.volumetric_correction, stage.isentropic_correction});
  stage_messages.raise_if(referred && !corrected, message::stage::internal_reference);

  const PointTemperatures at = point_temperatures(line_drop, stage, cycle);
  // Must come before the efficiencies: `find_own_efficiencies` reads the discharge pressure from
  // `cycle`.
  Status status = find_cycle_states(at, stage, cycle);
  if (status != 0) return status;
  Efficiencies found;
  if (referred) {
    status = find_reference_efficiencies(reference, stage_of(part), at, stage, stage.shaft_speed, found);
    if (status != 0) return fail_point(StageError::no_reference);
  } else if (find_own_efficiencies(at, cycle.discharge_pressure, found) != 0) {
    return fail_point(StageError::no_efficiencies, {at.te, at.tc_compressor});
  }
  // The correction factors act on efficiencies that are already final, whichever source they had:
  // 0.8 with a factor of 1.05 gives 0.84.
  return rate_all_cylinders(part, at, size->machine.swept_volume(stage.shaft_speed),
                            double(found.volumetric) * stage.volumetric_correction,
                            double(found.isentropic) * stage.isentropic_correction, stage, cycle);
}

}  // namespace piston
