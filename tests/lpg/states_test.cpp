/*
 * Tests the cubic equation, the states and flashes built on mixtures, the separate methane
 * functions and two numerical tools. Derivatives are held against differences between neighbouring
 * states, properties against published numbers within a percentage, and flashes against each other
 * by going from temperature to enthalpy or entropy and back. Functions that take bare mole
 * fractions are preceded by load, while those working on a slot get by with use_mixture. Units
 * change with the level: kelvin and atmospheres for the equation and thermal_state, °C and Pa for
 * find_phase_state, kelvin and Pa for the flash.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "lpg/cubic_equation.h"
#include "lpg/flash.h"
#include "lpg/methane.h"
#include "lpg/phase_tools.h"
#include "tests/lpg/mixture.h"

using namespace lpg;

namespace {

struct State {
  double kelvin, atmospheres;
  PhaseType type;
};
// Two vapours, a liquid under pressure, and a hot dense state for which the choice of root is left
// to the equation.
constexpr State states[] = {
    {250, 1, vapour_root}, {330, 8, vapour_root}, {280, 20, liquid_root}, {420, 90, stable_root}};

// The tolerance is a percentage of the magnitude, so a negative expected value works too. As a
// macro it reports the line of the test that failed.
#define EXPECT_WITHIN(value, expected, percent) EXPECT_NEAR(value, expected, std::abs(expected) * (percent) / 100)

}  // namespace

TEST(CubicEquation, DerivativesAgreeWithDifferences) {
  const Fractions x = load({{3, 0.1}, {propane, 0.5}, {butane, 0.4}});
  const auto solve = [](const State& s, const Fractions& amounts) {
    CubicPhase phase;
    // The solver takes the pressure by reference and writes it in one mode, so it gets a copy of
    // the constant state.
    double p = s.atmospheres;
    solve_phase_by_mode(PhaseMode::with_second_derivatives, s.type, s.kelvin, p, amounts, phase);
    return phase;
  };
  for (const State& s : states) {
    SCOPED_TRACE(s.kelvin);
    const CubicPhase phase = solve(s, x);
    // The pressure step grows with the pressure, from 1e-5 atm at 1 atm to 9e-4 at 90. In
    // one-sided differences a larger step adds curvature error and a smaller one adds rounding
    // error.
    const double dt = 1e-3, dp = 1e-5 * s.atmospheres, dn = 1e-6;
    const CubicPhase warmer = solve({s.kelvin + dt, s.atmospheres, s.type}, x);
    const CubicPhase denser = solve({s.kelvin, s.atmospheres + dp, s.type}, x);
    // At constant pressure the slope of enthalpy is the heat capacity, and that of entropy is the
    // heat capacity over the temperature.
    EXPECT_NEAR((warmer.enthalpy - phase.enthalpy) / dt, phase.heat_capacity, 1e-3);
    EXPECT_NEAR((warmer.entropy - phase.entropy) / dt, phase.heat_capacity / s.kelvin, 1e-5);
    EXPECT_NEAR((denser.entropy - phase.entropy) / dp, phase.entropy_by_pressure, 1e-4);
    double gibbs = 0;
    for (int i = 0; i < 3; ++i) {
      gibbs += x[i] * phase.log_fugacity[i];
      EXPECT_NEAR((warmer.log_fugacity[i] - phase.log_fugacity[i]) / dt, phase.by_temperature[i], 1e-5);
      EXPECT_NEAR((denser.log_fugacity[i] - phase.log_fugacity[i]) / dp, phase.by_pressure[i], 1e-4);
      // One amount grows while the others stay, and the sum is not scaled back to 1: by_amount is
      // a derivative by moles, not by mole fractions.
      Fractions more = x;
      more[i] += dn;
      const CubicPhase richer = solve(s, more);
      for (int j = 0; j < 3; ++j)
        EXPECT_NEAR((richer.log_fugacity[j] - phase.log_fugacity[j]) / dn, phase.by_amount(j, i), 1e-4);
    }
    // The fraction-weighted log fugacity coefficients are the residual Gibbs energy over RT.
    // Enthalpy and entropy are therefore departures from the ideal gas, divided by the gas
    // constant.
    EXPECT_NEAR(gibbs, phase.enthalpy / s.kelvin - phase.entropy, 1e-9);

    // The pressure comes back from the volume.
    CubicPhase volume;
    // In this mode compressibility is an input and carries Z / P, which is the volume over RT. The
    // pressure is the output, hence its start at 0.
    volume.compressibility = phase.compressibility / s.atmospheres;
    double pressure = 0;
    solve_phase_by_mode(PhaseMode(-1), s.type, s.kelvin, pressure, x, volume);
    EXPECT_WITHIN(pressure, s.atmospheres, 1e-6);
  }
}

TEST(CubicEquation, TellsWhichRootItFound) {
  const Fractions x = load({{propane, 1}});
  CubicPhase phase;
  double pressure = 1;
  // Propane is above its critical temperature of about 370 K. Asked for a liquid, the solver falls
  // back to the vapour root and says so by -1; the compressibility near 1 confirms it.
  solve_phase_by_mode(PhaseMode::fugacity, liquid_root, 400, pressure, x, phase);
  EXPECT_EQ(phase.indicator, -1);  // there is no liquid
  EXPECT_GT(phase.compressibility, 0.9);
  // At 250 K and 1 atm both roots exist, so the rejected one and the difference in Gibbs energy
  // are reported too.
  solve_phase_by_mode(PhaseMode::fugacity, stable_root, 250, pressure, x, phase);
  EXPECT_EQ(phase.indicator, -2);
  EXPECT_GT(phase.other_root, 0);
  EXPECT_GT(phase.gibbs_difference, 0);

  // Propane boils at 2.15 atm here. On either side both roots exist, and the stable one must be taken.
  for (const auto& [atmospheres, liquid] : {std::pair{1.9, false}, {2.4, true}, {6.5, true}}) {
    EXPECT_EQ(thermal_state(stable_root, 250, atmospheres, x).liquid, liquid) << atmospheres;
    // A second sign, independent of the flag: liquid propane takes about 0.0018 m³/kg here, the
    // vapour over a hundred times as much.
    EXPECT_EQ(thermal_state(stable_root, 250, atmospheres, x).volume < 0.002, liquid) << atmospheres;
  }
}

TEST(PhaseState, PropaneAgreesWithPublishedValues) {
  // Lemmon et al. 2009, Vogel et al. 1998 (viscosity), Marsh et al. 2002 (conductivity); enthalpy counted from liquid
  // at 0 °C = 200 kJ/kg.
  use_mixture({{propane, 1}});
  PhaseProperties liquid, vapour;
  // By this equation propane boils at about 476.6 kPa at 0 °C, so 480 kPa is just liquid and 474
  // kPa, used below, just vapour.
  ASSERT_EQ(find_phase_state(Side::liquid, 0, 480e3f, liquid), 0);
  EXPECT_NEAR(liquid.enthalpy, 200, 0.5);
  EXPECT_WITHIN(1 / liquid.volume, 528.6, 1.5);
  EXPECT_WITHIN(liquid.heat_capacity, 2.50, 5);
  EXPECT_WITHIN(liquid.viscosity, 1.26e-4, 20);
  EXPECT_WITHIN(liquid.conductivity, 0.106, 3);
  ASSERT_EQ(find_phase_state(Side::vapour, 0, 474e3f, vapour), 0);
  EXPECT_WITHIN(vapour.enthalpy - 200, 374.9, 2);
  EXPECT_WITHIN(1 / vapour.volume, 10.35, 1);
  EXPECT_WITHIN(vapour.viscosity, 7.5e-6, 10);
  EXPECT_WITHIN(vapour.conductivity, 0.0157, 10);
  Status status;
  // The single-property functions take pressure before temperature, the reverse of
  // find_phase_state. Their results must be identical, not merely close.
  EXPECT_EQ(vapour_enthalpy(474e3f, 0, status), vapour.enthalpy);
  EXPECT_EQ(liquid_viscosity(480e3f, 0, status), liquid.viscosity);
  EXPECT_EQ(find_phase_state(Side::vapour, 0, -1, vapour), 1);
  EXPECT_EQ(find_phase_state(Side::vapour, NAN, 1e5f, vapour), 1);
  // Propane boils near 27 °C at 10 bar. A vapour far below that or a liquid far above it is
  // refused instead of being answered with the other phase.
  EXPECT_EQ(find_phase_state(Side::vapour, -33.5f, 10e5f, vapour), 1) << "a liquid, 60 K below its boiling point";
  EXPECT_EQ(find_phase_state(Side::liquid, 90, 10e5f, liquid), 1);
  EXPECT_EQ(find_phase_state(Side::vapour, 30, 80e5f, vapour), 0) << "above the critical pressure both are one";

  double exponent;
  find_isentropic_exponent(slot_feed(), Side::vapour, 300, 1e5, exponent);
  EXPECT_WITHIN(exponent, 1.14, 2);
}

TEST(PhaseState, EnthalpyAndEntropyFollowTheHeatCapacity) {
  const Fractions x = load({{propane, 0.6}, {isobutane, 0.4}});
  for (const State& s : states) {
    // Points 0.05 K to either side make the difference centred, so the leading curvature error
    // cancels and 0.01 % can be asked for.
    const LpgState low = thermal_state(s.type, s.kelvin - 0.05, s.atmospheres, x);
    const LpgState middle = thermal_state(s.type, s.kelvin, s.atmospheres, x);
    const LpgState high = thermal_state(s.type, s.kelvin + 0.05, s.atmospheres, x);
    EXPECT_WITHIN((high.enthalpy - low.enthalpy) / 0.1, middle.heat_capacity, 0.01) << s.kelvin;
    EXPECT_WITHIN((high.entropy - low.entropy) / 0.1, middle.heat_capacity / s.kelvin, 0.01) << s.kelvin;
    EXPECT_LT(middle.isochoric_heat_capacity, middle.heat_capacity) << s.kelvin;
  }
}

TEST(Methane, AgreesWithPublishedValues) {
  // Setzmann and Wagner 1991; Friend et al. 1989
  EXPECT_WITHIN(methane_vapour_pressure(150), 10.27, 0.5);
  EXPECT_WITHIN(methane_density(1, 300), 0.04069, 0.2);
  // Both phases are asked for a little beyond the vapour pressure of 10.27: the liquid at 10, the
  // vapour at 12. The side named decides, not the stable phase, so the densities must stay far
  // apart.
  EXPECT_WITHIN(methane_phase_density(150, 10, Side::liquid), 22.3, 0.5);
  EXPECT_LT(methane_phase_density(150, 12, Side::vapour), 1.2);
  // Density is in g/cm³ here, not in mol/l as from methane_density: 0.04069 · 16.04 / 1000 =
  // 0.00065.
  EXPECT_WITHIN(methane_viscosity(0.00065, 300), 111.5, 2);
  EXPECT_WITHIN(methane_conductivity(0.00065, 300), 34.3, 3);
  EXPECT_WITHIN(methane_viscosity(0.4224, 111.7), 1167, 3);
  EXPECT_WITHIN(methane_conductivity(0.4224, 111.7), 184, 3);
}

TEST(Flash, FindsTheSameStateFromEnthalpyAndEntropy) {
  struct Case {
    const char* about;
    std::initializer_list<Part> mixture;
    double pressure, kelvin;
    Int phase;
  };
  const Case cases[] = {
      {"superheated", {{propane, 1}}, 500e3, 303.15, flash_vapour},
      {"subcooled", {{propane, 1}}, 1500e3, 280, flash_liquid},
      {"between bubble and dew", {{propane, 0.5}, {butane, 0.5}}, 250e3, 273.15, flash_two_phase},
      {"above the critical pressure", {{propane, 0.5}, {butane, 0.5}}, 80e5, 450, flash_vapour},
  };
  LpgPhases phases;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    use_mixture(c.mixture);
    FlashState state;
    state.pressure = c.pressure;
    state.temperature = c.kelvin;
    // Pressure and temperature fix the state; the flash fills in the enthalpy and entropy from
    // which the other two modes must find the temperature again.
    ASSERT_EQ(flash_mixture(slot_feed(), FlashMode::pressure_temperature, state, phases), 0);
    EXPECT_EQ(state.phase, c.phase);
    for (const auto mode : {FlashMode::pressure_enthalpy, FlashMode::pressure_entropy}) {
      FlashState again = state;
      // Cleared, so that the known answer can't simply be handed back.
      again.temperature = 0;
      ASSERT_EQ(flash_mixture(slot_feed(), mode, again, phases), 0);
      EXPECT_NEAR(again.temperature, c.kelvin, 0.001);
      EXPECT_NEAR(again.vapour_fraction, state.vapour_fraction, 1e-4);
    }
  }
}

TEST(Flash, TwoPhases) {
  use_mixture({{propane, 0.5}, {butane, 0.5}});
  FlashState state;
  LpgPhases phases;
  state.pressure = 250e3;
  state.temperature = 273.15;
  ASSERT_EQ(flash_mixture(slot_feed(), FlashMode::pressure_temperature, state, phases), 0);
  // These values close the balance: 0.278 · 0.739 + 0.722 · 0.408 = 0.5 propane. The vapour is
  // richer in the lighter propane, so its share by mass, 0.260, is smaller than by mole.
  EXPECT_NEAR(state.vapour_fraction, 0.278, 0.001);
  EXPECT_NEAR(phases.liquid_mole[0], 0.408, 0.001);
  EXPECT_NEAR(phases.vapour_mole[0], 0.739, 0.001);
  EXPECT_NEAR(state.vapour_mass_fraction, 0.260, 0.001);

  // Propane boils at one temperature: half way between the enthalpies of liquid and vapour, half of it is vapour.
  use_mixture({{propane, 1}});
  state.pressure = 476.6e3;
  state.enthalpy = (200 + 581.3) / 2;
  ASSERT_EQ(flash_mixture(slot_feed(), FlashMode::pressure_enthalpy, state, phases), 0);
  EXPECT_EQ(state.phase, flash_two_phase);
  EXPECT_NEAR(state.vapour_fraction, 0.5, 0.001);
  EXPECT_NEAR(state.temperature, 273.15, 0.01);

  // R507 has a glide of less than a thousandth of a kelvin.
  use_mixture({{33, 0.5}, {35, 0.5}}, 2);
  state.pressure = 50e3;
  for (const double enthalpy : {150.0, 200.0, 300.0}) {
    state.enthalpy = enthalpy;
    ASSERT_EQ(flash_mixture(slot_feed(), FlashMode::pressure_enthalpy, state, phases), 0);
    const double vapour = state.vapour_mass_fraction;
    // With so small a glide the temperature hardly tells the vapour share. The phase enthalpies,
    // weighted by mass, must give back the enthalpy asked for.
    EXPECT_NEAR(vapour * phases.vapour.enthalpy + (1 - vapour) * phases.liquid.enthalpy, enthalpy, 0.1);
  }

  use_mixture({{propane, 1}});
  state.pressure = 476.6e3;
  // An enthalpy out of reach gives status 2, one that isn't a number gives 1.
  state.enthalpy = 9000;
  EXPECT_EQ(flash_mixture(slot_feed(), FlashMode::pressure_enthalpy, state, phases), 2);
  state.enthalpy = NAN;
  EXPECT_EQ(flash_mixture(slot_feed(), FlashMode::pressure_enthalpy, state, phases), 1);
}

TEST(PhaseTools, IteratesAreExtrapolatedToTheirLimit) {
  load({{propane, 0.5}, {butane, 0.3}, {isobutane, 0.2}});
  std::array<Fractions, 4> iterates{};
  for (int k = 0; k < 4; ++k) {  // two modes that die out as 0.8^k and 0.5^k
    iterates[k][0] = 1 + std::pow(0.8, k);
    iterates[k][1] = 2 - std::pow(0.5, k);
    iterates[k][2] = 3 + std::pow(0.8, k) + std::pow(0.5, k);
  }
  // The last iterate is still at 1.512, 1.875 and 3.637. The extrapolation replaces it by the
  // limits 1, 2 and 3; four iterates give the three differences needed to separate two modes.
  extrapolate_iterates(iterates, {1, 1, 1});
  EXPECT_NEAR(iterates[3][0], 1, 1e-9);
  EXPECT_NEAR(iterates[3][1], 2, 1e-9);
  EXPECT_NEAR(iterates[3][2], 3, 1e-9);
}

TEST(PhaseTools, ProjectionMapsOneVectorOntoTheOther) {
  load({{propane, 0.5}, {butane, 0.5}});
  const Fractions b = {1, 2}, c = {3, 1};
  Fractions e;
  SquareMatrix<most_components> m;
  m(0, 0) = m(1, 1) = 1;
  // The rank-two correction built from b and c must send b to c, here (1, 2) to (3, 1), whether
  // the vector or the matrix is asked for.
  project_rank_two(m, b, c, b, e, ProjectionMode::of_vector);
  EXPECT_NEAR(e[0], c[0], 1e-12);
  EXPECT_NEAR(e[1], c[1], 1e-12);
  project_rank_two(m, b, c, b, e, ProjectionMode::of_matrix);
  EXPECT_NEAR(e[0], c[0], 1e-12);
  EXPECT_NEAR(e[1], c[1], 1e-12);
  // The correction must keep the matrix symmetric.
  EXPECT_EQ(m(0, 1), m(1, 0));
}
