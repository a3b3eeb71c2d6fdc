/*
 * Checks that a request for a reference state moves enthalpy and entropy to the values its code
 * promises. A test loads its fluids, sends the request and then reads h and s back at the state in
 * question, on the saturation line or at a given pressure. The offsets live in the loaded fluid
 * system and not in the tests, so loading, requesting and reading must keep that order.
 */
#include "reffluid/setup/reference_state.h"

#include "reffluid/common/fluid_information.h"
#include "reffluid/equations/mixture_parameters.h"
#include "reffluid/equations/state_properties.h"
#include "reffluid/saturation/saturation_at_pressure.h"
#include "reffluid/saturation/saturation_at_temperature.h"
#include "tests/reffluid/fluid_system.h"

namespace reffluid {
namespace {

// Solves for saturation first and then evaluates the one phase at the density of the chosen side,
// so h and s follow whichever reference state was set last.
ThermalState saturated(double t, const Composition& x, Int side = liquid_phase) {
  SaturationState state;
  ErrorReport report;
  find_saturation_at_temperature(t, x, side, state, report);
  return thermal_state(t, side == liquid_phase ? state.d_liquid : state.d_vapour, x);
}

ErrorReport refer(const ModelCode& code, int flag = 1, const Composition& x = {}, const ReferenceValues& other = {}) {
  ErrorReport report;
  set_reference_state(code, flag, x, other, report);
  return report;
}

TEST(ReferenceState, EachCodeSetsItsValues) {
  load_fluids("R134A");
  const double m = mixture_molar_mass(pure);
  // The expected h is in J/mol, though the codes speak of mass: 200 kJ/kg is 200 J/g, which times
  // m in g/mol gives 200·m. In the same way 1 kJ/(kg·K) becomes m. In the place of a pressure, -1
  // asks for saturated liquid and -2 for saturated vapour.
  const struct {
    const char* about;
    ModelCode code;
    ReferenceValues other;
    double t;
    Int side;
    double h, s;
  } cases[] = {
      {"200 kJ/kg at 0 °C", "IIR", {}, 273.15, liquid_phase, 200 * m, m},
      {"zero at -40 °C", "ASH", {}, 233.15, liquid_phase, 0, 0},
      {"given for liquid", "OTH", {1000, 5, 300, -1}, 300, liquid_phase, 1000, 5},
      {"given for vapour", "OTH", {1000, 5, 300, -2}, 300, vapour_phase, 1000, 5},
      {"the file's own", "DEF", {}, 273.15, liquid_phase, 200 * m, m},
  };
  for (const auto& [about, code, other, t, side, h, s] : cases) {
    // The second request meets offsets already in force. If it added to them without allowing for
    // that, h would miss its target on this pass.
    for (int repeat = 0; repeat < 2; ++repeat) {
      EXPECT_EQ(refer(code, 1, {}, other).number, 0) << about;
      const ThermalState state = saturated(t, pure, side);
      EXPECT_NEAR(state.h, h, 1e-4) << about;
      EXPECT_NEAR(state.s, s, 1e-6) << about;
    }
  }
  EXPECT_EQ(refer("NBP").number, 0);
  SaturationState boiling;
  ErrorReport report;
  find_saturation_at_pressure(101.325, pure, liquid_phase, boiling, report);
  EXPECT_NEAR(phase_enthalpy(boiling.t, boiling.d_liquid, pure), 0, 1e-4);
}

TEST(ReferenceState, GivenPressureTakesTheStateThere) {
  load_fluids("R134A");
  // Evaluated at this very temperature before: what is kept from then must not count.
  SaturationState state;
  ErrorReport report;
  thermal_state(300, 0.04, pure);
  EXPECT_EQ(refer("OTH", 1, {}, {1000, 5, 300, 100}).number, 0);
  // Starts from the ideal gas, 100 / (8.314·300) = 0.0401 mol/L, and scales by wanted over actual
  // pressure. This settles because the vapour is nearly ideal here.
  double d = 100 / (fluid_state.gas_constant * 300);
  for (int i = 0; i < 20; ++i) d *= 100 / phase_pressure(300, d, pure);
  EXPECT_NEAR(phase_enthalpy(300, d, pure), 1000, 1e-4);
  EXPECT_NEAR(phase_entropy(300, d, pure), 5, 1e-6);
}

TEST(ReferenceState, FluidsThatCantHaveItUseTheirDefault) {
  load_fluids("R14");
  const ErrorReport report = refer("IIR");
  EXPECT_EQ(report.number, 23);
  EXPECT_EQ(
      report.message(),
      "[SETUP warning 23] critical temperature for component   1 is less than IIR reference temperature; Tcrit =  "
      "2.274E+02 K, Tref = 273.15 K; will use default (NBP). ");
  EXPECT_EQ(refer("IIR").number, 23);  // not forgotten the second time
  EXPECT_EQ(refer("XYZ").number, -29);
}

TEST(ReferenceState, MixtureHasItsOwnOnRequest) {
  load_fluids("R32+R125");
  const Composition x = {0.7, 0.3};
  const double m = mixture_molar_mass(x);
  EXPECT_EQ(refer("IIR", 2, x).number, 0);
  EXPECT_NEAR(saturated(273.15, x).h, 200 * m, 1e-4);
  EXPECT_NEAR(saturated(273.15, x).s, m, 1e-6);

  // Another mixing rule moves the enthalpy of the mixture; the same request puts it right again.
  PairReport pair;
  find_pair_parameters(1, 2, pair);
  pair.fij[0] += 10;
  std::string file;
  ErrorReport report;
  set_pair_parameters(1, 2, pair.pair_model, pair.fij, file, report);
  // The offsets were fitted under the former rule, so h must be off by now. Without this check the
  // repeated request could pass by doing nothing.
  EXPECT_GT(std::abs(saturated(273.15, x).h - 200 * m), 1);
  EXPECT_EQ(refer("IIR", 2, x).number, 0);
  EXPECT_NEAR(saturated(273.15, x).h, 200 * m, 1e-4);

  EXPECT_EQ(refer("OTH", 2, x, {0, 0, 5000, 100}).number, 27);

  // The first call gives the components their defaults, the second the mixture.
  for (int call = 0; call < 2; ++call) EXPECT_EQ(refer("DEF", 2, x).number, 0);
  EXPECT_NEAR(saturated(273.15, x).h, 200 * m, 1e-4);
  load_fluids("R14+R23");  // their files name different reference states
  EXPECT_EQ(refer("DEF", 2, x).number, -28);
}

}  // namespace
}  // namespace reffluid
