/*
 * Checks the fitted vapour properties and saturation lines of the blend codes 15 to 20. Expected
 * values for R404A come from polynomials evaluated in the test, the inverse functions are checked
 * by going there and back, and uncovered input is judged by its status. find_blend_saturation
 * reads the side of the glide from bubble_side in the current slot, so that flag is shared state
 * which a caller has to set before the call.
 */
#include "refrig/mixtures/blend_fits.h"

#include <gtest/gtest.h>

#include <cmath>

#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

namespace refrig {
namespace {

constexpr Int r404a = 15, r407c = 16, r290 = 19, r744 = 20;

struct BlendFits : testing::Test {
  void SetUp() override { records::reset_records(); }
  Status status = -1;
};

// Horner's scheme with the constant term first; a fit of lower degree passes zeros for the rest.
double polynomial(double x, double c1, double c2, double c3, double c4, double c5) {
  return c1 + x * (c2 + x * (c3 + x * (c4 + x * c5)));
}

/// The levels of R404A that are settled: 35.52 bar for the density, 0.9589 bar for all properties.
TEST_F(BlendFits, MeetTheSettledValuesOfR404A) {
  // Both pressures lie exactly on a level, so the coefficients of that one level give the expected
  // value.
  constexpr Real level = 95890, top = 3.552e6f;
  for (const Real celsius : {-40.0f, 0.0f, 60.0f, 150.0f}) {
    SCOPED_TRACE(celsius);
    const double density = polynomial(celsius, 4.22085, -0.0170355, 6.82326e-05, -1.88361e-07, 2.22343e-10);
    EXPECT_NEAR(1 / blend_vapour_volume(r404a, level, celsius, status), density, 1e-4 * density);
    const double above_dew = polynomial(celsius, 37.9885, 0.835387, 0.000804723, 9.54508e-08, -6.02825e-10);
    // The fit gives the rise above a fixed 337.554: at 0 °C the enthalpy is 337.554 + 37.9885 =
    // 375.5425.
    EXPECT_NEAR(blend_vapour_enthalpy(r404a, level, celsius, status), 337.554 + above_dew, 0.01);
    const double entropy = polynomial(celsius, 1.85887, 0.00306303, -2.58936e-06, 4.8332e-09, -5.48886e-12);
    EXPECT_NEAR(blend_vapour_entropy(r404a, level, celsius, status), entropy, 1e-4);
    const double superheat = polynomial(entropy, -262.698, 0, 91.2424, 0, -0.455179);
    // The way back from entropy is a fit of its own, not an exact inverse. At 0 °C the entropy is
    // 1.85887, for which the polynomial gives 47.146, and -46.946 + 47.146 is 0.20 °C instead of
    // 0.
    EXPECT_NEAR(blend_temperature_from_entropy(r404a, level, Real(entropy), status), -46.946 + superheat, 0.02);
  }
  // The top level has one density polynomial that holds at 90 °C and another at 200 °C. Here
  // 1155.28 - 1710.93 + 731.90 gives about 176.2.
  const double dense = polynomial(90, 1155.28, -19.0103, 0.0903574, 0, 0);
  EXPECT_NEAR(1 / blend_vapour_volume(r404a, top, 90, status), dense, 1e-4 * dense);
  const double thin = polynomial(200, 331.182, -2.39454, 0.00805818, -9.62723e-06, 0);
  EXPECT_NEAR(1 / blend_vapour_volume(r404a, top, 200, status), thin, 1e-4 * thin);
  // At 1 bar and 0 °C, and on the dew line at 0 °C.
  EXPECT_NEAR(blend_vapour_viscosity(r404a, 1e5f, 0, status), 1.10695e-5, 1e-9);
  EXPECT_NEAR(1 / blend_vapour_heat_capacity(r404a, 0, 0, status), 1.03994, 1e-4);
  EXPECT_NEAR(blend_vapour_conductivity(r404a, 0, 0, status), 0.0127742, 1e-6);
}

TEST_F(BlendFits, FindTheirWayBackFromEntropyAndEnthalpy) {
  for (Int medium = r404a; medium <= r744; ++medium)
    for (const Real pressure : {8e5f, 14e5f, 22e5f})
      for (const Real superheat : {0.0f, 10.0f, 60.0f}) {
        SCOPED_TRACE(testing::Message() << medium << " at " << pressure << " Pa, superheat " << superheat);
        // The call takes pressure, temperature and enthalpy by reference and BlendGiven says which
        // one is input, hence the copy of the constant pressure.
        Real given = pressure, dew = 0, enthalpy = 0;
        current_slot().bubble_side = false;
        find_blend_saturation(BlendGiven::pressure, medium, given, dew, enthalpy, status);
        const Real celsius = dew + superheat;
        const Real entropy = blend_vapour_entropy(medium, pressure, celsius, status);
        // Wider than the 0.01 K for enthalpy below, because the separate entropy fits agree only
        // to some tenths of a kelvin.
        EXPECT_NEAR(blend_temperature_from_entropy(medium, pressure, entropy, status), celsius, 0.5);
        enthalpy = blend_vapour_enthalpy(medium, pressure, celsius, status);
        EXPECT_NEAR(blend_temperature_from_enthalpy(medium, pressure, enthalpy, status), celsius, 0.01);
        EXPECT_EQ(status, 0);
      }
}

TEST_F(BlendFits, TakeNoLiquidForVapour) {
  for (const Int medium : {15, 16, 17, 18, 20}) {
    for (const Real bar : {10.0f, 20.0f, 30.0f}) {
      // 180 is far below the enthalpy of vapour, which is about 375 for R404A at 0 °C and low
      // pressure, so no vapour temperature belongs to it.
      blend_temperature_from_enthalpy(medium, 1e5f * bar, 180, status);
      EXPECT_NE(status, 0) << medium << " at " << bar << " bar";
    }
  }
}

TEST_F(BlendFits, TakeTheSideOfTheGlideFromTheSlot) {
  Real pressure[2] = {}, celsius = -10, enthalpy = 0;
  for (const bool bubble : {false, true}) {
    current_slot().bubble_side = bubble;
    find_blend_saturation(BlendGiven::temperature, r407c, pressure[bubble], celsius, enthalpy, status);
    EXPECT_EQ(status, 0);
  }
  // The flag indexes the array: [0] is the dew side, [1] the bubble side. At one temperature a
  // blend with glide has the higher pressure at its bubble point.
  EXPECT_GT(pressure[1], 1.2 * pressure[0]);
  // The flag is still true from the loop. A vapour call turns it to the dew side and leaves it
  // there, so a caller who wants the bubble side must set it again.
  blend_vapour_volume(r407c, 3e5f, 20, status);
  EXPECT_FALSE(current_slot().bubble_side);
}

TEST_F(BlendFits, RefuseWhatTheyDoNotCover) {
  struct Case {
    const char* about;
    Int medium;
    Real pressure, celsius;
    Status status;
  };
  // Status 1 stands for a medium or pressure without a usable dew point, 2 for a state outside the
  // fits, such as 36 bar above the top level of 35.52 bar. A pressure that is no number gives 1, a
  // temperature that is none gives 2.
  const Case vapours[] = {
      {"no fits for this code", 22, 1e5f, 20, 1}, {"no code", -7, 1e5f, 20, 1},
      {"too hot", r404a, 1e5f, 301, 2},           {"above the first level", r404a, 3.6e6f, 100, 2},
      {"no dew point", r744, 5e5f, 20, 1},        {"no pressure", r404a, NAN, 20, 1},
      {"no temperature", r404a, 1e5f, NAN, 2},    {"no vapour at all", r404a, -1, 20, 1},
  };
  for (const Case& one : vapours) {
    SCOPED_TRACE(one.about);
    blend_vapour_volume(one.medium, one.pressure, one.celsius, status);
    EXPECT_EQ(status, one.status);
  }
  Real pressure = 0, celsius = -5, enthalpy = 0;
  find_blend_saturation(BlendGiven::temperature, r290, pressure, celsius, enthalpy, status);
  EXPECT_EQ(status, 3) << "the saturation line of R290 begins at 0 °C";
}

}  // namespace
}  // namespace refrig
