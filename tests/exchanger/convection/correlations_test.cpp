/*
 * Compares heat transfer, friction and head inside tubes, on fins and in shells with published
 * correlations, exact solutions and hand calculations. The tests of flow in tubes build a flow
 * from a wanted Reynolds number, while those of the shell side load an oil cooler from the
 * catalogue and then alter its records. Elsewhere the tests ask for trends, such as growth with
 * the flow, no jump between ranges, or less head with more leakage. Input outside a range has to
 * show in the status, which in some cases still comes with a coefficient.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/convection/film_coefficients.h"
#include "exchanger/convection/shell_flow.h"
#include "exchanger/convection/tube_flow.h"
#include "records/instances.h"
#include "tests/exchanger/refrigerant_routes.h"

using namespace exchanger;

namespace {

/// Water at 20 °C: density, heat capacity, viscosity, conductivity.
constexpr FluidProperties cold_water = {998.2f, 4.182f, 0.001002f, 0.5984f};

// A plain tube of 20 × 2 mm: the root diameter equals the outer one, so there are no fins, and the
// area ratio is outside to inside, 0.020 / 0.016 = 1.25.
records::TubeRecord steel_tube() {
  records::TubeRecord tube;
  tube.layout_code = 2;
  tube.tube_type = 2;
  tube.outer_diameter = tube.root_diameter = 0.020f;
  tube.inner_diameter = 0.016f;
  tube.area_ratio = 1.25f;
  return tube;
}

/// Flow at this Reynolds number in a 3 m long tube whose wall is as warm as the fluid, but for buoyancy's sake.
TubeFlow flow_at(double reynolds, const FluidProperties& fluid, double diameter) {
  // The velocity follows from Re = v d ρ / μ. For water at Re = 10 000 in 16 mm it is 0.627 m/s,
  // which over 2.01e-4 m² makes 1.26e-4 m³/s. The wall has the viscosity of the fluid, so a
  // correction for their ratio stays at 1, while the slightly different density and temperature
  // keep the buoyancy from being exactly zero.
  TubeFlow flow;
  flow.section = Real(M_PI / 4 * diameter * diameter);
  flow.length = 3;
  flow.volume_flow = Real(reynolds * fluid.viscosity / fluid.density / diameter * flow.section);
  flow.temperature = 20;
  flow.wall_temperature = 19.9f;
  flow.fluid = fluid;
  flow.wall = {fluid.density * 1.00002f, fluid.viscosity};
  return flow;
}

/// V. Gnielinski, Int. Chem. Eng. 16 (1976) 359, with the friction factor of Filonenko.
double gnielinski(double reynolds, double prandtl, double diameter_to_length) {
  // The division by 8 is already in xi, so it doesn't appear again below. The factor Re - 1000
  // makes the formula useless at or below 1000. The last factor is for the entrance: 16 mm over 3
  // m adds about 3 %.
  const double xi = std::pow(1.82 * std::log10(reynolds) - 1.64, -2) / 8;
  return xi * (reynolds - 1000) * prandtl / (1 + 12.7 * std::sqrt(xi) * (std::pow(prandtl, 2.0 / 3) - 1)) *
         (1 + std::pow(diameter_to_length, 2.0 / 3));
}

/// F. W. Dittus and L. M. K. Boelter, Univ. Calif. Publ. Eng. 2 (1930) 443.
double dittus_boelter(double reynolds, double prandtl) {
  return 0.023 * std::pow(reynolds, 0.8) * std::pow(prandtl, 0.4);
}

// Each pair of Reynolds and Prandtl numbers must come within 12 % of the reference. The film must
// also agree with itself: its Reynolds number is the one asked for, and the coefficient returned
// is Nu λ / d.
TEST(TubeFlow, TurbulentFlowAgreesWithDittusAndBoelter) {
  const auto tube = steel_tube();
  for (const double reynolds : {12e3, 29e3, 31e3, 1e5, 5e5}) {
    for (const double prandtl : {0.8, 7.0, 40.0}) {
      FluidProperties fluid = cold_water;
      // The Prandtl number is set through the conductivity alone, so viscosity and flow stay as
      // they are. Heat capacity is in kJ/(kg K), hence the 1000: for Pr = 7 this gives 0.001002 ·
      // 4182 / 7 = 0.599 W/(m K).
      fluid.conductivity = Real(fluid.viscosity * 1000 * fluid.heat_capacity / prandtl);
      TubeFilm film;
      Status status = -1;
      const double coefficient = tube_coefficient(tube, flow_at(reynolds, fluid, 0.016), film, status);
      EXPECT_EQ(status, 0);
      EXPECT_NEAR(film.reynolds, reynolds, 1e-4 * reynolds);
      EXPECT_NEAR(coefficient, film.nusselt * fluid.conductivity / 0.016, 1e-3 * coefficient);
      const double expected = dittus_boelter(reynolds, prandtl);
      EXPECT_NEAR(film.nusselt, expected, 0.12 * expected) << reynolds << " " << prandtl;
    }
  }
}

TEST(TubeFlow, LaminarFlowAndTheWayOut) {
  const auto tube = steel_tube();
  TubeFilm film;
  Status status = -1;
  // Fully developed laminar flow: 3.66 (Graetz).
  tube_coefficient(tube, flow_at(10, cold_water, 0.016), film, status);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(film.nusselt, 3.66, 0.02);
  // Sieder and Tate (1936): 1.86 (Re Pr d/L)^(1/3) while the flow develops.
  const double prandtl = 7.0;
  tube_coefficient(tube, flow_at(1000, cold_water, 0.016), film, status);
  // In numbers 1000 · 7 · 0.016 / 3 = 37.3, whose cube root 3.34 times 1.86 gives about 6.2.
  EXPECT_NEAR(film.nusselt, 1.86 * std::cbrt(1000 * prandtl * 0.016 / 3), 0.25 * film.nusselt);
  // No jump and no fall on the way to turbulent flow, in level and in upright tubes.
  for (const Real inclination : {0.0f, 45.0f, 90.0f}) {
    double last = 0;
    // Steps of 2 % are fine enough to land near any change of formula between 500 and 40 000.
    // Turbulent flow gains about 1.6 % a step, so a rise of 10 % betrays a jump.
    for (double reynolds = 500; reynolds < 40000; reynolds *= 1.02) {
      TubeFlow flow = flow_at(reynolds, cold_water, 0.016);
      flow.inclination = inclination;
      tube_coefficient(tube, flow, film, status);
      ASSERT_EQ(status, 0) << reynolds;
      EXPECT_GT(film.nusselt, last) << reynolds;
      // The first step has nothing before it to be compared with.
      if (last > 0) {
        EXPECT_LT(film.nusselt, 1.1 * last) << reynolds;
      }
      last = film.nusselt;
    }
  }
}

// The status says how far the answer can be used. With 5 or 6 the correlation is stretched, but a
// coefficient still comes back; with 8 there is none. Bounds of 0 and 0 then force the Nusselt
// number to be exactly zero, and the last check of the loop wants the coefficient to be zero as
// well.
TEST(TubeFlow, EveryTubeTypeAnswersOrSaysWhyNot) {
  struct Case {
    const char* about;
    Int type;
    double reynolds, prandtl;
    Status status;
    double least, most;  // Nusselt number as a multiple of Gnielinski's for a smooth tube
  };
  constexpr Case cases[] = {
      {"rough tube", 4, 2e4, 7, 0, 1.0, 2.5},
      {"corrugated tube", 6, 2e4, 7, 0, 1.2, 3},
      {"first ribbed tube", 8, 2e4, 7, 0, 1.0, 3},
      {"first ribbed tube between the regimes", 8, 5000, 7, 6, 0.5, 3},
      {"first ribbed tube, viscous", 8, 2e4, 90, 5, 0.5, 3},
      {"second ribbed tube", 9, 2e4, 7, 0, 1.0, 3},
      {"first enhanced tube", 10, 2e4, 7, 0, 1.0, 4},
      {"first enhanced tube beyond its range", 10, 2e4, 30, 8, 0, 0},
      {"second enhanced tube", 11, 2e4, 7, 0, 1.0, 4},
      {"second enhanced tube, laminar", 11, 1990, 7, 8, 0, 0},
  };
  for (const Case& c : cases) {
    auto tube = steel_tube();
    tube.tube_type = c.type;
    // All types get the same ribs of 0.2 mm, also those for which the height may not matter.
    tube.rib_height = 0.0002f;
    FluidProperties fluid = cold_water;
    fluid.conductivity = Real(fluid.viscosity * 1000 * fluid.heat_capacity / c.prandtl);
    TubeFilm film;
    Status status = -1;
    const Real coefficient = tube_coefficient(tube, flow_at(c.reynolds, fluid, 0.016), film, status);
    EXPECT_EQ(status, c.status) << c.about;
    const double smooth = gnielinski(c.reynolds, c.prandtl, 0.016 / 3);
    EXPECT_GE(film.nusselt, c.least * smooth) << c.about;
    EXPECT_LE(film.nusselt, c.most * smooth) << c.about;
    EXPECT_EQ(coefficient > 0, c.most > 0) << c.about;
  }
}

/// Colebrook's equation.
double colebrook(double reynolds, double relative_roughness) {
  // The unknown stands on both sides, so the equation is solved by repeated insertion. The start
  // of 8 means f = 1/64. For Re = 20 000 and a relative roughness of 0.003125 the root runs 8,
  // 5.47, 5.63, 5.62 and settles at f = 0.0317, so 50 rounds are ample.
  double root = 8;  // 1 / √f
  for (int i = 0; i < 50; ++i) root = -2 * std::log10(relative_roughness / 3.71 + 2.51 * root / reynolds);
  return 1 / (root * root);
}

TEST(TubeFlow, FrictionAgreesWithColebrook) {
  Status status = -1;
  for (const double reynolds : {5e3, 2e4, 1e5, 1e6})
    for (const auto& [roughness_class, roughness] : {std::pair{0, 5e-5}, {1, 1.5e-6}, {5, 2.5e-4}}) {
      const double expected = colebrook(reynolds, roughness / 0.016);
      EXPECT_NEAR(tube_friction_factor(Real(reynolds), 0.016f, roughness_class, 0, 2, status), expected,
                  0.025 * expected);
    }
  // Laminar flow doesn't feel the roughness: 64 / 2000 = 0.032.
  EXPECT_FLOAT_EQ(tube_friction_factor(2000, 0.016f, 0, 0, 2, status), 0.032f);
  // A class beyond the known ones is treated like class 5.
  EXPECT_FLOAT_EQ(tube_friction_factor(1e5f, 0.016f, 9, 0, 2, status),
                  tube_friction_factor(1e5f, 0.016f, 5, 0, 2, status));
  // Without flow there is no friction factor; the function returns 0 and status 1 instead of
  // dividing by zero.
  EXPECT_EQ(tube_friction_factor(0, 0.016f, 0, 0, 2, status), 0);
  EXPECT_EQ(status, 1);
  // Hand computation: 4 passes of 2.34 m at 0.92 m/s, f = 0.0347: 4 · (0.0347 · 2.34 / 0.016 + 2) · 0.0432 m.
  EXPECT_NEAR(tube_head(steel_tube(), 0.0347f, 2.34f, 4, 0.92f, 10880, status), 1.222, 0.003);
}

TEST(Fins, RoundFinsAgreeWithTheExactSolution) {
  const struct {
    double root, tip, thickness, conductivity, coefficient;
  } cases[] = {{0.0175, 0.019, 0.0004, 380, 3000}, {0.05, 0.09, 0.006, 186, 50}, {0.016, 0.030, 0.0005, 50, 300}};
  for (const auto& c : cases) {
    // The temperature field of a round fin with an insulated tip, in Bessel functions.
    const double m = std::sqrt(2 * c.coefficient / (c.conductivity * c.thickness)), root = m * c.root / 2,
                 tip = m * c.tip / 2;
    using std::cyl_bessel_i, std::cyl_bessel_k;
    // Both diameters are made dimensionless as m r. The 2 in m stands for the two faces of the
    // fin. For the first case m = √(2 · 3000 / (380 · 0.0004)) = 199 per metre, so root and tip
    // become 1.74 and 1.89.
    const double flux = cyl_bessel_k(1, root) * cyl_bessel_i(1, tip) - cyl_bessel_i(1, root) * cyl_bessel_k(1, tip);
    const double base = cyl_bessel_i(0, root) * cyl_bessel_k(1, tip) + cyl_bessel_k(0, root) * cyl_bessel_i(1, tip);
    const double exact = 2 * root / (tip * tip - root * root) * flux / base;
    const Fin fin = {Fin::Shape::annular, Real(c.conductivity), Real(c.thickness), 0, Real(c.tip), Real(c.root)};
    Status status = -1;
    EXPECT_NEAR(fin_efficiency(Real(c.coefficient), fin, status), exact, 0.015) << c.root;
    EXPECT_EQ(status, 0);
  }
  Status status = -1;
  // A fin without any data counts as no hindrance, with efficiency 1. A straight fin with a
  // thickness but no extent is an error, with efficiency 0.
  EXPECT_EQ(fin_efficiency(50, {}, status), 1);
  EXPECT_EQ(fin_efficiency(50, {Fin::Shape::straight, 50, 0.001f, 0, 0, 0}, status), 0);
  EXPECT_EQ(status, 1);
}

TEST(NaturalConvection, AgreesWithChurchillAndChu) {
  // Churchill and Chu (1975) for a horizontal cylinder in water at 20 °C, walls 5 K colder, d = 20 mm:
  // Gr = g · 0.0004 · 5 · d³ / ν² = 1.557e5, Pr = 7.0, Ra = 1.09e6, Nu = (0.6 + 0.387 · Ra^(1/6) / 1.066)² = 18.35.
  Int range_code = -1;
  Status status = -1;
  const double coefficient = 18.35 * 0.5984 / 0.02;
  // The function is given the heat and not the wall temperature: 549 W/(m² K) · 5 K / 1000 = 2.745
  // kW. It has to find the 5 K by itself, because the coefficient depends on the difference that
  // it causes.
  const Real found =
      natural_convection_coefficient(20, Real(coefficient * 5 / 1000), 1, 0.02f, cold_water, range_code, status);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(found, coefficient, 0.03 * coefficient);
  FluidProperties thick = cold_water;
  thick.viscosity = 2;
  // Such a thick fluid lies outside the correlation. A coefficient still comes back, but status
  // and range code both say so.
  EXPECT_GT(natural_convection_coefficient(20, 0.1f, 1, 0.02f, thick, range_code, status), 0);
  EXPECT_EQ(status, 4);
  EXPECT_EQ(range_code, 1);
}

class ShellFlow : public RefrigerantRoutes {
 protected:
  void SetUp() override {
    RefrigerantRoutes::SetUp();
    load(Position::high_oil_cooler, "XOCS", "212440");
    apparatus = apparatus_of(Position::high_oil_cooler);
  }
  Apparatus apparatus;
};

// The viscosity at the wall is that of the fluid, so no correction for it enters the comparison.
TEST_F(ShellFlow, CoefficientFollowsDonohue) {
  // D. A. Donohue, Ind. Eng. Chem. 41 (1949) 2499: Nu = 0.23 Re^0.6 Pr^(1/3), with the mean of the mass velocities
  // across the bundle and through the window. By hand for 0.005 m³/s of water: free width 0.21 − 7.75 · 0.02 = 0.055 m,
  // 45 baffle spaces of 0.0471 m, window 0.00326 m².
  const double spaces = apparatus.definition.baffle_spaces;
  const double spacing = (2.4 - 0.06 - (spaces - 1) * 0.005) / spaces;
  // The geometric mean of two mass velocities is the flow over the root of the product of both
  // areas. Here that gives about 1.72 m/s, Re = 34 300 and a coefficient near 6900 W/(m² K).
  const double velocity = 0.005 / std::sqrt(spacing * 0.055 * apparatus.geometry.window_area);
  const double reynolds = velocity * 0.02 * 998.2 / 0.001002;
  const double expected = 0.23 * std::pow(reynolds, 0.6) * std::cbrt(7.003) * 0.5984 / 0.02;
  ShellFilm film;
  Status status = -1;
  EXPECT_NEAR(baffled_shell_coefficient(apparatus, 0.005f, cold_water, cold_water.viscosity, film, status), expected,
              0.005 * expected);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(film.velocity, velocity, 0.003 * velocity);
  EXPECT_NEAR(film.reynolds, reynolds, 0.003 * reynolds);
}

// Twice the flow must cost about four times the head. Leaks past the baffles and a bypass around
// the bundle each lower it, because less flow crosses the tubes, and sealing strips win part of
// the bypass back.
TEST_F(ShellFlow, PressureDropFollowsTheStreams) {
  const auto head = [this](Real flow, Real viscosity = 0.001f) {
    Status status = -1;
    const Real found = baffled_shell_head(apparatus, flow, 998, viscosity, status);
    EXPECT_EQ(status, 0);
    return found;
  };
  const Real usual = head(0.004f);
  EXPECT_GT(usual, 0);
  EXPECT_NEAR(head(0.008f) / usual, 4, 0.5);
  EXPECT_GT(head(0.004f, 0.02f), usual);
  apparatus.definition.baffle_clearance = 0.004f;  // more leaks past the baffles
  EXPECT_LT(head(0.004f), 0.9f * usual);
  // The baffles are tight again, so the next comparison shows the effect of the gap around the
  // bundle.
  apparatus.definition.baffle_clearance = 0.0015f;
  apparatus.definition.bundle_clearance = 0.03f;
  const Real with_bypass = head(0.004f);
  EXPECT_LT(with_bypass, usual);
  apparatus.definition.sealing_strips = 4;
  EXPECT_GT(head(0.004f), with_bypass);
  Status status = -1;
  // The loss in the nozzle needs its area, so zero ends in status 1 and no head.
  apparatus.geometry.nozzle_area[2] = 0;
  EXPECT_EQ(baffled_shell_head(apparatus, 0.004f, 998, 0.001f, status), 0);
  EXPECT_EQ(status, 1);
}

TEST_F(ShellFlow, LowFinsAndLongitudinalFlow) {
  ShellFilm film;
  Status status = -1;
  const Real plain = baffled_shell_coefficient(apparatus, 0.005f, cold_water, 0.001f, film, status);
  auto& tube = apparatus.tube;
  // Layout code 1 turns the plain tube into one with low fins, which need a root diameter smaller
  // than the outer one. They must help, but by less than 2.2 times.
  tube.layout_code = 1;
  tube.root_diameter = 0.0175f;
  tube.fin_thickness = 0.0004f;
  tube.fin_conductivity = 380;
  tube.fin_share = 0.7f;
  const Real finned = baffled_shell_coefficient(apparatus, 0.005f, cold_water, 0.001f, film, status);
  EXPECT_EQ(status, 0);
  EXPECT_GT(finned, plain);
  EXPECT_LT(finned, 2.2f * plain);
  tube.root_diameter = 0.02f;  // no fins at all
  baffled_shell_coefficient(apparatus, 0.005f, cold_water, 0.001f, film, status);
  EXPECT_EQ(status, 1);

  // Along the tubes the shell is a pipe with the hydraulic diameter of its gaps: Nu = 0.021 Re^0.8 Pr^0.43 (Mikheev).
  tube.layout_code = 2;
  apparatus.definition.baffle_spaces = 1;
  // The hydraulic diameter is four times the free section over the wetted perimeter. With π/4 and
  // π cancelled this is (D² - n d²) / (D + n d), where D = 0.21 m, D² = 0.0441, d = 0.02 m and d²
  // = 0.0004.
  const double tubes = apparatus.geometry.tube_count, gap = (0.0441 - tubes * 0.0004) / (0.21 + tubes * 0.02);
  const double velocity = 0.02 / (M_PI / 4 * (0.0441 - tubes * 0.0004));
  const double reynolds = velocity * gap * 998.2 / 0.001002;
  const double expected = 0.021 * std::pow(reynolds, 0.8) * std::pow(7.003, 0.43) * 0.5984 / gap;
  EXPECT_NEAR(baffled_shell_coefficient(apparatus, 0.02f, cold_water, cold_water.viscosity, film, status), expected,
              0.005 * expected);
}

TEST_F(ShellFlow, PlateFins) {
  auto& tube = apparatus.tube;
  tube.fin_thickness = 0.0002f;
  tube.fin_conductivity = 200;
  tube.fin_share = 0.9f;
  tube.area_ratio = 1.2f;
  ShellFilm film;
  Status status = -1;
  const Real slow = plate_fin_coefficient(apparatus, 0.002f, cold_water, film, status);
  EXPECT_EQ(status, 0);
  EXPECT_GT(film.reynolds, 4);
  EXPECT_GT(plate_fin_coefficient(apparatus, 0.004f, cold_water, film, status), slow);
  apparatus.geometry.row_count = 10;
  const Real head = plate_fin_head(apparatus, 0.002f, 998, 0.001f, status);
  EXPECT_EQ(status, 0);
  // 2^1.3 is 2.46, so doubling the flow must raise the head by a factor between about 1.96 and
  // 2.96, clearly less than the 4 of fully turbulent flow.
  EXPECT_NEAR(plate_fin_head(apparatus, 0.004f, 998, 0.001f, status) / head, std::pow(2, 1.3), 0.5);
  tube.fin_thickness = 0.0009f;  // thicker than their distance
  plate_fin_coefficient(apparatus, 0.002f, cold_water, film, status);
  EXPECT_EQ(status, 1);
}

TEST(InnerFinnedTube, ItsRangesJoinAndItsFinsCountWithTheirEfficiency) {
  // This oil has Pr = 0.02 · 1900 / 0.13 = 292.3 and, in a tube of 10 mm, λ / d = 13. Both numbers
  // return in the hand calculation below.
  constexpr FluidProperties oil{870, 1.9f, 0.02f, 0.13f};
  records::TubeRecord tube;
  tube.inner_diameter = 0.01f;
  tube.inner_fin_height = 0.003f;
  tube.inner_fin_thickness = 0.0002f;
  tube.inner_fin_conductivity = 200;
  tube.inner_fin_share = 0.7f;
  TubeFilm film;
  Status status = -1;
  const auto at = [&](double reynolds) {
    return inner_finned_tube_coefficient(tube, Real(reynolds * oil.viscosity / oil.density / 0.01), oil, film, status);
  };
  // The correlation changes at these Reynolds numbers. A step of 0.2 % across each border may move
  // the coefficient by no more than 3 %.
  for (const double border : {100, 1000, 5000, 10000}) EXPECT_NEAR(at(1.001 * border) / at(0.999 * border), 1, 0.03);

  const double coefficient = at(500), bare = 0.2991 * std::pow(500, 0.5468) * std::cbrt(292.3) * 13;
  // With a bare coefficient of about 772 W/(m² K), m is 0.59 and the fins work at tanh(m) / m =
  // 0.90. They make up 0.7 of the surface and the bare wall 0.3, so the whole counts with 0.93.
  const double m = 0.003 * std::sqrt(2 * bare / (200 * 0.0002));
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(coefficient / (bare * (0.3 + 0.7 * std::tanh(m) / m)), 1, 0.01);
  // Too slow a flow still gets a coefficient along with its status, while one above the range gets
  // none.
  EXPECT_GT(at(2), 0);
  EXPECT_EQ(status, finned_tube_status::too_slow);
  EXPECT_EQ(at(21000), 0);
  EXPECT_NE(status, 0);
}

}  // namespace
