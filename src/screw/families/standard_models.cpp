/*
 * Rates one model at one rotor speed by one of three ways: efficiency curves, efficiency grids, or
 * the torque curves of a larger machine scaled down. All three find the curve states, read the
 * full-load values, correct them, set the oil flow if it is wanted and store the loads last. They
 * return at the first failure, before loads are stored. The caller turns the shaft speed into the
 * rotor speed and may call again and again at new speeds, so nothing found is kept here between
 * calls.
 */
#include "screw/families/standard_models.h"

#include <algorithm>
#include <cmath>

#include "models/type_codes.h"
#include "records/component_definitions.h"
#include "records/cycle_state.h"
#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "refrig/properties/vapour.h"
#include "screw/common/family_steps.h"
#include "screw/common/model_volumes.h"
#include "screw/common/polynomial.h"
#include "screw/common/standard_corrections.h"
#include "screw/curves/brenna_curves.h"
#include "screw/curves/curves_type_15.h"
#include "screw/curves/curves_type_34_to_43.h"
#include "screw/curves/curves_type_7_to_17.h"
#include "screw/curves/grid_efficiencies.h"
#include "screw/families/brenna_family.h"

namespace screw {
namespace {

namespace type = models::type;
namespace drive = records::drive;
using records::medium::r717;

/// What the models with efficiency curves differ in.
struct CurveModel {
  Int type_code;
  std::string_view model_number;  // empty: all of the type
  Real minimum_load[3];           // %, of the variants; 0 = not built
  // A type with 0 here has to leave curve_model_oil_flow before the factor is read.
  Real oil_factor[2];             // l/min at 1 bar, for the oil classes 1 and 2; 0: a formula of its own
};
// The first row that fits wins, so the 110 must stand before the row of type 7 with an empty model
// number, which would take it too.
constexpr CurveModel curve_models[] = {
    {7, "110", {20, 20, 0}, {11, 10}}, {7, "", {15, 30, 0}, {32, 29}},  {11, "", {15, 30, 0}, {32, 29}},
    {12, "", {20, 20, 0}, {11, 10}},   {15, "", {15, 15, 0}, {}},       {17, "", {15, 30, 0}, {32, 29}},
    {20, "", {15, 15, 15}, {}},        {34, "", {15, 0, 0}, {16, 16}},  {35, "", {15, 30, 0}, {32, 29}},
    {42, "", {15, 0, 0}, {16, 16}},    {43, "", {15, 30, 0}, {32, 29}},
};

// Full-load efficiencies before the corrections for volume ratio and reference. The types differ
// in what their curves ask for, so each case passes on only what its curves need.
Status find_curve_efficiencies(const FamilyRating& rating, Int variant, Real rotor_speed, double volume,
                               const CurveStates& at, Efficiencies& found) {
  const bool injection = rating.oil_cooling == OilCooling::injection;
  switch (rating.type_code) {
    case type::nrv_202:  // its curves go by the speed of a female rotor that is driven
      return find_type_15_efficiencies(variant, rating.drive_letter == drive::male ? 1.5f * rotor_speed : rotor_speed,
                                       volume, injection, at, found);
    case type::nrv_330:  // larger, but of the same make as the long 202
      // The variant and volume of the 330 itself are left out on purpose: the curves see a 202L.
      // Its own volume comes in only when rate_curve_model stores the loads.
      return find_type_15_efficiencies(2, rotor_speed, swept_volume("202L"), injection, at, found);
    case type::nrv_128:
    case type::nrv_163:
    case type::nr4_128:
    case type::nr4_163:
      return find_type_34_to_43_efficiencies(rating.type_code, rotor_speed, injection, at, found);
    default:
      return find_type_7_to_17_efficiencies(rating.type_code, rating.model_number, variant, rotor_speed, injection, at,
                                            found);
  }
}

/// A compressor whose volume ratio is set to a value of the user's own.
Status correct_for_volume_ratio(FamilyRating& rating, Int variant, const CurveStates& at, Efficiencies& found) {
  // A fixed port keeps the efficiencies as they were read.
  if (rating.port_number != free_volume_ratio) return rated::good;
  const auto& state = records::cycle_state.value;
  Real exponent = 0;
  Status status = 0;
  // The exponent is taken midway between suction and discharge: −10 and 40 °C give 15 °C. The
  // pressures come from the shared cycle state, which must therefore hold the cycle of this very
  // rating.
  refrig::find_isentropic_exponent(rating.medium, (state.suction_pressure + state.discharge_pressure) / 2,
                                   (at.te + at.tc) / 2, exponent, status);
  if (status != 0) return rated::unknown_refrigerant;
  const Real factor = find_volume_ratio_factor(rating.type_code, variant, rating.volume_ratio,
                                               Real(at.pressure_ratio()), exponent, status);
  // Only the isentropic efficiency depends on the volume ratio here; the volumetric one is left
  // alone.
  found.isentropic = std::max(factor * found.isentropic, 0.1);
  return rated::good;
}

Real curve_model_oil_flow(const FamilyRating& rating, const CurveModel& model, Int variant, Real rotor_speed) {
  constexpr Real least = 0.00025f;  // m³/s, of the newer models
  Status status = 0;
  if (rating.type_code == type::nrv_202) {
    // Undoes the step-up of a female drive: a shaft at 50 1/s arrives as a rotor at 75 and goes
    // into the formula as 50 again.
    const Real speed = rating.drive_letter == drive::female ? rotor_speed / 1.5f : rotor_speed;
    return find_nrv_202_oil_flow(pressure_difference(), speed, rating.medium, status);
  }
  if (rating.type_code == type::nrv_330) {
    return find_nrv_330_oil_flow(variant, pressure_difference(), rotor_speed, rating.medium, status);
  }
  // The oil class is the index plus one, so it must be 1 or 2; class 2 in a row {32, 29} takes 29.
  const Real flow = pressed_oil_flow(model.oil_factor[oil_class(rating.medium) - 1]);
  // The newer models are told by the order of the type codes, so a new code gets the floor or not
  // by its number alone. 0.00025 m³/s are 15 l/min.
  return rating.type_code >= type::nr3_163 ? std::max(flow, least) : flow;
}

}  // namespace

Status rate_curve_model(FamilyRating& rating, Int variant, Real rotor_speed) {
  const auto model = std::ranges::find_if(curve_models, [&](const CurveModel& row) {
    return row.type_code == rating.type_code && (row.model_number.empty() || row.model_number == rating.model_number);
  });
  const double volume = swept_volume(records::size_and_length(rating));
  // The order of the tests matters: the row must exist and the variant lie in 1 to 3 before
  // minimum_load is indexed. A length that is not built is refused by its 0.
  if (model == std::end(curve_models) || variant < 1 || variant > 3 || model->minimum_load[variant - 1] == 0 ||
      volume == 0) {
    return rated::unknown_compressor;
  }
  // Written as a negation so that a speed that is not a number is refused as well.
  if (!(rotor_speed > slowest_speed)) return rated::wrong_speed;

  CurveStates at;
  Status status = find_curve_states(rating, at);
  if (status != rated::good) return status;
  Efficiencies full_load;
  status = find_curve_efficiencies(rating, variant, rotor_speed, volume, at, full_load);
  if (status != rated::good) return status;
  status = correct_for_volume_ratio(rating, variant, at, full_load);
  if (status != rated::good) return status;
  correct_for_reference(rating, at, full_load);

  if (wants_oil_flow(rating)) rating.oil_flow = curve_model_oil_flow(rating, *model, variant, rotor_speed);
  // The volume flow goes by the male rotor and not by rating.speed, which is a third lower with a
  // female drive.
  store_slide_valve_loads(rating, 1e-3 * volume * rotor_speed, full_load, model->minimum_load[variant - 1],
                          [](Real load, Real ratio, Real, Status& part_load_status) {
                            return curve_model_part_load_power(load, ratio, part_load_status);
                          });
  return rated::good;
}

Status rate_grid_model(FamilyRating& rating, Int variant, Real rotor_speed) {
  // The caller gives variant 1 to the letters H and S, and both are rated with the swept volume of
  // the 128H.
  if (variant != 1) return rated::unknown_compressor;
  if (!(rotor_speed > slowest_speed)) return rated::wrong_speed;
  CurveStates at;
  Status status = find_curve_states(rating, at);
  if (status != rated::good) return status;
  Efficiencies full_load;
  // The first function takes the speed in 1/s, the second in rpm: 50 against 3000.
  status = rating.type_code == type::nr3_128
               ? find_corrected_grid_efficiencies(rating.port_number, rotor_speed, at, full_load)
               : find_interpolated_grid_efficiencies(rating.port_number, rotor_speed * 60, at, full_load);
  if (status != rated::good) return status;
  correct_for_reference(rating, at, full_load);

  if (wants_oil_flow(rating)) {
    rating.oil_flow = std::max(pressed_oil_flow(16), rating.type_code == type::nr3_128 ? 0.00025f : 0.0f);
  }
  if (rating.type_code == type::nr2_128) {  // tighter rotors than those that the grids were taken on
    const double gain = !records::medium::uses_slot(rating.medium) && rating.medium != r717 ? 1.04 : 1.03;
    full_load.volumetric *= gain;
    // The isentropic efficiency gains more than the volumetric one: a gain of 1.03 becomes 1.051,
    // and 1.04 becomes 1.061.
    full_load.isentropic *= gain / 0.98;
  }
  if (rating.oil_cooling == OilCooling::injection) {
    const bool first_port = rating.port_number == 1;
    // Every port but the first shares the larger loss.
    full_load.volumetric *= first_port ? 0.98 : 0.97;
    full_load.isentropic *= first_port ? 0.96078 : 0.93269;
  }
  store_slide_valve_loads(rating, 1e-3 * swept_volume("128H") * rotor_speed, full_load,
                          rating.type_code == type::nr1_128 ? 10 : 15,
                          [](Real load, Real ratio, Real, Status& part_load_status) {
                            return grid_model_part_load_power(load, ratio, part_load_status);
                          });
  return rated::good;
}

Status rate_variable_speed_model(FamilyRating& rating, Int, Real rotor_speed) {
  // The machine has the curves of a larger one.
  constexpr std::string_view reference_family = "NRV ", reference_model = "81 ";
  constexpr double speed_terms[] = {0.51464212, 0.017843414, -0.0002590183, 1.6831671e-06, -4.1109658e-09};
  // The length letter has no part in the volume. For these models it sets the highest speed, which
  // the caller has seen to.
  const double volume = swept_volume(rating.model_number);
  if (volume == 0 || rating.drive_letter != drive::converter) return rated::unknown_compressor;
  if (!(rotor_speed > slowest_speed)) return rated::wrong_speed;

  CurveStates at;
  Status status = find_curve_states(rating, at);
  if (status != rated::good) return status;
  TorqueCurvePoint point;
  status = find_brenna_81_curves(reference_family, reference_model, rating.port_number, at.medium, at.suction_pressure,
                                 at.discharge_pressure, point);
  if (status != 0) return status == curve_status::not_known ? rated::unknown_compressor : rated::wrong_refrigerant;
  // At equal pressures the torque grows with the swept volume, so the value of the 81 is scaled by
  // the ratio of the volumes.
  point.torque *= Real(volume / swept_volume("81"));
  const double ratio = at.pressure_ratio();
  // The speed factor also rises a little with the pressure ratio: at 50 1/s and a ratio of 4 it is
  // 0.944 + 0.017 = 0.961.
  point.volumetric_efficiency *= Real(polynomial(speed_terms, rotor_speed) + 0.0061612171 * std::log(ratio * ratio));
  if (rating.oil_cooling == OilCooling::injection) {
    // Changes both values in place, so it has to come before the isentropic efficiency is worked
    // out from them.
    status = correct_brenna_for_injection(at.medium, at.suction_pressure, at.discharge_pressure,
                                          point.volumetric_efficiency, point.torque);
    if (status != 0)
      return status == injection_status::wrong_refrigerant ? rated::injection_refused : rated::no_efficiencies;
  }
  Efficiencies found = {point.volumetric_efficiency,
                        isentropic_efficiency(volume, point.volumetric_efficiency, point.torque, at)};
  correct_for_reference(rating, at, found);

  if (wants_oil_flow(rating)) {
    const double factor = oil_class(rating.medium) == 1 ? 11 : 10;
    // The factors belong to the 109; a model with twice its volume gets twice the oil.
    rating.oil_flow = pressed_oil_flow(factor * volume / swept_volume("109"));
  }
  rating.load = 100;
  store_slide_valve_loads(rating, 1e-3 * volume * rotor_speed, found, 100,
                          [](Real load, Real, Real, Status&) { return load; });
  // Has to follow store_slide_valve_loads, which is given 100 as the lowest load. follow_load puts
  // in a value of its own if even the slowest speed gives too much.
  rating.minimum_load.load = 0;  // set by the converter
  return rated::good;
}

}  // namespace screw
