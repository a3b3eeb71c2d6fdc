/*
 * Finds the states at which a family reads its efficiency curves, turns the efficiencies found
 * there into those on the plant's refrigerant, and derives the answers at part and minimum load.
 * The states that find_curve_states fills are the input of isentropic_efficiency and
 * correct_for_reference; the corrected efficiencies are what store_slide_valve_loads takes as full
 * load. The steps share records::cycle_state, which must already hold the plant's cycle when they
 * are called. The detour over a reference refrigerant overwrites that record for a while and puts
 * it back before returning. Oil defaults and oil flow are separate steps on the same rating.
 */
#include "screw/common/family_steps.h"

#include <algorithm>
#include <cmath>

#include "models/reference_level.h"
#include "records/cycle_state.h"
#include "records/medium_codes.h"
#include "records/slot_scope.h"
#include "records/unit_results.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/plant_pressures.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/common/standard_corrections.h"

namespace screw {
namespace {

using records::medium::r717;
constexpr Int first_mixture = 30;  // medium codes from here on answer for the fluid of a slot

/// Keeps the states of the plant's refrigerant while those of another one are computed.
class KeptCycleState {
 public:
  KeptCycleState() = default;
  // Runs on each way out of the scope, so an early return with an error status also leaves the
  // plant's states in the record.
  ~KeptCycleState() { records::cycle_state = kept_; }
  // A copy would write the same old states back a second time, at the end of its own life.
  KeptCycleState(const KeptCycleState&) = delete;
  KeptCycleState& operator=(const KeptCycleState&) = delete;

 private:
  // Copied at construction, so the object has to be declared before the call that overwrites the
  // record.
  const records::CycleState kept_ = records::cycle_state;
};

// Reads whatever the global record holds at this moment: the plant's states from
// find_curve_states, the reference's from find_reference_states.
void take_states(CurveStates& at) {
  const auto& state = records::cycle_state.value;
  at.suction_pressure = state.suction_pressure;
  at.discharge_pressure = state.discharge_pressure;
  at.suction_volume = state.suction_volume;
  at.isentropic_rise = double(state.isentropic_enthalpy) - state.suction_enthalpy;
}

// Converts the plant's pressures to saturation temperatures of the reference refrigerant and
// computes its cycle between them. On a failure `at` may be partly filled, so the status has to be
// checked before it is used.
Status find_reference_states(FamilyRating& rating, CurveStates& at) {
  // Both ends are allowed. A factor of 0 is refused here, which matters because
  // correct_for_reference divides by the corrected power.
  const auto usable = [](Real factor) { return factor >= 0.1f && factor <= 10; };
  if (!usable(rating.volumetric_correction) || !usable(rating.power_correction) || rating.reference_refrigerant < 1) {
    return rated::no_reference;
  }
  Int codes[3];
  Real low[3], high[3], suction_pressure = 0, discharge_pressure = 0, ratio = 0;
  const bool transfer = records::unit_results.switches.cycle_transfer;
  const auto& state = records::cycle_state.value;
  Status status = 0;
  {
    // The block ends the slot scope as soon as the pressures are found; the cycle below is
    // computed outside it.
    const records::SlotScope slot(records::medium_slots.current_slot, false);
    // A transfer computation takes the pressures themselves.
    refrig::find_compressor_pressures(
        2, rating.medium, rating.reference_refrigerant, transfer ? state.suction_pressure : rating.te,
        transfer ? state.discharge_pressure : rating.tc, rating.suction_line_loss, rating.discharge_line_loss, codes,
        low, high, suction_pressure, discharge_pressure, ratio, status);
  }
  // Tested before the status, so a mixture as reference reports no_reference even when the
  // pressure search failed too.
  if (codes[0] >= first_mixture) return rated::no_reference;
  if (status != 0) return rated::property_failure;
  // Written as a negation so that a pressure that is not a number is refused as well.
  if (!(discharge_pressure > suction_pressure)) return rated::no_compression;

  at.medium = codes[0];
  at.te = low[0];
  at.tc = high[0];
  at.warmest_tc = high[2];
  // In a transfer the given suction temperature counts, but at least 1 K above evaporation.
  // Otherwise the plant's superheat is carried over: suction at 5 °C with saturation at -10 °C is
  // 15 K, so a reference evaporating at -12 °C gets 3 °C.
  at.suction_temperature = transfer ? std::max(low[0] + 1, rating.suction_temperature)
                                    : low[0] + rating.suction_temperature - rating.suction_saturation();
  // Has to stand before the computation, which writes the reference's states into the global
  // record. take_states copies them from there before the destructor restores the plant's.
  const KeptCycleState plant_states;
  Real limit = 0;
  refrig::compute_cycle_properties(at.medium,
                                   {.mode = refrig::CycleMode::everything,
                                    .te = at.te,
                                    .tc = at.tc,
                                    .liquid = at.tc - rating.liquid_subcooling,
                                    .suction = at.suction_temperature},
                                   limit, status);
  if (status == refrig::cycle_status::out_of_range) return rated::outside_validity;
  if (status == refrig::cycle_status::no_model) return rated::unknown_refrigerant;
  if (status != 0) return rated::property_failure;
  take_states(at);
  return at.discharge_pressure > at.suction_pressure ? rated::good : rated::no_compression;
}

}  // namespace

Status find_curve_states(FamilyRating& rating, CurveStates& at) {
  if (rating.reference_level != models::reference_level::own_curves) return find_reference_states(rating, at);
  at.medium = rating.medium;
  at.te = rating.suction_saturation();
  at.tc = rating.discharge_saturation();
  if (records::unit_results.switches.cycle_transfer && at.medium >= first_mixture) {
    // These are pressures. A gas above its critical point has no such temperature.
    at.te = refrig::temperature_at(refrig::Side::dew, at.medium, at.te).value_or(0);
    // Without a saturation temperature the value becomes 0 °C; the pressures that take_states
    // copies are not affected.
    at.tc = refrig::temperature_at(refrig::Side::bubble, at.medium, at.tc).value_or(0);
  }
  // No second refrigerant takes part here, so the warmest condensing temperature is the plant's
  // own.
  at.warmest_tc = at.tc;
  at.suction_temperature = rating.suction_temperature;
  take_states(at);
  return at.discharge_pressure > at.suction_pressure ? rated::good : rated::no_compression;
}

double isentropic_efficiency(double swept_volume, double volumetric_efficiency, double torque, const CurveStates& at) {
  constexpr double torque_of_one_kilowatt = 9549.3 / 60;  // N m at 1/s
  // dm³ to m³, divided by m³/kg and multiplied by kJ/kg, gives kJ per revolution. With 1 dm³, 0.9,
  // 0.1 m³/kg and 200 kJ/kg that is 1.8 kJ, or 1.8 · 159.155 = 286.5 N m; a measured torque of 400
  // N m then means an efficiency of 0.716.
  const double isentropic_work = 1e-3 * swept_volume * volumetric_efficiency / at.suction_volume * at.isentropic_rise;
  return isentropic_work * torque_of_one_kilowatt / torque;
}

void correct_for_reference(const FamilyRating& rating, const CurveStates& at, Efficiencies& found) {
  if (rating.reference_level == models::reference_level::own_curves) return;
  // Power for each m³ swept: the machine takes what it would take on the reference refrigerant.
  double power = found.volumetric / at.suction_volume * at.isentropic_rise / found.isentropic;
  // Comes before the factors below because it takes a fixed 0.01 off the volumetric efficiency:
  // 0.90 with a factor of 0.95 gives 0.89 · 0.95 = 0.8455, the other order 0.845.
  if (rating.reference_level == models::reference_level::internal) {
    correct_for_mixture(rating.medium, at.pressure_ratio(), at.warmest_tc, found.volumetric, power);
  }
  found.volumetric *= rating.volumetric_correction;
  power *= rating.power_correction;
  // From here on the plant's states count, no longer those in `at`. Example with both factors 1:
  // 0.9 / 0.1 · 200 / 0.75 = 2400 kJ/m³ on the reference; the plant's 0.09 m³/kg and 176 kJ/kg
  // need 1760 kJ/m³ ideally, so the efficiency becomes 0.733.
  const auto& state = records::cycle_state.value;
  const double rise = double(state.isentropic_enthalpy) - state.suction_enthalpy;
  found.isentropic = found.volumetric / state.suction_volume * rise / power;
}

Int oil_class(Int medium) {
  if (medium == r717) return 1;
  // For hydrocarbons the answer depends on the mixture in the current medium slot, so the right
  // slot must be selected before the call.
  return records::medium::is_lpg(medium) ? mixture_class() : 2;
}

void set_oil_defaults(FamilyRating& rating, bool like_ammonia) {
  const OilCooling cooling = rating.oil_cooling;
  // A given temperature is replaced too when the oil number is 0.
  if (rating.oil_inlet_temperature < 0.001f || rating.oil_number == 0) {
    const bool warm = !like_ammonia && cooling == OilCooling::injection;
    // At tc = 35 °C: 50 °C with water cooling, 65 °C with injection on a refrigerant unlike
    // ammonia, and max(45, 50) = 50 °C otherwise.
    rating.oil_inlet_temperature =
        cooling == OilCooling::water ? 50.0f : std::max(rating.tc + (warm ? 30.0f : 10.0f), 50.0f);
  }
  // Goes by the oil class and not by `like_ammonia`, so a family that passes true still gets the
  // values of diluted oil for a class 2 refrigerant.
  const bool diluted = oil_class(rating.medium) == 2 && cooling == OilCooling::injection;
  if (rating.oil_heat_capacity == 0) rating.oil_heat_capacity = diluted ? 2.32f : 1.97f;
  if (rating.oil_density == 0) rating.oil_density = diluted ? 805.0f : 900.0f;
}

Real pressure_difference() {
  return records::cycle_state.value.discharge_pressure - records::cycle_state.value.suction_pressure;
}

Real pressed_oil_flow(double factor) {
  // The flow grows with the root of the difference in bar; 60000 turns l/min into m³/s. A factor
  // of 60 at 4 bar gives 120 l/min, or 0.002 m³/s. The discharge pressure must not be below the
  // suction pressure.
  return Real(std::sqrt(1e-5 * pressure_difference()) * factor / 60000);
}

void store_slide_valve_loads(FamilyRating& rating, double swept_volume_flow, const Efficiencies& full_load,
                             Real minimum_load, PartLoadPower part_load_power) {
  const auto& state = records::cycle_state.value;
  const double rise = double(state.isentropic_enthalpy) - state.suction_enthalpy;
  const Real ratio = state.discharge_pressure / state.suction_pressure;
  const double full_flow = swept_volume_flow * full_load.volumetric / state.suction_volume;
  const double full_power = full_flow * rise / full_load.isentropic;
  // Ratio and discharge saturation are the same for both loads asked below; the result is a
  // fraction, not per cent.
  const auto power_share = [&](Real load) {
    Status status = 0;
    return 0.01 * part_load_power(load, ratio, rating.discharge_saturation(), status);
  };

  // Must come before the share is taken, since the results below use the raised load.
  // `minimum_load` may not exceed 100, or the bounds of the clamp would cross.
  rating.load = std::clamp(rating.load, minimum_load, 100.0f);
  const double load = 0.01 * rating.load, share = power_share(rating.load);
  rating.volumetric_efficiency = Real(full_load.volumetric * load);
  // Power falls less than the flow. At 50 % load with 60 % of the power, 0.75 at full load becomes
  // 0.75 · 0.5 / 0.6 = 0.625.
  rating.isentropic_efficiency = Real(full_load.isentropic * load / share);
  rating.swept_volume_flow = Real(swept_volume_flow * load);
  rating.mass_flow = Real(full_flow * load);
  // A negative refrigerating effect gives a capacity of 0.
  rating.cooling_capacity = Real(full_flow * load * std::max(state.refrigerating_effect, 0.0f));
  rating.shaft_power = Real(full_power * share);
  rating.minimum_load.load = minimum_load;
  // Taken from the full-load figures, so the load stored in the rating has no influence on it.
  rating.minimum_load.mass_flow = Real(full_flow * 0.01 * minimum_load);
  rating.minimum_load.shaft_power = Real(full_power * power_share(minimum_load));
}

}  // namespace screw
