#include <gtest/gtest.h>

#include <cmath>

#include "auxfluids/brines.h"
#include "records/instances.h"
#include "refrig/common/fluid_slots.h"

using namespace auxfluids;

namespace {

/// The refrigerant `code`, saturated at `saturation`, at `celsius`.
Status ask(Int code, Real saturation, Real celsius, MediumProperties& state) {
  records::reset_records();
  Status status = 0;
  refrig::set_up_fluid(code > 100 ? code - 100 : code, status);
  EXPECT_EQ(status, 0) << code;
  state = {};
  state.medium = code;
  state.temperature = celsius;
  state.reference = saturation;
  return find_medium_properties(state);
}

}  // namespace

TEST(RefrigerantMedia, EveryKindOfModelAnswersForBothPhases) {
  // Published saturated densities at 0 °C and pressures in kPa at 0 °C; blends answer for their bubble side.
  struct Case {
    const char* about;
    Int code;
    double liquid, vapour, pressure;
  };
  const Case cases[] = {
      {"ammonia", 21, 638.6, 3.457, 429.4},
      {"the same, on the other side", 121, 638.6, 3.457, 429.4},
      {"R134a", 14, 1294.8, 14.43, 292.8},
      {"propane, cubic equation", 31, 528.6, 10.35, 474.5},
      {"propane, reference equation", 68, 528.6, 10.35, 474.5},
      {"R410A, reference equation", 63, 1170.0, 30.6, 799},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.about);
    MediumProperties liquid, vapour;
    ASSERT_EQ(ask(c.code, 0, -5, liquid), 0);
    EXPECT_EQ(liquid.phase, medium_liquid);
    EXPECT_NEAR(liquid.companion, 1000 * c.pressure, 1000 * c.pressure * 0.025);
    EXPECT_NEAR(liquid.density, c.liquid, 0.035 * c.liquid);
    ASSERT_EQ(ask(c.code, 0, 0, vapour), 0);  // on the line itself
    EXPECT_EQ(vapour.phase, medium_gas);
    EXPECT_NEAR(vapour.density, c.vapour, 0.03 * c.vapour);
    EXPECT_GT(liquid.viscosity, 5 * vapour.viscosity);
    EXPECT_GT(liquid.conductivity, 3 * vapour.conductivity);
    EXPECT_GT(liquid.heat_capacity, vapour.heat_capacity);

    // From the pressure the same saturation temperature comes back.
    vapour.reference = -999;
    EXPECT_EQ(find_medium_properties(vapour), 0);
    EXPECT_NEAR(vapour.reference, 0, 0.02);
  }
}

/// The rounding of the saturation pressure must not decide whether there is a vapour.
TEST(RefrigerantMedia, SaturatedVapourIsFoundAtEveryTemperature) {
  for (const Int code : {168, 171}) {
    Real last_density = 0;
    for (Real celsius = -40.3f; celsius < 25; celsius += 1) {
      MediumProperties vapour;
      ASSERT_EQ(ask(code, celsius, celsius, vapour), 0) << code << " at " << celsius;
      EXPECT_GT(vapour.density, last_density) << code << " at " << celsius;
      EXPECT_LT(vapour.density, 250) << code << " at " << celsius;
      last_density = vapour.density;
    }
  }
}

TEST(RefrigerantMedia, Refusals) {
  MediumProperties state;
  EXPECT_EQ(ask(21, NAN, 0, state), 4);
  EXPECT_EQ(state.density, 0);
  records::reset_records();  // without a fluid in the slot
  state.medium = 199;
  state.reference = 0;
  EXPECT_EQ(find_medium_properties(state), 4);
}
