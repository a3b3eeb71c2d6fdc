/*
 * Chooses the efficiency curve for a machine and refrigerant, evaluates it and bounds the result.
 * The finders with a speed check refrigerant and size first, then the speed, and pass a curve set
 * to `evaluate_set`, which blends cold and warm curves. The DWU finder has neither speed nor
 * blending. Efficiencies are reset to 1 on entry and overwritten only after success, which keeps
 * the promise for failed calls.
 */
#include "piston/rating/efficiency_fits.h"

#include <algorithm>

#include "base/text.h"
#include "piston/rating/fit_members.h"
#include "piston/rating/machines.h"

namespace piston {
namespace {

constexpr Real highest_speed = 2500.0f / 60.0f;  // 1/s

// Polynomials can leave the physical range near their edges: 1.03 becomes 1, and a negative value
// becomes 0.1.
Real bounded(Real efficiency) {
  return std::clamp(efficiency, 0.1f, 1.0f);
}

/// Takes the curve for the condensing temperature; between 10 and 20 °C it goes over from the cold to the warm one.
Status evaluate_set(CurveSet set, Int medium, Real te, Real tc, Real speed, Efficiencies& result) {
  // The curves take revolutions per minute, while the callers give 1/s.
  const double rpm = 60.0 * speed;
  const auto nearest = tc < 15 ? Condensing::cold : Condensing::warm;
  const auto other = tc < 15 ? Condensing::warm : Condensing::cold;
  Efficiencies at_nearest, at_other;
  // The nearest curve is required: if it is missing, the call fails even where the other one
  // exists.
  const Status status = evaluate_curve(set, nearest, medium, te, tc, rpm, at_nearest);
  if (status != 0) return status;
  Real share = 1;
  // Strictly above 10 °C, so a warm curve that ends there is not asked below its range. Without a
  // second curve the share stays 1 and the nearest one counts alone.
  if (tc > 10 && tc < 20 && has_curve(set, other, medium)) {
    const Status other_status = evaluate_curve(set, other, medium, te, tc, rpm, at_other);
    if (other_status != 0) return other_status;
    // At 12 °C the cold curve is nearest and gets (20 - 12) / 10 = 0.8, the warm one 0.2. At 15 °C
    // both get 0.5, so the change of `nearest` makes no jump.
    share = (tc < 15 ? 20 - tc : tc - 10) / 10;
  }
  result.volumetric = bounded(share * at_nearest.volumetric + (1 - share) * at_other.volumetric);
  result.isentropic = bounded(share * at_nearest.isentropic + (1 - share) * at_other.isentropic);
  return fit_status::fitted;
}

/// The range in which the curves of VLN hold: beyond it they answer as at its edge.
struct Range {
  Int medium;
  Real highest_condensing, largest_lift;
};
constexpr Range series_1_ranges[] = {
    {medium::r12, 100, 100},  {medium::r22, 75, 85},  {medium::r114, 75, 100},
    {medium::r502, 140, 100}, {medium::r717, 80, 80}, {medium::r744, 25, 80},
};

}  // namespace

Status find_series_1_efficiencies(Real te, Real tc, Real speed, Int model_number, Int medium,
                                  Efficiencies& efficiencies) {
  efficiencies = {};
  if (medium == medium::r744d || medium == medium::r744l) medium = medium::r744;
  const auto range = std::ranges::find(series_1_ranges, medium, &Range::medium);
  if (range == std::end(series_1_ranges)) return fit_status::not_served;
  if (!(speed >= 0 && speed <= highest_speed)) return fit_status::bad_speed;
  // R12 and R114 stay with the older set for any model number, because `vln_2` has no curve for
  // them.
  const bool newer = model_number > 20 && medium != medium::r12 && medium != medium::r114;
  tc = std::min(tc, range->highest_condensing);
  // For R22 at 80 and -20 °C, `tc` becomes 75 and `te` becomes 75 - 85 = -10. A `te` above `tc`
  // ends equal to it, which `evaluate_curve` refuses as out of range.
  te = std::min(std::max(te, tc - range->largest_lift), tc);
  return evaluate_set(newer ? CurveSet::vln_2 : CurveSet::vln_1, medium, te, tc, speed, efficiencies);
}

Status find_series_2_efficiencies(Real te, Real tc, Real speed, Int model_number, std::string_view size_letter,
                                  Int medium, Efficiencies& efficiencies) {
  efficiencies = {};
  constexpr Int served[] = {medium::r12, medium::r22, medium::r114, medium::r502, medium::r717};
  const std::string size = base::upper_case(without_padding(size_letter));
  const bool small = size == "S";
  const bool large = size == "L" || size == "E";
  if (!std::ranges::count(served, medium) || (model_number < 180 && !small && !large)) return fit_status::not_served;
  if (!(speed >= 0 && speed <= highest_speed)) return fit_status::bad_speed;
  // From 180 on the model number decides alone and the size letter is ignored.
  const CurveSet set = model_number >= 180 ? CurveSet::krd_180 : small ? CurveSet::krd_s : CurveSet::krd_l;
  return evaluate_set(set, medium, te, tc, speed, efficiencies);
}

Status find_low_stage_efficiencies(Real te, Real tc, Real speed, std::string_view size_letter, Int medium,
                                   Efficiencies& efficiencies) {
  efficiencies = {};
  const std::string size = base::upper_case(without_padding(size_letter));
  // Size E, which the function above treats as L, is refused here.
  if (medium != medium::r22 || (size != "S" && size != "L" && !size.empty())) return fit_status::not_served;
  if (!(speed >= 0 && speed <= highest_speed)) return fit_status::bad_speed;
  const CurveSet set = size == "S"   ? CurveSet::krd_s_low_stage
                       : size == "L" ? CurveSet::krd_l_low_stage
                                     : CurveSet::krd_180;
  return evaluate_set(set, medium, te, tc, speed, efficiencies);
}

Status find_dwu_efficiencies(Real te, Real tc, Int medium, Efficiencies& efficiencies) {
  efficiencies = {};
  const Status status = evaluate_dwu_curve(medium, te, tc, efficiencies);
  if (status != 0) return status;
  efficiencies.volumetric = bounded(efficiencies.volumetric);
  efficiencies.isentropic = bounded(efficiencies.isentropic);
  return fit_status::fitted;
}

}  // namespace piston
