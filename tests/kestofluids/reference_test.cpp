/*
 * Measures how far the constants in the built files stray from the equations they stand for. For
 * each refrigerant with a row in the source table, a SourceFluid gives the expected values in SI
 * units, the functions under test give theirs from the shared record loaded, and the largest
 * relative miss of each kind is kept in a Misses record and held against a limit. Load_Ref_Cons
 * therefore has to come before any comparison. A second test holds other refrigerants against
 * handbook values.
 */
#include "kestofluids/ruroduru_files.h"
#include "kestofluids/ruroduru_inversions.h"
#include "kestofluids/ruroduru_properties.h"
#include "kestofluids/ruroduru_saturation.h"
#include "kestofluids/units.h"
#include "ruroduru/source_fluid.h"
#include "tests/kestofluids/boxes.h"

// The built files against the reference equations, between the points that they were fitted to.

namespace kestofluids {
namespace {

using Reference = test::WithBoxes;

/// The largest share by which a refrigerant misses each value.
struct Misses {
  double pressure = 0, density = 0, dew_volume = 0, volume = 0, enthalpy = 0, cp_cv = 0, latent_heat = 0, tension = 0;
  double liquid_cp = 0, liquid_viscosity = 0, liquid_conductivity = 0;
};

void note(double& worst, double found, double expected) {
  // The miss is a share without sign: 1.02 found for 1.00 expected notes 0.02, and so does 0.98.
  // The expected value must not be zero.
  const double miss = std::abs(found / expected - 1);
  if (!(miss <= worst)) worst = miss;
}

/// What the density adds to the enthalpy, J/kg.
double enthalpy_departure(const SourceFluid& fluid, const SourceFluid::Gas& gas) {
  // The departure is that of the internal energy, so pv is added for the enthalpy and RT, the pv
  // of an ideal gas, taken off. The sum tends to zero as the gas gets thin.
  return gas.departure + gas.p * gas.v - fluid.R * gas.T;
}

double ratio_of_heat_capacities(const SourceFluid& fluid, const SourceFluid::Gas& gas) {
  constexpr double step = 0.01;  // K
  // Heating by one small step at constant volume gives what the density adds to cv; the same step
  // at constant pressure gives what it adds to cp. The ideal parts, cv and cv + R, are added in
  // the quotient below.
  const double isochoric = fluid.gas_at_volume(gas.T + step, gas.v).departure - gas.departure;
  const double isobaric =
      enthalpy_departure(fluid, fluid.gas_at_pressure(gas.T + step, gas.p)) - enthalpy_departure(fluid, gas);
  return (fluid.ideal_cv(gas.T) + fluid.R + isobaric / step) / (fluid.ideal_cv(gas.T) + isochoric / step);
}

void compare_at(const SourceFluid& fluid, double T, Misses& worst) {
  const double t = fahrenheit(T), p = fluid.dew_pressure(T);
  const Saturation phases = saturation_at(t);
  const auto dew = fluid.gas_at_pressure(T, p);
  note(worst.pressure, dew_pressure(t) * pressure_to_si, p);
  note(worst.pressure, bubble_pressure(t) * pressure_to_si, fluid.bubble_pressure(T));
  // volume_to_us over ft³/lb gives kg/m³: with 0.0125 ft³/lb, 16.018 / 0.0125 is about 1281.
  note(worst.density, volume_to_us / phases.vf, fluid.liquid_density(T));
  note(worst.dew_volume, phases.vg * volume_to_si, dew.v);

  const auto liquid = fluid.gas_at_volume(T, 1 / fluid.liquid_density(T));
  // Both phases have the same temperature, so the ideal parts of their enthalpies cancel and u +
  // pv of the departures is enough. The liquid takes its own bubble pressure, which for a blend is
  // higher than the dew pressure p.
  const double latent = dew.departure + p * dew.v - liquid.departure - fluid.bubble_pressure(T) * liquid.v;
  note(worst.latent_heat, phases.hfg * energy_to_si, latent);
  for (const double superheat : {15, 45, 80}) {
    const auto hot = fluid.gas_at_pressure(T + superheat, p);
    const GasPoint gas = gas_at(p * pressure_to_us, fahrenheit(hot.T));
    // At 1e6 ft³/lb the gas is practically ideal, so the difference is the enthalpy departure,
    // free of the zero point that either side has chosen.
    const double departure = (gas.h - enthalpy_of_vt(1e6, gas.t)) * energy_to_si;
    note(worst.volume, gas.v * volume_to_si, hot.v);
    // A departure can be close to zero, where a share of itself would say little. Adding the
    // latent heat to both sides makes the miss a share of that: 0.6 kJ/kg off with 200 kJ/kg gives
    // 0.003.
    note(worst.enthalpy, latent + departure - enthalpy_departure(fluid, hot), latent);
    note(worst.cp_cv, gas.cp() / gas.cv, ratio_of_heat_capacities(fluid, hot));
  }
}

void compare_liquid_at(const SourceFluid& fluid, double T, Misses& worst) {
  LiquidProperties liquid;
  // The properties are asked for by loaded.index, so the refrigerant under comparison has to be
  // the loaded one. A failed assertion leaves this function but not the loop that calls it.
  ASSERT_EQ(metric_bubble_point_properties(loaded.index, T - base::zero_celsius, liquid), 0);
  note(worst.tension, liquid.surface_tension, fluid.surface_tension(T));
  // These two have given correlations, with a range of their own.
  if (loaded.index == refrigerant::r22 || loaded.index == refrigerant::r717) return;
  note(worst.liquid_cp, liquid.cp, fluid.transport(transport::liquid_cp, T));
  note(worst.liquid_viscosity, liquid.viscosity, fluid.transport(transport::liquid_viscosity, T));
  note(worst.liquid_conductivity, liquid.conductivity, fluid.transport(transport::liquid_conductivity, T));
}

TEST_F(Reference, FilesAgreeWithTheReferenceEquations) {
  using namespace refrigerant;
  const base::Table table = base::read_table(SOURCE_FOLDER "/catalogue/ruroduru.txt");
  for (Int index = 1; index <= refrigerant_count; ++index) {
    const std::string_view name = refrigerant_names[std::size_t(index - 1)];
    SCOPED_TRACE(name);
    ASSERT_EQ(Load_Ref_Cons(index), 0);
    // A refrigerant without a reference row has still shown that its file loads.
    if (!find_row(table, "reference", name)) continue;
    const SourceFluid fluid(table, name, DATA_FOLDER "/");
    Misses worst;
    // With a Tc of 400 K the loop runs up to 372 K, and the liquid is compared from 220 to 360 K.
    for (double T = fluid.lowest + 0.3; T <= 0.93 * fluid.Tc; T += 4.7) {
      compare_at(fluid, T, worst);
      if (T >= 0.55 * fluid.Tc && T <= 0.9 * fluid.Tc) compare_liquid_at(fluid, T, worst);
    }
    // A blend that has one curve only lies between its bubble and its dew pressure.
    const double glide = index == r502 ? 0.033 : index == r500 ? 0.014 : index == r410a || index == r507 ? 0.005 : 0;
    EXPECT_LT(worst.pressure, 0.001 + glide);
    EXPECT_LT(worst.density, 0.0012);
    // The dew volume gets the same allowance as the pressure, since the volume of a vapour goes
    // nearly with 1/p. For r502 the limits are 0.034 and 0.037.
    EXPECT_LT(worst.dew_volume, 0.004 + glide);
    EXPECT_LT(worst.volume, 0.002);
    EXPECT_LT(worst.enthalpy, 0.0035);
    EXPECT_LT(worst.cp_cv, 0.012);
    EXPECT_LT(worst.latent_heat, index == r404a ? 0.0155 : index == r402a ? 0.009 : 0.006);
    EXPECT_LT(worst.tension, 0.025);
    EXPECT_LT(worst.liquid_cp, 0.015);
    EXPECT_LT(worst.liquid_viscosity, 0.045);
    EXPECT_LT(worst.liquid_conductivity, 0.03);
  }
  EXPECT_EQ(titles, Titles{});
}

TEST_F(Reference, EstimatesMeetHandbookValuesThatTheyWereNotMadeFrom) {
  const struct {
    const char* name;
    double boiling, latent_heat;  // K, kJ/kg
    double T, pressure;           // K, bar
  } cases[] = {{"R718", 373.12, 2257, 473.15, 15.55},
               {"R728", 77.35, 199.2, 110, 14.66},
               {"R50", 111.67, 510.8, 160, 15.92},
               {"R1150", 169.38, 482.4, 240, 17.73},
               {"R142B", 264.03, 223.2, 323.15, 6.87}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.name);
    ASSERT_EQ(select_refrigerant(refrigerant_index(one.name)), 0);
    // 14.696 psia is one atmosphere, the pressure of the normal boiling point.
    EXPECT_NEAR(kelvin(saturation_temperature(14.696)), one.boiling, 0.1);
    EXPECT_NEAR(latent_heat(fahrenheit(one.boiling)) * energy_to_si / 1000, one.latent_heat, 0.025 * one.latent_heat);
    EXPECT_NEAR(saturation_pressure(fahrenheit(one.T)) * pressure_to_si / 1e5, one.pressure, 0.025 * one.pressure);
  }
}

}  // namespace
}  // namespace kestofluids
