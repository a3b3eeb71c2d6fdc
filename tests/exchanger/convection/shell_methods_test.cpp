/*
 * Holds two ways to calculate the shell side, Bell-Delaware and VDI, against a published example,
 * against each other on catalogue models, and against correlations for tube banks. Most tests
 * start from the same hand-filled cooler and change a few fields, so an expectation depends on
 * that cooler and on the changes before it. Bell-Delaware answers through a status and gives its
 * pressure drop in Pa; VDI answers through a finding with an error and a warning and gives a head
 * in metres.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/convection/bell_delaware.h"
#include "exchanger/convection/bell_delaware_heat.h"
#include "exchanger/convection/bell_delaware_pressure.h"
#include "exchanger/convection/vdi_shell_side.h"
#include "exchanger/run_state.h"
#include "records/instances.h"
#include "tests/slot_messages.h"

using namespace exchanger;

namespace {

/// The methanol cooler of R. K. Sinnott, Coulson and Richardson's Chemical Engineering 6, examples 12.1 and 12.3:
/// 27.8 kg/s around 918 tubes in a shell of 894 mm.
Apparatus methanol_cooler() {
  Apparatus apparatus;
  auto& [definition, tube, geometry] = apparatus;
  definition.baffle_spaces = 13;
  definition.shell_diameter = 0.894f;
  definition.baffle_edge_distance = 0.2235f;  // 25 % cut
  definition.central_spacing = 0.356f;
  definition.end_spacing = 0.42f;
  definition.baffle_thickness = 0.005f;
  definition.baffle_clearance = 0.0024f;
  definition.bundle_clearance = 0.034f;
  definition.passes = 2;
  definition.tube_length = 4.83f;
  definition.end_zone_allowance = 0.03f;
  definition.inlet_nozzle_diameter = 0.325f;
  tube.outer_diameter = tube.root_diameter = 0.02f;
  tube.hole_clearance = 0.0004f;
  // The tubes stand in equilateral triangles, so the rows lie 0.025 · √3 / 2 = 0.02165 m apart.
  geometry.pitch[pitch::across] = 0.025f;
  geometry.pitch[pitch::along] = 0.02165f;
  geometry.layout = 1;
  geometry.tube_count = 918;
  geometry.centre_row_tubes = 33;
  geometry.window_tubes = 165;
  geometry.window_count = 7;
  geometry.compartment_rows = geometry.tip_rows = 18;
  geometry.window_area = 0.0709f;
  geometry.nozzle_area[2] = geometry.nozzle_area[3] = 0.083f;
  return apparatus;
}
constexpr FluidProperties methanol = {750, 2.84f, 0.34e-3f, 0.19f};
constexpr Real methanol_flow = 27.8f / 750;
// Agrees with the properties above: 0.34e-3 · 2840 / 0.19 = 5.1. It is passed separately to the
// VDI method, so both have to be changed together.
constexpr Real methanol_prandtl = 5.1f;

class ShellMethods : public testing::Test {
 protected:
  // Records and run state are global, so values from an earlier test would otherwise carry over
  // into this one.
  void SetUp() override {
    records::reset_records();
    forget_run_state();
  }
  Status status = -1;
  ShellFilm film;
  VdiFinding finding;
};

// Both methods must land within 15 % of the published coefficient, that is between about 1354 and
// 1832 W/(m² K).
TEST_F(ShellMethods, WorkedExample) {
  constexpr double published = 1593;  // W/(m² K), example 12.3
  const Apparatus apparatus = methanol_cooler();
  EXPECT_NEAR(bell_delaware_coefficient(apparatus, methanol_flow, methanol, methanol.viscosity, status), published,
              0.15 * published);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(vdi_coefficient(apparatus, methanol_flow, methanol, methanol_prandtl, finding), published,
              0.15 * published);
  EXPECT_EQ(finding.error, 0);
  EXPECT_EQ(finding.warning, 0);
  // The flow crosses the bundle at about 0.6 m/s, 13 times, and takes some kPa for it.
  const double drop = bell_delaware_pressure_drop(apparatus, methanol_flow, methanol, methanol.viscosity, film, status);
  EXPECT_NEAR(film.velocity, 0.6, 0.15);
  EXPECT_GT(drop, 3000);
  EXPECT_LT(drop, 10000);
  const double head = vdi_shell_head(apparatus, methanol_flow, methanol, {750, methanol.viscosity}, finding);
  // The head is in metres of methanol, and ρ g = 750 · 9.81 turns it into Pa. The lower bound of
  // 3000 Pa is thus 0.41 m.
  EXPECT_GT(head * 750 * 9.81, 3000);
  EXPECT_LT(head * 750 * 9.81, 10000);
}

TEST_F(ShellMethods, BothMethodsAgreeOnTheCatalogue) {
  records::poller_state.data_path = DATA_FOLDER "/";
  constexpr FluidProperties water = {999.7f, 4.19f, 1.3e-3f, 0.58f};
  for (const char* model : {"212440", "322440", "413040", "614220", "815420"}) {
    Text<20> class_code;
    LoadFailure detail;
    load_model(Position::evaporator, "EDRH", model, class_code, detail, status);
    ASSERT_EQ(status, 0) << model;
    Apparatus apparatus = apparatus_of(Position::evaporator);
    // Starting from zero makes the first velocity prove that all four results are positive; after
    // that each must exceed its value at the lower velocity.
    Real last[4] = {};
    for (const Real velocity : {0.3f, 0.6f, 1.0f}) {
      // The velocity is meant in the free section of the bundle, so models of different size are
      // compared at like conditions.
      const Real flow = velocity * apparatus.geometry.cross_flow_area[0];
      const Real results[] = {
          vdi_coefficient(apparatus, flow, water, 9.4f, finding),
          vdi_shell_head(apparatus, flow, water, {999.7f, 1.3e-3f}, finding),
          bell_delaware_coefficient(apparatus, flow, water, 1.3e-3f, status),
          bell_delaware_pressure_drop(apparatus, flow, water, 1.3e-3f, film, status) / (999.7f * 9.81f),
      };
      EXPECT_NEAR(results[0], results[2], 0.45 * results[0]) << model << " " << velocity;
      // The logarithm treats both directions alike: neither head may be three times the other. It
      // also fails for a head of zero or less.
      EXPECT_LT(std::abs(std::log(results[1] / results[3])), std::log(3)) << model << " " << velocity;
      for (int i = 0; i < 4; ++i) EXPECT_GT(results[i], last[i]) << model << " " << velocity;
      std::ranges::copy(results, last);
    }
  }
}

// The first half closes all three gaps, so no flow escapes the tubes. The second half opens only
// the gap around the bundle again, where more sealing strips must raise the VDI coefficient.
TEST_F(ShellMethods, ATightBundleTransfersMost) {
  Apparatus apparatus = methanol_cooler();
  const auto coefficient = [&] {
    return bell_delaware_coefficient(apparatus, methanol_flow, methanol, methanol.viscosity, status);
  };
  const Real usual = coefficient();
  apparatus.definition.baffle_clearance = apparatus.definition.bundle_clearance = apparatus.tube.hole_clearance = 0;
  EXPECT_GT(coefficient(), 1.2 * usual);
  EXPECT_EQ(status, 0);
  apparatus.definition.sealing_strips = 2;
  apparatus.definition.bundle_clearance = 0.034f;
  const Real sealed = vdi_coefficient(apparatus, methanol_flow, methanol, methanol_prandtl, finding);
  apparatus.definition.sealing_strips = 6;
  EXPECT_GT(vdi_coefficient(apparatus, methanol_flow, methanol, methanol_prandtl, finding), sealed);
}

/// A. Žukauskas, Adv. Heat Transfer 8 (1972) 93, staggered banks: Nu = 0.35 (a/b)^0.2 Re^0.6 Pr^0.36.
/// E. S. Gaddis and V. Gnielinski, Int. Chem. Eng. 25 (1985) 1; the drags are worked out by hand.
TEST_F(ShellMethods, OneMoreRowCostsItsDrag) {
  constexpr Int staggered = 1, in_line = 2;
  // The gaps are the narrowest way between the 33 tubes of the centre row. In line these are 32
  // gaps of 0.03 - 0.02 = 0.01 m. In the staggered case the diagonal pitch is √(0.02² + 0.015²) =
  // 0.025 m, which leaves 0.005 m twice per tube, 0.32 m in all, less than the 0.64 m straight
  // across.
  const struct {
    const char* about;
    Int layout;
    Real across, along;  // pitches, m
    double gaps;         // m, between the tubes of the centre row
    double reynolds, drag;
  } cases[] = {
      {"in line, turbulent", in_line, 0.03f, 0.03f, 32 * 0.01, 20000, 0.0683},
      {"in line, the laminar part fades", in_line, 0.03f, 0.03f, 32 * 0.01, 200, 0.4617},
      {"staggered, narrowest on the diagonal", staggered, 0.04f, 0.015f, 64 * 0.005, 20000, 0.2849},
  };
  for (const auto& c : cases) {
    Apparatus apparatus = methanol_cooler();
    auto& [definition, tube, geometry] = apparatus;
    // Without leaks, and with end spaces as wide as the central ones, the velocity is the same in
    // each space and can be worked out from the flow.
    definition.baffle_clearance = tube.hole_clearance = 0;
    definition.end_spacing = definition.central_spacing;
    geometry.layout = c.layout;
    geometry.pitch[pitch::across] = c.across;
    geometry.pitch[pitch::along] = c.along;
    const double velocity = c.reynolds * methanol.viscosity / methanol.density / tube.outer_diameter;
    const Real flow = Real(velocity * definition.central_spacing * (c.gaps + 2 * definition.bundle_clearance));
    const auto head = [&] {
      return vdi_shell_head(apparatus, flow, methanol, {methanol.density, methanol.viscosity}, finding);
    };
    const Real before = head();
    ++geometry.tip_rows;
    // Turns the added head into a drag per baffle space in velocity heads. At Re = 20 000 the
    // velocity is 0.453 m/s and its head 0.01047 m, so a drag of 0.0683 in 13 spaces adds only
    // 0.0093 m.
    const double drag = (head() - before) / definition.baffle_spaces * 2 * 9.81 / (velocity * velocity);
    EXPECT_NEAR(drag / c.drag, 1, 0.005) << c.about;
  }
}

TEST_F(ShellMethods, IdealBankAgreesWithZukauskas) {
  for (const double reynolds : {2e3, 1e4, 1e5}) {
    const double colburn = ideal_colburn_factor(0.025, 0.02, reynolds);
    // The pitches are divided by the tube diameter: 0.025 / 0.02 = 1.25 across and 0.02165 / 0.02
    // = 1.0825 along. At Re = 10 000 this gives 0.0090. The small remainder between Pr^0.36 and
    // Pr^(1/3) is dropped and falls under the 20 %.
    const double expected = 0.35 * std::pow(1.25 / 1.0825, 0.2) * std::pow(reynolds, -0.4);  // Nu / (Re Pr^(1/3))
    EXPECT_NEAR(colburn, expected, 0.2 * expected) << reynolds;
  }
}

TEST_F(ShellMethods, MembersJoinAtTheirBounds) {
  EXPECT_NEAR(row_factor(2, 4), 0.998951, 1e-6);
  EXPECT_NEAR(row_factor(1, 0), 0.68, 1e-6);
  EXPECT_EQ(row_factor(0, 4), 0);
  EXPECT_EQ(crossflow_fraction(0.1, 500), 1);
  // Steps just across the bounds of the ranges: 10, 100 and 1000 for the heat transfer, ten times
  // as much for the friction. The pieces don't meet exactly, so a small jump is allowed.
  for (const double reynolds : {10.0, 100.0, 1000.0}) {
    const double below = ideal_colburn_factor(0.025, 0.02, reynolds);
    EXPECT_NEAR(ideal_colburn_factor(0.025, 0.02, 1.0001 * reynolds), below, 0.05 * below) << reynolds;
    const double friction = ideal_friction_factor(0.025, 0.02, 10 * reynolds);
    EXPECT_NEAR(ideal_friction_factor(0.025, 0.02, 10.001 * reynolds), friction, 0.12 * friction) << reynolds;
  }
  EXPECT_EQ(friction_reynolds_factor(150), 1.7);
  EXPECT_NEAR(friction_reynolds_factor(150.001), 1.7, 0.01);
  EXPECT_NEAR(friction_reynolds_factor(5000.1), friction_reynolds_factor(5000), 0.01);
}

// Each row spoils one thing in a cooler that otherwise works. An error leaves no coefficient,
// whereas a warning still gives one and also raises a message for the evaporator.
TEST_F(ShellMethods, WhatCantBeIsNamed) {
  struct Case {
    const char* about;
    void (*change)(Apparatus&);
    Int error, warning;
  };
  // Some values follow from the cooler. Two windows of 459 tubes hold all 918 and leave none
  // between them, and 33 tubes of 0.03 m need 0.99 m in a shell of 0.894 m.
  const Case cases[] = {
      {"one baffle space", [](Apparatus& a) { a.definition.baffle_spaces = 1; }, 10, 0},
      {"no spacing", [](Apparatus& a) { a.definition.central_spacing = 0; }, 1, 0},
      {"no tubes", [](Apparatus& a) { a.geometry.tube_count = 0; }, 2, 0},
      {"unknown layout", [](Apparatus& a) { a.geometry.layout = 3; }, 3, 0},
      {"all tubes in the windows", [](Apparatus& a) { a.geometry.window_tubes = 459; }, 4, 0},
      {"tubes wider than the shell", [](Apparatus& a) { a.tube.outer_diameter = 0.03f; }, 9, 0},
      {"baffles too close", [](Apparatus& a) { a.definition.central_spacing = 0.15f; }, 0, 7},
  };
  for (const Case& c : cases) {
    Apparatus apparatus = methanol_cooler();
    c.change(apparatus);
    const Real coefficient = vdi_coefficient(apparatus, methanol_flow, methanol, methanol_prandtl, finding);
    EXPECT_EQ(finding.error, c.error) << c.about;
    EXPECT_EQ(finding.warning, c.warning) << c.about;
    EXPECT_EQ(coefficient > 0, c.error == 0) << c.about;
    EXPECT_EQ(evaporator_messages.has(message::evaporator::geometry_outside_limits), c.warning == 7) << c.about;
  }
  Apparatus apparatus = methanol_cooler();
  // The heat capacity is a tenth of methanol's 2.84, well enough for Pr = 0.34e-3 · 280 / 0.19 =
  // 0.5, which the method accepts only with a warning.
  const FluidProperties gas = {750, 0.28f, 0.34e-3f, 0.19f};
  vdi_coefficient(apparatus, methanol_flow, gas, 0.5f, finding);
  EXPECT_EQ(finding.warning, 4);
  EXPECT_TRUE(evaporator_messages.has(message::evaporator::prandtl_outside_limits));
  vdi_coefficient(apparatus, methanol_flow, {}, 0.5f, finding);
  EXPECT_EQ(finding.error, 6);

  // Two spaces are too few for Bell-Delaware, which returns 0 with status 10. A flow of zero is
  // refused with status 1.
  apparatus.definition.baffle_spaces = 2;
  EXPECT_EQ(bell_delaware_coefficient(apparatus, methanol_flow, methanol, methanol.viscosity, status), 0);
  EXPECT_EQ(status, 10);
  EXPECT_EQ(bell_delaware_coefficient(methanol_cooler(), 0, methanol, methanol.viscosity, status), 0);
  EXPECT_EQ(status, 1);
}

}  // namespace
