/*
 * Compares the efficiency fits of piston compressors with known values and checks how they turn
 * down a point that they do not cover. A table takes find_series_2_efficiencies() through sizes,
 * refrigerants and speeds, and find_dwu_efficiencies() follows on three refrigerants. Status 0
 * means that both efficiencies were found.
 */
#include "piston/rating/efficiency_fits.h"

#include <gtest/gtest.h>

#include "piston/rating/machines.h"

using namespace piston;

TEST(PistonEfficiencies, meet_their_printed_values) {
  struct Case {
    const char* about;
    Real te, tc, rpm;
    Int number;
    const char* size;
    Int medium;
    Status status;
    double volumetric, isentropic;
  };
  const Case cases[] = {
      {"KRD S on R22", -10, 35, 1500, 108, "S", medium::r22, 0, 0.81, 0.74},
      {"KRD S on ammonia", -10, 35, 1000, 108, "s", medium::r717, 0, 0.799, 0.787},
      {"KRD S on ammonia, faster", -10, 35, 1500, 108, "S", medium::r717, 0, 0.799, 0.762},
      {"no R502 in the largest machines", -10, 35, 900, 188, "", medium::r502, fit_status::no_curve, 1, 1},
      {"no such size", -10, 35, 1000, 108, "X", medium::r717, fit_status::not_served, 1, 1},
      {"no curves on R134a", -10, 35, 1000, 108, "S", medium::r134a, fit_status::not_served, 1, 1},
      {"too fast", -10, 35, 2520, 108, "S", medium::r717, fit_status::bad_speed, 1, 1},
      {"upside down", 35, 35, 1000, 108, "S", medium::r717, fit_status::out_of_range, 1, 1},
  };
  for (const auto& c : cases) {
    // Starts at 0.5 to show that a refusal writes 1 into both values and does not leave them as
    // they were.
    Efficiencies found{0.5f, 0.5f};
    // The table has revolutions per minute, the function takes them per second: 1500 / 60 = 25 is
    // accepted, 2520 / 60 = 42 is too fast.
    EXPECT_EQ(find_series_2_efficiencies(c.te, c.tc, c.rpm / 60, c.number, c.size, c.medium, found), c.status)
        << c.about;
    EXPECT_NEAR(found.volumetric, c.volumetric, 0.005) << c.about;
    EXPECT_NEAR(found.isentropic, c.isentropic, 0.005) << c.about;
  }
  Efficiencies dwu;
  EXPECT_EQ(find_dwu_efficiencies(-10, 35, medium::r22, dwu), 0);
  EXPECT_NEAR(dwu.isentropic, 0.812, 0.001);
  EXPECT_NEAR(dwu.volumetric, 0.822, 0.001);
  EXPECT_EQ(find_dwu_efficiencies(-10, 35, medium::r134a, dwu), 0);
  EXPECT_NEAR(dwu.isentropic, 0.772, 0.001);
  EXPECT_NEAR(dwu.volumetric, 0.787, 0.001);
  EXPECT_NE(find_dwu_efficiencies(-10, 35, medium::r410a, dwu), 0);
}
