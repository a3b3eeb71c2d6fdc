/*
 * Looks up both efficiencies of a compressor by refrigerant and port. R22 and R717 share one table
 * of grids that is searched for the matching pair, while R12 goes to a fitted surface picked by
 * port number. The port is checked first, then R12 is branched off, and what the grid table does
 * not hold is refused as a wrong refrigerant. A refusal leaves `found` as it was.
 */
#include "screw/curves/kra_efficiencies.h"

#include <algorithm>

#include "records/medium_codes.h"
#include "screw/common/polynomial.h"
#include "screw/curves/efficiency_grid.h"
#include "screw_curves.h"

namespace screw {
namespace {

using records::medium::r12, records::medium::r22, records::medium::r717;

struct PortGrid {
  Int medium, port;
  EfficiencyGrid grid;
};

constexpr EvaporatingRange range_22 = {.lowest = -80};
constexpr EvaporatingRange range_22_port_3 = {.lowest = -80, .largest_lift = 145, .highest = 50};
constexpr EvaporatingRange range_717 = {.lowest = -80};
constexpr EvaporatingRange range_717_port_2 = {
    .lowest = -85, .largest_lift = 90, .highest = 40, .hottest_condensing = 70};
constexpr EvaporatingRange range_717_port_3 = {.lowest = -75};
// clang-format off
//                  isentropic                          volumetric
constexpr PortGrid grids[] = {
    {r22,  1, {-30, curves::kra_r22_port_1_isentropic,  curves::kra_r22_port_1_volumetric,  range_22}},
    {r22,  2, {-20, curves::kra_r22_port_2_isentropic,  curves::kra_r22_port_2_volumetric,  range_22}},
    {r22,  3, {-20, curves::kra_r22_port_3_isentropic,  curves::kra_r22_port_3_volumetric,  range_22_port_3}},
    {r717, 1, {-30, curves::kra_r717_port_1_isentropic, curves::kra_r717_port_1_volumetric, range_717}},
    {r717, 2, {-20, curves::kra_r717_port_2_isentropic, curves::kra_r717_port_2_volumetric, range_717_port_2}},
    {r717, 3, {-20, curves::kra_r717_port_3_isentropic, curves::kra_r717_port_3_volumetric, range_717_port_3}},
};
// clang-format on

/// R12 has one surface over both temperatures instead of a grid.
struct SurfaceR12 {
  const float (&isentropic)[12];     // powers 3 to 0 of TE, each with powers 0 to 2 of TC
  const float (&volumetric)[13][2];  // at 30, 35 … 90 °C
  EvaporatingRange range;
  double cold_loss;  // per K below 40 °C condensing
};

// QH0378 and QH0379, QH0380 and QH0381, QH0382 and QH0383
constexpr SurfaceR12 surfaces_r12[] = {
    {curves::kra_r12_port_1_isentropic, curves::kra_r12_port_1_volumetric, {.lowest = -95, .largest_lift = 95}, 0.0036},
    {curves::kra_r12_port_2_isentropic, curves::kra_r12_port_2_volumetric, {.lowest = -95}, 0.0044},
    {curves::kra_r12_port_3_isentropic, curves::kra_r12_port_3_volumetric, {.lowest = -55}, 0},
};

// The isentropic efficiency is a cubic in TE whose four coefficients are quadratics in TC. The
// volumetric one is read from lines over the pressure ratio, one line per condensing temperature.
Efficiencies on_surface(const SurfaceR12& surface, const CurveStates& at) {
  constexpr double hottest_lift = 50;  // °C: a hotter point may be as cold as this one
  // At `tc` = 60 the evaporating temperature is held as for 50 °C, but the formulas below still
  // use 60.
  const double tc = at.tc, te = surface.range.held(at.te, std::min(tc, hottest_lift));
  const auto& k = surface.isentropic;
  // `first` is the start of a group of three: `coefficient(9)` reads k[9] to k[11], the part
  // without TE.
  const auto coefficient = [&](int first) { return k[first] + tc * (k[first + 1] + tc * k[first + 2]); };
  double isentropic = coefficient(9) + te * (coefficient(6) + te * (coefficient(3) + te * coefficient(0)));
  // At port 1 and 30 °C condensing the factor is 1 - 10 · 0.0036 = 0.964; from 40 °C upwards it is
  // 1.
  isentropic *= 1 - std::max(40 - tc, 0.0) * surface.cold_loss;
  const double volumetric = line_grid(surface.volumetric, 30, 5, tc, at.pressure_ratio());
  return {std::clamp(volumetric, 0.1, 1.0), std::clamp(isentropic, 0.1, 1.0)};
}

}  // namespace

Status find_kra_efficiencies(Int port_number, const CurveStates& at, Efficiencies& found) {
  // Must come before the R12 branch, which uses `port_number - 1` as an index without a further
  // check.
  if (port_number < 1 || port_number > 3) return rated::unknown_compressor;
  // R12 has no row in `grids`, so without this branch it would be answered as a wrong refrigerant.
  if (at.medium == r12) {
    found = on_surface(surfaces_r12[port_number - 1], at);
    return rated::good;
  }
  const auto row = std::ranges::find_if(
      grids, [&](const PortGrid& row) { return row.medium == at.medium && row.port == port_number; });
  if (row == std::end(grids)) return rated::wrong_refrigerant;
  found = row->grid.at(at.te, at.tc, at.pressure_ratio());
  return rated::good;
}

}  // namespace screw
