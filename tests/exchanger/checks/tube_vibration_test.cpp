/*
 * Compares the tube vibration formulas with hand calculations, then runs the whole vibration check
 * on a subcooler taken from the catalogue. A fixture loads that model before each of its tests and
 * keeps the records in one member, which the tests alter step by step and a small helper passes to
 * the check. Later expectations within a test therefore rest on the changes made above them. In
 * the formulas status 0 means a usable result and 1 means input that can't be worked with.
 */
#include "exchanger/checks/tube_vibration.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "exchanger/catalogue/model_loading.h"
#include "exchanger/checks/tube_rows.h"
#include "exchanger/checks/vibration_formulas.h"
#include "records/instances.h"
#include "tests/exchanger/refrigerant_routes.h"

using namespace exchanger;

namespace {

TEST(VibrationFormulas, KnownCases) {
  Status status = -1;
  // A steel tube 20 × 2 mm, 0.5 m between pinned ends: π/2 · √(E I / (m L⁴)).
  const double inertia = M_PI / 64 * (std::pow(0.020, 4) - std::pow(0.016, 4)), mass = 1.1;
  // 9.87 is π² for pinned ends, and divided by 2π it gives the π/2 of the expected value. In
  // numbers: √(2.06e11 · 4.637e-9 / 1.1) = 29.5, times π/2 and divided by 0.5² = 0.25, makes about
  // 185 Hz.
  EXPECT_NEAR(natural_frequency(2.06e11f, Real(inertia), Real(mass), 0.5f, 9.87f, status),
              M_PI / 2 * std::sqrt(2.06e11 * inertia / mass) / 0.25, 0.1);
  EXPECT_EQ(status, 0);
  // A tube without mass would put zero under the fraction, so the answer is a status and not a
  // frequency.
  natural_frequency(2.06e11f, Real(inertia), 0, 0.5f, 9.87f, status);
  EXPECT_EQ(status, 1);

  // Strouhal number times velocity over diameter: 0.2 · 1 / 0.02 = 10 Hz.
  EXPECT_FLOAT_EQ(vortex_frequency(0.2f, 0.02f, 1, status), 10);

  // A flow over the whole span counts fully; the middle of a span swings most and bears less.
  EXPECT_NEAR(inlet_span_factor(5, 0, 0.3f, 0.3f, status), 1, 0.002);
  EXPECT_EQ(status, 0);
  EXPECT_LT(inlet_span_factor(5, 0.1f, 0.2f, 0.3f, status), 0.95);
  inlet_span_factor(1, 0, 0.3f, 0.3f, status);
  EXPECT_EQ(status, 1);

  // H. J. Connors (1970): v = K f √(m δ / ρ).
  EXPECT_NEAR(critical_crossflow_velocity(100, 3, 1, 0.1f, 1000, status), 3.0, 1e-4);
  EXPECT_EQ(status, 0);
  critical_crossflow_velocity(100, 3, 1, 0.1f, 0, status);
  EXPECT_EQ(status, 1);

  // The damping has a floor, in gas as in thin air.
  EXPECT_NEAR(tube_damping({0.02f, 0.025f, 0.01f, 1e-5f, 100, 5, 1, 1e-5f, 0.5f}), 2 * M_PI * 0.006, 1e-4);
}

class TubeVibration : public RefrigerantRoutes {
 protected:
  // apparatus_of() collects the records that load() fills for the same position, so it has to come
  // last.
  void SetUp() override {
    RefrigerantRoutes::SetUp();
    load(Position::subcooler, "XSUB", "413040");
    apparatus = apparatus_of(Position::subcooler);
  }

  /// Water on both sides.
  VibrationResult check(FlowPlace place, Real velocity, Real volume_flow = 0.001f) {
    return check_tube_vibration(apparatus, Position::subcooler, {place, velocity, volume_flow, 1000, 1000, 1e-6f});
  }

  Apparatus apparatus;
};

TEST_F(TubeVibration, AWideBendSwingsSlowerThanItsStraightSpan) {
  auto& [definition, tube, geometry] = apparatus;
  Status status = -1;
  // The radius of the bend is read from the row distances below, and this call derives them.
  derive_tube_rows(definition, tube, records::exchanger_results.layout[result_index(Position::subcooler)], status);
  ASSERT_EQ(status, 0);
  constexpr int end_zone = 2, between_the_windows = 2;
  constexpr Real mass = 1.5f;
  const Real radius = definition.row_distance[tube_row::inner];
  // A straight pinned span of 2r would swing at (π/2) / (2r)² = 0.39 / r² times √(E I / m). The
  // half ring has 0.86 / 2π = 0.137 / r², so the bend must come out slower.
  definition.central_spacing = definition.end_spacing = 2 * radius;
  // Each call analyses the apparatus afresh. The names bound above are aliases of its parts, so a
  // change to definition shows in the next call.
  const auto frequency = [&] {
    SpanAnalysis analysis;
    analyse_tube_spans(apparatus, {FlowPlace::shell, 0.5f, 0.005f, 1000, 1000, 1e-6f}, mass, analysis, status);
    EXPECT_EQ(status, 0);
    return analysis.span[end_zone][between_the_windows].natural_frequency;
  };
  const Real straight = frequency();
  definition.mark = u_tube_mark;
  // Half a ring that swings out of its plane.
  const double bend =
      0.86 / (2 * M_PI * radius * radius) * std::sqrt(tube.elastic_modulus * tube.moment_of_inertia / mass);
  EXPECT_NEAR(frequency() / bend, 1, 0.001);
  EXPECT_LT(bend, straight);
}

// A velocity equal to a limit passes: 2.7 is within, 2.71 is not. A missing limit, given as -1
// below or 999 above, outranks the comparison, so 9 m/s against an upper limit of 2 still yields
// no_tube_limits. The result carries the limit that was broken, or 0 if none was.
TEST_F(TubeVibration, VelocityLimits) {
  using Finding = VibrationFinding;
  struct Case {
    const char* about;
    FlowPlace place;
    Real velocity, least, most;
    Int material;
    Finding finding;
    Real limit;
  };
  constexpr auto tubes = FlowPlace::tubes, shell = FlowPlace::shell;
  const Case cases[] = {
      {"within", tubes, 1, 0.4f, 2.7f, 0, Finding::none, 0},
      {"on the limit", tubes, 2.7f, 0.4f, 2.7f, 0, Finding::none, 0},
      {"too fast", tubes, 2.71f, 0.4f, 2.7f, 0, Finding::too_fast_in_tubes, 2.7f},
      {"too slow in steel", tubes, 0.3f, 0.4f, 2.7f, 0, Finding::too_slow_in_tubes, 0.4f},
      {"too slow in titanium", tubes, 0.3f, 0.4f, 2.7f, 3, Finding::too_slow_in_hard_tubes, 0.4f},
      {"no lower limit", tubes, 9, -1, 2, 0, Finding::no_tube_limits, 0},
      {"no upper limit", tubes, 9, 0.4f, 999, 0, Finding::no_tube_limits, 0},
      {"shell within", shell, 0.3f, 0.1f, 0.8f, 0, Finding::none, 0},
      {"shell too slow", shell, 0.05f, 0.1f, 0.8f, 0, Finding::too_slow_in_shell, 0.1f},
      {"shell too fast", shell, 0.9f, 0.1f, 0.8f, 0, Finding::too_fast_in_shell, 0.8f},
      {"shell without limits", shell, 0.3f, -1, 0.8f, 0, Finding::no_shell_limits, 0},
  };
  for (const Case& c : cases) {
    auto& limits = c.place == tubes ? apparatus.tube.tube_velocity : apparatus.tube.shell_velocity;
    limits[0] = c.least;
    limits[1] = c.most;
    apparatus.tube.roughness_class = c.material;
    const VibrationResult result = check(c.place, c.velocity);
    EXPECT_EQ(result.finding, c.finding) << c.about;
    EXPECT_EQ(result.limit, c.limit) << c.about;
    EXPECT_FALSE(result.not_checked || result.not_analysed) << c.about;
  }
  // This position is left out of the check, and the flag tells that apart from a check that found
  // nothing.
  EXPECT_TRUE(check_tube_vibration(apparatus, Position::interstage_cooler, {}).not_checked);
}

TEST_F(TubeVibration, StrongFlowShakesTheTubes) {
  EXPECT_EQ(check(FlowPlace::shell, 0.1f, 0.002f).finding, VibrationFinding::no_shell_limits);
  // The loaded model has no shell limits, as the weak flow above shows, but vibrating tubes are
  // the graver finding and replace it.
  EXPECT_EQ(check(FlowPlace::shell, 3, 0.1f).finding, VibrationFinding::tubes_vibrate);
  // A shell with natural convection is passed over entirely, so even the missing limits go
  // unreported.
  apparatus.definition.kind = shell_model::natural_convection;
  EXPECT_EQ(check(FlowPlace::shell, 3, 0.1f).finding, VibrationFinding::none);

  apparatus.definition.kind = shell_model::baffled;
  apparatus.definition.inlet_nozzle_diameter = 0.5f;  // wider than the shell
  EXPECT_TRUE(check(FlowPlace::shell, 0.1f).not_analysed);
}

TEST_F(TubeVibration, SpansOfTheZones) {
  apparatus.definition.row_count[2] = 5;  // tubes in the window
  apparatus.definition.end_spacing = 0.3f;
  apparatus.definition.central_spacing = 0.2f;
  apparatus.geometry.window_area = 0.001f;
  constexpr Real widths[vibration_spans] = {0.1f, 0.1f, 0.1f, 0.1f, 0.1f};
  // The end spaces measure 0.3 m, the central ones 0.2 m. A tube in a window is missed by every
  // second baffle and spans two spaces: 0.3 + 0.2 = 0.5 m at an end, 2 · 0.2 = 0.4 m elsewhere. An
  // odd number of spaces mirrors the last zone, as the rows for 6 and 7 show.
  const struct {
    int spaces, zone;
    Real length[vibration_spans];
  } cases[] = {
      {6, 0, {0.3f, 0.3f, 0.3f, 0.5f, 0.5f}},
      {6, 1, {0.4f, 0.4f, 0.2f, 0.4f, 0.4f}},
      {6, 2, {0.3f, 0.3f, 0.3f, 0.5f, 0.5f}},
      {7, 2, {0.5f, 0.5f, 0.3f, 0.3f, 0.3f}},
  };
  for (const auto& c : cases) {
    apparatus.definition.baffle_spaces = c.spaces;
    const SpanLengths spans = find_span_lengths(apparatus, c.zone, widths);
    for (int span = 0; span < vibration_spans; ++span)
      EXPECT_FLOAT_EQ(spans.length[span], c.length[span]) << c.spaces << " " << c.zone << " " << span;
    // The area is the width of 0.1 m times the length of the span, 0.2 or 0.3 m here; the window
    // of 0.001 m² is too small to count.
    EXPECT_NEAR(spans.area[2], c.zone == 1 ? 0.02 : 0.03, 1e-6);
  }
  apparatus.geometry.window_area = 0.1f;  // the flow takes the wider way
  EXPECT_FLOAT_EQ(find_span_lengths(apparatus, 0, widths).area[4], 0.1f);
  // With no tubes in the window nothing skips a baffle, and the span of 0.4 m shrinks to one space
  // of 0.2 m.
  apparatus.definition.row_count[2] = 0;
  EXPECT_FLOAT_EQ(find_span_lengths(apparatus, 1, widths).length[3], 0.2f);
}

TEST_F(TubeVibration, ReportOnRequest) {
  // Reports left in the working directory by an earlier run would spoil the check that nothing is
  // written unasked.
  for (const char* file : {"vibra1.tmp", "vibra2.tmp"}) std::filesystem::remove(file);
  check(FlowPlace::shell, 0.1f);
  EXPECT_FALSE(std::filesystem::exists("vibra1.tmp"));
  records::poller_state.options.vibration_debug = 1;
  check(FlowPlace::shell, 0.1f);
  for (const char* file : {"vibra1.tmp", "vibra2.tmp"}) {
    // file_size() throws if the file is missing, so this line also fails the test when no report
    // was written.
    EXPECT_GT(std::filesystem::file_size(file), 400u);
    std::filesystem::remove(file);
  }
}

}  // namespace
