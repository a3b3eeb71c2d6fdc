/*
 * Looks up, replaces and restores the mixing parameters of component pairs, and checks them both
 * directly and through the pressure or reducing point that follows from them. The tests load a
 * fluid system first, since lookups and property functions work on that shared state and the next
 * load replaces it. The pressure at 300 K and 0.5 mol/L serves as a probe for changes to the
 * departure function.
 */
#include "reffluid/equations/mixture_parameters.h"

#include "reffluid/equations/mixture_equation.h"
#include "reffluid/equations/state_properties.h"
#include "tests/reffluid/fluid_system.h"

namespace reffluid {
namespace {

PairReport pair_of(int i, int j) {
  PairReport pair;
  find_pair_parameters(i, j, pair);
  return pair;
}

TEST(MixtureParameters, PairsAreFoundInBothOrders) {
  load_fluids("R32+R125");
  const PairReport pair = pair_of(1, 2);
  EXPECT_EQ(pair.pair_model, "LJ3");
  EXPECT_DOUBLE_EQ(pair.fij[0], 28.95);
  EXPECT_DOUBLE_EQ(pair.fij[1], -0.006008);
  EXPECT_EQ(pair.parameter_names[0], "zeta");
  const double pressure = phase_pressure(300, 0.5, {0.7, 0.3});

  load_fluids("R125+R32");
  // The components have changed places and so have the fractions below, so parameters and pressure
  // must not depend on the order.
  EXPECT_EQ(pair_of(1, 2).fij, pair.fij);
  EXPECT_NEAR(phase_pressure(300, 0.5, {0.3, 0.7}), pressure, 1e-9 * pressure);
}

TEST(MixtureParameters, MissingPairsAreEstimated) {
  const std::vector<std::string> files = {DATA_FOLDER "/PROPANE.fld", DATA_FOLDER "/ISOBUTAN.fld"};
  ModelCode reference = "DEF";
  ErrorReport report;
  load_fluid_system(files, DATA_FOLDER "/HMX.BNC", reference, report);
  // A negative number is a warning: the system is usable with estimated parameters. A mixing file
  // that can't be opened is an error, with a positive number.
  EXPECT_EQ(report.number, -117);
  EXPECT_EQ(pair_of(1, 2).source, "estimated by ESTBNC");
  load_fluid_system(files, "no such file", reference, report);
  EXPECT_EQ(report.number, 111);
}

TEST(MixtureParameters, ChangesHoldUntilTheFileIsReadAgain) {
  load_fluids("R32+R125");
  const Composition x = {0.5, 0.5};
  const double pressure = phase_pressure(300, 0.5, x);
  const PairReport original = pair_of(1, 2);
  std::array<double, 6> changed = original.fij;
  changed[2] = 0;  // no departure function

  std::string file = DATA_FOLDER "/HMX.BNC";
  ErrorReport report;
  set_pair_parameters(1, 2, original.pair_model, changed, file, report);
  EXPECT_EQ(report.number, 0);
  const double without = phase_pressure(300, 0.5, x);
  EXPECT_NE(without, pressure);
  // A model that the file doesn't have must not go on with the terms of the old one.
  set_pair_parameters(1, 2, "LJ9", original.fij, file, report);
  EXPECT_EQ(report.number, -117);
  EXPECT_DOUBLE_EQ(phase_pressure(300, 0.5, x), without);

  // RST brings back the parameters of the file, so the changed factors passed along have no
  // effect. The file name is also an output and afterwards holds the path in use.
  file = "";
  set_pair_parameters(1, 2, "RST", changed, file, report);
  EXPECT_EQ(report.number, 0);
  EXPECT_EQ(file, DATA_FOLDER "/HMX.BNC");
  EXPECT_DOUBLE_EQ(phase_pressure(300, 0.5, x), pressure);

  // Components count from 1 to 2 here, and a fluid makes no pair with itself.
  for (const auto& [i, j] : {std::pair(0, 1), std::pair(1, 3), std::pair(-7, 900), std::pair(2, 2)}) {
    set_pair_parameters(i, j, "LJ1", changed, file, report);
    EXPECT_EQ(report.number, -113) << i << ", " << j;
    find_pair_parameters(i, j, *std::make_unique<PairReport>());
  }
  EXPECT_DOUBLE_EQ(phase_pressure(300, 0.5, x), pressure);
}

TEST(MixtureParameters, FactorsOfAPairScaleItsMeanReducingPoint) {
  load_fluids("R32+R125");
  const ReducingPoint a = mixture_reducing_point({1, 0}), b = mixture_reducing_point({0, 1});
  // Only the second model raises the fractions to powers, and only for the temperature.
  for (const auto& [model, weight] : {std::pair("LIN", 0.25 * 0.75), {"LM1", 0.25 * 0.25 * 0.75}}) {
    std::string file = DATA_FOLDER "/HMX.BNC";
    ErrorReport report;
    set_pair_parameters(1, 2, model, std::array<double, 6>{1.1, 0.8, 0, 2, 1, 0}, file, report);
    EXPECT_LE(report.number, 0) << model;
    if (model == std::string_view("LIN")) {  // needs no terms from the file
      EXPECT_EQ(report.number, 0);
      EXPECT_EQ(pair_of(1, 2).fij[0], 1.1);
      EXPECT_EQ(pair_of(1, 2).parameter_names[1], "kv");
    }
    const ReducingPoint mixed = mixture_reducing_point({0.25, 0.75});
    // The factors 1.1 and 0.8 count by their distance from 1, which is 0.1 and -0.2. The exponents
    // 2 and 1 turn the weight of 0.25 * 0.75 = 0.1875 into 0.25 * 0.25 * 0.75 = 0.046875.
    EXPECT_NEAR(mixed.t, 0.25 * a.t + 0.75 * b.t + 0.1 * weight * (a.t + b.t) / 2, 1e-9) << model;
    EXPECT_NEAR(1 / mixed.d, 0.25 / a.d + 0.75 / b.d - 0.2 * 0.25 * 0.75 * (1 / a.d + 1 / b.d) / 2, 1e-12) << model;
  }
}

}  // namespace
}  // namespace reffluid
