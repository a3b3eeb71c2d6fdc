/*
 * Puts questions at the edge of the models: very hot gas, liquid near its critical point,
 * compression that ends wet, and a slot that holds another model's fluid. Answers are judged by
 * going back from a computed enthalpy, by comparing two medium codes with each other, or by a
 * status other than 0. The load helper fills the current slot, and cycle builds on it and hands
 * out the shared cycle record.
 */
#include <gtest/gtest.h>

#include "lpg/mixture_setup.h"
#include "records/cycle_state.h"
#include "records/data_folder.h"
#include "records/instances.h"
#include "records/medium_codes.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/cycle_properties.h"
#include "refrig/properties/liquid.h"
#include "refrig/properties/liquid_temperature.h"
#include "refrig/properties/saturation.h"
#include "refrig/properties/temperature_of_state.h"
#include "refrig/properties/vapour.h"

// States off the usual cycle: a right value or a status, never a wrong value.

namespace refrig {
namespace {

namespace medium = records::medium;
constexpr Int ethylene = 36;

struct FarStates : testing::Test {
  void SetUp() override {
    records::reset_records();
    records::settle_data_folder();
  }
  // The assertion ends only this helper; after a failed load the calling test goes on.
  void load(Int code) {
    set_up_fluid(code, status);
    ASSERT_EQ(status, 0);
  }
  // Returns a reference to the global record, which the next call overwrites, so take what is
  // needed before calling again. For te -10 and tc 35 the liquid enters at 33 and the suction gas
  // at -9.9.
  const records::CycleValues& cycle(Int code, Real te, Real tc) {
    load(code);
    Real limit;
    compute_cycle_properties(code, {CycleMode::everything, te, tc, tc - 2, te + 0.1f, 0, 0, 0}, limit, status);
    EXPECT_EQ(status, 0);
    return records::cycle_state.value;
  }
  Status status = -1, reason = -1;
};

TEST_F(FarStates, VeryHotGasHasItsTemperatureOrAStatus) {
  EXPECT_NEAR(temperature_from_enthalpy(medium::r717, 1.35e6f, 2459.4f, status, reason), 290, 0.5);
  EXPECT_EQ(status, 0);
  EXPECT_NEAR(temperature_from_enthalpy(medium::r717, 5e4f, 2294.0f, status, reason), 220, 0.5);
  EXPECT_EQ(status, 0);
  temperature_from_enthalpy(medium::r134a, 1e6f, 694.9f, status, reason);
  EXPECT_NE(status, 0);
}

TEST_F(FarStates, LiquidsNearTheirCriticalPointAreFoundFromTheirEnthalpy) {
  // At 28 °C carbon dioxide is only about 3 K below its critical temperature.
  for (const auto& [code, celsius] :
       {std::pair{ethylene, -50.0f}, {medium::r744, 28.0f}, {medium::r410n, 60.0f}, {medium::r22, 84.0f}}) {
    load(code);
    const Real enthalpy = liquid_enthalpy(code, celsius, status, reason);
    EXPECT_NEAR(liquid_temperature_from_enthalpy(code, enthalpy, status), celsius, 0.02) << code;
    EXPECT_EQ(status, 0) << code;
  }
}

TEST_F(FarStates, ABlendBoilsAsItsBubblePointLiquid) {
  const Real viscosity = cycle(medium::r407n, -10, 35).evaporating_liquid_viscosity;
  // At equal pressure a blend's bubble point is colder than its dew point. Liquid taken at the
  // wrong end of the glide would be colder and more viscous, and the ratio would leave 1.
  EXPECT_NEAR(viscosity / liquid_viscosity(medium::r407n, -10, status, reason), 1, 0.02);
}

TEST_F(FarStates, ABlendOfTheCubicEquationCondensesCloseToItsCriticalPoint) {
  // Copied as a number before the second cycle overwrites the record.
  const Real pressure = cycle(medium::r407l, 0, 78).condensing_pressure;
  EXPECT_NEAR(pressure / cycle(medium::r407n, 0, 78).condensing_pressure, 1, 0.03);
}

TEST_F(FarStates, ACompressionThatEndsWetTakesNoMoreWork) {
  const auto work = [&](Int code) {
    // Both enthalpies are read from the same computation, so the two calls below don't mix their
    // states.
    const auto& states = cycle(code, 0, 50);
    return states.isentropic_enthalpy - states.suction_enthalpy;
  };
  EXPECT_NEAR(work(medium::r600al) / work(medium::r600a), 1, 0.03);
}

TEST_F(FarStates, TheExponentIsThatOfTheVapourWhateverWasAskedBefore) {
  load(ethylene);
  const Real pressure = saturation_pressure(ethylene, -40, status, reason);
  // Plants a selector as an earlier question might leave it; the exponent must come out for vapour
  // all the same, 5 K above saturation.
  current_slot().phase_selector = 2;
  Real exponent;
  find_isentropic_exponent(ethylene, pressure, -35, exponent, status);
  EXPECT_NEAR(exponent, 1.62, 0.02);
  load(76);
  find_isentropic_exponent(76, 5e5f, 1e30f, exponent, status);
  EXPECT_NE(status, 0);
}

TEST_F(FarStates, TheHydrocarbonModelRefusesTheSlotOfAnotherModel) {
  load(medium::r717);
  saturation_pressure(medium::r290l, 20, status, reason);
  EXPECT_NE(status, 0);
  // Calls the set-up directly, since load would assert a status of 0 and here a refusal is
  // expected.
  set_up_fluid(medium::lpg_mixture, status);
  EXPECT_NE(status, 0) << "the number of ammonia's file is that of water in the data base";

  constexpr Int propane_entry = 12;
  lpg::load_mixture(lpg::SetupOption::limits_only);
  // The entry has to be in the slot before load, because the set-up takes the mixture's components
  // from there. The same code that was refused above now loads and gives propane's vapour pressure
  // at 20 °C, about 836 kPa.
  current_slot().component[0] = propane_entry;
  load(medium::lpg_mixture);
  EXPECT_NEAR(saturation_pressure(medium::lpg_mixture, 20, status, reason), 836e3, 15e3);
}

}  // namespace
}  // namespace refrig
