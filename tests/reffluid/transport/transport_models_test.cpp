/*
 * Feeds hand-written sections to the set-up functions of the transport models and compares the
 * answers with values worked out by hand. The fixture loads R134a, a test then overwrites the
 * coefficients of one model in slot 1, and the slot functions evaluate it. Further tests take
 * whole fluids through find_transport_properties to see mixing rules, refusals and the change to a
 * substitute method. Slot and report are shared by all steps of a test, so later steps see what
 * earlier ones left behind.
 */
#include <cmath>

#include "reffluid/equations/model_dispatch.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/transport/collision_integral.h"
#include "reffluid/transport/corresponding_states_transport.h"
#include "reffluid/transport/critical_enhancement.h"
#include "reffluid/transport/surface_tension.h"
#include "reffluid/transport/thermal_conductivity.h"
#include "reffluid/transport/transport.h"
#include "reffluid/transport/viscosity.h"
#include "tests/reffluid/fluid_system.h"

// What the shipped fluid files leave out: sections written for the test, on the constants of R134a.

namespace reffluid {
namespace {

// The sections for viscosity and conductivity begin with these four lines, and the data of the
// model follow.
constexpr char limits[] = "100\n500\n70000\n15\n";

// Each test gets a freshly loaded fluid whose collision integral is 1, which keeps that factor out
// of the expected values. Tests of a model other than the fluid's own also write its code into the
// slot.
class TransportModels : public testing::Test {
 protected:
  void SetUp() override {
    load_fluids("R134A");
    fluid.ci_model = "NUL";
  }
  void read(SectionSetUp* set_up, const std::string& section) {
    FluidFile file(section);
    set_up(file, 1, "811-97-2", report);
    EXPECT_EQ(report.number, 0) << report.message();
  }
  // Bound before SetUp loads anything and used again after later loads, so it relies on
  // load_fluids filling slot 1 in place.
  Fluid& fluid = fluid_state.fluid[1];
  ErrorReport report;
};

TEST_F(TransportModels, GeneralViscosity) {
  // One dilute row with a second one added, no other function.
  read(set_up_viscosity_1, std::string(limits) + "2\nNUL\n0.5\n300\n1 1\n0.03 0\n2 1\n0\n0 0 0 0 0 0\nNUL\n");
  // The first row gives 0.03·√400 / 0.5² = 2.4 and the second 2·400 = 800, together 802.4. With no
  // density function present, the density of 10 has no part in it.
  EXPECT_DOUBLE_EQ(slot_viscosity(1, 400, 10, report), 0.03 * std::sqrt(400) / 0.25 + 2 * 400);

  // In a rational part a row's damping acts on all rows up to its own: (1 + 1)·exp(-δ).
  read(set_up_viscosity_1, std::string(limits) + "0\n0\n0 0 2 0 0 0\n1 10 1\n1 0 0 0 0\n1 0 0 0 1\nNUL\n");
  // Here δ = 5/10 = 0.5, so the result is 2·0.607 = 1.213. If the damping acted on its own row
  // alone, it would be 1 + 0.607 = 1.607.
  EXPECT_DOUBLE_EQ(slot_viscosity(1, 400, 5, report), 2 * std::exp(-0.5));

  // A reducing density of 1 mol/L stands for a correlation in plain densities, which damps by the critical one.
  read(set_up_viscosity_1, std::string(limits) + "0\n0\n0 1 0 0 0 0\n1 1 1\n3 0 1 0 2\nNUL\n");
  const double delta = 5 / fluid.d_crit;
  // The factor in front keeps the plain density of 5. Only the exponent is reduced, to about -1
  // instead of -25.
  EXPECT_DOUBLE_EQ(slot_viscosity(1, 400, 5, report), 3 * 5 * std::exp(-delta * delta));

  // Close-packed density 2·τ, and an exponential quotient.
  read(set_up_viscosity_1, std::string(limits) + "0\n0\n1 1 0 0 1 1\n100 1 1\n2 1\n1 0 0 1 0\n3 0 0 0\n2 0 0 0\nNUL\n");
  // τ = 400/100 = 4 makes the close-packed density 2·4 = 8, which the single term passes on. The
  // quotient adds exp(3/2), about 4.48.
  EXPECT_DOUBLE_EQ(slot_viscosity(1, 400, 5, report), 8 + std::exp(1.5));
}

TEST_F(TransportModels, GeneralConductivity) {
  // The heat capacity beyond the 2.5·R of translation, weighted with the 0.5 of the marked row.
  const double internal = 0.5 * (slot_ideal_gas_cp(1, 300) - 2.5 * fluid_state.gas_constant);
  fluid.tcx_crit_model = "NUL";
  // The row marked with -99 scales what stands in front of it, and nothing behind it.
  read(set_up_conductivity_1, std::string(limits) + "2 0\n1 1\n2 0\n0.5 -99\n0 0\nNUL\n");
  EXPECT_DOUBLE_EQ(slot_conductivity(1, 300, 10, report), 2 * (1 + internal));
  read(set_up_conductivity_1, std::string(limits) + "2 0\n1 1\n0.5 -99\n2 0\n0 0\nNUL\n");
  // Nothing stands in front of the marked row, so it scales zero and the 2 is added afterwards
  // unscaled.
  EXPECT_DOUBLE_EQ(slot_conductivity(1, 300, 10, report), 2);
  read(set_up_conductivity_1, std::string(limits) + "1 1\n1 10\n4 0\n2 0\n1 1\n100 5 1\n6 1 2 0\n3 0 1 0\nNUL\n");
  // The dilute part is 4/2, scaled by 10 to 20. For the rest τ = 300/100 = 3 and δ = 10/5 = 2 give
  // 6·3·2² = 72 over 3·2 = 6, which is 12. The sum is 32.
  EXPECT_DOUBLE_EQ(slot_conductivity(1, 300, 10, report), 20 + 6 * 3 * 4 / (3 * 2));
}

TEST_F(TransportModels, GeneralCriticalEnhancement) {
  fluid.tcx_crit_model = "TK1";
  // A negative reducing temperature turns the ratio round; a denominator row flagged 99 counts the distance from w2.
  read(set_up_critical_enhancement_1,
       std::string(limits) + "1 1 1 0\n-300 10 2\n4 0 1 0 1 0\n1 1 1 0 0 99\n1 10\n-600 0 0 0 0 0\n");
  // The last row asks for exp(-600), but the exponent is held at -500, so the tiny result still
  // differs from zero and can be compared.
  constexpr double smallest = 7.124576406741362e-218;  // exp(-500)
  const double tau = 300 / 1000.0;
  // With τ = 0.3 and δ = 5/10 = 0.5 the numerator is 4·0.3·0.5 = 0.6 and the denominator 1 - 0.3 =
  // 0.7. Times the scale of 2 this is about 1.714·exp(-500).
  EXPECT_DOUBLE_EQ(slot_critical_enhancement(1, 1000, 5, report), 2 * smallest * (4 * tau * 0.5) / (1 - tau));
}

TEST_F(TransportModels, ViscosityOfFixedForm) {
  fluid.eta_model = "VS2";
  read(set_up_viscosity_2, std::string(limits) +
                               "NUL\n0.5\n300\n0.25\n"  // dilute gas
                               "1\n2\n3\n400\n"         // linear in the density
                               "1\n400\n0.5\n4000\n1\n400\n160000\n");
  fluid.d_crit = 0.5;  // 1 mol/L lies one critical density above it
  // The dilute part is 0.25·√400 / 0.5² = 20. At zero density the linear part vanishes and the two
  // exponentials cancel.
  EXPECT_DOUBLE_EQ(slot_viscosity(1, 400, 0, report), 20);
  // The linear part is 1 + 2·3² = 19, as the logarithm of 400/400 is zero. In the exponent 1 +
  // 400/400 = 2, then 0.5 + 4000/400^1.5 = 1, then 1 + 1 + 1 = 3 times d/d_crit - 1, which the
  // changed critical density makes 1.
  EXPECT_NEAR(slot_viscosity(1, 400, 1, report), 20 + 19 + std::exp(2 + 1 + 3) - std::exp(2), 1e-9);
  EXPECT_EQ(report.number, 0);
}

TEST_F(TransportModels, ConductivityOfFixedFormAndItsEnhancement) {
  fluid.tcx_model = "TC2";
  read(set_up_conductivity_2, std::string(limits) +
                                  "NUL\n0.5\n200\n0.25\n1\n2\n"               // dilute gas of 20 µPa·s at 400 K
                                  "1\n400\n160000\n2\n800\n320000\n1\n400\n"  // background
                                  "TK2\n20\n4\n0.5\n2e-23\n3e-10\n5\n"
                                  "0\n0\n0\n1\n0\n0\n0\n0\n0\n0\n0\n");  // no dense viscosity
  const double r = fluid_state.gas_constant, t = 400, d = 4;
  // The 0.02 is 20 µPa·s converted for a molar mass in g/mol: 20e-6 / (M·1e-3) = 0.02/M. Internal
  // and translational parts of the heat capacity enter with different factors, 2 and 3.75.
  EXPECT_NEAR(slot_dilute_conductivity(1, t, report),
              0.02 / fluid.molar_mass * (2 * (slot_ideal_gas_cp(1, t) - 2.5 * r) + 3.75 * r), 1e-12);
  // At 400 K the coefficients add up to 1 + 1 + 1 = 3, 2 + 2 + 2 = 6 and 1 + 1 = 2. With d = 4
  // this gives 4·27/9 = 12.
  EXPECT_DOUBLE_EQ(slot_background_conductivity(1, t, d, report), d * (3 + 6 * d) / (1 + 2 * d));

  // The enhancement needs pressure derivatives, which come from the real equation of state of
  // R134a and not from the section above.
  const FullThermalState state = full_thermal_state(t, d, pure);
  const double compressibility = fluid.p_crit * d / (std::pow(fluid.d_crit, 2) * state.dpdd);
  const double damping = std::exp(-20 * std::pow(t / fluid.t_crit - 1, 4) - 4 * std::pow(d / fluid.d_crit - 1, 4));
  // The factors of 1000 turn kPa into Pa. The viscosity in the denominator is still the dilute
  // 20e-6 Pa·s, because the section sets all dense terms to zero.
  const double expected = 2e-23 * 5 * std::pow(t * fluid.d_crit / d * 1000 * state.dpdt, 2) / (1000 * fluid.p_crit) *
                          std::sqrt(compressibility) * damping / (6 * M_PI * 3e-10 * 20e-6);
  EXPECT_NEAR(slot_critical_enhancement(1, t, d, report), expected, 1e-6 * expected);
  // The formula divides by the density, so zero density needs an answer of its own.
  EXPECT_EQ(slot_critical_enhancement(1, t, 0, report), 0);
  EXPECT_EQ(report.number, 0);
}

TEST_F(TransportModels, BothMixingRulesOfSurfaceTensionAgreeForLikeFluids) {
  load_fluids("R125+R143A");
  const auto tension = [&](const char* rule, const Composition& x) {
    fluid_state.stn_mix_model = rule;
    double d = 0;
    const double value = find_surface_tension(260, d, x, report);
    EXPECT_EQ(report.number, 0) << rule << ": " << report.message();
    return value;
  };
  // Near a pure fluid the rules must draw together: 3 % is allowed for equal parts, 0.1 % when one
  // component makes up 0.999.
  for (const auto& [x, tolerance] : {std::pair(Composition{0.5, 0.5}, 0.03), {Composition{0.999, 0.001}, 0.001}}) {
    const double linear = tension("STM", x), with_pairs = tension("STX", x);
    // If the name of the rule were ignored, both values would be equal and the comparison below
    // would prove nothing.
    EXPECT_NE(with_pairs, linear);
    EXPECT_NEAR(with_pairs, linear, tolerance * linear);
  }
  fluid_state.stn_mix_model = "ST9";
  double d = 0;
  find_surface_tension(260, d, {0.5, 0.5}, report);
  EXPECT_EQ(report.message(), "[STN error 99] unknown surface tension model:  (ST9)");
}

TEST_F(TransportModels, TheConductivityVirialStartsFromTheDiluteGas) {
  for (const char* name : {"R134A", "R32"}) {  // with a correlation of its own, and without
    load_fluids(name);
    double viscosity, conductivity;
    // At 1e-6 mol/L the density has practically no effect, so this conductivity can stand for that
    // of the dilute gas.
    find_transport_properties(350, 1e-6, pure, viscosity, conductivity, report);
    const ConductivityVirial virial = conductivity_virial(1, 350, report);
    EXPECT_NEAR(virial.dilute, conductivity, 1e-3 * conductivity) << name;
    // The translational part is 15/4·R·η/M; 1e-3 is left over from µPa·s and g/mol. For example,
    // 12 µPa·s and 52 g/mol give 3.75e-3·8.314·12/52 = 0.0072 W/(m·K).
    const double eucken = 3.75e-3 * fluid_state.gas_constant * viscosity / fluid.molar_mass;
    EXPECT_NEAR(virial.translational, eucken, 0.03 * eucken) << name;
  }
  // The loop leaves R32 loaded, so the number belongs to R32 and would change with the order of
  // the names.
  EXPECT_NEAR(conductivity_virial(1, 350, report).coefficient, 0.0973, 1e-4);  // by hand
}

TEST_F(TransportModels, CollisionIntegrals) {
  // The leading four lines are no numbers on purpose: these set-up functions must pass over them
  // without reading a value.
  const std::string unused = "a\nb\nc\nd\n";
  fluid.ci_model = "CI1";
  read(set_up_collision_integral_1, unused + "2\n0.5 0\n0.25 2\n");
  // The reduced temperature is 600/300 = 2, and the rows are powers of its logarithm: exp(0.5 +
  // 0.25·0.480) = 1.86.
  EXPECT_DOUBLE_EQ(collision_integral_at(1, 600, 300), std::exp(0.5 + 0.25 * std::log(2) * std::log(2)));
  fluid.ci_model = "CI2";
  read(set_up_collision_integral_2, unused + "4\n8\n0\n0\n1\n");
  // At a reduced temperature of 8 the first coefficient counts 8/8 = 1 and the last one 1, so the
  // integral is 1/2.
  EXPECT_DOUBLE_EQ(collision_integral_at(1, 800, 100), 1 / (8 / 8.0 + 1));
  fluid.ci_model = "NUL";
  EXPECT_EQ(collision_integral_at(1, 600, 300), 1);
}

TEST_F(TransportModels, RefusalsNameModelAndFluid) {
  // Announces 41 rows and then ends, which must be noticed while reading.
  const std::string too_many = std::string(limits) + "41\nNUL\n0.5\n300\n1 1\n";
  const struct {
    SectionSetUp* set_up;
    std::string section;  // empty: data compiled into the program are asked for
    Int number;
    const char* message;
  } cases[] = {
      {set_up_viscosity_1, "", 101, "[SETVS1 error 101] illegal file specified; nread =    0; CAS no. = 811-97-2    "},
      {set_up_viscosity_4, limits, 49,
       "[SETUP error 49] viscosity model #4 specified in fluid file but not implemented in code."},
      {set_up_conductivity_3, limits, 39,
       "[SETUP error 39] thermal conductivity model #3 specified in fluid file but not implemented in code."},
      {set_up_critical_enhancement_3, "", 39,
       "[SETUP error 39] block data option for t.c. crit model #3 specified for CAS # 811-97-2     but not implemented "
       "in code."},
      {set_up_critical_enhancement_5, "", 101,
       "[SETTK5 error 101] illegal file specified for icomp =  1; nread =    0; CAS no. = 811-97-2    "},
      {set_up_critical_enhancement_6, limits, 39,
       "[SETUP error 39] model TK6 for the thermal conductivity critical enhancement specified in fluid file but not "
       "implemented in code."},
      {set_up_viscosity_1, too_many, 101, "[SETVS1 error 101] section is damaged or holds more terms than the model"},
      {set_up_conductivity_1, std::string(limits) + "1 0\n1 1\nno number\n", 101,
       "[SETTC1 error 101] section is damaged or holds more terms than the model"},
      {set_up_surface_tension_1, "100\n500\n\n\n4\n\n", 101,
       "[SETST1 error 101] section is damaged or holds more terms than the model"},
  };
  for (const auto& [set_up, section, number, message] : cases) {
    FluidFile file = section.empty() ? FluidFile() : FluidFile(section);
    // The same report serves all cases, so each refusal has to replace the number and text of the
    // one before.
    set_up(file, 1, "811-97-2", report);
    EXPECT_EQ(report.number, number) << message;
    EXPECT_EQ(report.message(), message);
  }
  // A refused model answers with an error, not with the coefficients of before.
  EXPECT_EQ(slot_dilute_viscosity(1, 300, report), 0);
  EXPECT_EQ(report.message(), "[ETAK0 error 49] unknown viscosity model specified");
}

TEST_F(TransportModels, ReservedModelsAreRefusedUnderTheirOwnNumber) {
  const std::pair<SectionSetUp*, const char*> cases[] = {
      {set_up_viscosity_3, "viscosity model #3"},       {set_up_viscosity_5, "viscosity model #5"},
      {set_up_viscosity_6, "viscosity model #6"},       {set_up_conductivity_4, "conductivity model #4"},
      {set_up_conductivity_5, "conductivity model #5"}, {set_up_conductivity_6, "conductivity model #6"},
      {set_up_critical_enhancement_4, "model TK4"}};
  for (const auto& [set_up, model] : cases) {
    FluidFile file(limits);
    set_up(file, 1, "811-97-2", report);
    EXPECT_GT(report.number, 0) << model;
    // Looks only for the model's name in the message, which would show a set-up function that
    // reports the number of its neighbour.
    EXPECT_NE(report.message().find(model), std::string::npos) << report.message();
  }
}

TEST_F(TransportModels, AFileThatAsksForAReservedEnhancementIsNotAnsweredWithoutAny) {
  std::string text = text_of(DATA_FOLDER "/R134A.fld");
  // The code is changed in both places, where the conductivity names its enhancement and at the
  // head of the enhancement's own section, so that the two still match.
  for (int named = 0; named < 2; ++named) text = replaced(text, "\nTK3", "\nTK5");
  ASSERT_EQ(set_up_text(text).number, 0);
  double viscosity, conductivity;
  find_transport_properties(300, 12, pure, viscosity, conductivity, report);
  EXPECT_EQ(report.message(), "[TCXKC error 39] call to unimplemented model (TK5)");
  // One without its section has none.
  ASSERT_EQ(set_up_text(replaced(text_of(DATA_FOLDER "/R134A.fld"), "\n#AUX  critical", "\n#OLD  critical")).number, 0);
  find_transport_properties(300, 12, pure, viscosity, conductivity, report);
  EXPECT_EQ(report.number, 0) << report.message();
}

TEST_F(TransportModels, OutsideItsRangeACorrelationGivesWay) {
  // The correlations of R134a hold from 169.85 to 455 K, conductivity and viscosity alike. The reference fluid of its
  // own method is R134a again, so what replaces them agrees.
  double viscosity, conductivity, narrow_viscosity, narrow_conductivity;
  find_transport_properties(300, 12, pure, viscosity, conductivity, report);
  EXPECT_EQ(report.number, 0);
  // A lower limit of 350 K puts the 300 K asked for outside the range, and 100 K leaves it inside.
  // The rows cover viscosity alone, conductivity alone and both.
  const struct {
    double eta_lowest, tcx_lowest;
    Int number;
    const char* message;
  } cases[] = {
      {350, 100, -41,
       "[TRNPRP warning -41] one or more inputs to the viscosity correlation are out of range; will use "},
      {100, 350, -31,
       "[TRNPRP warning -31] one or more inputs to the thermal conductivity correlation are out of range; will use "},
      {350, 350, -51,
       "[TRNPRP warning -51] one or more inputs to the thermal conductivity and viscosity correlations are out of "},
  };
  for (const auto& [eta_lowest, tcx_lowest, number, message] : cases) {
    fluid.eta_limits.t_min = eta_lowest;
    fluid.tcx_limits.t_min = tcx_lowest;
    find_transport_properties(300, 12, pure, narrow_viscosity, narrow_conductivity, report);
    EXPECT_EQ(report.number, number);
    EXPECT_TRUE(report.message().starts_with(message)) << report.message();
    // The substitute method comes close but is not the correlation itself, hence 3 %.
    EXPECT_NEAR(narrow_viscosity, viscosity, 0.03 * viscosity);
    EXPECT_NEAR(narrow_conductivity, conductivity, 0.03 * conductivity);
  }
  // Without a reference fluid there is nothing to give way to.
  fluid_state.fluid[0] = {};
  // The limits of the last case are still in force, so both correlations refuse 300 K. Slot 0,
  // which holds the reference fluid, is now empty, and the outcome is an error with a marked value
  // instead of a warning.
  find_transport_properties(300, 12, pure, narrow_viscosity, narrow_conductivity, report);
  EXPECT_EQ(report.number, 59);
  EXPECT_EQ(narrow_viscosity, not_calculated);
}

}  // namespace
}  // namespace reffluid
