/*
 * Tests compute_cycle for pure propane: a full heat pump cycle against published pressures, the
 * modes that fill part of the values, pressures as input in place of temperatures, and the
 * refusals. The function returns a status and writes its results into the shared cycle_state,
 * which the fixture reaches through the reference value. The records must be reset before the
 * mixture is put into its slot, and results wanted after a further call must be copied.
 */
#include "lpg/cycle.h"

#include <gtest/gtest.h>

#include "lpg/saturation.h"
#include "records/instances.h"
#include "tests/lpg/mixture.h"

using namespace lpg;
using records::CycleMode;

namespace {

struct LpgCycle : testing::Test {
  Int medium = 31;
  // Evaporating at -10 °C and condensing at 40 °C; the last two numbers are line losses of 1 K
  // each, so the compressor works between -11 and 41 °C.
  records::CycleInput input{CycleMode::everything, -10, 40, 35, 0, 2, 1, 1};
  records::CycleValues& value = records::cycle_state.value;
  Real limit = 0;
  void SetUp() override {
    records::reset_records();
    use_mixture({{propane, 1}});
  }
};

}  // namespace

TEST_F(LpgCycle, PropaneHeatPump) {
  ASSERT_EQ(compute_cycle(medium, input, limit), 0);
  // Published saturation pressures at -11, -10, 40 and 41 °C
  EXPECT_NEAR(value.suction_pressure, 333e3, 6e3);
  EXPECT_NEAR(value.evaporating_pressure, 345e3, 6e3);
  EXPECT_NEAR(value.condensing_pressure, 1369e3, 25e3);
  EXPECT_NEAR(value.discharge_pressure, 1402e3, 25e3);
  EXPECT_NEAR(value.latent_heat, 388, 8);
  EXPECT_NEAR(value.saturation_slope, 1 / 11.3e3, 2e-6);
  EXPECT_NEAR(value.evaporating_dew, -11, 1e-4);
  EXPECT_NEAR(value.evaporating_bubble, -11, 0.01);
  EXPECT_NEAR(value.condensing_dew, 41, 0.01);
  // The isentropic machine stays below Carnot and above three quarters of it.
  const double work = value.isentropic_enthalpy - value.suction_enthalpy;
  // The temperatures are those of the refrigerant without the line losses: 263.15 K over a lift of
  // 50 K gives 5.26, so the result has to lie between 3.95 and 5.26.
  const double efficiency = value.refrigerating_effect / work, carnot = 263.15 / 50;
  EXPECT_LT(efficiency, carnot);
  EXPECT_GT(efficiency, 0.75 * carnot);
}

TEST_F(LpgCycle, ModesFillTheirPart) {
  input.mode = CycleMode::suction;
  ASSERT_EQ(compute_cycle(medium, input, limit), 0);
  EXPECT_GT(value.suction_enthalpy, 0);
  EXPECT_GT(value.liquid_enthalpy, 0);
  // The records were reset, so a zero shows that this mode has not touched the value.
  EXPECT_EQ(value.discharge_pressure, 0);
  EXPECT_EQ(value.latent_heat, 0);
  input.mode = CycleMode::compression;
  ASSERT_EQ(compute_cycle(medium, input, limit), 0);
  EXPECT_GT(value.isentropic_temperature, 40);
  EXPECT_EQ(value.condensing_vapour_enthalpy, 0);
}

TEST_F(LpgCycle, PressuresInsteadOfTemperatures) {
  ASSERT_EQ(compute_cycle(medium, input, limit), 0);
  // auto makes a copy here, not another reference; the next call overwrites the shared values.
  const auto by_temperature = value;
  records::unit_results.switches.cycle_transfer = true;
  // With the switch set, te and tc carry pressures. Those at the compressor are passed, after the
  // line losses, and must lead back to the same compression.
  input.te = by_temperature.suction_pressure;
  input.tc = by_temperature.discharge_pressure;
  ASSERT_EQ(compute_cycle(medium, input, limit), 0);
  EXPECT_NEAR(value.isentropic_temperature, by_temperature.isentropic_temperature, 0.01);
  EXPECT_NEAR(value.suction_enthalpy, by_temperature.suction_enthalpy, 0.01);
  // In this form of input the refrigerating effect is not worked out and is marked with -999.
  EXPECT_EQ(value.refrigerating_effect, -999);
}

TEST_F(LpgCycle, Refusals) {
  medium = 60;
  EXPECT_EQ(compute_cycle(medium, input, limit), 4);
  medium = 31;
  input.tc = 301;
  EXPECT_EQ(compute_cycle(medium, input, limit), 2);
  // The limit that was passed comes back in the last argument: 301 is refused against 300.
  EXPECT_EQ(limit, 300);
  input.tc = 120;  // above the critical temperature
  EXPECT_EQ(compute_cycle(medium, input, limit), 10);
  EXPECT_NE(records::cycle_state.member_status[2][0], 0);
  // A valid temperature is put back first, so that the emptied slot is the one cause of the last
  // refusal.
  input.tc = 40;
  records::medium_slots.slot[0].component_count = 0;
  records::medium_slots.slot[0].model_loaded = false;
  EXPECT_EQ(compute_cycle(medium, input, limit), 1);
}
