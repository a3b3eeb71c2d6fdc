/*
 * Rates a compressor that has no part load, on R22 alone, from the curves of one model. Early
 * checks turn away other ports, injection and other refrigerants, and the two curve functions rely
 * on this, as they take a port other than 2 for port 1. The volumetric efficiency is found first,
 * then the torque, and isentropic_efficiency joins both with the swept volume. Each curve function
 * brings its own speed factor, so rate_krb adds only the factors of the model.
 */
#include "screw/families/krb_family.h"

#include <algorithm>
#include <string>

#include "records/length_letters.h"
#include "records/medium_codes.h"
#include "refrig/properties/saturation_sides.h"
#include "screw/common/family_steps.h"
#include "screw/common/model_volumes.h"
#include "screw/common/polynomial.h"
#include "screw/common/standard_corrections.h"
#include "screw/curves/speed_factors.h"
#include "screw_curves.h"

namespace screw {
namespace {

using records::medium::r22;

/// Against the 113S, which has the curves.
struct Model {
  std::string_view name;
  double volumetric, torque;
};
constexpr Model models[] = {{"090L", 0.96018517, 0.7}, {"113S", 1, 1}, {"113L", 1.0103774, 1.24}};

/// The torque curves begin at 10 °C condensing. Below, the machine takes the torque of that temperature at the same
/// pressure ratio, in proportion to the pressures between which it works.
double torque_at(Int port_number, double rpm, const CurveStates& at) {
  constexpr Real coldest = 10;
  // The pressure ratio stays that of the real working point; only the condensing temperature is
  // lifted to 10 °C.
  const double torque = krb_torque(port_number, at.pressure_ratio(), std::max(at.tc, coldest), rpm);
  if (at.tc >= coldest) return torque;
  const auto discharge_pressure = refrig::pressure_at(refrig::Side::bubble, r22, coldest);
  // At 0 °C condensing R22 has about 5.0 bar against 6.8 bar at 10 °C, so about 0.73 of the torque
  // is left. If the pressure can't be found, the torque stays unscaled.
  return discharge_pressure ? torque * at.discharge_pressure / *discharge_pressure : torque;
}

}  // namespace

Status rate_krb(FamilyRating& rating) {
  const std::string name = records::size_and_length(rating);
  const auto model = std::ranges::find(models, name, &Model::name);
  const bool known =
      rating.family_code == "KRB" && model != std::end(models) && (rating.port_number == 1 || rating.port_number == 2);
  if (!known || rating.oil_cooling == OilCooling::injection) return rated::unknown_compressor;
  if (rating.medium != r22) return rated::wrong_refrigerant;
  if (!(rating.speed > slowest_speed)) return rated::wrong_speed;
  // The limit is the temperature of the suction gas, not the evaporating temperature, so gas that
  // enters as warm as the condensing temperature is refused too.
  if (!(rating.discharge_saturation() > rating.suction_temperature)) return rated::no_compression;
  set_oil_defaults(rating);

  CurveStates at;
  const Status status = find_curve_states(rating, at);
  if (status != rated::good) return status;
  if (at.medium != r22) return rated::wrong_refrigerant;
  const double ratio = at.pressure_ratio(), rpm = rating.speed * 60.0;
  const double volume = swept_volume(name);
  Efficiencies found;
  found.volumetric =
      std::clamp(model->volumetric * krb_volumetric_efficiency(rating.port_number, ratio, at.tc, rpm), 0.1, 1.0);
  const double torque = model->torque * torque_at(rating.port_number, rpm, at);
  found.isentropic = isentropic_efficiency(volume, found.volumetric, torque, at);
  correct_for_reference(rating, at, found);

  constexpr double flow_at_one_bar = 7;  // l/min
  if (wants_oil_flow(rating)) rating.oil_flow = pressed_oil_flow(flow_at_one_bar);
  // With 100 as the lowest load and a power equal to the load, the shared step has no part load to
  // work out.
  store_slide_valve_loads(rating, 1e-3 * volume * rating.speed, found, 100,
                          [](Real load, Real, Real, Status&) { return load; });
  return rated::good;
}

double krb_volumetric_efficiency(Int port_number, double pressure_ratio, double tc, double rpm) {
  constexpr double speed_terms[] = {-1.4187701, 0.0028268953, -1.1868083e-06, 1.8747688e-10, 0, -1.8210675e-18};
  constexpr double fastest_rpm = 4000;
  const auto& lines = curves::krb_r22_volumetric[port_number == 2 ? 0 : 1];
  // A motor speed known to at_motor_speed takes one of three fixed factors, any other the
  // polynomial. That one bends down again at high speed, from 1.03 at 4000 rpm to 0.99 at 4500, so
  // faster machines keep the value of 4000.
  return line_grid(lines, 10, 5, tc, pressure_ratio) *
         at_motor_speed(rpm, {0.75, 1.0, 1.02}).value_or(polynomial(speed_terms, std::min(rpm, fastest_rpm)));
}

double krb_torque(Int port_number, double pressure_ratio, double tc, double rpm) {
  constexpr double speed_terms[] = {1.1817957, -9.205928e-05, 1.0316555e-08};
  constexpr double port_1_terms[] = {34.823635, 1.0731609, 0.014531468};
  constexpr double last_low_ratio = 7;
  // A ratio of exactly 7 still belongs to the low set.
  const auto& port_2_terms = pressure_ratio > last_low_ratio ? curves::krb_r22_torque_high : curves::krb_r22_torque_low;
  // Port 1 at 40 °C and a ratio of 4: the terms give 101.0, less 0.75 for the ratio, times 0.97 is
  // 97.2 N m before the speed factor.
  const double torque = port_number == 2 ? 0.96 * polynomial_5x5(port_2_terms, tc, pressure_ratio)
                                         : 0.97 * (polynomial(port_1_terms, tc) - 0.25 * (pressure_ratio - 1));
  // The floor keeps the torque above zero where the fits run out.
  return std::max(torque * at_motor_speed(rpm, {1.07, 1.0, 0.985}).value_or(polynomial(speed_terms, rpm)), 0.1);
}

}  // namespace screw
