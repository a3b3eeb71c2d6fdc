/*
 * Rates a compressor by its likeness to one machine with measured curves. The volumetric
 * efficiency is read from a grid and scaled; the isentropic one is worked out from the shaft
 * torque, the swept volume and that volumetric efficiency, which therefore has to be found first.
 * The correction for the reference and the injection factors follow, and the loads are stored
 * last. Only R22 and R717 get through, since there are curves for no others.
 */
#include "screw/families/kra_large_family.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "refrig/properties/saturation_sides.h"
#include "refrig/properties/vapour.h"
#include "screw/common/family_steps.h"
#include "screw/common/model_volumes.h"
#include "screw/common/polynomial.h"
#include "screw/curves/base_torque.h"
#include "screw/curves/injection_factors.h"
#include "screw/families/kra_family.h"
#include "screw_curves.h"

namespace screw {
namespace {

using records::medium::r22, records::medium::r717;
constexpr Real lowest_load = 15;  // %

/// Against the 347H, which has the curves.
struct Model {
  std::string_view name;
  double volumetric, torque;
  // Multiplies the rpm before the speed factors are looked up. A 447 at 2349 rpm has the tip speed
  // of a 347 at 2950, so it counts as running at the reference speed.
  double speed;  // of the same tips
  double oil_flow;
};
constexpr double large_rotor = 270.0 / 215;  // diameters
// The volumetric quotients nearly cancel: the 347M comes to 1.0002 and the 447H to 1.008.
constexpr Model models[] = {{"347H", 1, 1, 1, 1},
                            {"347M", 0.65 / 0.505 / (9.96 / 7.74), 1.2788463, 1, 1},
                            {"447H", 1 / 0.505 / (15.12 / 7.74) / 1.0058131, 1.923077 / 1.0051782, large_rotor, 2},
                            {"447M", 1.3 / 0.505 / (19.62 / 7.74) / 1.0058131, 2.4903846 / 1.0051782, large_rotor, 2}};

/// The curves hold for a gas half a kelvin below the evaporating temperature. Another state fills the rotors
/// differently.
double suction_correction(const CurveStates& at) {
  const auto pressure = refrig::pressure_at(refrig::Side::dew, at.medium, at.te - 0.5f);
  Status status = 0, member_status = 0;
  if (!pressure) return 1;
  const Real volume = refrig::vapour_volume(at.medium, *pressure, at.suction_temperature, status, member_status);
  // A denser gas than that of the curves gives a factor above 1, a thinner one a factor below 1.
  // If the properties can't be found, 1 leaves the curve value as it is and the rating goes on.
  return status == 0 && volume > 0 ? at.suction_volume / volume : 1;
}

/// The curves were measured at this speed, where the fits of the speed factors are a little off.
bool is_reference_speed(double rpm) {
  // The tolerance is needed because rpm comes from a speed in 1/s times 60, which seldom hits 2950
  // exactly.
  return std::fabs(rpm - 2950) < 0.01;
}

double volumetric_efficiency(const Model& model, const CurveStates& at, double rpm) {
  constexpr double speed_terms[] = {0.20356756, 0.00071519794, -2.3138801e-07, 2.9201728e-11, 0, -2.2410533e-19};
  const double ratio = at.pressure_ratio();
  const double value = at.medium == r22 ? line_grid(curves::large_kra_r22_volumetric, -30, 10, at.tc + 0.5, ratio)
                                        : line_grid(curves::large_kra_r717_volumetric, -30, 10, at.tc + 0.2, ratio);
  // At 2950 rpm the polynomial would give about 0.9994, hence the plain 1 there.
  const double speed_factor = is_reference_speed(rpm * model.speed) ? 1 : polynomial(speed_terms, rpm * model.speed);
  return std::clamp(value * model.volumetric * speed_factor * suction_correction(at), 0.1, 1.0);
}

/// Oil flow of a 347 in l/min between two pressures in bar.
double oil_flow(Int medium, double difference) {
  // A difference of 2 bar counts as 5, which is 62 l/min for oil class 1; 0.5 bar is lifted to 4,
  // which is 55. Above 4 bar the difference is taken as it is.
  if (difference <= 4) difference = std::max(difference + 3, 4.0);  // an oil pump helps
  return oil_class(medium) == 1 ? 7 * difference + 27 : 6 * difference + 15;
}

}  // namespace

Status rate_large_kra(FamilyRating& rating) {
  const std::string name = records::size_and_length(rating);
  const auto model = std::ranges::find(models, name, &Model::name);
  if (rating.family_code != "KRA" || model == std::end(models)) return rated::unknown_compressor;
  if (!(rating.speed > slowest_speed)) return rated::wrong_speed;
  if (oil_class(rating.medium) == 2) {
    // These go in before set_oil_defaults, so that it finds the two fields no longer 0.
    if (rating.oil_heat_capacity == 0) rating.oil_heat_capacity = 2.1f;
    if (rating.oil_density == 0) rating.oil_density = 810;
  }
  set_oil_defaults(rating);

  CurveStates at;
  const Status status = find_curve_states(rating, at);
  if (status != rated::good) return status;
  // The test is on the medium that the curve states were found for, so it has to wait for
  // find_curve_states.
  if (at.medium != r22 && at.medium != r717) return rated::wrong_refrigerant;
  const double rpm = rating.speed * 60.0, volume = swept_volume(name);
  Efficiencies full_load;
  full_load.volumetric = volumetric_efficiency(*model, at, rpm);
  const double torque = model->torque * base_torque(at.medium, at.tc, at.pressure_ratio()) *
                        (is_reference_speed(rpm * model->speed) ? 1 : base_torque_speed_factor(rpm * model->speed));
  full_load.isentropic = isentropic_efficiency(volume, full_load.volumetric, torque, at);
  correct_for_reference(rating, at, full_load);

  if (wants_oil_flow(rating)) {
    // Pa become bar on the way in and l/min become m³/s on the way out: 62 l/min are 0.00103 m³/s,
    // and a 447 gets twice that.
    rating.oil_flow = Real(model->oil_flow * oil_flow(rating.medium, 1e-5 * pressure_difference()) / 60000);
  }
  if (rating.oil_cooling == OilCooling::injection) {
    Status outside = 0;
    const InjectionFactors left = at.medium == r22 ? find_injection_factors_r22(at.te, at.tc, outside)
                                                   : find_injection_factors_r717(at.te, at.tc, outside);
    full_load.volumetric *= left.volumetric;
    full_load.isentropic *= left.isentropic;
  }
  // The limits come after the injection factors, so that they hold for the value that is stored.
  full_load.isentropic = std::clamp(full_load.isentropic, 0.1, 1.0);
  store_slide_valve_loads(rating, 1e-3 * volume * rating.speed, full_load, lowest_load, kra_part_load_power);
  return rated::good;
}

}  // namespace screw
