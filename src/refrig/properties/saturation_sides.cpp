/*
 * Asks for saturation values on a named side of the glide by switching the current slot's flag for
 * the length of one call. Both functions share one helper, which turns a failed status into an
 * empty result.
 */
#include "refrig/properties/saturation_sides.h"

#include "refrig/common/fluid_slots.h"
#include "refrig/properties/saturation.h"

namespace refrig {

namespace {

/// Asks a property routine for the current slot's fluid on one side.
std::optional<Real> ask(Real (*property)(Int, Real, Status&, Status&), Side side, Int medium, Real value) {
  Logical& bubble_side = current_slot().bubble_side;
  const Logical before = bubble_side;
  bubble_side = side == Side::bubble;
  Status status = 0, member_status = 0;
  const Real result = property(medium, value, status, member_status);
  // Put back before the status is looked at, so a failure keeps the caller's side too.
  bubble_side = before;
  return status == 0 ? std::optional(result) : std::nullopt;
}

}  // namespace

std::optional<Real> pressure_at(Side side, Int medium, Real celsius) {
  return ask(saturation_pressure, side, medium, celsius);
}

std::optional<Real> temperature_at(Side side, Int medium, Real pressure) {
  return ask(saturation_temperature, side, medium, pressure);
}

}  // namespace refrig
