/*
 * Computes the pressure drop in a compressor's suction and discharge ports from the gas velocity
 * and a loss coefficient for its size. It then expresses each drop as a shift of saturation
 * temperature, except in transfer computations of some media, which get the pressures themselves.
 * Both losses are 0 until everything has succeeded.
 */
#include "screw/rating/brenna_port_losses.h"

#include <algorithm>

#include "models/type_codes.h"
#include "records/medium_codes.h"
#include "records/unit_results.h"
#include "refrig/properties/saturation_sides.h"

namespace screw {
namespace {

/// Diameters of both ports in m and the loss coefficients of what lies between them and the rotors.
struct PortRow {
  // Type code and model number are needed together: "19", "24" and "26" occur under both 21 and
  // 24.
  Int type_code;
  std::string_view model_number;
  double suction_diameter, discharge_diameter, suction_loss, discharge_loss;
};
constexpr PortRow port_rows[] = {
    {21, "13", 0.0703, 0.0703, 4.6, 2.84}, {21, "15", 0.0703, 0.0703, 4.6, 2.84}, {21, "17", 0.0825, 0.0703, 6.1, 2.84},
    {21, "19", 0.0825, 0.0703, 6.1, 2.84}, {21, "24", 0.1071, 0.0825, 7.0, 2.84}, {21, "26", 0.1317, 0.1071, 6.1, 2.84},
    {22, "81", 0.1317, 0.1071, 6.1, 2.84}, {22, "83", 0.1593, 0.1071, 6.1, 2.84}, {22, "85", 0.2073, 0.1317, 4.8, 2.84},
    {22, "87", 0.2073, 0.1593, 4.8, 2.84}, {22, "89", 0.2604, 0.1593, 4.9, 2.84}, {23, "93", 0.339, 0.2073, 4.9, 2.84},
    {24, "19", 0.0825, 0.0703, 6.1, 2.84}, {24, "24", 0.1071, 0.0825, 7.0, 2.84}, {24, "26", 0.1317, 0.1071, 6.1, 2.84},
};

/// In Pa.
double port_loss(double mass_flow, double volume, double diameter, double coefficient) {
  // Dynamic pressure times coefficient: 1 kg/s at 0.1 m³/kg through 0.1317 m flows at 7.34 m/s,
  // and with 6.1 loses about 1640 Pa.
  constexpr double quarter_circle = 0.7853925;
  const double velocity = mass_flow * volume / (diameter * diameter * quarter_circle);
  return velocity * velocity * coefficient / (2 * volume);
}

}  // namespace

void find_brenna_port_losses(std::string_view model_number, Int type_code, Int medium, const BrennaFlow& flow,
                             Real& suction_loss, Real& discharge_loss, Status& status) {
  enum : Status { wrong_type = 1, no_volume = 2, no_temperature = 3 };
  suction_loss = discharge_loss = 0;
  status = models::type::is_brenna(type_code) ? 0 : Status(wrong_type);
  if (status != 0) return;
  const auto row = std::ranges::find_if(port_rows, [&](const PortRow& r) {
    return r.type_code == type_code && r.model_number == without_padding(model_number);
  });
  // A size without a row is no failure: status and losses stay 0.
  if (row == std::end(port_rows)) return;
  // One test for both volumes, since `port_loss` divides by each.
  if (flow.suction_volume * flow.discharge_volume == 0) {
    status = no_volume;
    return;
  }
  const double suction = port_loss(flow.suction_flow, flow.suction_volume, row->suction_diameter, row->suction_loss);
  const double discharge =
      port_loss(flow.discharge_flow, flow.discharge_volume, row->discharge_diameter, row->discharge_loss);
  if (records::unit_results.switches.cycle_transfer && records::medium::uses_slot(medium)) {
    suction_loss = Real(suction);
    discharge_loss = Real(discharge);
    return;
  }
  // The rotors draw in below the evaporator's pressure and deliver above the condenser's, so both
  // differences below come out positive. The caller's `te` has to be a dew and `tc` a bubble
  // temperature, or the glide of a mixture would enter the loss.
  const auto te = refrig::temperature_at(refrig::Side::dew, medium, Real(flow.evaporating_pressure - suction));
  const auto tc = refrig::temperature_at(refrig::Side::bubble, medium, Real(flow.condensing_pressure + discharge));
  // If one temperature is missing, neither loss is stored.
  if (!te || !tc) {
    status = no_temperature;
    return;
  }
  suction_loss = flow.te - *te;
  discharge_loss = *tc - flow.tc;
}

}  // namespace screw
