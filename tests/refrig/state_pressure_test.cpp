/*
 * Checks for six refrigerants that the pressure computed from temperature and volume undoes the
 * volume computed from pressure and temperature. One template does the work for every family; the
 * functions to compare are passed in, and a medium code follows only where the family needs one.
 */
#include <gtest/gtest.h>

#include "records/medium_codes.h"
#include "refrig/families/cfc_states.h"
#include "refrig/families/r134a_family.h"
#include "refrig/families/r13b1_family.h"
#include "refrig/families/r23_family.h"
#include "refrig/families/r717_family.h"

namespace refrig {
namespace {

/// From a thin vapour to one that is nearly saturated. `medium` is for the family that serves several.
void expect_inverse(const char* name, auto saturation_pressure, auto vapour_volume, auto state_pressure,
                    auto... medium) {
  // Three saturation temperatures with two superheats each: -40 and 2 give gas at -38 °C under the
  // pressure of -40 °C, nearly saturated, while 60 gives thin gas at 20 °C.
  for (const Real saturation : {-40.0f, -15.0f, 10.0f}) {
    for (const Real superheat : {2.0f, 60.0f}) {
      Status status = 0;
      // The medium pack stands before the status in each call; when it is empty, the argument
      // simply disappears.
      const Real celsius = saturation + superheat, pressure = saturation_pressure(saturation, medium..., status);
      const Real volume = vapour_volume(pressure, celsius, medium..., status);
      // Compared as a ratio, because the pressures of these refrigerants differ widely; 1e-3
      // allows 0.1 %.
      EXPECT_NEAR(state_pressure(celsius, volume, medium..., status) / pressure, 1, 1e-3) << name << " " << celsius;
      EXPECT_EQ(status, 0) << name << " " << celsius;
    }
  }
}

TEST(StatePressure, IsTheInverseOfTheVapourVolume) {
  expect_inverse("R717", r717_saturation_pressure, r717_vapour_volume, r717_state_pressure);
  expect_inverse("R134a", r134a_saturation_pressure, r134a_vapour_volume, r134a_state_pressure);
  expect_inverse("R23", r23_saturation_pressure, r23_vapour_volume, r23_state_pressure);
  expect_inverse("R13B1", r13b1_saturation_pressure, r13b1_vapour_volume, r13b1_state_pressure);
  expect_inverse("R22", cfc_saturation_pressure, cfc_vapour_volume, cfc_state_pressure, records::medium::r22);
  expect_inverse("R502", cfc_saturation_pressure, cfc_vapour_volume, cfc_state_pressure, records::medium::r502);
}

}  // namespace
}  // namespace refrig
