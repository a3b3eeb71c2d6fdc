#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "tests/reffluid/check_table.h"
#include "tests/reffluid/fluid_system.h"

// Saturation states that an independent program computed from the same fluid files, printed with seven digits.

namespace reffluid {
namespace {

void expect_digits(double value, const std::string& expected, const std::string& what) {
  const double number = std::stod(expected);
  EXPECT_NEAR(value, number, last_digit(number, 7)) << what;
}

/// The search for the saturation state of a mixture ends when pressures and fugacities agree within 1e-6.
void expect_converged(double value, const std::string& expected, const std::string& what) {
  const double number = std::stod(expected);
  EXPECT_NEAR(value, number, 2e-6 * number) << what;
}

TEST(CheckValues, PureFluidsMeetTheirSaturationStates) {
  for (const CheckRow& row : read_check_table("check-values.csv")) {
    load_fluids(row[0]);
    const double t = std::stod(row[1]);
    SaturationState state;
    ErrorReport report;
    find_saturation_at_temperature(t, pure, liquid_phase, state, report);
    ASSERT_EQ(report.number, 0) << row[0] << ": " << report.message();
    const ThermalState liquid = thermal_state(t, state.d_liquid, pure), vapour = thermal_state(t, state.d_vapour, pure);

    const std::string at = row[0] + " at " + row[1] + " K: ";
    expect_digits(state.p, row[2], at + "pressure");
    expect_digits(state.d_liquid, row[3], at + "liquid density");
    expect_digits(state.d_vapour, row[4], at + "vapour density");
    expect_digits(vapour.h - liquid.h, row[5], at + "latent heat");
    expect_digits(liquid.cp, row[6], at + "liquid heat capacity");
    expect_digits(vapour.cp, row[7], at + "vapour heat capacity");
    expect_digits(liquid.w, row[8], at + "liquid speed of sound");
  }
}

TEST(CheckValues, BlendsMeetTheirBubbleAndDewPoints) {
  for (const CheckRow& row : read_check_table("check-blends.csv")) {
    load_fluids(row[1]);
    const Composition x = exact_composition(row[2]);
    const double t = std::stod(row[3]);
    SaturationState bubble, dew;
    ErrorReport report;
    find_saturation_at_temperature(t, x, liquid_phase, bubble, report);
    ASSERT_EQ(report.number, 0) << row[0] << ": " << report.message();
    find_saturation_at_temperature(t, x, vapour_phase, dew, report);
    ASSERT_EQ(report.number, 0) << row[0] << ": " << report.message();

    const std::string at = row[0] + " at " + row[3] + " K: ";
    expect_converged(bubble.p, row[4], at + "bubble pressure");
    expect_converged(bubble.d_liquid, row[5], at + "liquid density");
    expect_converged(dew.p, row[6], at + "dew pressure");
    expect_converged(dew.d_vapour, row[7], at + "vapour density");
  }
}

}  // namespace
}  // namespace reffluid
