/*
 * Computes the oil that a screw takes, from tables of orifices and gaps by model size, and books
 * it in the compressor's record. The stream properties must be found first, because density and
 * viscosity enter the flows. Then the volume flows are set, estimated from suction and discharge
 * pressure or, for the main oil, from the pressure at its port. The summing comes last and has to
 * run again after a flow changes, since it derives the masses and the totals.
 */
#include "kesto/oil_streams.h"

#include <algorithm>
#include <cmath>

#include "kesto/model_size.h"
#include "kesto/us_units.h"

namespace kesto {
namespace {

using namespace model_size;

// Stands in for a missing density, and is also the density at which the injection figures hold
// without correction.
constexpr double mineral_oil_density = 7.178664;  // lb/gal
constexpr double quarter_pi = 3.1415925 / 4;

/// The main injection of a model size with its own orifice. The two smallest are a plain nozzle: `b` is its discharge
/// coefficient and `c` its bore. For the others they weigh the root of the pressure difference and the difference.
struct Injection {
  Int model_number;
  // The figures of a row hold for `orifice_bore`; another nominal bore scales the flow by the
  // square of the ratio.
  double orifice_bore, b, c;
};

// clang-format off
constexpr Injection injections[] = {
    {d100, 0.218,  0.700,  0.218},
    {d120, 0.218,  0.700,  0.218},
    {d151, 0.277, -0.2091, 0.1197},
    {d163, 0.218,  0.244,  0.0510},
    {d193, 0.277, -0.2091, 0.1197},
    {d233, 0.368, -0.170,  0.200},
    {d283, 0.453,  0.192,  0.480},
    {d355, 0.578,  0.730,  0.730},
};
// clang-format on

/// The ways of the bearing oil, in inch: one orifice, a pair of orifices, and six annular gaps.
struct BearingOilPassages {
  struct Nozzle {
    double bore = 0, coefficient = 0;
    double area() const { return quarter_pi * coefficient * bore * bore; }
  };
  Int model_number;
  Nozzle single, pair{};
  // A length of 0 ends the gaps of a row. A gap that a size lacks in between has clearance 0 but
  // length 1.0, so it adds nothing and the gaps behind it still count.
  double diameters[6]{}, clearances[6]{}, lengths[6]{};
};

// clang-format off
constexpr BearingOilPassages bearing_passages[] = {
    {d100, {0.0933, 0.81}},
    {d120, {0.0933, 0.81}},
    {d151, {0.124, 0.81}},
    {d163, {0.0625, 1.2}, {0.094, 0.65},    {2.20575, 1.1795,  1.414075, 1.414075, 1.567225, 1.567225},
                                            {0.0015,  0.0025,  0.0044,   0.0044,   0.0044,   0.0044},
                                            {0.256,   0.256,   0.43,     0.54,     0.43,     0.54}},
    {d193, {0.0625, 2.5}, {0.094, 1.27},    {2.61875, 1.41675, 1.76735,  1.76735,  1.87665,  1.87665},
                                            {0.0015,  0.0025,  0.0044,   0.0044,   0.0044,   0.0044},
                                            {0.256,   0.256,   0.43,     0.57,     0.43,     0.57}},
    {d233, {0.0625, 5.0}, {0.125, 0.67},    {2.99825, 2.1945,  2.196625, 2.196625, 2.196625, 2.196625},
                                            {0.0015,  0.0025,  0.005125, 0.005125, 0.005125, 0.005125},
                                            {0.256,   0.256,   0.44,     0.7,      0.44,     0.7}},
    {d283, {0.0625, 3.2}, {0.0995, 0.68},   {3.1245,  0,       2.61975,  2.61975,  2.61975,  2.61975},
                                            {0.0025,  0,       0.0055,   0.0055,   0.0055,   0.0055},
                                            {0.256,   1.0,     0.5,      0.75,     0.5,      0.75}},
    {d355, {0.0625, 2.0}, {0.0995, 0.0002}, {4.3745,  0,       3.37475,  3.37475,  3.37475,  3.37475},
                                            {0.0025,  0,       0.0065,   0.0065,   0.0065,   0.0065},
                                            {0.384,   1.0,     0.5,      1.5,      0.5,      1.5}},
};
// clang-format on

/// These gaps open into the compression, the others near the suction.
constexpr bool opens_into_compression[6] = {false, false, true, false, true, false};

double density_of(const OilProperties& oil) {
  return oil.density > 0 ? oil.density : mineral_oil_density;
}

// Counts from 1.1 times the suction pressure: 100 psia of supply over 50 psia of suction leaves 45
// psi. The floor of zero keeps the roots taken of it real.
double above_suction(double supply_pressure, double suction_pressure) {
  return std::max(supply_pressure - 1.1 * suction_pressure, 0.0);
}

/// Through an effective area in in².
double nozzle_flow(double area, double pressure_difference, double density) {
  return 60 * std::sqrt(0.051947918) * area * std::sqrt(64.348 * pressure_difference / density);
}

}  // namespace

double InjectionOilFlow(Int model_number, double supply_pressure, double suction_pressure, const OilProperties& oil,
                        double nominal_bore) {
  const Injection* row = std::ranges::find(injections, model_number, &Injection::model_number);
  if (row == std::end(injections)) return 0;
  const double density = density_of(oil), difference = std::max(supply_pressure - suction_pressure, 0.0);
  // The comparison holds only while the two nozzle sizes have the lowest model numbers in the
  // table. The fit for the others uses the plain pressure difference: d283 at 100 psi gives 0.480
  // * 100 + 0.192 * 10 = 49.92 before the corrections for density and bore.
  const double flow = model_number <= d120 ? nozzle_flow(quarter_pi * row->c * row->c * row->b,
                                                         above_suction(supply_pressure, suction_pressure), density)
                                           : (row->c * difference + row->b * std::sqrt(difference)) *
                                                 std::sqrt(mineral_oil_density / density);
  const double scale = nominal_bore / row->orifice_bore;
  // With a negative `b` the fit drops below zero at small differences, for d151 at 1 psi to 0.1197
  // - 0.2091 = -0.0894, hence the floor.
  return std::max(flow, 0.0) * scale * scale;
}

double BearingOilFlow(Int model_number, double supply_pressure, double discharge_pressure, double suction_pressure,
                      const OilProperties& oil) {
  const auto* row = std::ranges::find(bearing_passages, model_number, &BearingOilPassages::model_number);
  if (row == std::end(bearing_passages)) return 0;
  // The gap flow divides by the viscosity, so an oil without one gets a fixed value.
  const double viscosity = oil.viscosity > 0 ? oil.viscosity * 2.41909 : 82.0;  // lbm/(ft h)
  const double to_suction = above_suction(supply_pressure, suction_pressure);
  // The pressure in the compression is taken a quarter of the way from suction to discharge: 40
  // and 200 psia give 80 psia, so a supply of 190 psia drives with 110 psi.
  const double to_compression = std::max(supply_pressure - (0.25 * discharge_pressure + 0.75 * suction_pressure), 0.0);

  double flow = nozzle_flow(row->single.area() + 2 * row->pair.area(), to_suction, density_of(oil));
  for (std::size_t gap = 0; gap < std::size(row->lengths) && row->lengths[gap] > 0; ++gap) {
    const double clearance = row->clearances[gap];
    flow += 300 * 448.83 * 101.0776 * clearance * clearance * clearance * row->diameters[gap] *
            (opens_into_compression[gap] ? to_compression : to_suction) / (row->lengths[gap] * 6 * viscosity);
  }
  return flow;
}

double OrificeVolumeFlow(double line_bore, double bore, double pressure_difference, double density) {
  if (bore == 0 || density == 0) return 0;
  // About 1 when the bore equals the line and about 0.464 at half the line bore. The pressure
  // difference under the root below must not be negative; OilOrificeFlow sees to that with its
  // floor.
  const double resistance = 0.554857 * std::pow(line_bore / bore, -4.887905) + 0.4451424;
  return 29.9 * bore * bore * std::sqrt(62.4 * pressure_difference / (resistance * density * gallons_per_ft3));
}

void find_oil_properties(CompressorRatingRecord& compressor) {
  for (OilStream* stream : {&compressor.main_oil, &compressor.bearing_oil})
    stream->properties = oil_properties(compressor.oil, stream->temperature);
  // Without flow its properties are not looked up; sum_oil_flows makes the same test before it
  // divides by this density.
  OilStream& suction_oil = compressor.suction_oil;
  if (suction_oil.mass_flow > 0) suction_oil.properties = oil_properties(compressor.oil, suction_oil.temperature);
}

void estimate_oil_flows(CompressorRatingRecord& compressor) {
  OilStream &main = compressor.main_oil, &bearings = compressor.bearing_oil;
  const Int model_number = compressor.geometry.model_number;
  bearings.volume_flow = BearingOilFlow(model_number, bearings.supply_pressure, compressor.discharge.p,
                                        compressor.suction.p, bearings.properties);
  main.volume_flow = InjectionOilFlow(model_number, main.supply_pressure, compressor.suction.p, main.properties,
                                      compressor.orifice.nominal_bore);
}

// Replaces only the main flow; the bearing flow stays. The density is used as it is, so an oil
// without one gets no flow here, where the estimate would count it as a mineral oil.
void OilOrificeFlow(CompressorRatingRecord& compressor) {
  OilStream& main = compressor.main_oil;
  compressor.orifice_pressure_difference = std::max(main.supply_pressure - compressor.oil_port_no_flow.p, 0.0);
  main.volume_flow = OrificeVolumeFlow(compressor.orifice.line_bore, compressor.orifice.bore,
                                       compressor.orifice_pressure_difference, main.properties.density);
}

void sum_oil_flows(CompressorRatingRecord& compressor) {
  OilStream &main = compressor.main_oil, &bearings = compressor.bearing_oil, &suction = compressor.suction_oil;
  main.mass_flow = main.volume_flow * main.properties.density;
  bearings.mass_flow = bearings.volume_flow * bearings.properties.density;
  // Suction oil is known by its mass, so its volume is derived, the other way round from the two
  // streams above.
  suction.volume_flow = suction.mass_flow > 0 ? suction.mass_flow / suction.properties.density : 0;
  compressor.oil_volume_flow = main.volume_flow + bearings.volume_flow + suction.volume_flow;
  compressor.oil_mass_flow = main.mass_flow + bearings.mass_flow + suction.mass_flow;
}

// Proportional to the pressure lift: at 160 psi the factor on the swept flow is 160 * 2.5e-5 =
// 0.004, before the density.
double RequiredMainOilFlow(const CompressorRatingRecord& compressor) {
  return (compressor.discharge.p - compressor.suction.p) * 2.5e-5 * compressor.swept_flow() *
         compressor.main_oil.properties.density;
}

}  // namespace kesto
