/*
 * Tests the property routines across the medium codes, from single refrigerants to blends. They
 * return a value and report through a status, zero meaning success, and most have a second output
 * for a reason. Blends need set_up_fluid first, since their routines answer from the current slot,
 * while several tests call the single refrigerants directly. The checks cover refusals, wild
 * input, round trips from a state and back, agreement of enthalpy with entropy, tabulated
 * constants and whole cycles, whose results are read from the global cycle record.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>

#include "records/instances.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/mixtures/constants.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

namespace refrig {
namespace {

constexpr Int r12 = 2, r22 = 6, c318 = 12, r134a = 14, r404a = 15, ammonia = 21, propane_mixture_model = 31, r407a = 64;

struct PropertyRoutines : testing::Test {
  void SetUp() override { records::reset_records(); }
  // Starts at -1, so that a routine that writes no status does not look like a success.
  Status status = -1, reason = 0;
};

TEST_F(PropertyRoutines, RefuseWithTheStatusOfTheirContract) {
  Real volume = 0.1f, no_volume = 0;
  struct Case {
    const char* about;
    // Gives routines with different parameters one form. The second argument is the reason;
    // vapour_enthalpy has none, so its lambdas leave it unnamed.
    std::function<void(Status&, Status&)> call;
    Status status;
  };
  // A status number has meaning only together with its routine: a lacking pressure is 8 for
  // saturation_temperature but 3 for vapour_volume, and code 0 is 1 for saturation_pressure but 4
  // for vapour_enthalpy.
  const Case cases[] = {
      {"pressure of code 100", [](auto& s, auto& m) { saturation_pressure(100, 0, s, m); }, 4},
      {"pressure of code 0", [](auto& s, auto& m) { saturation_pressure(0, 0, s, m); }, 1},
      {"pressure of an empty code", [](auto& s, auto& m) { saturation_pressure(25, 0, s, m); }, 4},
      {"pressure above the critical point", [](auto& s, auto& m) { saturation_pressure(ammonia, 133, s, m); }, 1},
      {"temperature without pressure", [](auto& s, auto& m) { saturation_temperature(ammonia, 0, s, m); }, 8},
      {"temperature above the critical point", [](auto& s, auto& m) { saturation_temperature(r22, 6e6f, s, m); }, 10},
      {"volume at absolute zero", [](auto& s, auto& m) { vapour_volume(ammonia, 1e5f, -273.15f, s, m); }, 1},
      {"volume without pressure", [](auto& s, auto& m) { vapour_volume(ammonia, 0, 20, s, m); }, 3},
      {"enthalpy of code 0", [](auto& s, auto&) { vapour_enthalpy(0, 1e5f, 20, s); }, 4},
      {"enthalpy above 500 °C", [](auto& s, auto&) { vapour_enthalpy(ammonia, 1e5f, 500.1f, s); }, 1},
      {"enthalpy above 500 bar", [](auto& s, auto&) { vapour_enthalpy(ammonia, 5.1e7f, 100, s); }, 3},
      {"enthalpy without volume",
       [&](auto& s, auto& m) { vapour_enthalpy_at_volume(ammonia, 1e5f, no_volume, 20, s, m); }, 2},
      {"enthalpy at volume of code 150",
       [&](auto& s, auto& m) { vapour_enthalpy_at_volume(150, 1e5f, volume, 20, s, m); }, 1},
      {"entropy of a blend", [](auto& s, auto& m) { vapour_entropy(r404a, 0.1f, 20, s, m); }, 4},
      {"heat capacity below saturation", [](auto& s, auto& m) { vapour_heat_capacity(ammonia, 10, 9, s, m); }, 9},
      {"heat capacity far too cold", [](auto& s, auto& m) { vapour_heat_capacity(r12, -110.1f, 9, s, m); }, 8},
      {"conductivity of a mixture", [](auto& s, auto& m) { vapour_conductivity(r407a, 0, 9, s, m); }, 4},
      {"viscosity far too cold", [](auto& s, auto& m) { vapour_viscosity(ammonia, -201, 9, s, m); }, 8},
      {"liquid conductivity without volume", [](auto& s, auto& m) { liquid_conductivity(ammonia, 0, 9, s, m); }, 2},
      {"liquid without data", [](auto& s, auto& m) { liquid_viscosity(c318, 9, s, m); }, 10},
      {"temperature without pressure", [](auto& s, auto& m) { temperature_from_enthalpy(ammonia, -1, 9, s, m); }, 3},
      {"temperature of code 100", [](auto& s, auto& m) { temperature_from_entropy(100, 1e5f, 9, s, m); }, 4},
  };
  // Status is not reset between rows. No two neighbouring rows expect the same number, so a
  // routine that writes none is caught by what the row before left; keep this in mind when adding
  // or moving rows.
  for (const Case& one : cases) {
    SCOPED_TRACE(one.about);
    one.call(status, reason);
    EXPECT_EQ(status, one.status);
  }
}

/// Whatever a caller hands over, a routine comes back, and a number that it calls good is one.
TEST_F(PropertyRoutines, SurviveEveryCodeAndEveryNumber) {
  // Numbers at which formulas tend to break: the special values, magnitudes such as 3e38 whose
  // square overflows 32 bits and 1e-30 whose square vanishes, absolute zero, and zero as a divisor
  // or under a logarithm.
  constexpr Real wild[] = {NAN, INFINITY, -INFINITY, -3e38f, 3e38f, -273.15f, -1, 0, 1e-30f, 20, 1e5f, 1e7f};
  constexpr Real plausible = 20;
  // A refusal may return anything; only a status of zero together with a value that is not finite
  // counts as a failure. The routine is called in the argument list, so it has set the status
  // before this body reads it.
  const auto check = [this](const char* about, Int medium, Real a, Real b, Real value) {
    if (status == 0 && !std::isfinite(value))
      ADD_FAILURE() << about << " of code " << medium << " at " << a << ", " << b << " answers " << value;
  };
  using One = Real (*)(Int, Real, Status&, Status&);
  using Two = Real (*)(Int, Real, Real, Status&, Status&);
  const std::pair<const char*, One> ones[] = {
      {"saturation pressure", saturation_pressure},   {"saturation temperature", saturation_temperature},
      {"liquid enthalpy", liquid_enthalpy},           {"liquid volume", liquid_volume},
      {"liquid heat capacity", liquid_heat_capacity}, {"liquid viscosity", liquid_viscosity}};
  const std::pair<const char*, Two> twos[] = {
      {"vapour volume", vapour_volume},
      {"vapour entropy", vapour_entropy},
      {"vapour heat capacity", vapour_heat_capacity},
      {"vapour conductivity", vapour_conductivity},
      {"vapour viscosity", vapour_viscosity},
      {"liquid conductivity", liquid_conductivity},
      {"temperature from enthalpy", temperature_from_enthalpy},
      {"temperature from entropy", temperature_from_entropy},
  };
  // The range includes codes that are refused, such as 0 and 100. The outcome of the set-up is
  // ignored on purpose, because the routines must also come back when the slot could not be
  // filled.
  for (Int medium = -3; medium <= 102; ++medium) {
    Status ignored = 0;
    set_up_fluid(medium, ignored);
    for (const Real x : wild) {
      // An assignment yields the variable itself, so each call gets references to status and
      // reason freshly set to -1 and 0. A success left by the previous call therefore cannot be
      // counted for this one.
      for (const auto& [about, routine] : ones) check(about, medium, x, 0, routine(medium, x, status = -1, reason = 0));
      for (const auto& [about, routine] : twos) {
        // One argument is wild while the other keeps a fixed value, so that a refusal of the one
        // does not hide how the other is handled. Some of these routines take a temperature first,
        // and for them 1e5 is extreme as well.
        check(about, medium, x, plausible, routine(medium, x, plausible, status = -1, reason = 0));
        check(about, medium, 1e5f, x, routine(medium, 1e5f, x, status = -1, reason = 0));
      }
      Real limit = 0;
      // The evaporating temperature is wild, and the suction temperature follows it by 5 K. Only x
      // = 20 makes an ordinary cycle under a condensing temperature of 30; at 1e5 the evaporator
      // would be far hotter than the condenser.
      compute_cycle_properties(
          medium, {.mode = CycleMode::everything, .te = x, .tc = 30, .liquid = 28, .suction = x + 5}, limit, status);
      if (status == 0) check("cycle", medium, x, 30, records::cycle_state.value.refrigerating_effect);
    }
  }
}

TEST_F(PropertyRoutines, FindTheirWayBackFromEveryValue) {
  struct Row {
    Int medium;
    int coldest, warmest;  // °C
  };
  // The upper ends stay below the critical point: ammonia stops short of 125 °C, while 133 °C is
  // refused above. Steps of 6 need not meet the end exactly; from -76 the last one is 122.
  for (const Row& row : {Row{1, -20, 180},
                         {2, -60, 100},
                         {5, 0, 170},
                         {6, -80, 85},
                         {7, -110, 10},
                         {9, -40, 135},
                         {13, -75, 60},
                         {14, -58, 98},
                         {21, -76, 125}})
    for (int saturation = row.coldest; saturation <= row.warmest; saturation += 6)
      for (const int superheat : {1, 20, 80}) {
        // The pressure belongs to the saturation temperature, the gas is hotter by the superheat:
        // -20 and 80 give gas at 60 °C under the pressure of -20 °C. The 1 K case lies close to
        // the saturation line, where an inverse is most easily led astray.
        const Real celsius = Real(saturation + superheat);
        SCOPED_TRACE(testing::Message() << "code " << row.medium << " at " << celsius << " above " << saturation);
        const Real pressure = saturation_pressure(row.medium, Real(saturation), status, reason);
        EXPECT_NEAR(saturation_temperature(row.medium, pressure, status, reason), saturation, 0.01);
        // Enthalpy and entropy are both formed from this volume, so the two searches start from
        // one state and have to end at the same temperature.
        Real volume = vapour_volume(row.medium, pressure, celsius, status, reason);
        const Real enthalpy = vapour_enthalpy_at_volume(row.medium, pressure, volume, celsius, status, reason);
        EXPECT_NEAR(temperature_from_enthalpy(row.medium, pressure, enthalpy, status, reason), celsius, 0.03);
        const Real entropy = vapour_entropy(row.medium, volume, celsius, status, reason);
        EXPECT_NEAR(temperature_from_entropy(row.medium, pressure, entropy, status, reason), celsius, 0.03);
        EXPECT_EQ(status, 0);
      }
}

/// dh = T·ds along an isobar: both are derived from one equation of state.
TEST_F(PropertyRoutines, KeepEnthalpyAndEntropyTogether) {
  for (const Int medium : {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 21}) {
    SCOPED_TRACE(medium);
    // Three codes are taken colder because 60 °C would need saturation at 55 °C: the round trip
    // above goes no further than 10 °C for code 7.
    const Real celsius = medium == 4 ? -80 : medium == 3 || medium == 7 ? -10 : 60;
    // Saturation lies 5 K below the start, so the gas is superheated at both ends of the step, by
    // 5 K and by 15 K.
    const Real pressure = saturation_pressure(medium, celsius - 5, status, reason);
    const auto entropy_at = [&](Real t) {
      return vapour_entropy(medium, vapour_volume(medium, pressure, t, status, reason), t, status, reason);
    };
    const Real heat =
        vapour_enthalpy(medium, pressure, celsius + 10, status) - vapour_enthalpy(medium, pressure, celsius, status);
    // T is the middle of the 10 K step in kelvin: celsius + 5 + 273.15, or 338.15 K for 60 °C.
    // With either end instead, the finite step alone would cause an error of about 1.5 %, far more
    // than the 0.3 % allowed.
    const Real by_entropy = (celsius + 278.15f) * (entropy_at(celsius + 10) - entropy_at(celsius));
    EXPECT_NEAR(heat, by_entropy, 0.003 * heat);
  }
}

TEST_F(PropertyRoutines, LetAMixtureAnswerOnTheSideOfItsSlot) {
  set_up_fluid(r407a, status);
  ASSERT_EQ(status, 0);
  current_slot().bubble_side = true;
  const Real bubble = saturation_pressure(r407a, 0, status, reason);
  const Real liquid = liquid_volume(r407a, 0, status, reason);
  current_slot().bubble_side = false;
  // At one temperature a blend boils at a higher pressure than that at which its vapour begins to
  // condense. If the flag had no effect, the ratio would be 1 and miss the 1.15.
  EXPECT_GT(bubble, 1.15 * saturation_pressure(r407a, 0, status, reason));
  EXPECT_EQ(liquid_volume(r407a, 0, status, reason), liquid) << "a liquid is one on either side";
  EXPECT_EQ(status, 0);
}

TEST_F(PropertyRoutines, GiveTheConstantsOfACode) {
  EXPECT_FLOAT_EQ(critical_pressure(ammonia), 1.1333e7f);
  // These functions have no status. An unknown code shows only in the value, and the value
  // differs: 0 for the pressure, -999 for the temperature, 10 for the exponent.
  EXPECT_EQ(critical_pressure(100), 0);
  EXPECT_EQ(critical_temperature(0), -999);
  EXPECT_FLOAT_EQ(tabulated_isentropic_exponent(400), 1.4f);
  EXPECT_EQ(tabulated_isentropic_exponent(250), 10);
  // The last argument is the specific volume of the liquid; a volume of zero gives a tension of
  // zero.
  EXPECT_FLOAT_EQ(surface_tension(ammonia, 0, 0.0015f), 0.0390625f);
  EXPECT_EQ(surface_tension(ammonia, 0, 0), 0);
  Real molar_mass = -1;
  find_molar_mass(13, molar_mass, status);
  EXPECT_FLOAT_EQ(molar_mass, 148.91f) << "CF3Br";
  // A refusal also clears the output, so the 148.91 of the call before does not survive as a
  // plausible answer.
  find_molar_mass(5, molar_mass, status);
  EXPECT_EQ(status, 1);
  EXPECT_EQ(molar_mass, 0);

  Real exponent = 0;
  find_isentropic_exponent(c318, 1e5f, 20, exponent, status);
  EXPECT_EQ(exponent, 2) << "tabulated";
  // Unlike the tabulated exponent of the line above, this one is computed from heat capacities and
  // needs the blend in the slot.
  set_up_fluid(73, status);
  find_isentropic_exponent(73, 2e5f, 20, exponent, status);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(exponent, 1.11, 0.03) << "from the heat capacities of R417A";
  find_isentropic_exponent(99, 2e5f, 20, exponent, status);
  EXPECT_EQ(status, 1);
}

/// One cycle for each kind of model: the first law closes and the machine stays behind Carnot's.
TEST_F(PropertyRoutines, FillABelievableCycleForEveryMedium) {
  struct Row {
    Int medium;
    Real te, tc;
  };
  constexpr Row rows[] = {
      {1, 5, 50},    {2, -20, 40},  {3, -80, -30}, {6, -20, 40},  {7, -80, -20},  {10, -20, 40},  {11, -20, 40},
      {13, -20, 40}, {14, -10, 50}, {15, -25, 40}, {16, -10, 45}, {17, -25, 40},  {18, -10, 45},  {19, 5, 50},
      {20, -40, -5}, {21, -30, 35}, {31, -20, 40}, {34, -40, 0},  {36, -80, -30}, {54, -10, 45},  {61, -25, 40},
      {64, -10, 45}, {68, -20, 40}, {70, 0, 60},   {71, -40, -5}, {72, -20, 40},  {76, -60, -10}, {77, -10, 45},
  };
  for (const Row& row : rows) {
    SCOPED_TRACE(row.medium);
    set_up_fluid(row.medium, status);
    Real limit = 0;
    // Liquid 3 K below condensing and suction gas 10 K above evaporating. The results go into the
    // global cycle record, which the next row overwrites, so they are checked within the loop.
    compute_cycle_properties(
        row.medium,
        {.mode = CycleMode::everything, .te = row.te, .tc = row.tc, .liquid = row.tc - 3, .suction = row.te + 10},
        limit, status);
    ASSERT_EQ(status, 0);
    const records::CycleValues& v = records::cycle_state.value;
    const Real work = v.isentropic_enthalpy - v.suction_enthalpy;
    // For -20 and 40 °C this is 253.15 / 60 = 4.22. The cycle must then reach between 2.53 and
    // 4.18; its work is that of an isentropic compression, so no machine losses enter.
    const double carnot = (row.te + 273.15) / (row.tc - row.te);
    EXPECT_GT(v.refrigerating_effect / work, 0.6 * carnot);
    EXPECT_LT(v.refrigerating_effect / work, 0.99 * carnot);
    // Suction gas minus liquid is the refrigerating effect; with the latent heat it fixes the flash gas.
    EXPECT_NEAR(v.suction_enthalpy - v.liquid_enthalpy, v.refrigerating_effect, 1e-3 * v.refrigerating_effect);
    EXPECT_GT(v.flash_fraction, 0.05);
    EXPECT_LT(v.flash_fraction, 0.55);
    // The slope of the saturation line from Clapeyron's equation.
    const double volume = v.evaporating_vapour_volume - v.evaporating_liquid_volume;
    // The inverse form, kelvin per pascal: T · Δv / latent heat, where 1000 turns kJ into J. A
    // line that rises by 11800 Pa per kelvin has a slope of about 8.5e-5.
    const double slope = (row.te + 273.15) * volume / (1000 * v.latent_heat);
    EXPECT_NEAR(v.saturation_slope, slope, 0.05 * slope);
    for (const Real one : {v.suction_heat_capacity, v.discharge_heat_capacity, v.liquid_heat_capacity,
                           v.liquid_conductivity, v.liquid_viscosity, v.discharge_viscosity})
      EXPECT_GT(one, 0);
    // A pure fluid has dew and bubble at one temperature, and rounding may put either slightly
    // ahead; only blends have a real distance between them.
    constexpr Real rounding = 0.02f;
    EXPECT_GE(v.evaporating_dew, v.evaporating_bubble - rounding);
    EXPECT_GE(v.condensing_dew, v.condensing_bubble - rounding);
  }
}

}  // namespace
}  // namespace refrig
