/*
 * Drives the searches for saturation, density and flash states to their limits and checks the
 * answers: a state that satisfies equilibrium and is found again by another route, or a refusal
 * with the right number and text. Small helpers wrap the searches so that a call returns its
 * report, and a common signature lets the flash routines be run from a table. Everything works on
 * the fluid system loaded last, so a test loads its system before it asks for anything. The later
 * tests stay with blends close to their critical point, poor starting densities and numbers that
 * overflow.
 */
#include <cmath>
#include <functional>

#include "reffluid/common/message_text.h"
#include "reffluid/equations/fugacity.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/flash/flash_pressure_caloric.h"
#include "reffluid/flash/flash_temperature_density.h"
#include "reffluid/flash/flash_temperature_pressure.h"
#include "reffluid/saturation/density.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "reffluid/transport/surface_tension.h"
#include "reffluid/transport/transport.h"
#include "tests/reffluid/fluid_system.h"

// Inputs at and beyond the edges: what is answered there, and how a refusal reads.

namespace reffluid {
namespace {

/// One call for each search, with what it found.
ErrorReport saturate_at_temperature(double t, const Composition& x = pure, Int side = liquid_phase) {
  SaturationState state;
  ErrorReport report;
  find_saturation_at_temperature(t, x, side, state, report);
  return report;
}
ErrorReport saturate_at_pressure(double p, const Composition& x = pure, Int side = liquid_phase) {
  SaturationState state;
  ErrorReport report;
  find_saturation_at_pressure(p, x, side, state, report);
  return report;
}
ErrorReport find_density(double t, double p, Int phase) {
  double d = 0;
  ErrorReport report;
  // The 0 says that d holds no starting value; with 1 the search starts from the density in d.
  find_phase_density(t, p, pure, phase, 0, d, report);
  return report;
}
using Flash = void(double, double, const Composition&, FlashState&, ErrorReport&);
ErrorReport flash(Flash* routine, double first, double second, FlashState& state, const Composition& x = pure) {
  ErrorReport report;
  // Quality is the field checked below: a routine has to set it even when it refuses its input,
  // since the refusals in this file come through here too.
  state.t = state.d = state.q = -1;  // an old state must not shine through
  routine(first, second, x, state, report);
  EXPECT_NE(state.q, -1);
  return report;
}
// Fits flash_ph to the common signature. Pressure and enthalpy are copies here, so the caller's
// values stay as they are whatever the search does with them.
void flash_from_enthalpy(double p, double h, const Composition& x, FlashState& state, ErrorReport& report) {
  flash_ph(p, h, x, state, report);
}
void flash_from_entropy(double p, double s, const Composition& x, FlashState& state, ErrorReport& report) {
  flash_ps(p, s, x, state, report);
}
// The order matters: ComponentsWithoutAShareChangeNothing takes the first two by index, as the
// searches from pressure and from density.
constexpr Flash* flashes[] = {flash_tp, flash_td, flash_from_enthalpy, flash_from_entropy};

TEST(SearchEdges, RefusalsSayWhy) {
  load_fluids("R134A");
  FlashState state;
  // The searches run while this table is being built, which is why the fluid is loaded above it.
  // All flash cases write to the same state, so it holds only the last result and isn't looked at.
  const struct {
    Int number;
    const char* message;  // its beginning
    ErrorReport found;
  } cases[] = {
      {121,
       "[SATT error 121] temperature input to saturation routine is greater than critical temperature; T =  4.000E+02 "
       "K, Tcrit =  3.742E+02 K.",
       saturate_at_temperature(400)},
      {1,
       "[SATT error  1] one or more inputs are out of range:  temperature below lower limit, T =  1.000E+02 K, Tmin =  "
       "1.698E+02 K;",
       saturate_at_temperature(100)},
      {141,
       "[SATP error 141] pressure input to saturation routine is greater than critical pressure; P =  5.000E+03 kPa, "
       "Pcrit =  4.059E+03 kPa.",
       saturate_at_pressure(5000)},
      {144, "[SATP error 144] iteration for saturation state did not converge; P =  1.000E-01 kPa; Gibbs-liq & vap =",
       saturate_at_pressure(0.1)},
      {4, "[SATP error  4] one or more inputs are out of range:    pressure < 0, P = -1.000E+00 kPa;",
       saturate_at_pressure(-1)},
      {201, "[TPRHO error 201] illegal input to TPRHO (kph <= 0); use TPFLSH instead", find_density(300, 1000, 0)},
      {202,
       "[TPRHO error 202] liquid iteration has not converged for T =  3.700E+02 K, P =  1.000E+02 kPa, rho (last "
       "guess) = ",
       find_density(370, 100, liquid_phase)},
      {203, "[TPRHO error 203] vapor iteration has not converged for T =  2.500E+02 K, P =  2.000E+03 kPa, rho",
       find_density(250, 2000, vapour_phase)},
      {1, "[TPFLSH error  1] one or more inputs are out of range:  temperature > 1.5 x upper limit",
       flash(flash_tp, 2000, 100, state)},
      {-1, "[TPFLSH warning -1] one or more inputs are out of range:  temperature above upper limit",
       flash(flash_tp, 460, 100, state)},
      {2, "[TDFLSH error  2] one or more inputs are out of range:   density above upper limit",
       flash(flash_td, 300, 50, state)},
      {249, "[PHFLSH error 249] Input enthalpy is outside limits; H =  1.000E+06 J/mol, Hmin,Hmax = ",
       flash(flash_from_enthalpy, 800, 1e6, state)},
      {269, "[PSFLSH error 269] Input entropy is outside limits; S = -1.000E+02 J/mol-K, Smin,Smax = ",
       flash(flash_from_entropy, 800, -100, state)},
  };
  for (const auto& [number, message, found] : cases) {
    EXPECT_EQ(found.number, number) << message;
    // Some messages go on with values from the iteration, such as the last guess of the density,
    // so only their beginning is compared.
    EXPECT_TRUE(found.message().starts_with(message)) << found.message();
  }
}

TEST(SearchEdges, CriticalAndTriplePointAreStates) {
  for (const std::string& fluid : all_fluids()) {
    load_fluids(fluid);
    CriticalPoint critical;
    ErrorReport report;
    find_critical_point(pure, critical, report);
    EXPECT_EQ(saturate_at_temperature(critical.t).number, 0) << fluid;
    EXPECT_EQ(saturate_at_pressure(critical.p).number, 0) << fluid;
    FlashState state, again;
    EXPECT_EQ(flash(flash_tp, critical.t, critical.p, state).number, 0) << fluid;
    // At the critical point the isotherm is flat: a tiny difference in pressure moves the density
    // a lot. A density 25 % off is therefore accepted, while the temperature found from the
    // enthalpy has to fit within 0.01 K.
    EXPECT_NEAR(state.d, critical.d, 0.25 * critical.d) << fluid;
    EXPECT_EQ(flash(flash_from_enthalpy, critical.p, state.h, again).number, 0) << fluid;
    EXPECT_NEAR(again.t, critical.t, 0.01) << fluid;
    double d = 0;
    // Liquid and vapour become one at the critical temperature, so no surface tension is left, and
    // asking for it there is no error.
    EXPECT_EQ(find_surface_tension(critical.t, d, pure, report), 0) << fluid;
    EXPECT_EQ(report.number, 0) << fluid;

    // Fluids are numbered from 1, so this is the only component of a pure system.
    const double lowest = fluid_state.fluid[1].eos_limits.t_min;
    SaturationState cold;
    find_saturation_at_temperature(lowest, pure, liquid_phase, cold, report);
    EXPECT_EQ(report.number, 0) << fluid << ": " << report.message();
    // The way back from the lowest saturation pressure, which is very small for some fluids, must
    // not be refused as out of range.
    EXPECT_EQ(saturate_at_pressure(cold.p).number, 0) << fluid;
    // Thinner than any saturated vapour, and warm.
    EXPECT_EQ(flash(flash_tp, 0.9 * critical.t, 0.5 * cold.p, state).number, 0) << fluid;
    EXPECT_EQ(flash(flash_from_enthalpy, 0.5 * cold.p, state.h, again).number, 0) << fluid;
    EXPECT_NEAR(again.t, state.t, 0.01) << fluid;
  }
}

TEST(SearchEdges, WhatIsNoNumberIsRefused) {
  for (const char* components : {"R134A", "R32+R125+R134A"}) {
    load_fluids(components);
    const Composition x = fluid_state.ncomp == 1 ? pure : Composition{0.4, 0.2, 0.4};
    // -5 is a proper number but no temperature, pressure or density, and as enthalpy or entropy it
    // lies below what these fluids reach.
    for (const double value : {std::nan(""), double(INFINITY), -double(INFINITY), -5.0}) {
      EXPECT_GT(saturate_at_temperature(value, x).number, 0) << value;
      EXPECT_GT(saturate_at_pressure(value, x).number, 0) << value;
      FlashState state;
      for (Flash* routine : flashes) {
        EXPECT_GT(flash(routine, value, 500, state, x).number, 0) << value;
        EXPECT_GT(flash(routine, 300, value, state, x).number, 0) << value;
      }
      double viscosity, conductivity;
      ErrorReport report;
      find_transport_properties(value, 1, x, viscosity, conductivity, report);
      // Only a report is asked for here, be it warning or error. Both results must carry the
      // marker, because the variables were passed in without a value.
      EXPECT_NE(report.number, 0) << value;
      EXPECT_EQ(viscosity, not_calculated) << value;
      EXPECT_EQ(conductivity, not_calculated) << value;
    }
  }
  // These use the three-component blend that the loop loaded last. The fractions add up to 1.5,
  // which is the composition fault 8; a NaN among them makes the sum NaN and must be refused as
  // well.
  EXPECT_EQ(saturate_at_temperature(300, {0.5, 0.5, 0.5}).number, 8);
  EXPECT_GT(saturate_at_temperature(300, {std::nan(""), 0.5, 0.5}).number, 0);
}

TEST(SearchEdges, ComponentsWithoutAShareChangeNothing) {
  // Gives eleven numbers: temperature, density and quality for three states, each after a detour
  // through its enthalpy, then viscosity and conductivity. The index in a failure tells which one
  // differs, with 9 and 10 being the transport properties.
  const auto properties = [](const Composition& x) {
    std::vector<double> values;
    FlashState state;
    for (const auto& [routine, first, second] :
         {std::tuple(flashes[0], 300.0, 500.0), {flashes[0], 300.0, 3000.0}, {flashes[1], 300.0, 3.0}}) {
      EXPECT_EQ(flash(routine, first, second, state, x).number, 0);
      const double enthalpy = state.h;
      EXPECT_EQ(flash(flash_from_enthalpy, state.p, enthalpy, state, x).number, 0);
      values.insert(values.end(), {state.t, state.d, state.q});
    }
    double viscosity, conductivity;
    ErrorReport report;
    find_transport_properties(300, 12, x, viscosity, conductivity, report);
    values.insert(values.end(), {viscosity, conductivity});
    return values;
  };
  const auto expect_same = [](const std::vector<double>& a, const std::vector<double>& b, double tolerance) {
    // The tolerance is relative to b, so a zero there has to be met exactly.
    for (std::size_t i = 0; i < a.size(); ++i) EXPECT_NEAR(a[i], b[i], tolerance * std::abs(b[i])) << i;
  };
  load_fluids("R32+R125");
  const auto blend = properties({0.7, 0.3});
  load_fluids("R32+R125+R134A");
  expect_same(properties({0.7, 0.3, 0}), blend, 1e-4);
  // Alone in its blend a fluid boils like the pure one. Its transport properties come by way of the mixture.
  const auto in_blend = properties({0, 0, 1});
  // Loading replaces the blend, so its values had to be worked out before this.
  load_fluids("R134A");
  expect_same(in_blend, properties(pure), 0.002);
}

/// A blend's phases at its bubble or dew point: different ones, with the same fugacities.
void expect_equilibrium(const SaturationState& state, const std::string& what) {
  // Two identical phases have equal fugacities as well, so without this check a search that ends
  // with the same phase twice would pass.
  EXPECT_GT(state.d_liquid, 1.05 * state.d_vapour) << what;
  const auto liquid = fugacities(state.t, state.d_liquid, state.x_liquid);
  const auto vapour = fugacities(state.t, state.d_vapour, state.x_vapour);
  // Equilibrium holds for each component by itself; a match in the sum would not be enough.
  for (std::size_t i = 0; i < std::size_t(fluid_state.ncomp); ++i) {
    EXPECT_NEAR(liquid[i], vapour[i], 1e-5 * vapour[i]) << what;
  }
}

TEST(SearchEdges, BlendsFindTheirPhasesOrSayNo) {
  const struct {
    const char* components;
    Composition x;
    double surely_found;  // up to this part of the critical temperature
  } systems[] = {
      {"R125+R143A+R134A", {0.358, 0.604, 0.038}, 0.99},
      {"R32+R125+R134A", {0.381, 0.180, 0.439}, 0.98},
      {"R32+R125", {0.698, 0.302}, 0.98},
      {"R125+R143A", {0.412, 0.588}, 0.99},
      {"R12+R152A", {0.5, 0.5}, 0.98},
      {"R22+R115", {0.5, 0.5}, 0.95},
      {"CO2+BUTANE", {0.4, 0.6}, 0.9},
      {"ETHANE+PROPANE+BUTANE", {0.2, 0.5, 0.3}, 0.97},
  };
  for (const auto& [components, x, surely_found] : systems) {
    load_fluids(components);
    CriticalPoint critical;
    ErrorReport report;
    find_critical_point(x, critical, report);
    for (double part = 0.6; part < 0.9995; part += 0.0037) {
      for (const Int side : {liquid_phase, vapour_phase}) {
        const std::string what = join({components, " at ", std::to_string(part), " of its critical temperature"});
        SaturationState state, again;
        find_saturation_at_temperature(part * critical.t, x, side, state, report);
        // Up to this part a failure counts against the search. Above it a refusal is allowed, but
        // only as error 128, so that other errors still show.
        if (part < surely_found) {
          EXPECT_EQ(report.number, 0) << what << ": " << report.message();
        }
        if (report.number != 0) {
          EXPECT_TRUE(report.message().starts_with("[SATT error 128] ")) << report.message();
          continue;
        }
        expect_equilibrium(state, what);
        find_saturation_at_pressure(state.p, x, side, again, report);
        if (report.number == 0) {
          expect_equilibrium(again, what);
          EXPECT_NEAR(again.t, state.t, 0.001) << what;
        } else {
          // The search by pressure may miss a point that the search by temperature found, but only
          // in the uncertain range near the critical point.
          EXPECT_GT(part, surely_found) << what << ": " << report.message();
        }
      }
    }
  }
}

TEST(SearchEdges, ALiquidIsFoundFromTheDensityOfAnotherState) {
  const struct {
    const char* components;
    Composition x;
  } blends[] = {{"R32+R125", {0.698, 0.302}}, {"R32+R125+R134A", {0.381, 0.180, 0.439}}};
  for (const auto& [components, x] : blends) {
    load_fluids(components);
    for (const double t : {213.15, 323.15, 360.0, 420.0}) {
      for (double p : {4000.0, 15000.0, 45000.0}) {
        if (t > 340 && p < 10000) continue;  // no liquid
        ErrorReport report;
        double expected = 0;
        // The reference is found without a starting value and checked against the pressure
        // equation, before the searches below are measured by it.
        find_phase_density(t, p, x, liquid_phase, 0, expected, report);
        EXPECT_EQ(report.number, 0) << components << ' ' << t << " K, " << p << " kPa";
        EXPECT_NEAR(phase_pressure(t, expected, x), p, 1e-4 * p);
        for (const double factor : {0.5, 1.25, 1.5, 4.0}) {
          // d is both starting value and result, so it is set anew each time. If 16 mol/L is
          // expected, the searches start from 8, 20, 24 and 64, on both sides of the solution, and
          // all must arrive at 16.
          double d = factor * expected;
          find_phase_density(t, p, x, liquid_phase, 1, d, report);
          EXPECT_EQ(report.number, 0) << components << ' ' << t << " K, " << p << " kPa";
          EXPECT_NEAR(d, expected, 1e-5 * expected) << components << ' ' << t << " K, " << p << " kPa, from " << factor;
        }
        FlashState state;
        double pressure = p, enthalpy = phase_enthalpy(t, expected, x);
        flash_ph(pressure, enthalpy, x, state, report);
        EXPECT_EQ(report.number, 0) << report.message();
        // The same liquid has to come out of its enthalpy, where the temperature is unknown and
        // the search has to find it along with the density.
        EXPECT_NEAR(state.t, t, 0.01) << components << ' ' << p << " kPa";
      }
    }
  }
}

TEST(SearchEdges, BlendsThatBoilAlmostAtOnePressureAreFoundFromTheirDensity) {
  load_fluids("R125+R143A");
  const Composition x = {0.412, 0.588};
  for (double t = 217; t < 222; t += 0.5) {
    for (double share = 0.05; share < 1; share += 0.1) {
      SaturationState bubble, dew;
      FlashState state, found;
      ErrorReport report;
      find_saturation_at_temperature(t, x, liquid_phase, bubble, report);
      find_saturation_at_temperature(t, x, vapour_phase, dew, report);
      // Bubble and dew pressure nearly coincide here, so a small step in pressure runs through the
      // whole range of quality. The share places the state between them, from 0.05 next to the
      // bubble point to 0.95 next to the dew point.
      flash_tp(t, bubble.p + share * (dew.p - bubble.p), x, state, report);
      flash_td(t, state.d, x, found, report);
      EXPECT_EQ(report.number, 0) << t << " K, " << share << ": " << report.message();
      // Quality is what is compared: the temperature is given and the pressure hardly changes
      // between the phases, so neither would show a wrong split.
      EXPECT_NEAR(found.q, state.q, 1e-3) << t << " K, " << share;
    }
  }
}

// The lines end up to 2 K below the estimate of that point.
TEST(SearchEdges, BlendsKeepTheirSaturationLineCloseToTheCriticalPoint) {
  const std::pair<const char*, Composition> blends[] = {
      {"R32+R125+R134A", {0.346, 0.301, 0.353}},
      {"R32+R125+R134A", {0.198, 0.600, 0.202}},
      {"R32+R125+R134A", {0.381, 0.180, 0.439}},
      {"R125+R134A+ISOBUTAN", {0.805, 0.128, 0.067}},
      {"R125+R143A+R134A", {0.358, 0.604, 0.038}},
      {"R32+R125", {0.698, 0.302}},
      {"R32+R125", {0.654, 0.346}},
  };
  for (const auto& [components, x] : blends) {
    load_fluids(components);
    CriticalPoint critical;
    ErrorReport report;
    find_critical_point(x, critical, report);
    // Steps of 0.25 are exact in binary, so the loop does reach 2.5 and takes 23 temperatures.
    // Unlike in BlendsFindTheirPhasesOrSayNo no refusal is accepted, in either direction.
    for (double below = 8; below >= 2.5; below -= 0.25) {
      for (const Int side : {liquid_phase, vapour_phase}) {
        const std::string what = join({components, decimal(x[0], 6, 3), decimal(below, 5, 2), " K below"});
        SaturationState state, again;
        find_saturation_at_temperature(critical.t - below, x, side, state, report);
        EXPECT_EQ(report.number, 0) << what;
        expect_equilibrium(state, what);
        find_saturation_at_pressure(state.p, x, side, again, report);
        EXPECT_EQ(report.number, 0) << what;
        EXPECT_NEAR(again.t, state.t, 0.001) << what;
      }
    }
  }
}

TEST(SearchEdges, AVapourHasNoDropOfItsOwnKind) {
  load_fluids("R32+R125+R134A");
  const Composition x = {0.198, 0.600, 0.202};
  // Steps of 0.005 K through a window of about 0.1 K, fine enough to meet a search that goes
  // astray only at single temperatures.
  for (double t = 346.85; t < 346.96; t += 0.005) {
    SaturationState state, again;
    ErrorReport report;
    find_saturation_at_temperature(t, x, vapour_phase, state, report);
    // Ends the test at once, because the pressure of a failed search is no input for the next one.
    ASSERT_EQ(report.number, 0) << t;
    find_saturation_at_pressure(state.p, x, vapour_phase, again, report);
    EXPECT_EQ(report.number, 0) << t;
    EXPECT_NEAR(again.t, t, 0.01);
  }
}

// A second loop in the isotherms of a mixing rule gives phases that are in equilibrium and yet wrong. A blend that
// boils like a pure fluid must near its critical point as that does.
TEST(SearchEdges, TheLiquidOfR410ANearsTheCriticalPointLikeThatOfR32) {
  // Loads its own system on each call and gives the liquid density as a multiple of the critical
  // one. Dividing by the critical values makes different fluids comparable at the same reduced
  // temperature.
  const auto reduced_liquid = [](const char* components, const Composition& x, double reduced_temperature) {
    load_fluids(components);
    CriticalPoint critical;
    SaturationState state;
    ErrorReport report;
    find_critical_point(x, critical, report);
    find_saturation_at_temperature(reduced_temperature * critical.t, x, liquid_phase, state, report);
    EXPECT_EQ(report.number, 0) << components << " at " << reduced_temperature;
    return state.d_liquid / critical.d;
  };
  for (const double t : {0.97, 0.98, 0.985, 0.99, 0.993}) {
    // C++ leaves open which of the two calls runs first. Either order works, because each loads
    // its own fluid and returns a plain number.
    EXPECT_NEAR(reduced_liquid("R32+R125", {0.698, 0.302}, t) / reduced_liquid("R32", pure, t), 1, 0.04) << t;
  }
}

TEST(SearchEdges, AResultThatIsNotFiniteIsAnError) {
  load_fluids("R32+R134A");
  const Composition x = {0.5, 0.5};
  ErrorReport report;
  // Besides NaN, infinities and zero these are finite numbers that make trouble on the way: 1e300
  // overflows when squared, and 1e-320 is so small that its reciprocal is infinite.
  for (const double wild : {std::nan(""), HUGE_VAL, -HUGE_VAL, 1e300, -1e300, 1e-320, 0.0}) {
    CriticalPoint critical;
    find_critical_point({wild, 0.5}, critical, report);
    // One sum stands for all three values, because a NaN or an infinity in one of them keeps the
    // sum from being finite. An error report is just as good an answer; a warning beside such a
    // result is not.
    EXPECT_TRUE(report.number > 0 || std::isfinite(critical.t + critical.p + critical.d)) << wild;
    for (const auto& [first, second] : {std::pair(wild, 300.0), {300.0, wild}, {wild, wild}, {1e-320, wild}}) {
      double d = 0;
      find_phase_density(first, second, x, vapour_phase, 0, d, report);
      EXPECT_TRUE(report.number > 0 || std::isfinite(d)) << first << ", " << second;
      // These are called directly, with bounds as constructed and not filled by a saturation
      // search, so wild input reaches their iteration without the usual steps before it.
      for (const auto search : {flash_two_phases_td, flash_two_phases_ph, flash_two_phases_ps}) {
        SaturationBounds bounds;
        FlashState state;
        search(first, second, x, bounds, state, report);
        EXPECT_TRUE(report.number > 0 || std::isfinite(state.t + state.p + state.q + state.d_liquid + state.d_vapour))
            << first << ", " << second;
      }
    }
  }
}

}  // namespace
}  // namespace reffluid
