/*
 * Fills the shared cycle record with the properties of a refrigerant blend at each point of a
 * refrigeration cycle. compute_blend_cycle checks the medium and the temperature limits, then a
 * BlendCycle object does the work. The common part runs first because the later parts read its
 * pressures, glide temperatures and liquid enthalpy; the cycle mode decides which of them follow.
 * Each property call reports into its own status entry, and these are examined together at the
 * end, so one failure does not stop the others.
 */
#include "refrig/mixtures/blend_cycle.h"

#include <algorithm>
#include <iterator>

#include "records/cycle_statuses.h"
#include "records/medium_codes.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/blend_fits.h"
#include "refrig/mixtures/constants.h"

namespace refrig {
namespace {

using records::any_failed, records::cycle_state, records::CyclePoint, records::PointStatuses;

enum : Status { done = 0, out_of_range = 1, no_fits = 2, member_failed = 10 };
// Blends are recognised by comparing codes, so the range must stay contiguous, with the blends
// without glide at its upper end.
constexpr Int first_blend = records::medium::r404a, last_blend = records::medium::r744d;
constexpr Int first_without_glide = records::medium::r290d;

/// Saturated vapour and liquid take the same fits as the superheated and the subcooled states around them, so that the
/// enthalpy differences of a cycle add up.
class BlendCycle {
 public:
  // Keeps a reference to the cycle input, which must outlive the object; compute_blend_cycle uses
  // the object within a single expression.
  BlendCycle(Int medium, const CycleInput& cycle) : medium(medium), in(cycle) {}

  Status fill();

 private:
  void fill_common();
  void fill_suction();
  void fill_compression();
  void fill_condensing();
  Status fill_evaporating();

  Real pressure_at(bool bubble_side, Real celsius, Int& reason) {
    Real pressure = 0, enthalpy = 0;
    // The side of the glide is chosen through the shared slot, not through an argument. The
    // setting stays behind after the call, and fill() sets its final value.
    current_slot().bubble_side = bubble_side;
    find_blend_saturation(BlendGiven::temperature, medium, pressure, celsius, enthalpy, reason);
    return pressure;
  }
  /// Temperature on the other side of the glide.
  Real across_the_glide(bool to_bubble_side, Real pressure, Real celsius, Int& reason) {
    // Without glide the dew and bubble temperatures coincide, so the temperature comes back
    // unchanged and neither slot nor status is touched.
    if (medium >= first_without_glide) return celsius;
    Real enthalpy = 0;
    current_slot().bubble_side = to_bubble_side;
    find_blend_saturation(BlendGiven::pressure, medium, pressure, celsius, enthalpy, reason);
    return celsius;
  }

  const Int medium;
  const CycleInput& in;
  // Results go straight into the shared record, so values written before a failure remain there.
  records::CycleValues& value = cycle_state.value;
  // Entries 0 to 5 follow one pattern: pressure, volume, enthalpy, heat capacity, conductivity and
  // viscosity. Entries 6 and 7 take whatever extra calls a point needs, such as the suction
  // entropy and end temperature for discharge.
  PointStatuses suction = statuses_of(CyclePoint::suction);
  PointStatuses discharge = statuses_of(CyclePoint::discharge);
  PointStatuses liquid_line = statuses_of(CyclePoint::liquid_line);
  PointStatuses evaporation = statuses_of(CyclePoint::saturated_liquid);
  PointStatuses saturated_vapour = statuses_of(CyclePoint::saturated_vapour);
};

// Evaporation starts from the dew temperature and looks for the bubble temperature at the same
// pressure; condensation goes the opposite way.
void BlendCycle::fill_common() {
  value.evaporating_pressure = pressure_at(false, in.te, evaporation[0]);
  value.evaporating_dew = in.te;
  value.evaporating_bubble = across_the_glide(true, value.evaporating_pressure, in.te, evaporation[0]);
  value.evaporating_bubble_copy = value.evaporating_bubble;
  value.condensing_pressure = value.condensing_pressure_copy = pressure_at(true, in.tc, liquid_line[0]);
  value.condensing_bubble = in.tc;
  value.condensing_dew = across_the_glide(false, value.condensing_pressure, in.tc, liquid_line[0]);

  value.suction_pressure = pressure_at(false, in.suction_saturation(), suction[0]);
  value.suction_volume = blend_vapour_volume(medium, value.suction_pressure, in.suction, suction[1]);
  value.liquid_enthalpy = blend_liquid_enthalpy(medium, in.liquid, liquid_line[2]);
  // Vapour enthalpy at the evaporator outlet less that of the liquid supplied; it uses the suction
  // pressure, not the evaporating pressure.
  value.refrigerating_effect =
      blend_vapour_enthalpy(medium, value.suction_pressure, in.evaporator_outlet(), saturated_vapour[2]) -
      value.liquid_enthalpy;
}

void BlendCycle::fill_suction() {
  const Real pressure = value.suction_pressure, saturation = in.suction_saturation();
  value.suction_enthalpy = blend_vapour_enthalpy(medium, pressure, in.suction, suction[2]);
  value.suction_heat_capacity = blend_vapour_heat_capacity(medium, saturation, in.suction, suction[3]);
  value.suction_conductivity = blend_vapour_conductivity(medium, saturation, in.suction, suction[4]);
  value.suction_viscosity = blend_vapour_viscosity(medium, pressure, in.suction, suction[5]);
}

// Follows an ideal compression: the suction entropy is held constant up to the discharge pressure,
// and the temperature found there fixes the remaining discharge values.
void BlendCycle::fill_compression() {
  const Real saturation = in.discharge_saturation();
  value.suction_entropy = blend_vapour_entropy(medium, value.suction_pressure, in.suction, discharge[6]);
  const Real pressure = pressure_at(true, saturation, discharge[0]);
  const Real end = blend_temperature_from_entropy(medium, pressure, value.suction_entropy, discharge[7]);
  // Keeps the end point from falling below the discharge saturation temperature: with saturation
  // at 45 °C, a computed 43 °C becomes 45 °C.
  const Real celsius = std::max(end, saturation);
  value.discharge_pressure = pressure;
  value.isentropic_temperature = celsius;
  value.isentropic_volume = blend_vapour_volume(medium, pressure, celsius, discharge[1]);
  value.isentropic_enthalpy = blend_vapour_enthalpy(medium, pressure, celsius, discharge[2]);
  value.discharge_heat_capacity = blend_vapour_heat_capacity(medium, saturation, celsius, discharge[3]);
  value.discharge_conductivity = blend_vapour_conductivity(medium, saturation, celsius, discharge[4]);
  value.discharge_viscosity = blend_vapour_viscosity(medium, pressure, celsius, discharge[5]);
}

void BlendCycle::fill_condensing() {
  value.condensing_liquid_enthalpy = blend_liquid_enthalpy(medium, in.tc, liquid_line[6]);
  value.condensing_vapour_enthalpy =
      blend_vapour_enthalpy(medium, value.condensing_pressure, value.condensing_dew, liquid_line[7]);
  value.liquid_volume = blend_liquid_volume(medium, in.liquid, liquid_line[1]);
  value.liquid_heat_capacity = blend_liquid_heat_capacity(medium, in.liquid, liquid_line[3]);
  value.liquid_conductivity = blend_liquid_conductivity(medium, in.liquid, liquid_line[4]);
  value.liquid_viscosity = blend_liquid_viscosity(medium, in.liquid, liquid_line[5]);
}

// Takes liquid values at the bubble temperature and vapour values at the dew temperature, both at
// the evaporating pressure, so the latent heat spans the whole glide.
Status BlendCycle::fill_evaporating() {
  const Real bubble = value.evaporating_bubble;
  value.evaporating_liquid_volume = blend_liquid_volume(medium, bubble, evaporation[1]);
  value.evaporating_liquid_enthalpy = blend_liquid_enthalpy(medium, bubble, evaporation[2]);
  value.evaporating_liquid_heat_capacity = blend_liquid_heat_capacity(medium, bubble, evaporation[3]);
  value.evaporating_liquid_conductivity = blend_liquid_conductivity(medium, bubble, evaporation[4]);
  value.evaporating_liquid_viscosity = blend_liquid_viscosity(medium, bubble, evaporation[5]);
  const Real above = pressure_at(false, in.te + 0.5f, saturated_vapour[0]);
  const Real below = pressure_at(false, in.te - 0.5f, saturated_vapour[6]);
  // The two pressures lie 1 K apart, so the inverse of their difference is kelvin per unit of
  // pressure: a difference of 0.1 gives 10. Equal pressures would mean division by zero, and the
  // return leaves the vapour values and latent heat below unset.
  if (above == below) return out_of_range;
  value.saturation_slope = 1 / (above - below);
  const Real pressure = value.evaporating_pressure;
  value.evaporating_vapour_volume = blend_vapour_volume(medium, pressure, in.te, saturated_vapour[1]);
  value.evaporating_vapour_enthalpy = blend_vapour_enthalpy(medium, pressure, in.te, saturated_vapour[7]);
  value.latent_heat = value.evaporating_vapour_enthalpy - value.evaporating_liquid_enthalpy;
  return done;
}

Status BlendCycle::fill() {
  fill_common();
  Status status = done;
  if (in.wants(CycleMode::suction)) fill_suction();
  if (in.wants(CycleMode::compression)) fill_compression();
  if (in.wants(CycleMode::condensing)) fill_condensing();
  if (in.wants(CycleMode::evaporating)) status = fill_evaporating();
  // Needs liquid enthalpy from the common part and latent heat from the evaporating part.
  // Enthalpies of 250 and 200 with a latent heat of 200 give 0.25; a vanishing or negative latent
  // heat gives 0.
  if (in.mode == CycleMode::everything && !status)
    value.flash_fraction =
        value.latent_heat < 1e-5f ? 0 : (value.liquid_enthalpy - value.evaporating_liquid_enthalpy) / value.latent_heat;
  // The side that the last part of the cycle worked on.
  current_slot().bubble_side = in.mode == CycleMode::condensing;
  // A missing slope takes precedence over failed property calls.
  if (status) return status;
  return std::any_of(std::begin(cycle_state.member_status), std::end(cycle_state.member_status), any_failed)
             ? member_failed
             : done;
}

}  // namespace

Status compute_blend_cycle(Int medium, const CycleInput& cycle, Real& limit) {
  limit = 0;
  if (medium < first_blend || medium > last_blend) return no_fits;
  constexpr Real lowest = -100;
  // The comma expression stores the overstepped limit and returns the status: a coldest
  // temperature of -110 yields limit -100 and status 1. Status 1 with limit still 0 usually points
  // to the missing slope instead. The negated comparison refuses NaN as well.
  if (!(cycle.coldest() >= lowest)) return limit = lowest, out_of_range;
  const Real highest = critical_temperature(medium);
  if (!(cycle.warmest() <= highest)) return limit = highest, out_of_range;
  return BlendCycle(medium, cycle).fill();
}

}  // namespace refrig
