/*
 * Builds fluid systems from whole, edited and damaged fluid files and compares the properties they
 * yield. Most tests take the text of a shipped file, exchange or insert a section, set the fluid
 * up from that text and then evaluate the equations on it. Results are held against an untouched
 * load, a closed formula or numerical differences. The loaded system is global, so a reference
 * value has to be taken before the next set-up replaces it.
 */
#include <cmath>
#include <random>

#include "reffluid/common/fluid_file.h"
#include "reffluid/equations/corresponding_states_equation.h"
#include "reffluid/equations/model_dispatch.h"
#include "reffluid/equations/state_properties.h"
#include "tests/reffluid/fluid_system.h"

namespace reffluid {
namespace {

/// The lines of a section, from its mark up to the next one.
std::string section(const std::string& fluid, std::string_view mark) {
  // Searching for the next mark from begin skips the section's own, whose line break lies before
  // begin. The + 1 keeps the last line break. In the last section both searches give npos, so + 1
  // wraps to 0 and 0 - begin to a huge count, which substr cuts at the end of the text.
  const std::size_t begin = fluid.find(mark);
  return fluid.substr(begin, std::min(fluid.find("\n#", begin), fluid.find("\n@", begin)) + 1 - begin);
}

// The message pads the file name to 80 characters: the 23 of the missing path are followed by 57
// blanks. The first file exists, so that the fault must be reported for component 2.
TEST(SetUp, RefusesWhatItCantLoad) {
  const std::string there = DATA_FOLDER "/R134A.fld", missing = "/no/such/folder/R99.fld";
  const struct {
    const char* about;
    std::vector<std::string> files;
    Int number;
    std::string text;
  } cases[] = {
      {"no component", {}, 100, "[SETUP error 100] a fluid system has 1 to 5 components."},
      {"six components", std::vector(6, there), 100, "[SETUP error 100] a fluid system has 1 to 5 components."},
      {"second file missing",
       {there, missing},
       101,
       "[SETUP error 101] error in opening file for component #  2; filename = (" + missing +
           std::string(80 - missing.size(), ' ') + ")."},
  };
  load_fluids("R134A");
  const double pressure = phase_pressure(300, 0.2, pure);
  for (const auto& [about, files, number, text] : cases) {
    ModelCode reference = "DEF";
    ErrorReport report;
    load_fluid_system(files, DATA_FOLDER "/HMX.BNC", reference, report);
    EXPECT_EQ(report.number, number) << about;
    EXPECT_EQ(report.message(), text) << about;
    load_fluids("R134A");  // nothing of the failure stays
    // Compared without a tolerance, since the same file loaded again must lead to the very same
    // arithmetic.
    EXPECT_EQ(phase_pressure(300, 0.2, pure), pressure) << about;
  }
}

TEST(SetUp, ReferenceFilesStandBesideTheFileThatNamesThem) {
  EXPECT_EQ(reference_fluid_file("C:\\FLUIDS\\R22.FLD", "R134A.FLD"), "C:\\FLUIDS\\R134A.FLD");
  EXPECT_EQ(reference_fluid_file("R22.FLD", "R134A.FLD"), "R134A.FLD");
  // A name that begins with BDATA/ lends no folder, although it contains a slash.
  EXPECT_EQ(reference_fluid_file("BDATA/811-97-2", "R134A.FLD"), "R134A.FLD");
}

TEST(SetUp, HyperbolicTermsOfTheHeatCapacityReachEnthalpyAndEntropy) {
  std::string text = text_of(DATA_FOLDER "/R134A.fld");
  const std::string counts = "3  0  0  0  0  0  0", last_term = "-0.000129665         2\n";
  // The third and fourth counts announce one term each, and the rows inserted next supply them in
  // that order: first the cosh term with 400 K, then the sinh term with 250 K. Counts and rows
  // must change together.
  text.replace(text.find(counts), counts.size(), "3  0  1  1  0  0  0");
  text.insert(text.find(last_term) + last_term.size(), "3e6 -2 400 -1 -2\n2e6 -2 250 -1 -2\n");
  // Any code that begins with CP will do where the equation of state asks for the same one.
  for (int named = 0; named < 2; ++named) text.replace(text.find("\nCPP"), 4, "\nCP1");
  const double t = 300, d = 0.01;
  load_fluids("R134A");
  const double without = heat_capacities(t, d, pure).cv;
  ASSERT_EQ(set_up_text(text).number, 0);
  const double cv = heat_capacities(t, d, pure).cv;
  // The density part is the same in both fluids, so the difference is that of the ideal gas alone:
  // about 8.1 + 25.5 = 33.6 J/(mol·K) at 300 K.
  EXPECT_NEAR(cv - without, 3e6 / std::pow(t * std::cosh(400 / t), 2) + 2e6 / std::pow(t * std::sinh(250 / t), 2),
              1e-9);
  // Central differences at constant density. Energy and entropy use integrals of the new terms, so
  // their slopes must lead back to cv and cv/t.
  const ThermalState warmer = thermal_state(t + 0.05, d, pure), colder = thermal_state(t - 0.05, d, pure);
  EXPECT_NEAR((warmer.e - colder.e) / 0.1, cv, 1e-4);
  EXPECT_NEAR((warmer.s - colder.s) / 0.1, cv / t, 1e-6);
  EXPECT_NEAR((warmer.p - colder.p) / 0.1, dp_dt(t, d, pure), 1e-8);
}

TEST(SetUp, AlternativeSectionsServeThoseWhoChooseThem) {
  std::string both = text_of(DATA_FOLDER "/R134A.fld");
  std::string other = section(text_of(DATA_FOLDER "/R152A.fld"), "#EOS");
  // The @ turns the borrowed section into an alternative, which is passed over until its model is
  // chosen. The critical temperature then tells which of the two was read.
  other[0] = '@';
  both.insert(both.find("#AUX"), other);

  EXPECT_EQ(set_up_text(both).number, 0);
  EXPECT_EQ(fluid_state.fluid[1].eos_model, "FEQ");
  EXPECT_NEAR(fluid_state.fluid[1].t_crit, 374.21, 1e-9);

  ErrorReport report;
  const ModelCode choice = "BWR";
  choose_models("EOS", choice, {&choice, 1}, report);
  EXPECT_EQ(set_up_text(both).number, 0);
  EXPECT_EQ(fluid_state.fluid[1].eos_model, "BWR");
  EXPECT_NEAR(fluid_state.fluid[1].t_crit, 386.411, 1e-9);

  EXPECT_EQ(set_up_text(both).number, 0);  // the choice held for one set-up
  EXPECT_EQ(fluid_state.fluid[1].eos_model, "FEQ");
}

/// R134a with an equation of state by corresponding states with itself.
std::string conformal_fluid(const std::string& critical_point, const std::string& shape_factors) {
  std::string fluid = text_of(DATA_FOLDER "/R134A.fld");
  const std::string own = section(fluid, "#EOS");
  // Only the equation of state is exchanged, so the other sections stay those of R134a. The
  // arguments end the section, critical point first, and have to bring their own line breaks.
  return fluid.replace(fluid.find(own), own.size(),
                       "#EOS\nECS\n?\n!\n169.85\n455\n70000\n15.6\nCPP\nR134A.fld\nFEQ\n0.32684\n0.26\n0.3\n" +
                           critical_point + shape_factors);
}

TEST(SetUp, CorrespondingStatesTakeTheEquationOfTheReferenceFluid) {
  load_fluids("R134A");
  const double pressure = phase_pressure(330, 11, pure);
  ASSERT_EQ(set_up_text(conformal_fluid("374.21\n4059.28\n5.017053\n", "0\n0\n0\n0\n")).number, 0);
  // Same critical point, no shape terms: all that is left is the ratio of the compressibility factors.
  const double ratio = 0.26 / fluid_state.fluid[1].z_crit;
  // At 11 / ratio the reference equation is evaluated at 11 mol/L and gives the same
  // compressibility factor. Pressure is that factor times density, R and t, so it comes out
  // divided by ratio.
  EXPECT_NEAR(phase_pressure(330, 11 / ratio, pure) * ratio, pressure, 1e-4 * pressure);
}

TEST(SetUp, CorrespondingStatesAgreeWithTheirDifferences) {
  const ErrorReport report = set_up_text(conformal_fluid(
      "400\n4500\n6\n", "3\n0.1 0\n-0.7 0\n0.02 1.5\n1\n0.01 2\n3\n0.3 0\n-0.2 0\n0.03 0.5\n1\n-0.02 1\n"));
  ASSERT_EQ(report.number, 0) << report.message();
  // Dividing by 2·step alone means that the derivatives are plain ones, not multiplied by tau or
  // delta. With this step rounding adds about 1e-16 / 2e-5 = 5e-12, far below the tolerance.
  const double tau = 1.1, delta = 2.4, step = 1e-5;
  const HelmholtzDerivatives at = ecs_residual_energy(1, tau, delta);
  const auto by_tau = [&](double HelmholtzDerivatives::*value) {
    return (ecs_residual_energy(1, tau + step, delta).*value - ecs_residual_energy(1, tau - step, delta).*value) /
           (2 * step);
  };
  const auto by_delta = [&](double HelmholtzDerivatives::*value) {
    return (ecs_residual_energy(1, tau, delta + step).*value - ecs_residual_energy(1, tau, delta - step).*value) /
           (2 * step);
  };
  EXPECT_NEAR(at.d10, by_tau(&HelmholtzDerivatives::d00), 1e-6);
  EXPECT_NEAR(at.d20, by_tau(&HelmholtzDerivatives::d10), 1e-6);
  EXPECT_NEAR(at.d11, by_tau(&HelmholtzDerivatives::d01), 1e-6);
  EXPECT_NEAR(at.d01, by_delta(&HelmholtzDerivatives::d00), 1e-6);
  EXPECT_NEAR(at.d02, by_delta(&HelmholtzDerivatives::d01), 1e-6);
}

TEST(SetUp, DamagedFilesDoNoHarm) {
  load_fluids("R125");
  const double enthalpy = phase_enthalpy(300, 0.2, pure);
  const std::string whole = text_of(DATA_FOLDER "/R125.fld");
  // The fixed seed gives the same damage on every run with the same library, so a failure can be
  // repeated.
  std::mt19937 random(3);
  const auto any = [&](std::size_t count) { return std::uniform_int_distribution<std::size_t>(0, count - 1)(random); };
  for (int i = 0; i < 500; ++i) {
    // One text in three is cut at a random place, the others get one or two characters replaced. A
    // cut text may be empty but gets no replacement, so any is not called with 0, where count - 1
    // would wrap.
    std::string damaged = i % 3 ? whole : whole.substr(0, any(whole.size()));
    for (int change = i % 3; change > 0; --change) damaged[any(damaged.size())] = "0987654321-.E\n#@?X\xff "[any(20)];
    // The report is not looked at, as some damage still leaves a readable file. What counts is
    // that set-up and evaluation both return.
    set_up_text(damaged);
    full_thermal_state(300, 1, pure);
  }
  load_fluids("R125");
  EXPECT_EQ(phase_enthalpy(300, 0.2, pure), enthalpy);
}

}  // namespace
}  // namespace reffluid
