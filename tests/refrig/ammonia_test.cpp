/*
 * Checks the property functions for medium code 21 at three depths: single saturation states
 * against a published table, one whole cycle against fixed numbers and its own parts, and the
 * temperatures at which a cycle is refused. Status and limit come back through reference
 * arguments, but the cycle's values land in the global records::cycle_state, so the cycle test
 * asserts the status before it reads that record. The fixture resets the records before each test.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "records/instances.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

// Ammonia, the refrigerant that most plants run on.

namespace refrig {
namespace {

constexpr Int ammonia = 21;

struct Ammonia : testing::Test {
  void SetUp() override { records::reset_records(); }
  // Starting at -1 makes sure that a 0 seen by a test was written by a call.
  Status status = -1, reason = -1;
};

/// Saturation table of the equation by Tillner-Roth, Harms-Watzenberg and Baehr (DKV-Tagungsbericht 20, 1993).
TEST_F(Ammonia, MeetsThePublishedSaturationTable) {
  struct Row {
    Real celsius, pressure, liquid_density, vapour_volume, latent_heat;
  };
  constexpr Row table[] = {
      {-40, 71.69e3f, 690.15f, 1.5533f, 1388.6f},   {-20, 190.08e3f, 665.14f, 0.62373f, 1329.1f},
      {0, 429.38e3f, 638.57f, 0.28930f, 1262.2f},   {20, 857.48e3f, 610.20f, 0.14922f, 1186.4f},
      {40, 1554.9e3f, 579.44f, 0.083101f, 1099.3f},
  };
  for (const Row& row : table) {
    SCOPED_TRACE(row.celsius);
    const Real pressure = saturation_pressure(ammonia, row.celsius, status, reason);
    EXPECT_NEAR(pressure, row.pressure, 0.005 * row.pressure);
    // Takes the computed pressure, not the table's, so that 0.001 K measures only how well the two
    // functions invert each other. The 0.5 % allowed above would be about 2.1 kPa at 0 °C, or some
    // 0.13 K.
    EXPECT_NEAR(saturation_temperature(ammonia, pressure, status, reason), row.celsius, 0.001);
    const Real vapour = vapour_volume(ammonia, pressure, row.celsius, status, reason);
    EXPECT_NEAR(vapour, row.vapour_volume, 0.005 * row.vapour_volume);
    EXPECT_NEAR(1 / liquid_volume(ammonia, row.celsius, status, reason), row.liquid_density,
                0.005 * row.liquid_density);
    // Only the difference of the two enthalpies is compared, so a zero point common to both drops
    // out.
    const Real latent =
        vapour_enthalpy(ammonia, pressure, row.celsius, status) - liquid_enthalpy(ammonia, row.celsius, status, reason);
    EXPECT_NEAR(latent, row.latent_heat, 0.01 * row.latent_heat);
    EXPECT_EQ(status, 0);
  }
}

TEST_F(Ammonia, FillsTheCycleOfAColdStore) {
  Real limit = -1;
  compute_cycle_properties(ammonia, {.mode = CycleMode::everything, .te = -10, .tc = 35, .liquid = 33, .suction = -5},
                           limit, status);
  ASSERT_EQ(status, 0);
  EXPECT_EQ(limit, 0);
  const records::CycleValues& v = records::cycle_state.value;
  EXPECT_NEAR(v.suction_pressure, 290752, 300);
  EXPECT_NEAR(v.discharge_pressure, 1350384, 1400);
  EXPECT_NEAR(v.suction_volume, 0.4277, 0.0005);
  EXPECT_NEAR(v.isentropic_temperature, 106.9, 0.2);
  EXPECT_NEAR(v.refrigerating_effect, 1108.8, 1);
  // The share of liquid that evaporates in throttling, worked out again from the record's own
  // enthalpies.
  EXPECT_NEAR(v.flash_fraction, (v.liquid_enthalpy - v.evaporating_liquid_enthalpy) / v.latent_heat, 1e-6);
  // The isentropic end point has the suction gas's entropy, and the gas's enthalpies close the cycle.
  Real volume = v.isentropic_volume;
  EXPECT_NEAR(vapour_entropy(ammonia, volume, v.isentropic_temperature, status, reason), v.suction_entropy, 0.002);
  EXPECT_NEAR(
      vapour_enthalpy_at_volume(ammonia, v.discharge_pressure, volume, v.isentropic_temperature, status, reason),
      v.isentropic_enthalpy, 0.01);
  EXPECT_NEAR(temperature_from_enthalpy(ammonia, v.discharge_pressure, v.isentropic_enthalpy, status, reason),
              v.isentropic_temperature, 0.2);
}

TEST_F(Ammonia, NamesTheLimitThatACycleOversteps) {
  struct Case {
    const char* about;
    Real te, tc;
    Status status;
    Real limit;
  };
  // -76.5 passes and -76.6 is refused with limit -77; 105 passes and 105.01 is refused with limit
  // 105. NAN compares false with everything, so a plain check for "below" or "above" would let it
  // through; here it must be refused like a cold value. "wild" breaks both ends and reports the
  // lower.
  constexpr Case cases[] = {
      {"coldest", -76.5f, 35, 0, 0},       {"too cold", -76.6f, 35, 1, -77},
      {"warmest", 0, 105, 0, 0},           {"too warm", 0, 105.01f, 1, 105},
      {"no temperature", NAN, 35, 1, -77}, {"no condensing temperature", -10, NAN, 1, -77},
      {"wild", -3e38f, 3e38f, 1, -77},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.about);
    Real limit = -1;
    compute_cycle_properties(
        ammonia, {.mode = CycleMode::common, .te = one.te, .tc = one.tc, .liquid = 33, .suction = 20}, limit, status);
    EXPECT_EQ(status, one.status);
    EXPECT_EQ(limit, one.limit);
  }
}

}  // namespace
}  // namespace refrig
