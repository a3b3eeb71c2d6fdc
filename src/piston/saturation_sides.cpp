/*
 * Looks up saturation pressure or temperature after setting the side in the shared current fluid
 * slot, where it stays set afterwards.
 */
#include "piston/saturation_sides.h"

#include "refrig/fluid_slots.h"
#include "refrig/saturation.h"

namespace piston {

std::optional<Real> pressure_at(Side side, Int medium, Real celsius) {
  refrig::current_slot().bubble_side = side == Side::bubble;
  Status status = 0, member_status = 0;
  const Real pressure = refrig::saturation_pressure(medium, celsius, status, member_status);
  // The number is passed on only with status 0, so a caller must test the optional before using
  // it.
  return status == 0 ? std::optional(pressure) : std::nullopt;
}

std::optional<Real> temperature_at(Side side, Int medium, Real pressure) {
  refrig::current_slot().bubble_side = side == Side::bubble;
  Status status = 0, member_status = 0;
  const Real celsius = refrig::saturation_temperature(medium, pressure, status, member_status);
  return status == 0 ? std::optional(celsius) : std::nullopt;
}

}  // namespace piston
