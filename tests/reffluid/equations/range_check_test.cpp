/*
 * Compares the numbers and texts that the range checks report with expected ones, probes component
 * numbers that don't exist, and converts compositions and qualities between mass and moles. The
 * loaded fluid system supplies limits and molar masses, so it has to be loaded before the first
 * call. Reports carry the outcome: zero for no complaint, negative for a warning, positive for an
 * error.
 */
#include "reffluid/equations/range_check.h"

#include <cmath>

#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/state_properties.h"
#include "tests/reffluid/fluid_system.h"

namespace reffluid {
namespace {

constexpr char beginning[] = "one or more inputs are out of range: ";

TEST(RangeCheck, NamesWhatIsOutOfRange) {
  load_fluids("R134A");  // 169.85 to 455 K, 70000 kPa, 15.6 mol/L
  const struct {
    const char* about;
    std::string_view kind;
    double t, d, p;
    // The faults add up: 1 for temperature, 2 for density, 4 for pressure and 8 for the
    // composition. Too cold and too dense thus gives 1 + 2 = 3. One error makes the sum positive
    // even beside a warning: 500 K alone gives -1, with a density of -1 it gives 3. Heat is an
    // error only from 1.5 x 455 = 682.5 K, so 500 K warns and 700 K fails.
    Int number;
    std::string text;
  } cases[] = {
      {"inside", "EOS", 300, 10, 1000, 0, ""},
      {"on the limits", "EOS", 455, 15.6, 70000, 0, ""},
      {"a little too hot", "EOS", 500, 0, 0, -1,
       " temperature above upper limit, T =  5.000E+02 K, Tmax =  4.550E+02 K;   "},
      {"much too hot", "EOS", 700, 0, 0, 1,
       " temperature > 1.5 x upper limit, T =  7.000E+02 K, Tmax =  4.550E+02 K;   "},
      {"too cold, too dense", "EOS", 100, 20, 0, 3,
       " temperature below lower limit, T =  1.000E+02 K, Tmin =  1.698E+02 K;"
       " density above upper limit, D =  2.000E+01 mol/L, Dmax =  1.560E+01 mol/L;  "},
      {"warning beside an error", "EOS", 500, -1, 0, 3,
       " temperature above upper limit, T =  5.000E+02 K, Tmax =  4.550E+02 K; density < 0, D = -1.000E+00 mol/L;   "},
      {"pressure", "EOS", 300, 0, 80000, -4,
       "   pressure above upper limit, P =  8.000E+04 kPa, Pmax =  7.000E+04 kPa; "},
      {"too cold for surface tension", "stn", 100, 99, 9e9, -1,
       " temperature below lower limit, T =  1.000E+02 K, Tmin =  1.698E+02 K;   "},
      {"no number", "EOS", std::nan(""), 1, 1, 1,
       " temperature below lower limit, T =        nan K, Tmin =  1.698E+02 K;   "},
  };
  // For "stn" the density of 99 and the pressure of 9e9 draw no complaint, and the cold is only a
  // warning there. A NaN temperature counts as too low.
  for (const auto& [about, kind, t, d, p, number, text] : cases) {
    ErrorReport report;
    check_range(kind, t, d, p, pure, report);
    EXPECT_EQ(report.number, number) << about;
    EXPECT_EQ(report.message(), number == 0 ? "" : beginning + text) << about;
    check_slot_range(kind, 1, t, d, p, report);
    EXPECT_EQ(report.number, number) << about;
  }
}

TEST(RangeCheck, MixtureFractionsMustAddUp) {
  load_fluids("R32+R125");
  ErrorReport report;
  check_range("EOS", 300, 0, 0, {0.6, 0.4}, report);
  EXPECT_EQ(report.number, 0);
  check_range("EOS", 300, 0, 0, {0.6, 0.6}, report);
  EXPECT_EQ(report.number, 8);
  // The 132 characters are the 37 of the common beginning and the 95 of the text below; what
  // follows them is left open.
  EXPECT_EQ(report.message().substr(0, 132),
            std::string(beginning) +
                "    composition(s) out of range, Xsum = 1.2000000000 mol frac, X(i) = 0.6000000000 0.6000000000");
}

TEST(RangeCheck, StrangeComponentNumbersTouchNothing) {
  load_fluids("R134A");
  for (const int slot : {-6, 6, 1000000}) {
    ErrorReport report;
    check_slot_range("EOS", slot, 300, 1, 1, report);
    EXPECT_GT(report.number, 0);
    // These functions have no report to fill, so zeros and "not defined" are their answer for a
    // component that isn't there.
    EXPECT_EQ(slot_dp_dd(slot, 300, 1), 0);
    EXPECT_EQ(slot_heat_capacities(slot, 300, 1).cp, 0);
    EXPECT_EQ(fluid_constants(slot).molar_mass, 0);
    EXPECT_EQ(fluid_names(slot).cas_no, "not defined");
  }
}

TEST(FluidInformation, CompositionsConvertBothWays) {
  load_fluids("R32+R125+R134A");
  const Composition mass = {0.23, 0.25, 0.52};
  Composition moles, back;
  EXPECT_NEAR(convert_to_mole_fractions(mass, moles), 86.2, 0.05);  // molar mass of R407C, ANSI/ASHRAE Standard 34
  convert_to_mass_fractions(moles, back);
  for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(back[i], mass[i], 1e-12);

  ErrorReport report;
  // With molar masses of about 52, 120 and 102 the liquid weighs 82 g/mol and the vapour 96, so
  // 0.3 of the moles is about 0.33 of the mass.
  const ConvertedQuality by_mass = mass_quality(0.3, {0.5, 0.3, 0.2}, {0.2, 0.2, 0.6}, report);
  const ConvertedQuality by_moles = molar_quality(by_mass.quality, by_mass.liquid, by_mass.vapour, report);
  EXPECT_EQ(report.number, 0);
  EXPECT_GT(by_mass.quality, 0.3);  // the vapour is the heavier one
  EXPECT_NEAR(by_moles.quality, 0.3, 1e-12);
  // A quality outside 0 to 1 comes back unconverted, with a warning.
  EXPECT_EQ(mass_quality(1.5, moles, moles, report).quality, 1.5);
  EXPECT_EQ(report.number, -19);
  EXPECT_EQ(report.message(), "[QMASS warning 19] input quality out of range");
}

}  // namespace
}  // namespace reffluid
