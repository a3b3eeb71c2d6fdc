/*
 * Checks the fluid properties from the database file up to the finished Fluid, against handbook
 * values, the reference equations and numbers worked out by hand. Most tests build a Fluid from a
 * catalogue record, or from a bare record with a model code, and evaluate its properties at a few
 * temperatures. The property models are also tested alone, with few or awkward points, and the
 * last tests cover the checking of data that a user enters. The reference equations read their own
 * files from the data folder.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "hxplate/fluids/brine_functions.h"
#include "hxplate/fluids/coded_properties.h"
#include "hxplate/fluids/fitted_properties.h"
#include "hxplate/fluids/reference_property.h"
#include "tests/hxplate/fluids/catalogue_fluids.h"

namespace hxplate::test {
namespace {

// The tolerance is a share of the expected value, made positive for negative ones. An expected 0
// would leave no tolerance, so freezing points are compared with EXPECT_NEAR.
#define EXPECT_WITHIN(value, expected, share) EXPECT_NEAR(value, expected, std::abs((expected) * (share)))

// Ends with a separator because the reference functions get it as a complete prefix.
const std::string data_folder = DATA_FOLDER "\\";

TEST(FluidFile, SaysWhyItCannotBeUsed) {
  // The process id keeps test processes that run at the same time out of each other's folder.
  const std::string folder = testing::TempDir() + "fluid_file_" + std::to_string(getpid());
  std::filesystem::create_directory(folder);
  FluidDataFile file;
  std::string message;
  EXPECT_EQ(file.Open(folder, message), FluidDataFile::OpenStatus::missing);
  // The folder was given without a separator, and Open() has added one.
  EXPECT_EQ(message, "Could not open " + folder + "\\FL_DATA.BNR!");

  std::filesystem::copy(DATA_FOLDER "/FL_DATA.BNR", folder);
  // Leaves the two leading bytes, one whole record and 100 bytes of the second.
  std::filesystem::resize_file(folder + "/FL_DATA.BNR", 2 + 246 + 100);
  // A folder that already ends with a separator has to work as well.
  EXPECT_EQ(file.Open(folder + "\\", message), FluidDataFile::OpenStatus::open);
  EXPECT_EQ(file.FindById(id::water)->name, "WATER");
  EXPECT_FALSE(file.FindById(255)) << "a record that is cut off";

  // Overwrites only the first byte, which belongs to the version, and leaves the rest of the file
  // as it is.
  std::fstream(folder + "/FL_DATA.BNR").put(2);
  EXPECT_EQ(file.Open(folder, message), FluidDataFile::OpenStatus::wrong_version);
  // The same object found water before. After a failed Open() it must not answer from the earlier
  // one.
  EXPECT_FALSE(file.FindById(id::water));
  std::filesystem::remove_all(folder);
}

// Published tables and correlations of one brine differ by as much as these bounds.
TEST(Fluid, LiquidsAgreeWithHandbookValues) {
  struct Case {
    const char* about;
    int id;
    float percent, T, density, specificHeat, conductivity, viscosity, freezing;
  };
  constexpr Case cases[] = {
      {"water between its points", id::water, not_given, 20, 998.2, 4184, 0.598, 1.002, 0},
      {"ethylene glycol", id::ethylene_glycol, 30, 0, 1045, 3630, 0.450, 4.2, -15},
      {"propylene glycol", id::propylene_glycol, 30, 20, 1024, 3860, 0.440, 2.96, -13},
      {"calcium chloride", id::calcium_chloride, 25, -10, 1240, 2870, 0.520, 5.6, -29},
      {"calcium chloride too weak for the brine fit", id::calcium_chloride, 10, 10, 1086, 3600, 0.570, 1.65, -9},
      {"sodium chloride", id::sodium_chloride, 20, 0, 1157, 3400, 0.547, 2.7, -17},
      {"sodium chloride too weak for the brine fit", id::sodium_chloride, 5, 10, 1037, 3920, 0.572, 1.37, -3},
      {"formate brine", id::hycool_30, not_given, -10, 1262, 2760, 0.480, 4.1, -30},
      {"oil", id::oil_vg68, not_given, 55, 854, 2000, 0.130, 29.5, not_given},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    const Fluid fluid = catalogue_fluid(c.id, c.percent, phase_code::all_liquid);
    EXPECT_WITHIN(fluid.density(c.T), c.density, 0.01);
    EXPECT_WITHIN(fluid.specificHeat(c.T), c.specificHeat, 0.02);
    EXPECT_WITHIN(fluid.conductivity(c.T), c.conductivity, 0.06);
    EXPECT_WITHIN(fluid.viscosity(c.T), c.viscosity, 0.2);
    // The oil has no freezing temperature in the table, so its fluid has to answer not_given as
    // well.
    EXPECT_NEAR(fluid.freezingTemperature(), c.freezing, 1);
    // The range in which the liquid may be used can begin at most 3 K below freezing, but has to
    // include the tested temperature.
    EXPECT_GT(fluid.liquidLimits.lower, c.freezing - 3);
    EXPECT_LT(fluid.liquidLimits.lower, c.T);
  }
}

// Sets nothing but the code and, when given, the concentration as a fraction. Whatever the Fluid
// can compute then comes from the correlations of that code.
FluidData coded_record(int code, float percent) {
  FluidData data;
  data.modelCode = code;
  if (given(percent)) data.concentration = percent / 100;
  return data;
}

TEST(Fluid, AModelCodeAloneDescribesAFluid) {
  struct Case {
    const char* about;
    int code;
    bool gas;
    float percent, T, density, specificHeat, conductivity, viscosity;  // handbook values, the gas at 1 bar
  };
  constexpr Case cases[] = {
      {"water", model_code::water, false, not_given, 30, 995.7, 4180, 0.615, 0.798},
      {"sulphuric acid", model_code::acid, false, 40, 25, 1299, 2830, 0.49, 2.45},
      {"strong sulphuric acid", model_code::acid, false, 96, 25, 1830, 1490, 0.35, 20},
      {"cane sugar", model_code::sugar, false, 50, 30, 1225, 2960, 0.45, 10.2},
      {"weak ethanol", model_code::alcohol, false, 20, 10, 973, 4340, 0.46, 3.17},
      {"strong ethanol", model_code::alcohol, false, 60, 30, 883, 3730, 0.28, 1.93},
      {"saturated steam", model_code::steam, false, not_given, 100, 0.590, 2040, 0.0245, 0.0123},
      {"special brine, by its formulas", model_code::brine_by_concentration, false, 30, 0, 1180, 3200, 0.50, 2.6},
      {"air", model_code::air, true, not_given, 50, 1.078, 1007, 0.0280, 0.0196},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.about);
    FluidData data = coded_record(c.code, c.percent);
    data.gasFlag = c.gas;
    // The density of a gas needs its molecular weight. Air at 50 °C and 1 bar gives 1e5 * 28.96 /
    // (8314 * 323.15) = 1.078 kg/m³.
    if (c.gas) data.molecularWeight = 28.96f;
    const Fluid fluid(data, phase_code::free);
    EXPECT_WITHIN(fluid.density(c.T, 1e5), c.density, 0.02);
    EXPECT_WITHIN(fluid.specificHeat(c.T), c.specificHeat, 0.06);
    EXPECT_WITHIN(fluid.conductivity(c.T), c.conductivity, 0.08);
    EXPECT_WITHIN(fluid.viscosity(c.T), c.viscosity, 0.12);
  }
}

TEST(Fluid, EveryLiquidsCodeIsCompleteAndThinnerWhenWarm) {
  for (int code = model_code::water; code <= model_code::last_oil; ++code) {
    // The codes of the gases lie between those of the liquids and have no liquid data to test.
    if (code >= model_code::air && code <= model_code::last_gas) continue;
    const Fluid fluid(coded_record(code, 20), phase_code::all_liquid);
    // An incomplete fluid ends the test here, because the viscosities below would mean nothing.
    ASSERT_TRUE(fluid.is_complete()) << code;
    EXPECT_GT(fluid.viscosity(20), fluid.viscosity(60)) << code;
    EXPECT_GT(fluid.viscosity(60), fluid.viscosity(105)) << code;
    // Water has about 0.27 mPa s at this temperature, which makes 0.25 a floor for the others.
    EXPECT_GT(fluid.viscosity(105), 0.25) << code << ": none is thinner than water";
  }
}

TEST(Fluid, RefrigerantTablesAgreeWithTheEquationsOfState) {
  struct Case {
    // One fluid has two numbers: its id in the database and its number in the reference equations.
    // A new case needs both, and they have to mean the same substance.
    int id, number;
    float T;
  };
  constexpr Case cases[] = {{id::r717, 34, -10},  {id::r717, 34, 50}, {id::r22, 7, 20},
                            {id::r134a, 18, -20}, {id::r290, 25, 20}, {id::r744, 35, -30}};
  for (const auto [fluid_id, number, T] : cases) {
    const Fluid fluid = catalogue_fluid(fluid_id);
    SCOPED_TRACE(fluid.name);
    std::string error;
    // The structured bindings are copied into captures of their own, as C++17 does not let a
    // lambda capture them directly. The pressure stays not_given, which asks for the saturated
    // state at T.
    const auto exact = [&, T = T, number = number](Selector selector) {
      return pure_fluid_property(T, not_given, number, data_folder, selector, error);
    };
    const double p = exact(Selector::saturation_pressure);
    // If the equations report an error, there is nothing to compare with, so the test stops.
    ASSERT_EQ(error, "");
    EXPECT_WITHIN(fluid.vapourPressure(T), p, 0.01);
    // Pressure and inverse have to undo each other much more closely than the table agrees with
    // the equations.
    EXPECT_NEAR(fluid.vapourPressure.Inverse(fluid.vapourPressure(T)), T, 1e-3);
    EXPECT_NEAR(pure_fluid_property(not_given, p, number, data_folder, Selector::saturation_temperature, error), T,
                1e-3);
    EXPECT_WITHIN(fluid.latentHeat(T), exact(Selector::latent_heat), 0.02);
    EXPECT_WITHIN(fluid.density(T), exact(Selector::liquid_density), 0.025);
    EXPECT_WITHIN(fluid.vapourDensity(T, p), exact(Selector::vapour_density), 0.08) << "a cubic equation";
    EXPECT_WITHIN(fluid.specificHeat(T), exact(Selector::liquid_specific_heat), 0.12);
    EXPECT_WITHIN(fluid.conductivity(T), exact(Selector::liquid_conductivity), 0.12);
    EXPECT_WITHIN(fluid.viscosity(T), exact(Selector::liquid_viscosity), 0.2);
    // At the critical point liquid and vapour are the same, so no heat is left to evaporate.
    EXPECT_EQ(fluid.latentHeat(fluid.criticalTemperature()), 0);
  }
}

TEST(Fluid, TheInverseOfAReferencePropertyIsTheSaturationTemperature) {
  // This class counts ammonia as 88, while pure_fluid_property above takes 34 for it.
  constexpr int ammonia_code = 88;
  const auto ammonia = std::make_shared<ReferenceFluid>(ammonia_code, data_folder);
  // 101325 Pa is one atmosphere, so the answer is the normal boiling point of ammonia.
  EXPECT_NEAR(ReferenceProperty(ammonia, Selector::saturation_pressure).Inverse(101325), -33.33, 0.05);
}

TEST(Fluid, ABlendGlidesAndTakesItsVapourFromTheEquations) {
  const Fluid r407c = catalogue_fluid(id::r407c);
  const float p = r407c.vapourPressure(0);
  // The second argument is the vapour fraction: 1 asks for the dew point. As p belongs to the
  // bubble point at 0 °C, the dew temperature is itself the glide.
  const float dew = r407c.vapourPressure.Inverse(p, 1);
  EXPECT_NEAR(dew, r407c.reference->EvaluateReference(not_given, p, Selector::glide), 0.4);
  // The last argument, 2, asks for the pressure at the dew point, so this leads back to p.
  EXPECT_WITHIN(r407c.vapourPressure(dew, not_given, 2), p, 1e-4);

  const float saturated = r407c.vapourSpecificHeat(20), superheated = r407c.vapourSpecificHeat(20, 2e5);
  EXPECT_WITHIN(saturated, 1090, 0.04);
  EXPECT_WITHIN(superheated, 855, 0.03);
  // At 20 °C the blend condenses well below 20 bar, so there is no superheated vapour to evaluate
  // and the saturated value stands in.
  EXPECT_EQ(r407c.vapourSpecificHeat(20, 20e5), saturated) << "a wet state";
  EXPECT_GT(r407c.vapourSpecificHeat(95), 1000) << "above the critical point";
  EXPECT_WITHIN(r407c.surfaceTension(0), 0.0106, 0.1);

  // While approximate is set, nearby temperatures share one value: 20.3 °C gives exactly what 20
  // °C gave. Without it, each temperature gets its own. The flag sits in the object behind the
  // reference pointer, so it can be changed although the Fluid is const.
  EXPECT_EQ(r407c.vapourSpecificHeat(20.3, 2e5), superheated);
  r407c.reference->approximate = false;
  EXPECT_NE(r407c.vapourSpecificHeat(20.3, 2e5), superheated);
}

TEST(Fluid, SuperheatedVapourTakesLessHeatThanSaturatedVapourOfItsTemperature) {
  struct Case {
    int id;
    float T, p, specific_heat;  // handbook values
  };
  constexpr Case cases[] = {{id::r717, 95, 13.5e5f, 2590},
                            {id::r22, 80, 15.3e5f, 845},
                            {id::r134a, 60, 10.2e5f, 1045},
                            {id::r744, 90, 40e5f, 1085}};
  for (const Case& c : cases) {
    const Fluid fluid = catalogue_fluid(c.id);
    EXPECT_WITHIN(fluid.vapourSpecificHeat(c.T, c.p), c.specific_heat, 0.02) << fluid.name;
    // R134a at 10.2 bar, for example, has its dew point near 40 °C, so the 60 °C of its case are
    // about 20 K of superheat.
    const float dew_point = fluid.vapourPressure.Inverse(c.p, 1);
    EXPECT_WITHIN(fluid.vapourSpecificHeat(dew_point + 0.1, c.p), fluid.vapourSpecificHeat(dew_point), 0.06)
        << fluid.name << ": the two meet at the dew point";
  }
}

TEST(Fluid, WithoutTheFilesOfItsEquationsABlendSaysSoAndUsesItsTable) {
  FluidData data = catalogue_record(id::r407c);
  const Fluid with_files(data, phase_code::free);
  EXPECT_WITHIN(with_files.surfaceTension(0), 0.0107, 0.1);

  data.dataFolder = "/no/such/folder\\";
  const Fluid without(data, phase_code::free);
  // The surface tension of the blend comes from the equations alone, so without them it is not
  // given.
  EXPECT_FALSE(given(without.surfaceTension(0)));
  // The middle point of the vapour table is at 0 °C, so the value has to be that point itself.
  EXPECT_EQ(without.vapourSpecificHeat(0), data.vapour.specificHeat[1]);
  // The size of the literal counts its closing zero too, 9 in all. The file has to be longer than
  // the bare heading and so hold a message.
  EXPECT_GT(std::filesystem::file_size("RefFlErr.out"), sizeof "\nError: ");
}

TEST(Fluid, ThePhaseCodeChoosesThePartOfTheData) {
  const Fluid gas = catalogue_fluid(id::r717, not_given, phase_code::all_vapour);
  EXPECT_TRUE(gas.gasFlag && !gas.twoPhaseFlag);
  // The ideal gas law would give 0.699, just outside the tolerance, so the real behaviour of the
  // vapour has to be included.
  EXPECT_WITHIN(gas.density(20, 1e5), 0.707, 0.01);
  EXPECT_FLOAT_EQ(gas.viscosity(0), 0.01034);

  FluidData marked_as_gas = catalogue_record(id::r717);
  marked_as_gas.gasFlag = true;
  // The flag in the data has to select the same vapour part as the phase code does.
  EXPECT_EQ(Fluid(marked_as_gas, phase_code::free).density(20, 1e5), gas.density(20, 1e5));

  const Fluid liquid = catalogue_fluid(id::r717, not_given, phase_code::all_liquid);
  // A property without data converts to false. As a pure liquid, ammonia has no vapour pressure at
  // all.
  EXPECT_FALSE(liquid.gasFlag || liquid.twoPhaseFlag || liquid.vapourPressure);
  EXPECT_FLOAT_EQ(liquid.density(0), 638.6);

  const Fluid air = catalogue_fluid(id::air);
  EXPECT_WITHIN(air.density(20, 101325), 1.204, 0.003);
  EXPECT_WITHIN(air.viscosity(20), 0.0182, 0.01);
}

// The Vogel equation has no finite solution for points that are exactly exponential, and may get a
// pole between others. In such cases an exponential through the outer points is expected: 64 * (4
// / 64)^(60 / 80) = 8 at 60 °C.
TEST(PropertyModels, AViscosityFitSurvivesAnyThreePoints) {
  struct Case {
    const char* about;
    ThreePoints viscosity;
    float at_60;
  };
  constexpr Case cases[] = {{"exactly exponential", {64, 16, 4}, 8},
                            {"nearly exponential", {64, 16.01, 4}, 8},
                            {"equal", {5, 5, 5}, 5},
                            {"a pole between the points", {64, 100, 4}, 8},
                            {"the middle one missing", {64, not_given, 4}, 8}};
  for (const Case& c : cases) EXPECT_WITHIN(VogelProperty({0, 40, 80}, c.viscosity)(60), c.at_60, 0.002) << c.about;
}

TEST(PropertyModels, FitsOfFewPoints) {
  constexpr ThreePoints T{0, 20, 40}, one{7, not_given, not_given};
  EXPECT_FALSE(PolynomialProperty(T, no_values));
  // One value without any temperature is a constant.
  EXPECT_EQ(PolynomialProperty(no_values, one)(99), 7);
  // The line through 1 at 0 °C and 3 at 40 °C rises by 0.05 per K, which gives 4 at 60 °C.
  EXPECT_FLOAT_EQ(PolynomialProperty(T, {1, not_given, 3})(60), 4);
  EXPECT_EQ(WatsonProperty(T, one, not_given)(99), 7);
  // The Watson rule scales with the distance to the critical temperature, here 50 K against 100 K
  // at the known point. Without a critical temperature, as in the line above, the single value
  // stays constant.
  EXPECT_FLOAT_EQ(WatsonProperty(T, one, 100)(50), 7 * std::pow(0.5, 0.38));
  EXPECT_FLOAT_EQ(WatsonProperty(T, {200, 180, not_given}, not_given)(20), 180);
  // The sets bend in different ways, and one lacks its middle point. Whatever curve is chosen, it
  // has to pass through both ends.
  for (const ThreePoints index : {ThreePoints{0.5, 0.7, 0.75}, {0.2, 0.6, 0.8}, {1.5, not_given, 1.2}}) {
    EXPECT_NEAR(FlowIndexProperty(T, index)(0), index[0], 1e-5);
    EXPECT_NEAR(FlowIndexProperty(T, index)(40), index[2], 1e-5);
  }
}

TEST(PropertyModels, BuiltInCorrelations) {
  EXPECT_NEAR(BrineDensity(model_code::water, not_given)(20), 997.78, 0.01);
  EXPECT_NEAR(BrineSpecificHeat(model_code::water, not_given)(20), 4183.6, 0.1);
  EXPECT_NEAR(BrineConductivity(model_code::water, not_given)(20), 0.6031, 1e-4);
  // For water this correlation gives a hundredth of the value in mPa s, as its 1 mPa s at 20 °C
  // shows. The brines below, such as the 2.7174 of sodium chloride, need no factor.
  EXPECT_NEAR(BrineViscosity(model_code::water, not_given)(20), 0.009853, 1e-6);
  EXPECT_WITHIN(BrineViscosity(model_code::water, not_given)(100), 0.00282, 0.03);
  EXPECT_NEAR(BrineDensity(model_code::heat_transfer_oil, not_given)(20), 866.9, 0.1);
  EXPECT_GT(BrineViscosity(model_code::heat_transfer_oil, not_given)(-20),
            2 * BrineViscosity(model_code::heat_transfer_oil, not_given)(20));
  EXPECT_NEAR(BrineViscosity(model_code::sodium_chloride, 20)(0), 2.7174, 1e-3);
  EXPECT_NEAR(BrineSpecificHeat(model_code::ethylene_glycol, 30)(0), 3630, 5);
  EXPECT_NEAR(BrineViscosity(model_code::propylene_glycol, 30)(20), 2.96, 0.01);
  EXPECT_FALSE(BrineDensity(model_code::sugar, 20));
  EXPECT_NEAR(FreezingTemperatureByCode(model_code::sodium_chloride, 23.1), -21, 0.2);
  // Sodium chloride brine reaches its lowest freezing point at about 23 %. Beyond that there is no
  // value, rather than an extrapolated one.
  EXPECT_FALSE(given(FreezingTemperatureByCode(model_code::sodium_chloride, 24)));
  // A freezing point of 25 lies midway between two entries of the table, so the density is their
  // mean, 1229.85.
  EXPECT_NEAR(MakeSpecialBrine(model_code::brine_by_freezing_point, 25).density(0), (1202.2 + 1257.5) / 2, 1e-3);
  EXPECT_NEAR(MakeSpecialBrine(model_code::brine_by_concentration, 30).freezingTemperature, -20.815, 0.01);

  const Fluid r717 = catalogue_fluid(id::r717);
  std::string error;
  // The heat capacity is derived from the fluid's vapour density and vapour pressure, so an error
  // in either of them shows here as well.
  EXPECT_WITHIN(MartinHouVapourCp(r717.vapourDensity, r717.vapourPressure)(60, 5e5),
                pure_fluid_property(60, 5e5, 34, data_folder, Selector::vapour_specific_heat, error), 0.05);
}

// A liquid that passes the checks, with its properties in SI units except the viscosity in mPa s.
// The tests below change one part of it at a time.
FluidData users_oil() {
  FluidData oil;
  oil.phaseMode = PhaseMode::liquid;
  oil.temperatures = {20, 46.9, 73.9};
  oil.density = {854.2, 854.2, 854.2};
  oil.specificHeat = {2079, 2079, 2079};
  oil.conductivity = {0.1291, 0.1291, 0.1291};
  oil.viscosity = {119, 40.77, 13.92};
  return oil;
}

TEST(UserData, ReachAsFarAsTheyStayPlausible) {
  FluidData oil = users_oil();
  ASSERT_FALSE(CheckAndDerive(oil));
  // The range extends a quarter of the span beyond either end. The span is 73.9 - 20 = 53.9 K, a
  // quarter is 13.475, and the limits become 6.525 and 87.375.
  EXPECT_NEAR(oil.limits.lower, 6.525, 1e-3);
  EXPECT_NEAR(oil.limits.upper, 87.375, 1e-3);
  EXPECT_WITHIN(Fluid(oil, phase_code::all_liquid).viscosity(60), 24.2, 0.005);

  oil.conductivity = {0.11, not_given, 0.01};  // 0 at 79.3 °C
  // Starting at 87.375, the upper limit goes down in whole kelvins until the conductivity is
  // positive. At 79.375 it is still just below 0, so the limit is 78.375.
  DeriveValues(oil);
  EXPECT_NEAR(oil.limits.upper, 78.375, 1e-3);

  FluidData carbon_dioxide = catalogue_record(id::r744);
  carbon_dioxide.phaseMode = PhaseMode::two_phase;
  ASSERT_FALSE(CheckAndDerive(carbon_dioxide));
  EXPECT_EQ(carbon_dioxide.vapour.limits.upper, 14) << "the last whole degree below 50 bar";
}

TEST(UserData, TheFirstFaultIsNamed) {
  struct Case {
    // A plain function pointer is enough, because the lambdas below capture nothing.
    void (*spoil)(FluidData&);
    int code;
    const char* text;
  };
  // Where a case breaks several rules at once, the code shows which is tested first: with density
  // and viscosity both missing, the density is named.
  const Case cases[] = {
      {[](FluidData& d) { d.temperatures[1] = 20.05; }, 1, "Too small difference between two temperatures!"},
      {[](FluidData& d) { d.temperatures[2] = 30; }, 1, "Temperatures have to be monotone!"},
      {[](FluidData& d) { d.temperatures[1] = not_given; }, 1, "Temperatures have to be monotone!"},
      {[](FluidData& d) { d.density = d.viscosity = no_values; }, 2, "At least one density required!"},
      {[](FluidData& d) {
         d.viscosity = {5, 5, 5};
       },
       7, "Viscosity has to be monotone!"},
      {[](FluidData& d) { d.temperatures[2] = not_given; }, 13, "Density is given without Reference temperature!"},
      {[](FluidData& d) {
         // The flow index goes from 0.8 to 1.2 and so passes 1, where a fluid would change from
         // shear-thinning to shear-thickening.
         d.newtonian = false, d.consistencyIndex = d.viscosity, d.flowIndex = {0.8, 1.2, 1.3};
       },
       11, "Flow Behaviour has not to pass unity!"},
      {[](FluidData& d) { d.phaseMode = PhaseMode::gas, d.density = no_values, d.molecularWeight = 29; }, 101,
       "Critical pressure required!"},
      {[](FluidData& d) { d.phaseMode = PhaseMode::two_phase, d.molecularWeight = 29; }, 102,
       "At least two vapour reference temperatures required!"},
  };
  for (const Case& c : cases) {
    // Each case starts from a fresh oil, so faults do not add up.
    FluidData data = users_oil();
    c.spoil(data);
    const Finding fault = CheckAndDerive(data);
    EXPECT_EQ(fault.code, c.code) << c.text;
    EXPECT_EQ(fault.text, c.text);
  }
}

}  // namespace
}  // namespace hxplate::test
