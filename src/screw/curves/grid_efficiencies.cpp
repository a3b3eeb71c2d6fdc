/*
 * Rates a compressor in two ways from the same grids, which are chosen by refrigerant and port.
 * One way reads the grid of the lower speed and brings in speed and series by factors; the other
 * reads the grids of both speeds and draws a line between them. Both hold the final result between
 * 0.1 and 1, and both refuse a refrigerant that has no row.
 */
#include "screw/curves/grid_efficiencies.h"

#include <algorithm>

#include "records/medium_codes.h"
#include "screw/curves/efficiency_grid.h"
#include "screw/curves/speed_factors.h"
#include "screw_curves.h"

namespace screw {
namespace {

using records::medium::r22, records::medium::r717;
constexpr double lower_rpm = 2950, upper_rpm = 4425;  // speeds of the grids

/// A model's curves on one refrigerant at one port.
struct PortGrids {
  Int medium, port;
  EfficiencyGrid at_lower, at_upper;  // speed
};

constexpr EvaporatingRange cold_22 = {.lowest = -90}, cold_717 = {.lowest = -80};
constexpr EvaporatingRange lift_717 = {.lowest = -80, .largest_lift = 145};
// At 60 °C condensing the lift allows nothing colder than 60 - 130 = -70 °C, so it overrules the
// -80 °C. Up to 50 °C the -80 °C decides.
constexpr EvaporatingRange port_2_22 = {.lowest = -80, .largest_lift = 130, .highest = 35};
constexpr EvaporatingRange port_2_717 = {.lowest = -80, .largest_lift = 110};
constexpr EvaporatingRange port_2_717_fast = {.lowest = -60, .largest_lift = 130};

// clang-format off
//                  isentropic                               volumetric
constexpr PortGrids grids[] = {
    {r22,  1, {-30, curves::nr1_r22_port_1_isentropic,       curves::nr1_r22_port_1_volumetric,       cold_22},
              {-30, curves::nr1_r22_port_1_fast_isentropic,  curves::nr1_r22_port_1_fast_volumetric,  cold_22}},
    {r22,  2, {-30, curves::nr1_r22_port_2_isentropic,       curves::nr1_r22_port_2_volumetric,       port_2_22},
              {-30, curves::nr1_r22_port_2_fast_isentropic,  curves::nr1_r22_port_2_fast_volumetric,  port_2_22}},
    {r717, 1, {-30, curves::nr1_r717_port_1_isentropic,      curves::nr1_r717_port_1_volumetric,      lift_717},
              {-30, curves::nr1_r717_port_1_fast_isentropic, curves::nr1_r717_port_1_fast_volumetric, cold_717}},
    {r717, 2, {-30, curves::nr1_r717_port_2_isentropic,      curves::nr1_r717_port_2_volumetric,      port_2_717},
              {-30, curves::nr1_r717_port_2_fast_isentropic, curves::nr1_r717_port_2_fast_volumetric, port_2_717_fast}},
};
// clang-format on

const PortGrids* find_grids(Int port_number, Int medium) {
  // A port number other than 2 is rated as port 1.
  const Int port = port_number == 2 ? 2 : 1;
  const auto row =
      std::ranges::find_if(grids, [&](const PortGrids& row) { return row.medium == medium && row.port == port; });
  return row == std::end(grids) ? nullptr : row;
}

Efficiencies limited(const Efficiencies& found) {
  return {std::clamp(found.volumetric, 0.1, 1.0), std::clamp(found.isentropic, 0.1, 1.0)};
}

/// What the series NR3 gained on the series before it, in isentropic efficiency.
double gain_of_series(double ratio) {
  // Both lines give 1.03 at a ratio of 3. The gain then falls to 1.02 at 3.63 and rises again, to
  // about 1.033 at 10.
  if (ratio <= 3) return 1.03 - (ratio - 3) * 0.055;
  return 1.02 + (ratio - 3.63) * (ratio <= 3.63 ? -0.0159 : 0.00198);
}

}  // namespace

// Takes the speed in 1/s, while the interpolating routine below takes rpm.
Status find_corrected_grid_efficiencies(Int port_number, Real speed, const CurveStates& at, Efficiencies& found) {
  const PortGrids* row = find_grids(port_number, at.medium);
  if (!row) return rated::wrong_refrigerant;
  constexpr SpeedFactor volumetric_speed = {1.1857195e-17, 14.419922, -1.9088943, 0.10351991, -0.0017623833};
  const double rpm = speed * 60.0, ratio = at.pressure_ratio();
  const double tightness = at.medium == r22 ? 1.04 : 1.03;  // of its rotors, which lose less gas
  // The grid has limited its values already; the factors can push them out again, hence the second
  // limit.
  found = row->at_lower.at(at.te, at.tc, ratio);
  found = limited({found.volumetric * tightness * volumetric_speed.at(rpm),
                   found.isentropic * tightness / 0.98 * gain_of_series(ratio) * isentropic_speed_factor(ratio, rpm)});
  return rated::good;
}

Status find_interpolated_grid_efficiencies(Int port_number, Real rpm, const CurveStates& at, Efficiencies& found) {
  const PortGrids* row = find_grids(port_number, at.medium);
  if (!row) return rated::wrong_refrigerant;
  const Efficiencies lower = row->at_lower.at(at.te, at.tc, at.pressure_ratio());
  // Each grid holds the evaporating temperature in its own range. On R717 at port 2, a point at
  // -70 °C evaporating and 30 °C condensing is read at -70 °C for the lower speed but at -60 °C
  // for the upper.
  const Efficiencies upper = row->at_upper.at(at.te, at.tc, at.pressure_ratio());
  // 3687.5 rpm gives 0.5. Speeds outside the two continue the line, with a negative share below
  // 2950 rpm, until the limits stop it.
  const double share = (rpm - lower_rpm) / (upper_rpm - lower_rpm);
  found = limited({lower.volumetric + share * (upper.volumetric - lower.volumetric),
                   lower.isentropic + share * (upper.isentropic - lower.isentropic)});
  return rated::good;
}

}  // namespace screw
