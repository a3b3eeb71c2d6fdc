/*
 * Checks compute_cycle_properties over its modes, over several media and with the switch for
 * transfer computations, in which pressures take the place of the evaporating and condensing
 * temperatures. The compute helper first prepares the current slot and then runs the cycle, whose
 * results land in one global record. The fixture holds that record by reference, so a test that
 * compares two computations has to copy the first before it starts the second.
 */
#include "refrig/properties/cycle_properties.h"

#include <gtest/gtest.h>

#include "records/instances.h"
#include "refrig/common/fluid_slots.h"
#include "refrig/properties/temperature_of_state.h"
#include "tests/slot_messages.h"

namespace refrig {
namespace {

constexpr Int r114 = 9, r404a = 15, ammonia = 21, propane = 68, r407a = 64;

struct CycleProperties : testing::Test {
  void SetUp() override { records::reset_records(); }
  // The liquid enters at tc, so there is no subcooling. In a transfer computation te and tc are
  // pressures, and the liquid argument is then that pressure too. The status of the set-up is
  // dropped; tests judge by that of the computation.
  void compute(CycleMode mode, Int medium, Real te, Real tc, Real suction) {
    Status ignored = 0;
    set_up_fluid(medium, ignored);
    compute_cycle_properties(medium, {.mode = mode, .te = te, .tc = tc, .liquid = tc, .suction = suction}, limit,
                             status);
  }
  records::CycleValues& value = records::cycle_state.value;
  Real limit = -1;
  Status status = -1;
};

/// Every part of a cycle comes out alike, whether it is asked for alone or with the others.
TEST_F(CycleProperties, AreTheSameInEveryMode) {
  struct Part {
    CycleMode mode;
    // Pointers to members let one table name the fields and read them from both the whole and the
    // partial result.
    std::initializer_list<Real records::CycleValues::*> fields;
  };
  using V = records::CycleValues;
  const Part parts[] = {
      {CycleMode::common, {&V::suction_pressure, &V::suction_volume, &V::liquid_enthalpy, &V::refrigerating_effect}},
      {CycleMode::suction, {&V::suction_enthalpy, &V::suction_heat_capacity, &V::suction_viscosity}},
      {CycleMode::compression, {&V::isentropic_temperature, &V::isentropic_enthalpy, &V::discharge_conductivity}},
      {CycleMode::condensing, {&V::condensing_pressure, &V::condensing_liquid_enthalpy, &V::liquid_viscosity}},
      {CycleMode::evaporating, {&V::latent_heat, &V::saturation_slope, &V::evaporating_liquid_volume}},
  };
  for (const Int medium : {6, r404a, ammonia, 31, propane, r407a}) {
    SCOPED_TRACE(medium);
    compute(CycleMode::everything, medium, -10, 35, 0);
    ASSERT_EQ(status, 0);
    const V whole = value;
    for (const Part& part : parts) {
      // Clears the global record itself, since value is a reference. Otherwise a field that the
      // mode fails to fill would still hold the number from the full computation and pass.
      value = {};
      compute(part.mode, medium, -10, 35, 0);
      EXPECT_EQ(status, 0);
      for (const auto field : part.fields) EXPECT_FLOAT_EQ(value.*field, whole.*field) << Int(part.mode);
    }
  }
  compute(CycleMode(5), ammonia, -10, 35, 0);
  EXPECT_EQ(status, 3);
}

TEST_F(CycleProperties, SuperheatTheSuctionGasALittle) {
  // Suction gas at -20 can't be colder than evaporation at -10. The result has to equal that for
  // -9.9, so the gas is raised to 0.1 K above te.
  compute(CycleMode::everything, ammonia, -10, 35, -20);
  ASSERT_EQ(status, 0);
  const Real at_least = value.suction_enthalpy;
  compute(CycleMode::everything, ammonia, -10, 35, -9.9f);
  EXPECT_FLOAT_EQ(value.suction_enthalpy, at_least);
}

/// The vapour of R114 condenses when it is compressed from its saturation line.
TEST_F(CycleProperties, AskForMoreSuperheatWhenTheDischargeHasNoState) {
  // Selects where messages go, so that the one about the wet discharge can be looked up in
  // high_stage_messages.
  records::message_register.current_message_slot = records::message_slot::high_stage;
  compute(CycleMode::everything, r114, -10, 35, -10);
  EXPECT_EQ(status, 10);
  // Here the limit carries the condensing temperature that was asked for.
  EXPECT_EQ(limit, 35);
  EXPECT_TRUE(high_stage_messages.has(message::stage::wet_discharge));
  compute(CycleMode::everything, r114, -10, 35, 20);
  EXPECT_EQ(status, 0);
}

TEST_F(CycleProperties, TakePressuresInATransferComputation) {
  constexpr Int propane_by_cubic = 31, r404n = 61, ethane = 76;
  const struct {
    Int medium;
    Real te, tc, suction;
  } cases[] = {{propane, -10, 35, 0}, {propane_by_cubic, -10, 35, 0}, {r404n, -20, 40, -19}, {ethane, -41, 21, -30}};
  for (const auto& [medium, te, tc, suction] : cases) {
    SCOPED_TRACE(medium);
    // The previous pass left the switch on, and the first computation needs temperatures.
    records::unit_results.switches.cycle_transfer = false;
    compute(CycleMode::everything, medium, te, tc, suction);
    ASSERT_EQ(status, 0);
    const records::CycleValues cycle = value;
    records::unit_results.switches.cycle_transfer = true;
    compute(CycleMode::everything, medium, cycle.suction_pressure, cycle.discharge_pressure, suction);
    ASSERT_EQ(status, 0);
    // Exact, because the pressures are taken over as given and not found again through a
    // temperature.
    EXPECT_EQ(value.suction_pressure, cycle.suction_pressure);
    EXPECT_EQ(value.discharge_pressure, cycle.discharge_pressure);
    EXPECT_NEAR(value.isentropic_temperature, cycle.isentropic_temperature, 0.1);
    // -999 marks a value that a transfer computation does not give.
    EXPECT_EQ(value.refrigerating_effect, -999);
    EXPECT_EQ(value.flash_fraction, -999);
  }
}

TEST_F(CycleProperties, FindTheTemperatureOfAColdGasInATransferComputation) {
  constexpr Int carbon_dioxide = 71;
  records::unit_results.switches.cycle_transfer = true;
  // 15 and 30 bar replace the two temperatures, while the suction gas is still given in °C.
  compute(CycleMode::everything, carbon_dioxide, 15e5f, 30e5f, -27);
  ASSERT_EQ(status, 0);
  Status reason = 0;
  EXPECT_NEAR(temperature_from_enthalpy(carbon_dioxide, 15e5f, value.suction_enthalpy, status, reason), -27, 0.01);
  EXPECT_EQ(status, 0);
}

/// The formulas of the liquid end a little below the warmest cycle that is let in.
TEST_F(CycleProperties, DoNotCallACycleWithoutLiquidGood) {
  constexpr Int r13b1 = 13;
  // Called directly because the helper would set the liquid to tc, that is 40, and the case needs
  // 67.05.
  compute_cycle_properties(r13b1, {.mode = CycleMode::common, .te = -20, .tc = 40, .liquid = 67.05f, .suction = 0},
                           limit, status);
  EXPECT_EQ(status, 10);
}

}  // namespace
}  // namespace refrig
